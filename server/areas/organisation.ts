import type { OrganisationCalls, UserOrg } from '@contract/organisation'
import type { Handlers } from '../call'
import { orgAppMenuPage } from '../menus/organisation'
import { orgCounts } from '../records/counters'
import { employeesOf, type Employee } from '../records/employee'
import { orgAppliesOf } from '../records/org-apply'
import { business, isOpen, organisations } from '../records/organisation'

const badgeCounters = [
  '_chat_noRead_count',
  '_message_noRead_count',
  '_contacts_noRead_employee_count',
  'orgQuickOrderDeal',
  'orgEmployeeJoinApply',
].join()

function userOrg(employee: Readonly<Employee>): UserOrg {
  const organisation = organisations.get(employee.orgCode)!
  return {
    ...organisation,
    ...employee,
    orgBusinessCountList: orgCounts(employee),
    accountNoReadSignName: badgeCounters,
    orgAppMenuPage: orgAppMenuPage(organisation, employee),
    quickOpen: isOpen(organisation, business.quick) ? 1 : 0,
  }
}

export const organisation: Handlers<OrganisationCalls> = {
  'org/query/getUserOrg': ({ caller }) => employeesOf(caller.userAccountNo).map(userOrg),
  'org-apply/getMyOrgApplyList': ({ caller }) => orgAppliesOf(caller.userAccountNo),
}
