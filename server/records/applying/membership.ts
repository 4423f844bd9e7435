import { mostOrganisations } from '@rules/organisation'
import { copy } from '../../files'
import { command } from '../../reach'
import { refuse } from '../../refuse'
import { accounts } from '../account/account'
import { realAuths } from '../account/real-auth'
import { asEmployee } from '../identity/identity'
import { colleaguesChanged } from '../identity/relation-change'
import {
  addEmployee,
  changeEmployee,
  checkWorking,
  employeesOf,
  isMember,
  managersOf,
  type Employee,
} from '../organisation/employee'
import { staffShownAnew } from '../organisation/team'

export const hasEnough = (userAccountNo: string) => employeesOf(userAccountNo).length >= mostOrganisations

/** Takes a person into an organisation, by their verified name. */
export function join(userAccountNo: string, orgCode: string) {
  if (isMember(userAccountNo, orgCode)) throw refuse('该用户已加入该组织')
  if (hasEnough(userAccountNo)) throw refuse('该用户加入的组织已达上限')
  const { nickName, userLogo, phone } = accounts.get(userAccountNo)!
  const employeeName = realAuths.get(userAccountNo)?.truename || nickName
  const employee = addEmployee({
    userAccountNo,
    orgCode,
    employeeName,
    employeeLogo: copy(userLogo),
    mobilePhone: phone,
  })
  colleaguesChanged(asEmployee(employee))
}

/** Tells an organisation's managers that there are other applications than before. */
export function appliesChanged(orgCode: string) {
  for (const { userAccountNo } of managersOf(orgCode))
    command(userAccountNo, 'refreshOrgStructure', { orgCode })
}

export function setSubManager(employee: Readonly<Employee>, subManager: 0 | 1) {
  if (employee.mainManager === 1) throw refuse('主管理员拥有所有权限,无需设置')
  if (subManager) checkWorking(employee)
  staffShownAnew(changeEmployee(employee.orgEmployeeNo, { subManager }))
}
