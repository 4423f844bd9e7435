import type { BusinessCount, MenuPage } from './action'

type Flag = 0 | 1

/** One organisation in which the signed-in person is an employee. */
export interface UserOrg {
  orgCode: string
  orgName: string
  orgShortName: string
  orgLogo: string
  orgTypeId: string
  /** The code of this employee identity. */
  orgEmployeeNo: string
  employeeName: string
  employeeLogo: string
  jobName: string
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
  imUserId: string
  shopCode: string
  mainManager: Flag
  subManager: Flag
  shopManager: Flag
  supplyManager: Flag
  purchaseManager: Flag
  stockManager: Flag
  quickManager: Flag
  permissionIdList: string[]
  orgBusinessCountList: BusinessCount[]
  accountNoReadSignName: string
  orgAppMenuPage: OrgMenus
  quickOpen: Flag
  showActivity: Flag
  activityImgUrl: string
  /** A length as styles have it. */
  activityImgHeight: string
  activityLinkUrl: string
  showQuickPlan: Flag
  /** 1 once the organisation has joined the promotion plan. */
  quickPopularizePlan: Flag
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
  'org/query/getUserOrg': { ask: Record<never, never>; data: UserOrg[] }
  'org-apply/getMyOrgApplyList': { ask: Record<never, never>; data: OrgApply[] }
}
