import type { OrderCustomerService } from '@contract/mall'
import type { PublicOrganisation } from '@contract/members'
import { staffName } from '@rules/names'
import { pick } from '@rules/pick'
import { refuse } from '../../refuse'
import { businessAuths } from './business-auth'
import { employees, type Employee } from './employee'
import { organisations } from './organisation'

/** An organisation as anybody sees it; refuses a code that none has. */
export function publicOrganisation(orgCode: string): PublicOrganisation {
  const organisation = organisations.get(orgCode)
  if (!organisation) throw refuse('该组织不存在')
  return {
    ...pick(organisation, 'orgCode', 'orgName', 'orgShortName', 'orgLogo', 'orgDesc'),
    ...pick(organisation, 'mergerName', 'professionName', 'shopCode'),
    orglicenseCode: businessAuths.get(orgCode)?.orgLicenseCode ?? '',
    mainManagerEmpNo: employees.find({ orgCode, mainManager: 1 })?.orgEmployeeNo ?? '',
  }
}

/** Somebody who may be asked about what the organisation sells, as its buyers see them. */
export const serviceContact = (employee: Readonly<Employee>): OrderCustomerService => ({
  ...pick(employee, 'employeeLogo', 'imUserId', 'outsideState'),
  employeeName: staffName(employee),
  ...pick(employee, 'outsideEmployeeName', 'outsideJobName'),
  orgName: organisations.get(employee.orgCode)!.orgName,
})
