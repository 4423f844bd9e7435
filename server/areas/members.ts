import type { MembersCalls } from '@contract/members'
import type { Handlers } from '../call'
import { countPending } from '../records/employee-apply'

export const members: Handlers<MembersCalls> = {
  'mgr/org/org-employee/getJionOrgApplyCnt': ({ employee }) => countPending(employee.orgCode),
}
