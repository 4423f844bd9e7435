export interface ProvidersCalls {
  /** An employee's organisation serves the caller from now on, and the two are friends. */
  'friends/addOrgServiceEmpApply': { ask: { targetEmpCode: string }; data: null }
}
