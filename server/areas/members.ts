import type { MembersCalls } from '@contract/members'
import type { Handlers } from '../call'
import { countPending } from '../records/employee-apply'
import { businessCard } from '../records/user-info'

export const members: Handlers<MembersCalls> = {
  'mgr/org/org-employee/getJionOrgApplyCnt': ({ employee }) => countPending(employee.orgCode),
  'org-employee/getOutsideEmployeeInfo': ({ ask }) => businessCard(ask.orgEmployeeNo),
}
