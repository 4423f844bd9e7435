import type { OrganisationCalls } from '@contract/organisation'
import type { Handlers } from '../call'

export const organisation: Handlers<OrganisationCalls> = {
  'org/query/getUserOrg': () => [],
  'org-apply/getMyOrgApplyList': () => [],
}
