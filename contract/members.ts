export interface MembersCalls {
  /** How many people wait to join the organisation. */
  'mgr/org/org-employee/getJionOrgApplyCnt': { ask: Record<never, never>; data: number }
}
