import type { IdentityType } from './account'
import type { Flag, Nothing } from './calls'

interface CustomerApply {
  orgCustomerApplyId: string
  /** As text, its date with hyphens. */
  createTime: string
  /** 0 pending, 1 passed, -1 refused. */
  state: 0 | 1 | -1
  isExpiry: Flag
}

/** Somebody asks an employee to become a customer of the organisation. */
export interface ReceivedCustomerApply extends CustomerApply {
  /** 1 a person, 2 an employee of another organisation. */
  customerType: IdentityType
  customerPersonCode: string
  customerPersonName: string
  customerPersonLogo: string
  /** The employee's organisation. */
  customerName: string
}

/** An employee invites somebody to become a customer of the organisation. */
export interface CustomerInvitation extends CustomerApply {
  orgName: string
  inviteOrgEmployeeNo: string
  inviteOrgEmployeeName: string
  inviteOrgEmployeeLogo: string
  inviteOrgEmployeeOutsideState: Flag
  inviteOrgEmployeeOutsideEmployeeName: string
}

interface Decision {
  ask: { customerApplyId: string }
  data: null
}

export interface CustomersCalls {
  /** An employee invites a person, or an employee of another organisation. */
  'emp/customer/addCustomerApply': {
    ask: { customerType: IdentityType; customerPersonCode: string }
    data: null
  }
  'customer-apply/listUnHandleCustomerApplyOfPersonal': { ask: Nothing; data: CustomerInvitation[] }
  'customer-apply/agreePersonalCustomerApply': { ask: { applyId: string }; data: null }
  'customer-apply/refusePersonalCustomerApply': { ask: { applyId: string }; data: null }

  /** Asks an organisation, through one of its employees, to serve the caller. */
  'customer-apply/addServiceProviderApplyByPerson': { ask: { spEmpCode: string }; data: null }
  'emp/customer/listApplyCustomer': { ask: Nothing; data: ReceivedCustomerApply[] }
  'emp/customer/agreeCustomerApply': Decision
  'emp/customer/refuseCustomerApply': Decision
}
