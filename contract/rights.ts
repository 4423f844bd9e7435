import type { Flag, Nothing } from './calls'
import type { MemberRow } from './members'
import type { EmployeeRecord } from './organisation'

/** What staff can be given a right to in each business, by the number that an employee keeps. `role.ts` says what it opens. */
export const right = {
  shop: {
    goods: 102,
    categories: 103,
    featured: 104,
    promotions: 105,
    orders: 112,
    refunds: 113,
    madeOrders: 114,
    service: 122,
  },
  purchase: { orders: 302, refunds: 303, sourcing: 304, cart: 305 },
  quick: { orders: 702, refunds: 703, offers: 704, goods: 705 },
} as const

/** An employee of one business of the organisation. */
export interface OrgBizEmployee
  extends
    Pick<MemberRow, 'state'>,
    Pick<
      EmployeeRecord,
      | 'orgEmployeeNo'
      | 'employeeName'
      | 'employeeLogo'
      | 'mainManager'
      | 'subManager'
      | 'shopManager'
      | 'supplyManager'
      | 'purchaseManager'
      | 'stockManager'
      | 'quickManager'
    > {
  orgBizEmployeeId: string
  /** Was given no right yet, and so can do nothing in the business. */
  lacksRights: boolean
}

/** A member who could work in a business. */
export interface BizCandidate extends MemberRow {
  checked: boolean
  disabled: boolean
}

/** Where a right to serve customers holds. */
export interface ServiceScope {
  /** 1 the whole shop, 2 chosen categories. */
  scope: 1 | 2
  /** 0 while the service is paused. */
  state: Flag
  /** Separated by commas. */
  categoryIds: string
}

/** A right in a business, with those below it. */
export interface PermissionNode {
  permissionId: number
  permissionName: string
  /** 2 for a right with a scope. */
  permissionType: 1 | 2
  /** The ids from the root to this one, each between slashes. */
  nlevelMark: string
  checked?: boolean
  /** Nobody here may change it. */
  disabled?: boolean
  /** Lets a node at the top show its scope. */
  set?: boolean
  children?: PermissionNode[]
  expDataJson?: ServiceScope
}

interface Member {
  orgEmployeeNo: string
}
interface Business {
  orgBizType: number | string
}

/** Who works in which business of an organisation, with which rights. */
export interface RightsCalls {
  'mgr/org/org-biz-employee/getOrgBizEmployeeList': { ask: Business; data: OrgBizEmployee[] }
  'mgr/org/org-biz-employee/getOrgBizEmployeeRelList': { ask: Business; data: BizCandidate[] }
  'mgr/org/org-biz-employee/removeOrgBizEmployee': {
    ask: Business & { orgBizEmployeeId: string }
    data: null
  }
  /** Several numbers are separated by commas. */
  'mgr/org/org-biz-employee/addOrgBizEmployee': { ask: Business & { orgEmployeeNos: string }; data: null }
  /** The front desk: whom the organisation shows to outsiders as its contacts. */
  'mgr/org/org-biz-employee/listReceptionSelectEmployee': {
    ask: Nothing
    data: { orgEmployeeList: (MemberRow & { checked: boolean })[]; receptionEmps: Member[] }
  }
  /** A list of changes as JSON, each with `type` "add" or "delete" and `orgEmployeeNo`. */
  'mgr/org/org-biz-employee/setOrgReception': { ask: { orgEmployeeJson: string }; data: null }
  'mgr/org/permission/getOrgBizEmployeePermissionList': { ask: Member & Business; data: PermissionNode[] }
  /**
   * All that the employee may do, as a JSON list of `permissionId` with `expData`; empty for nothing. `before` is the list
   * as it was read, so that nobody overwrites what another manager has saved since.
   */
  'mgr/org/permission/saveOrgBizEmployeePermission': {
    ask: Member & Business & { permissionList: string; before: string }
    data: null
  }
  'mgr/org/category/listOrgCategory': {
    ask: Nothing
    data: { categoryId: number; categoryName: string }[]
  }
}
