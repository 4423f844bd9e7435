import type { MembersCalls } from '@contract/members'
import type { Handlers } from '../call'

export const members: Handlers<MembersCalls> = {
  'mgr/org/org-employee/getJionOrgApplyCnt': () => 0,
}
