import { mostOrganisations } from '@rules/organisation'
import { copy } from '../../files'
import { peersOf } from '../../im/conversations'
import { cutOff } from '../../im/events'
import { command } from '../../reach'
import { refuse } from '../../refuse'
import { accounts } from '../account/account'
import { realAuths } from '../account/real-auth'
import { asEmployee, findIdentity, personal, type Identity } from '../identity/identity'
import { notify } from '../identity/notice'
import { relationChanged } from '../identity/relation-change'
import {
  addEmployee,
  changeEmployee,
  employees,
  employeesOf,
  isMember,
  managersOf,
  noRights,
  type Employee,
} from '../organisation/employee'
import { organisations } from '../organisation/organisation'
import { leaveTeams } from '../organisation/team'

export const hasEnough = (userAccountNo: string) => employeesOf(userAccountNo).length >= mostOrganisations

/** Takes a person into an organisation, as whom they have proved to be. */
export function join(userAccountNo: string, orgCode: string) {
  if (isMember(userAccountNo, orgCode)) throw refuse('该用户已加入该组织')
  if (hasEnough(userAccountNo)) throw refuse('该用户加入的组织已达上限')
  const { nickName, userLogo, phone } = accounts.get(userAccountNo)!
  const employeeName = realAuths.get(userAccountNo)?.truename || nickName
  return addEmployee({
    userAccountNo,
    orgCode,
    employeeName,
    employeeLogo: copy(userLogo),
    mobilePhone: phone,
  })
}

/** Tells an organisation's managers that there are other applications than before. */
export function appliesChanged(orgCode: string) {
  for (const { userAccountNo } of managersOf(orgCode))
    command(userAccountNo, 'refreshOrgStructure', { orgCode })
}

/** Tells all who chat with somebody that it is possible no more, or again. */
function reachChanged(identity: Identity, imUserId: string) {
  for (const peer of peersOf(imUserId).map(findIdentity)) if (peer) relationChanged(identity, peer)
}

/** Suspends a member, who then may act for the organisation no more, or takes them back. */
export function setState(
  { orgEmployeeNo, userAccountNo, mainManager, state: before }: Readonly<Employee>,
  state: 1 | -2,
) {
  if (mainManager === 1) throw refuse('不能停职主管理员')
  if (state === before) return
  if (state === 1 && hasEnough(userAccountNo)) throw refuse('该员工加入的组织已达上限')
  const employee = changeEmployee(orgEmployeeNo, { state })
  if (state !== 1) cutOff(employee.imUserId)
  reachChanged(asEmployee(employee), employee.imUserId)
  const { orgName } = organisations.get(employee.orgCode)!
  notify(personal(accounts.get(userAccountNo)!), {
    title: state === 1 ? '您已复职' : '您已被停职',
    content: state === 1 ? `您又可以使用${orgName}的身份了。` : `您暂时不能使用${orgName}的身份。`,
  })
}

export function setSubManager({ orgEmployeeNo, mainManager }: Readonly<Employee>, subManager: 0 | 1) {
  if (mainManager === 1) throw refuse('主管理员拥有所有权限,无需设置')
  changeEmployee(orgEmployeeNo, { subManager })
}

/** Takes a person out of every organisation. What others have of them stays, without a name. */
export function leaveAll(userAccountNo: string) {
  for (const { orgEmployeeNo } of employees.filter({ userAccountNo })) {
    const employee = changeEmployee(orgEmployeeNo, {
      ...noRights,
      state: 0,
      employeeName: '已注销用户',
      employeeLogo: '',
      mobilePhone: '',
      email: '',
      outsideState: 0,
    })
    leaveTeams(orgEmployeeNo)
    cutOff(employee.imUserId)
    reachChanged(asEmployee(employee), employee.imUserId)
  }
  const account = accounts.get(userAccountNo)!
  reachChanged(personal(account), account.imUserId)
}
