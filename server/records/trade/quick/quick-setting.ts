import type { Flag } from '@contract/calls'
import { collection } from '../../../database'
import { tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import { employees, mainManagerOf, type Employee } from '../../organisation/employee'
import { staffWith } from '../../organisation/employee-business'
import { business, isOpen, organisations } from '../../organisation/organisation'

/** How an organisation runs its quick trade. */
interface QuickSetting {
  orgCode: string
  /** The branch of trade that was chosen when it was opened. */
  professionId: string
  /** The employee whom buyers may ask; empty for the one who runs the organisation. */
  serviceEmpNo: string
  /** Whether buyers may pay through the platform, and to the organisation's own account. */
  allowOnlinePay: Flag
  allowOrgPay: Flag
}

const quickSettings = collection<QuickSetting>('quickSetting', 'orgCode')

export const quickSettingOf = (orgCode: string): Readonly<QuickSetting> =>
  quickSettings.get(orgCode) ?? {
    orgCode,
    professionId: organisations.get(orgCode)!.professionId,
    serviceEmpNo: '',
    allowOnlinePay: 1,
    allowOrgPay: 1,
  }

export function changeQuickSetting(orgCode: string, fields: Partial<QuickSetting>) {
  quickSettings.add({ ...quickSettingOf(orgCode), ...fields })
  tellChange('organisation', orgCode, staffWith(orgCode, business.quick))
}

/** Whom everybody may ask about what the organisation sells in chats. */
export function quickContactOf(orgCode: string) {
  const chosen = employees.get(quickSettingOf(orgCode).serviceEmpNo)
  return chosen?.state === 1 ? chosen : mainManagerOf(orgCode)
}

export const isQuickContact = ({ orgCode, orgEmployeeNo }: Readonly<Employee>) =>
  quickSettings.get(orgCode)?.serviceEmpNo === orgEmployeeNo

/** Refuses an organisation that does not sell in chats, or not any more. */
export function checkSells(orgCode: string) {
  const organisation = organisations.get(orgCode)
  if (!organisation || !isOpen(organisation, business.quick)) throw refuse('该商家未开通商品交易')
}

/** An employee who deals with the other side, or whoever does so in place of one who is gone. */
export function activeStaff(orgCode: string, orgEmployeeNo: string) {
  const employee = employees.get(orgEmployeeNo)
  return employee?.state === 1 ? employee : quickContactOf(orgCode)
}

/** Through whom somebody buys from an organisation. */
export function salespersonOf(orgCode: string, sellerEmpNo: string) {
  checkSells(orgCode)
  if (employees.get(sellerEmpNo)?.orgCode !== orgCode) throw refuse('该员工不存在')
  return activeStaff(orgCode, sellerEmpNo).orgEmployeeNo
}
