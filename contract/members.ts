import type { Nothing } from './calls'

export interface MembersCalls {
  /** How many people wait to join the organisation. */
  'mgr/org/org-employee/getJionOrgApplyCnt': { ask: Nothing; data: number }
}
