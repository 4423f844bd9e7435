import type { BusinessCount, MenuPage } from './action'
import type { Flag, Nothing } from './calls'

/** What an organisation is shown as. */
export interface OrganisationRecord {
  orgCode: string
  orgName: string
  orgShortName: string
  orgLogo: string
  /** 100 a company, 200 an individual business. */
  orgTypeId: string
  shopCode: string
  showActivity: Flag
  activityImgUrl: string
  /** A length as styles have it. */
  activityImgHeight: string
  activityLinkUrl: string
  showQuickPlan: Flag
  /** 1 once the organisation has joined the promotion plan. */
  quickPopularizePlan: Flag
}

/** A person as a member of an organisation: an employee identity. */
export interface EmployeeRecord {
  /** The code of the employee identity. */
  orgEmployeeNo: string
  orgCode: string
  employeeName: string
  employeeLogo: string
  jobName: string
  /** 1 when outsiders see the outside name and job title. */
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
  imUserId: string
  mainManager: Flag
  subManager: Flag
  shopManager: Flag
  supplyManager: Flag
  purchaseManager: Flag
  stockManager: Flag
  quickManager: Flag
  permissionIdList: string[]
}

/** One organisation in which the signed-in person is an employee. */
export interface UserOrg extends OrganisationRecord, EmployeeRecord {
  orgBusinessCountList: BusinessCount[]
  accountNoReadSignName: string
  orgAppMenuPage: OrgMenus
  quickOpen: Flag
}

export interface OrgMenus {
  myOrgBizMenuPage: MenuPage[]
  myOrgMgrMenuPage: MenuPage[]
  shopMenuPage: MenuPage[]
  supplyMenuPage: MenuPage[]
  purchaseMenuPage: MenuPage[]
  quickMenuPage: MenuPage[]
  financeMenuPage: MenuPage[]
}

/** An application to have an organisation certified. `state` 0 is under review, -1 returned. */
export interface OrgApply {
  orgApplyNo: string
  orgName: string
  state: number
  stateDesc: string
}

export interface OrganisationCalls {
  'org/query/getUserOrg': { ask: Nothing; data: UserOrg[] }
  'org-apply/getMyOrgApplyList': { ask: Nothing; data: OrgApply[] }
}
