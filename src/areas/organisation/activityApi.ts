import { $validate } from '@rules/validate'
import { read } from '@/shell/http'

/** What the platform offers an organisation, or the person where `orgCode` is empty. */
export const activityApi = (orgCode: string) => ({
  list: () => read('activity/plat-activity/listPlatActivity', { myIdentyType: orgCode ? 2 : 1 }, { orgCode }),
  getInvitation: (platActivityId: string) =>
    read('activity/plat-activity/getOpenShopAcvitityDetail', { platActivityId }, { orgCode }),
  getTasks: (acvivityJoinId: string) =>
    read('activity/plat-activity-join/getInviteShopDetail', { acvivityJoinId }, { orgCode }),
})

/** For whom a page was opened: "null" and blanks name nobody. */
export const givenOrgCode = ({ orgCode = '' }: Record<string, string>) =>
  $validate.isEmpty(orgCode) ? '' : orgCode
