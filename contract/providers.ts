import type { Nothing } from './calls'
import type { CustomerInvitation } from './customers'

interface Decision {
  ask: { customerApplyId: string }
  data: null
}

export interface ProvidersCalls {
  /** An employee's organisation serves the caller from now on, and the two are friends. */
  'friends/addOrgServiceEmpApply': { ask: { targetEmpCode: string }; data: null }
  /** Asks an organisation, through one of its employees, to serve the caller's own. */
  'emp/service-provider/addServiceProviderApplyByEmp': { ask: { spEmpCode: string }; data: null }
  'emp/service-provider/listApplyServiceProvider': { ask: Nothing; data: CustomerInvitation[] }
  'emp/service-provider/agreeServiceApply': Decision
  'emp/service-provider/refuseServiceApply': Decision
}
