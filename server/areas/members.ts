import type { MembersCalls, MemberRow } from '@contract/members'
import { employeeFault } from '@rules/employee'
import { pick } from '@rules/pick'
import { passes } from '@rules/search'
import type { Call, Handlers } from '../call'
import { keepPicture } from '../files'
import { pageOf } from '../page'
import { noteReader } from '../readers'
import { findAccount } from '../records/account/account'
import { findInPhoneBook } from '../records/account/phone-book'
import { qrcodeText } from '../records/account/qrcode'
import { authInfoOf } from '../records/account/real-auth'
import {
  answerApply,
  answerInvitation,
  applyOf,
  appliesOf,
  askToJoin,
  countPending,
  invitationOf,
  invite,
  isExpired,
  removeApply,
} from '../records/applying/employee-apply'
import { hasEnough, setSubManager } from '../records/applying/membership'
import { appearanceChanged } from '../records/contacts/friend'
import { setState } from '../records/contacts/leaving'
import { asEmployee } from '../records/identity/identity'
import { businessCard } from '../records/identity/user-info'
import {
  changeEmployee,
  employees,
  findEmployee,
  infoOf,
  isManager,
  isMember,
  memberAsSeen,
  memberOf,
  membersChanged,
  membersOf,
  rowOf,
  setPosition,
  type Employee,
} from '../records/organisation/employee'
import {
  businessesOf,
  joinBusiness,
  leaveBusiness,
  openBusiness,
  setBusinessManager,
  worksIn,
} from '../records/organisation/employee-business'
import {
  addPosition,
  movePosition,
  positionOf,
  positionsOf,
  removePosition,
  renamePosition,
} from '../records/organisation/position'
import { publicOrganisation } from '../records/organisation/public-organisation'
import {
  addTeam,
  addToTeam,
  countTeam,
  leaveTeam,
  membershipOf,
  membersOfTeam,
  ownTeam,
  removeTeam,
  renameTeam,
  runsTeam,
  setTeamManager,
  teamOf,
  teamsOf,
  teamsOfEmployee,
} from '../records/organisation/team'
import { orgInfoFor, receptionFor } from '../records/relation/public-page'
import { tellShop } from '../records/trade/shop'
import { noRight, refuse } from '../refuse'
import { lengthOf, parsed } from '../texts'

/** The member whom a call is about. */
const asked = ({ employee, ask }: Pick<Call<{ orgEmployeeNo: string }>, 'employee' | 'ask'>) =>
  memberOf(employee.orgCode, ask.orgEmployeeNo)

interface Query {
  keywords?: unknown
  state?: unknown
  bizType?: unknown
}

function queryIn(queryJson: string): Query {
  const query = parsed(queryJson)
  if (!query) throw refuse('筛选条件有误')
  return query
}

function findMembers(orgCode: string, { keywords, state, bizType }: Query): MemberRow[] {
  return membersOf(orgCode)
    .filter((employee) => passes(employee.employeeName, String(keywords ?? '')))
    .filter((employee) => state == null || employee.state === state)
    .filter((employee) => bizType == null || worksIn(employee, Number(bizType)))
    .map(rowOf)
}

type Person = Parameters<typeof employeeFault>[0]

function checkPerson(person: Person) {
  const fault = employeeFault(person)
  if (fault) throw refuse(fault)
  const { employeeName, employeeNo = '', mobilePhone, email } = person
  if ([employeeName, employeeNo, email].some((text) => lengthOf(text) > 20) || mobilePhone.length > 11)
    throw refuse('填写的内容过长')
}

/** The logo that a form brings, or the one that stays. */
const logoOf = (
  { employeeLogo }: Readonly<Employee>,
  { ask, files }: Call<{ logoType: 'normal' | 'add' }>,
) => (ask.logoType === 'normal' ? employeeLogo : keepPicture(files, 'empLogo', employeeLogo))

function qrcodeOf(orgCode: string, qrcodeJson: string) {
  const { orgName, orgLogo, mergerName } = publicOrganisation(orgCode)
  return { orgInfo: { orgName, orgLogo, fullAreaName: mergerName }, qrcodeJson }
}

export const members: Handlers<MembersCalls> = {
  'mgr/org/org-employee/pageOrgEmployee'({ employee, ask }) {
    const all = membersOf(employee.orgCode)
    return pageOf(
      ask,
      () => all.length,
      (limit, skip) => all.slice(skip, skip + limit).map(rowOf),
    )
  },
  'mgr/org/org-employee/listOrgEmployee': ({ employee }) => findMembers(employee.orgCode, {}),
  'mgr/org/org-employee/queryOrgEmployee': ({ employee, ask }) =>
    findMembers(employee.orgCode, queryIn(ask.queryJson)),
  'mgr/org/org-employee/getEmployeeAuthInfo': (call) => authInfoOf(asked(call).userAccountNo),
  'mgr/org/org-employee/updateEmployeeInfo'(call) {
    const member = memberAsSeen(asked(call), call.ask)
    const { orgPositionId, outsideEmployeeName, outsideJobName } = call.ask
    checkPerson(call.ask)
    if (orgPositionId) positionOf(member.orgCode, orgPositionId)
    if ([outsideEmployeeName, outsideJobName].some((text) => lengthOf(text) > 20))
      throw refuse('填写的内容过长')
    const changed = changeEmployee(member.orgEmployeeNo, {
      ...pick(call.ask, 'employeeNo', 'mobilePhone', 'email', 'outsideEmployeeName', 'outsideJobName'),
      ...pick(call.ask, 'addServiceProvider', 'addCustomer'),
      employeeName: call.ask.employeeName.trim(),
      employeeLogo: logoOf(member, call),
      // People outside read these from the moment on that there is a name for them.
      outsideState: outsideEmployeeName.trim() ? 1 : 0,
    })
    if (orgPositionId !== member.orgPositionId) setPosition(changed, orgPositionId)
    appearanceChanged(asEmployee(changed))
  },
  'mgr/org/org-employee/updateEmployeeState'(call) {
    const employee = asked(call)
    setState(employee, call.ask.state)
    // Buyers ask others now.
    tellShop(employee.orgCode)
  },
  'mgr/org/permission/setOrgSubManager'(call) {
    setSubManager(asked(call), 1)
  },
  'mgr/org/permission/cancleOrgSubManager'(call) {
    setSubManager(asked(call), 0)
  },

  'emp/info/getBaseOrgEmployee': (call) => infoOf(asked(call)),
  'emp/info/countEmployee': ({ employee }) => membersOf(employee.orgCode).length,
  'emp/info/getMyEmployeeInfo': ({ employee }) => infoOf(employee),
  'emp/info/getMyArchive'({ employee, caller }) {
    const { sex, birth, idCardNo } = authInfoOf(caller.userAccountNo)
    return { ...infoOf(employee), imUserId: employee.imUserId, sex, birth, idCardNo }
  },
  'emp/info/updateMyEmpInfo'(call) {
    const member = memberAsSeen(call.employee, call.ask)
    checkPerson(call.ask)
    changeEmployee(member.orgEmployeeNo, {
      ...pick(call.ask, 'mobilePhone', 'email'),
      employeeName: call.ask.employeeName.trim(),
      employeeLogo: logoOf(member, call),
    })
    appearanceChanged(asEmployee(member))
  },
  'emp/contacts/queryOrgEmployee': ({ employee }) => findMembers(employee.orgCode, { state: 1 }),
  'org-employee/getOutsideEmployeeInfo'({ ask, caller }) {
    const card = businessCard(ask.orgEmployeeNo)
    noteReader(caller.userAccountNo, 'contact', ask.orgEmployeeNo)
    return card
  },

  'mgr/org/org-employee/listApply': ({ employee }) => appliesOf(employee.orgCode),
  'mgr/org/org-employee/getJionOrgApplyCnt': ({ employee }) => countPending(employee.orgCode),
  'mgr/org/org-employee/agreeApply'({ employee, ask }) {
    answerApply(applyOf(employee.orgCode, ask.applyId), true)
  },
  'mgr/org/org-employee/refuseApply'({ employee, ask }) {
    answerApply(applyOf(employee.orgCode, ask.applyId), false)
  },
  'mgr/org/org-employee/deleteApply'({ employee, ask }) {
    removeApply(applyOf(employee.orgCode, ask.applyId))
  },
  'mgr/org/org-employee/getOrgApplyQrcode'({ employee: { orgCode, orgEmployeeNo }, origin }) {
    const target = { kind: 'join' as const, orgCode, inviteEmpNo: orgEmployeeNo, applyType: 1 }
    return qrcodeOf(orgCode, qrcodeText(origin, target))
  },
  'emp/info/listMobileContacts': ({ ask, caller, employee }) =>
    findInPhoneBook(ask.mobileContacts, caller, ({ userAccountNo }) => ({
      isFriend: isMember(userAccountNo, employee.orgCode),
    })).map(({ letter, list }) => ({
      letter,
      list: list.map(({ phone: mobilePhone, ...person }) => ({ ...person, mobilePhone })),
    })),

  'employee-apply/checkOrgCode'({ ask }) {
    publicOrganisation(ask.orgCode)
  },
  'employee-apply/joinOrg'({ ask: { orgCode, ...how }, caller }) {
    if (caller.realAuth !== 1) throw refuse('请先完成实名认证')
    askToJoin(caller.userAccountNo, orgCode, how)
  },
  'employee-apply/searchNewEmployee'({ ask: { orgCode, keywords }, caller }) {
    const employee = findEmployee(caller.userAccountNo, orgCode)
    if (!employee || !isManager(employee)) throw noRight()
    const account = findAccount(keywords)
    if (!account) return { isJoinOrg: false, joinMax: false }
    return {
      userInfo: pick(account, 'userAccountNo', 'userName', 'nickName', 'userLogo'),
      isJoinOrg: isMember(account.userAccountNo, orgCode),
      joinMax: hasEnough(account.userAccountNo),
    }
  },
  'employee-apply/inviteNewEmployee'({ ask, employee }) {
    invite(employee, ask.userAccountNo)
  },
  'employee-apply/getApplyDetail'({ ask, caller }) {
    const invitation = invitationOf(caller.userAccountNo, ask.applyId)
    return {
      orgInfo: publicOrganisation(invitation.orgCode),
      isExpiry: isExpired(invitation),
      applyState: invitation.state,
    }
  },
  'employee-apply/refuseInvite'({ ask, caller }) {
    answerInvitation(invitationOf(caller.userAccountNo, ask.applyId), false)
  },
  'employee-apply/agreeInvite'({ ask, caller }) {
    answerInvitation(invitationOf(caller.userAccountNo, ask.applyId), true)
  },

  'mgr/org/org-employee/listEmpBiz': (call) => businessesOf(asked(call)),
  'mgr/org/org-employee/addEmpBiz'(call) {
    joinBusiness(asked(call), openBusiness(call.employee, call.ask.bizType))
  },
  'mgr/org/org-employee/cancelEmpBiz'(call) {
    leaveBusiness(asked(call), openBusiness(call.employee, call.ask.bizType))
  },
  'mgr/org/org-employee/setBizManager'(call) {
    setBusinessManager(asked(call), openBusiness(call.employee, call.ask.bizType), true)
  },
  'mgr/org/org-employee/cancelBizManager'(call) {
    setBusinessManager(asked(call), openBusiness(call.employee, call.ask.bizType), false)
  },

  'mgr/org/org-employee/getOrgStructure'({ employee }) {
    const all = membersOf(employee.orgCode)
    const holders = (orgPositionId: string) =>
      all.filter((member) => member.orgPositionId === orgPositionId).map(rowOf)
    return {
      empCnt: all.length,
      noPostionEmp: holders(''),
      orgPosList: positionsOf(employee.orgCode).map((position) => ({
        ...pick(position, 'orgPositionId', 'positionName'),
        orgEmployeeList: holders(position.orgPositionId),
      })),
    }
  },
  'mgr/org/org-position/addOrgPosition'({ employee, ask }) {
    addPosition(employee.orgCode, ask.positionName)
    membersChanged(employee.orgCode)
  },
  'mgr/org/org-position/updateOrgPosName'({ employee: { orgCode }, ask }) {
    const { orgPositionId } = renamePosition(positionOf(orgCode, ask.orgPosId), ask.posName)
    for (const holder of employees.filter({ orgCode, orgPositionId })) setPosition(holder, orgPositionId)
    membersChanged(orgCode)
  },
  'mgr/org/org-position/deleteOrgPos'({ employee: { orgCode }, ask }) {
    const position = positionOf(orgCode, ask.orgPosId)
    removePosition(position)
    for (const holder of employees.filter({ orgCode, orgPositionId: position.orgPositionId }))
      setPosition(holder, '')
    membersChanged(orgCode)
  },
  'mgr/org/org-position/queryOrgPosWithEmp': (call) => ({
    orgPosList: positionsOf(call.employee.orgCode).map((position) =>
      pick(position, 'orgPositionId', 'positionName'),
    ),
    empOrgPosId: asked(call).orgPositionId,
  }),
  'mgr/org/org-position/updateEmpOrgPos'(call) {
    setPosition(asked(call), positionOf(call.employee.orgCode, call.ask.orgPosId).orgPositionId)
  },
  'mgr/org/org-position/deleteEmpOrgPos'(call) {
    setPosition(asked(call), '')
  },
  'mgr/org/org-position/moveUpOrgPos'({ employee, ask }) {
    movePosition(positionOf(employee.orgCode, ask.orgPositionId), -1)
    membersChanged(employee.orgCode)
  },
  'mgr/org/org-position/moveDownOrgPos'({ employee, ask }) {
    movePosition(positionOf(employee.orgCode, ask.orgPositionId), 1)
    membersChanged(employee.orgCode)
  },

  'mgr/org/org-team/getOrgTeams': ({ employee }) =>
    teamsOf(employee.orgCode).map((team) => ({
      ...pick(team, 'orgTeamId', 'teamName'),
      teamEmployeeNum: countTeam(team.orgTeamId),
    })),
  'mgr/org/org-team/addOrgTeam'({ employee, ask }) {
    addTeam(employee.orgCode, ask.teamName)
  },
  'mgr/org/org-team/editTeamName'({ employee, ask }) {
    renameTeam(teamOf(employee.orgCode, ask.orgTeamId), ask.teamName)
  },
  'mgr/org/org-team/deleteTeam'({ employee, ask }) {
    removeTeam(teamOf(employee.orgCode, ask.orgTeamId))
  },
  'mgr/org/org-team/setManager'({ employee, ask }) {
    setTeamManager(membershipOf(employee.orgCode, ask.orgTeamEmployeeId), 1)
  },
  'mgr/org/org-team/cancelManager'({ employee, ask }) {
    setTeamManager(membershipOf(employee.orgCode, ask.orgTeamEmployeeId), 0)
  },
  'mgr/org/org-team-employee/listOrgEmployeeOutOfTeam'({ employee, ask }) {
    const { orgCode, orgTeamId } = teamOf(employee.orgCode, ask.orgTeamId)
    const inTeam = new Set(membersOfTeam(orgTeamId, employee).map((member) => member.orgEmployeeNo))
    return membersOf(orgCode)
      .filter(({ orgEmployeeNo }) => !inTeam.has(orgEmployeeNo))
      .map((member) => ({
        ...pick(member, 'orgEmployeeNo', 'employeeName', 'employeeLogo', 'jobName'),
        checked: false,
        disabled: member.state !== 1,
      }))
  },
  'mgr/org/org-team-employee/addTeamMember'({ employee, ask }) {
    addToTeam(teamOf(employee.orgCode, ask.orgTeamId), ask.orgEmployeeCodes)
  },
  'mgr/org/org-team-employee/deleteTeamMember'({ employee, ask }) {
    leaveTeam(membershipOf(employee.orgCode, ask.orgTeamEmployeeId))
  },
  'emp/team/getOrgTeam': ({ employee, ask }) =>
    pick(ownTeam(employee, ask.orgTeamId), 'orgTeamId', 'teamName'),
  'emp/team/listOrgTeamEmployee'({ employee, ask }) {
    const { orgTeamId, teamName } = ownTeam(employee, ask.orgTeamId)
    return {
      teamName,
      teamEmployeeList: membersOfTeam(orgTeamId, employee),
      myEmployeeNo: employee.orgEmployeeNo,
      purview: runsTeam(employee, orgTeamId),
    }
  },
  'emp/team/listMyTeams': ({ employee }) =>
    teamsOfEmployee(employee.orgEmployeeNo).map((team) => ({
      ...pick(team, 'orgTeamId', 'teamName'),
      employeeNum: countTeam(team.orgTeamId),
    })),

  'org/getOrgInfo'({ ask: { orgCode }, identity, caller }) {
    const info = orgInfoFor(identity, orgCode)
    noteReader(caller.userAccountNo, 'organisation', orgCode)
    return info
  },
  'org/getOrgReception'({ ask: { orgCode }, identity, caller }) {
    const orgInfo = publicOrganisation(orgCode)
    noteReader(caller.userAccountNo, 'organisation', orgCode)
    return { orgInfo, orgEmployeeList: receptionFor(identity, orgCode) }
  },
  'org/getOrgQrcode': ({ ask: { orgCode }, origin }) =>
    qrcodeOf(orgCode, qrcodeText(origin, { kind: 'organisation', orgCode })),
  'org/query/getOrgByCode': ({ ask }) => publicOrganisation(ask.orgCode),
}
