import type { IdentityType } from './account'
import type { Flag, Nothing } from './calls'
import type {
  ContactRelation,
  ContactsGroup,
  FoundAccount,
  LetterGroup,
  MobileContact,
  OrgCustomer,
  UserInfo,
} from './contacts'
import type { CategoryName } from './category'

/** An employee on either side of a relation between a customer and a provider. */
export interface RelationStaff {
  orgEmployeeNo: string
  employeeName: string
  employeeLogo: string
  /** The private name that the viewer gave them. */
  noteName: string
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
  /** -2 for who has left the organisation. */
  state: 1 | -2
  /** 1 for who looks after the customer, and for those who help. */
  customerManager: Flag
  customerWaiter: Flag
  /** 1 for the customer's employees who deal with the provider. */
  serviceWaiter: Flag
}

export interface OrgProfile {
  orgCode: string
  orgName: string
  orgLogo: string
  orgDesc: string
  professionName: string
  mergerName: string
  quickOpen: Flag
}

export interface PersonalCustomer {
  userInfo: UserInfo
  serviceEmpList: RelationStaff[]
  myIMUserId: string
  targetIMUserId: string
  relation: ContactRelation & { orgCustomerId: string }
}

export interface OrganisationCustomer {
  orgInfo: OrgProfile
  /** Who serves the customer, and the customer's own employees. */
  empListOfCus: RelationStaff[]
  empListOfServ: RelationStaff[]
}

export interface StaffChoice {
  employeeList: RelationStaff[]
  serviceEmpList: RelationStaff[]
}

export interface StaffChange {
  type: 'add' | 'delete'
  orgEmployeeNo: string
}

/** What an organisation supplies to a customer: whether at all, and the categories of goods. */
export interface SupplySetting {
  supplyState: Flag
  supplyList: CategoryName[]
}

/** A category of the first level with those below it that the organisation can supply. */
export interface SupplySort extends CategoryName {
  children: (CategoryName & { isSupply: boolean })[]
}

interface Customer {
  orgCustomerId: string
}
/** A person by the account number, or an organisation by its code. */
export interface SuppliedCustomer {
  customerType: 1 | 2
  customerCode: string
}
interface Search {
  keywords: string
  groupId: string | null
  customerType: 1 | 2 | null
}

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
  'mgr/org/org-customer/listOrgCustomer': {
    ask: Nothing
    data: { customerList: OrgCustomer[]; group: ContactsGroup[] }
  }
  'mgr/org/org-customer/queryOrgCustomer': { ask: Search; data: OrgCustomer[] }
  'mgr/org/org-customer/getPersonalCustomer': { ask: Customer; data: PersonalCustomer }
  'mgr/org/org-customer/getOrgCustomer': { ask: Customer; data: OrganisationCustomer }
  'mgr/org/org-customer/setCustomerNoteName': { ask: Customer & { noteName: string }; data: null }
  'mgr/org/org-customer/moveToGroup': { ask: Customer & { groupId: string | null }; data: null }
  'mgr/org/org-customer/deleteCustomer': { ask: Customer; data: null }
  'mgr/org/org-customer/listServiceEmployee': { ask: Customer; data: StaffChoice }
  'mgr/org/org-customer/setCustomerManager': { ask: Customer & { orgEmployeeCode: string }; data: null }
  /** `orgEmployeeJson` is a list of `StaffChange` as JSON. */
  'mgr/org/org-customer/setCustomerService': { ask: Customer & { orgEmployeeJson: string }; data: null }

  'mgr/org/org-customer-category/getSupplySetting': { ask: SuppliedCustomer; data: SupplySetting }
  'mgr/org/org-customer-category/updateSupplySetting': {
    ask: SuppliedCustomer & { supplyState: Flag }
    data: null
  }
  'mgr/org/org-customer-category/listSupplySorts': { ask: SuppliedCustomer; data: SupplySort[] }
  'mgr/org/org-customer-category/updateSupplySorts': {
    ask: SuppliedCustomer & { addSorts: number[]; delSorts: number[] }
    data: null
  }

  /** By public account number or phone number; `userInfo` is missing when nobody has it. */
  'mgr/org/org-customer-apply/searchNewCustomer': {
    ask: { keywords: string }
    data: { userInfo?: FoundAccount & { userName: string }; isCustomer: boolean }
  }
  'mgr/org/org-customer-apply/invitePersonalCustomer': { ask: { userAccountNo: string }; data: null }
  'mgr/org/org-customer-apply/listMobileContacts': {
    ask: { mobileContacts: string }
    data: LetterGroup<MobileContact>[]
  }

  /** The same for the customers whom the employee serves. */
  'emp/customer/queryCustomerOfEmp': { ask: Search; data: OrgCustomer[] }
  'emp/customer/moveToGroup': { ask: Customer & { groupId: string | null }; data: null }
  'emp/customer/getPersonalCustomer': { ask: Customer; data: PersonalCustomer }
  'emp/customer/getOrgCustomer': { ask: Customer; data: OrganisationCustomer }
  'emp/customer/listServiceEmployee': { ask: Customer; data: StaffChoice }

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
