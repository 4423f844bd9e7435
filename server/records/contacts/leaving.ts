import { withQuery } from '@rules/addresses'
import { discard } from '../../files'
import { cutOff } from '../../im/events'
import { refuse } from '../../refuse'
import { accounts } from '../account/account'
import { hasEnough } from '../applying/membership'
import { asEmployee, personal } from '../identity/identity'
import { notify } from '../identity/notice'
import { changeEmployee, employees, mainManagerOf, noRights, type Employee } from '../organisation/employee'
import { organisations } from '../organisation/organisation'
import { leaveTeams } from '../organisation/team'
import { services } from './customer'
import { appearanceChanged } from './friend'
import { passOnApplies } from './friends-apply'
import { passOn } from './service-wish'

/** Hands on to the main manager what others have asked of an employee who is gone. */
function handOver(employee: Readonly<Employee>, how: string) {
  const { orgCode, orgEmployeeNo, employeeName } = employee
  const [from, to] = [asEmployee(employee), asEmployee(mainManagerOf(orgCode))]
  passOn(from, to)
  passOnApplies(from, to)
  const customers = services.count({ orgCode, manager: orgEmployeeNo })
  if (customers)
    notify(to, {
      title: '请重新分配客户经理',
      content: `${employeeName}${how}，原来负责的${customers}位客户现在没有客户经理。`,
      page: withQuery('/pages/mgr/org/customer-manage/customer-manage', { orgCode }),
    })
}

/** Suspends a member, who can't act for the organisation until they are taken back. */
export function setState(
  { orgEmployeeNo, userAccountNo, mainManager, state: before }: Readonly<Employee>,
  state: 1 | -2,
) {
  if (mainManager === 1) throw refuse('不能停职主管理员')
  if (state === before) return
  if (state === 1 && hasEnough(userAccountNo)) throw refuse('该员工加入的组织已达上限')
  const employee = changeEmployee(orgEmployeeNo, { state })
  if (state !== 1) {
    cutOff(employee.imUserId)
    handOver(employee, '已停职')
  }
  appearanceChanged(asEmployee(employee))
  const { orgName } = organisations.get(employee.orgCode)!
  notify(personal(accounts.get(userAccountNo)!), {
    title: state === 1 ? '您已复职' : '您已被停职',
    content: state === 1 ? `您又可以使用${orgName}的身份了。` : `您暂时不能使用${orgName}的身份。`,
  })
}

/** Takes a person out of every organisation. What others have of them stays, without a name. */
export function leaveAll(userAccountNo: string) {
  for (const before of employees.filter({ userAccountNo })) {
    const { orgEmployeeNo, employeeLogo } = before
    discard(employeeLogo)
    const employee = changeEmployee(orgEmployeeNo, {
      ...noRights,
      state: 0,
      employeeName: '已注销用户',
      employeeLogo: '',
      mobilePhone: '',
      email: '',
      outsideState: 0,
      outsideEmployeeName: '',
      outsideJobName: '',
    })
    leaveTeams(orgEmployeeNo)
    cutOff(employee.imUserId)
    handOver(before, '已注销账号')
    appearanceChanged(asEmployee(employee))
  }
  appearanceChanged(personal(accounts.get(userAccountNo)!))
}
