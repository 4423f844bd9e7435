import type { IdentityType } from './account'
import type { ActionEvent } from './action'
import type { AsSeen, Flag, Nothing, PageAsk, PageData, Seen } from './calls'
import type { LetterGroup } from './contacts'
import type { ReceptionStaff } from './providers'

/** An employee as people outside the organisation see them. */
export interface BusinessCard {
  orgEmployeeNo: string
  orgCode: string
  orgName: string
  orgLogo: string
  professionName: string
  employeeName: string
  employeeLogo: string
  /** 1 male, 2 female. */
  sex: number
  /** 1 when outsiders see the outside name and job title. */
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
}

/** 1 on duty, -2 suspended, 0 has left. */
export type EmployeeState = 1 | -2 | 0

/** What an organisation keeps about a member. Its managers may change all of it, the member some. */
export interface MemberRecord {
  /** The staff number, of digits only. */
  employeeNo: string
  /** Empty for a member without a position. */
  orgPositionId: string
  /** 1 the job title follows the position, 2 it has been set for this member. */
  jobType: 1 | 2
  mobilePhone: string
  email: string
  state: EmployeeState
  /** Whether the member may bring the organisation new service providers, and customers. */
  addServiceProvider: Flag
  addCustomer: Flag
}

/** A member in a list. */
export interface MemberRow {
  orgEmployeeNo: string
  employeeName: string
  employeeLogo: string
  positionName: string
  state: EmployeeState
  mainManager: Flag
  subManager: Flag
}

export interface OrgEmployee extends MemberRow, MemberRecord, Seen {
  orgCode: string
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
}

/** What members read of themselves. */
export interface OwnArchive extends OrgEmployee {
  imUserId: string
  /** 1 male, 2 female. */
  sex: number
  birth: string
  idCardNo: string
}

/** Who a member is by their ID card; all empty until they have proved it. */
export interface EmployeeAuthInfo {
  truename: string
  idCardNo: string
  sex: number
  birth: string
  nation: string
}

/** A job post. */
export interface OrgPosition {
  orgPositionId: string
  positionName: string
}

/** The members of an organisation by their positions, which come in its own order. */
export interface OrgStructure {
  empCnt: number
  noPostionEmp: MemberRow[]
  orgPosList: (OrgPosition & { orgEmployeeList: MemberRow[] })[]
}

/** A department. */
export interface OrgTeam {
  orgTeamId: string
  teamName: string
}

export interface TeamMember {
  /** The membership. */
  orgTeamEmployeeId: string
  orgEmployeeNo: string
  employeeName: string
  employeeLogo: string
  jobName: string
  /** 1 for who manages the department. */
  managerLevel: Flag
  /** The one who asks. */
  myself: boolean
  state: EmployeeState
}

export interface OrgTeamEmployee {
  teamName: string
  teamEmployeeList: TeamMember[]
  myEmployeeNo: string
  /** Whether the one who asks may add and remove members. */
  purview: boolean
}

/** Someone who could join a department. */
export interface TeamCandidate {
  orgEmployeeNo: string
  employeeName: string
  employeeLogo: string
  jobName: string
  checked: boolean
  disabled: boolean
}

/** An organisation as anybody sees it. */
export interface PublicOrganisation {
  orgCode: string
  orgName: string
  orgShortName: string
  orgLogo: string
  orgDesc: string
  /** The region as one text. */
  mergerName: string
  professionName: string
  orglicenseCode: string
  shopCode: string
  mainManagerEmpNo: string
}

/** An organisation's own page, as one identity sees it. */
export interface OrgInfo {
  orgInfo: PublicOrganisation
  /** The visitor may ask it to become a service provider. */
  showAdd: boolean
  /** The visitor may ask to work there. */
  showJoin: boolean
  /** The visitor has asked, and waits for an answer. */
  hasAsked: boolean
  /** It opens accounts, also for the visitor. */
  openAccountApply: boolean
  orgReceptions: OrgReception[]
}

/** Somebody at the front desk, with the visitor's own name for them. */
export interface OrgReception extends ReceptionStaff {
  noteName: string
}

/** A code to draw, with the organisation that it stands for. */
export interface OrgQrcode {
  orgInfo: { orgName: string; orgLogo: string; fullAreaName: string }
  qrcodeJson: string
}

/** A person's request to join. `state` 0 is pending, 1 passed, -1 ignored. */
export interface EmployeeApply {
  employeeApplyId: string
  userAccountNo: string
  nickName: string
  userLogo: string
  createTime: string
  /** Empty while it is pending. */
  handleTime: string
  state: 0 | 1 | -1
}

/** An organisation's request to join it, as the invited person sees it. `applyState` 0 is pending, 1 agreed, -1 refused. */
export interface Invitation {
  orgInfo: PublicOrganisation
  isExpiry: boolean
  applyState: 0 | 1 | -1
}

/** A person whom a manager has looked up. */
export interface PersonToInvite {
  /** Missing when nobody has the number. */
  userInfo?: { userAccountNo: string; userName: string; nickName: string; userLogo: string }
  isJoinOrg: boolean
  /** The person may join no further organisation. */
  joinMax: boolean
}

/** Someone of the phone's address book who has an account. */
export interface MobileMember {
  name: string
  mobilePhone: string
  userLogo: string
  userCode: string
  /** True for who is a member already. */
  isFriend: boolean
}

/** One business of the organisation as one member has it. */
export interface EmployeeBusiness {
  orgBusiness: { businessType: number; businessName: string }
  /** Empty for who does not work in it. */
  orgBizEmployeeId: string
  businessManager: boolean
  employeeBizName: string
  actionEvent: ActionEvent
}

interface Member {
  orgEmployeeNo: string
}
interface InBusiness extends Member {
  bizType: number | string
}
interface Application {
  applyId: string
}
interface Team {
  orgTeamId: string
}
interface InTeam {
  orgTeamEmployeeId: string
}

/** "normal" keeps the logo, "add" takes the picture in the field "empLogo". */
interface Logo {
  logoType: 'normal' | 'add'
  logoPath: string
}

export interface MembersCalls {
  'mgr/org/org-employee/pageOrgEmployee': { ask: PageAsk; data: PageData<MemberRow> }
  'mgr/org/org-employee/listOrgEmployee': { ask: Nothing; data: MemberRow[] }
  /** JSON with the optional fields `keywords`, `state` and `bizType`. */
  'mgr/org/org-employee/queryOrgEmployee': { ask: { queryJson: string }; data: MemberRow[] }
  'mgr/org/org-employee/getEmployeeAuthInfo': { ask: Member; data: EmployeeAuthInfo }
  /** The state stays: it has a call of its own. */
  'mgr/org/org-employee/updateEmployeeInfo': {
    ask: Member &
      Logo &
      AsSeen &
      Pick<
        OrgEmployee,
        | 'employeeName'
        | 'employeeNo'
        | 'orgPositionId'
        | 'mobilePhone'
        | 'email'
        | 'state'
        | 'outsideEmployeeName'
        | 'outsideJobName'
        | 'addServiceProvider'
        | 'addCustomer'
      >
    data: null
  }
  'mgr/org/org-employee/updateEmployeeState': { ask: Member & { state: 1 | -2 }; data: null }
  'mgr/org/permission/setOrgSubManager': { ask: Member; data: null }
  'mgr/org/permission/cancleOrgSubManager': { ask: Member; data: null }
  'emp/info/getBaseOrgEmployee': { ask: Member; data: OrgEmployee }
  'emp/info/countEmployee': { ask: Nothing; data: number }
  'emp/info/getMyArchive': { ask: Nothing; data: OwnArchive }
  'emp/info/getMyEmployeeInfo': { ask: Nothing; data: OrgEmployee }
  'emp/info/updateMyEmpInfo': {
    ask: Logo & AsSeen & Pick<OrgEmployee, 'employeeName' | 'mobilePhone' | 'email'>
    data: null
  }
  'emp/contacts/queryOrgEmployee': { ask: Nothing; data: MemberRow[] }
  'org-employee/getOutsideEmployeeInfo': { ask: Member; data: BusinessCard }

  'mgr/org/org-employee/listApply': { ask: Nothing; data: EmployeeApply[] }
  /** How many people wait to join the organisation. */
  'mgr/org/org-employee/getJionOrgApplyCnt': { ask: Nothing; data: number }
  'mgr/org/org-employee/agreeApply': { ask: Application; data: null }
  'mgr/org/org-employee/refuseApply': { ask: Application; data: null }
  'mgr/org/org-employee/deleteApply': { ask: Application; data: null }
  /** The code that people scan to ask for being taken in. */
  'mgr/org/org-employee/getOrgApplyQrcode': { ask: Nothing; data: OrgQrcode }
  /** `mobileContacts` is a list of `PhoneBookEntry` as JSON, encoded as an address is. */
  'emp/info/listMobileContacts': { ask: { mobileContacts: string }; data: LetterGroup<MobileMember>[] }
  /** Refuses a code that no organisation has. */
  'employee-apply/checkOrgCode': { ask: { orgCode: string }; data: null }
  'employee-apply/joinOrg': {
    ask: { orgCode: string; inviteEmpNo?: string; applyType?: string }
    data: null
  }
  /** By public account number or phone number. */
  'employee-apply/searchNewEmployee': { ask: { orgCode: string; keywords: string }; data: PersonToInvite }
  'employee-apply/inviteNewEmployee': { ask: { userAccountNo: string }; data: null }
  'employee-apply/getApplyDetail': { ask: Application; data: Invitation }
  'employee-apply/refuseInvite': { ask: Application; data: null }
  'employee-apply/agreeInvite': { ask: Application; data: null }

  'mgr/org/org-employee/listEmpBiz': { ask: Member; data: EmployeeBusiness[] }
  'mgr/org/org-employee/addEmpBiz': { ask: InBusiness; data: null }
  'mgr/org/org-employee/cancelEmpBiz': { ask: InBusiness; data: null }
  'mgr/org/org-employee/setBizManager': { ask: InBusiness; data: null }
  'mgr/org/org-employee/cancelBizManager': { ask: InBusiness; data: null }

  'mgr/org/org-employee/getOrgStructure': { ask: Nothing; data: OrgStructure }
  'mgr/org/org-position/addOrgPosition': { ask: { positionName: string }; data: null }
  'mgr/org/org-position/updateOrgPosName': { ask: { orgPosId: string; posName: string }; data: null }
  'mgr/org/org-position/deleteOrgPos': { ask: { orgPosId: string }; data: null }
  /** `empOrgPosId` is the member's own, empty for none. */
  'mgr/org/org-position/queryOrgPosWithEmp': {
    ask: Member
    data: { orgPosList: OrgPosition[]; empOrgPosId: string }
  }
  'mgr/org/org-position/updateEmpOrgPos': { ask: Member & { orgPosId: string }; data: null }
  'mgr/org/org-position/deleteEmpOrgPos': { ask: Member; data: null }
  'mgr/org/org-position/moveUpOrgPos': { ask: { orgPositionId: string }; data: null }
  'mgr/org/org-position/moveDownOrgPos': { ask: { orgPositionId: string }; data: null }

  'mgr/org/org-team/getOrgTeams': { ask: Nothing; data: (OrgTeam & { teamEmployeeNum: number })[] }
  'mgr/org/org-team/addOrgTeam': { ask: { teamName: string }; data: null }
  'mgr/org/org-team/editTeamName': { ask: Team & { teamName: string }; data: null }
  'mgr/org/org-team/deleteTeam': { ask: Team; data: null }
  'mgr/org/org-team/setManager': { ask: InTeam; data: null }
  'mgr/org/org-team/cancelManager': { ask: InTeam; data: null }
  'mgr/org/org-team-employee/listOrgEmployeeOutOfTeam': { ask: Team; data: TeamCandidate[] }
  'mgr/org/org-team-employee/addTeamMember': { ask: Team & { orgEmployeeCodes: string[] }; data: null }
  'mgr/org/org-team-employee/deleteTeamMember': { ask: InTeam; data: null }
  'emp/team/getOrgTeam': { ask: Team; data: OrgTeam }
  'emp/team/listOrgTeamEmployee': { ask: Team; data: OrgTeamEmployee }
  /** The departments of the one who asks. */
  'emp/team/listMyTeams': { ask: Nothing; data: (OrgTeam & { employeeNum: number })[] }

  'org/getOrgInfo': { ask: { orgCode: string; myIdentyType?: IdentityType }; data: OrgInfo }
  'org/getOrgReception': {
    ask: { orgCode: string; myIdentyType: IdentityType }
    data: { orgInfo: PublicOrganisation; orgEmployeeList: OrgReception[] }
  }
  'org/getOrgQrcode': { ask: { orgCode: string }; data: OrgQrcode }
  'org/query/getOrgByCode': { ask: { orgCode: string }; data: PublicOrganisation }
}
