import type { UserInfo } from '@contract/contacts'
import type { BusinessCard } from '@contract/members'
import { staffName } from '@rules/names'
import { pick } from '@rules/pick'
import { refuse } from '../../refuse'
import { accounts } from '../account/account'
import { employees, type Employee } from '../organisation/employee'
import { organisations } from '../organisation/organisation'
import type { Identity } from './identity'

const outsideOf = ({ outsideState, outsideEmployeeName, outsideJobName }: Readonly<Employee>) =>
  outsideState === 1
    ? { outsideState, outsideEmployeeName, outsideJobName }
    : { outsideState, outsideEmployeeName: '', outsideJobName: '' }

/** An employee as people outside the organisation see them. */
export function businessCard(orgEmployeeNo: string): BusinessCard {
  const employee = employees.get(orgEmployeeNo)
  if (!employee) throw refuse('该员工不存在')
  return {
    ...pick(employee, 'orgEmployeeNo', 'employeeLogo'),
    employeeName: staffName(employee),
    ...pick(organisations.get(employee.orgCode)!, 'orgCode', 'orgName', 'orgLogo', 'professionName'),
    sex: accounts.get(employee.userAccountNo)!.sex,
    ...outsideOf(employee),
  }
}

/** Someone else's profile. */
export function userInfoOf({ identyType, identyCode }: Identity): UserInfo {
  if (identyType === 2) {
    const card = businessCard(identyCode)
    const { orgDesc, mergerName } = organisations.get(card.orgCode)!
    return { ...card, orgDesc, mergerName, imUserId: employees.get(identyCode)!.imUserId }
  }
  const account = accounts.get(identyCode)!
  return {
    ...pick(account, 'imUserId', 'userAccountNo', 'userName', 'nickName', 'userLogo', 'userSign'),
    ...pick(account, 'sex', 'realAuth'),
    mergerName: account.fullAreaName,
  }
}
