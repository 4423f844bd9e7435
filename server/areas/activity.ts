import type { ActivityCalls } from '@contract/activity'
import type { Handlers } from '../call'
import { activitiesFor, activityWith, inviteTasks } from '../records/trade/activity'
import { shops } from '../records/trade/shop'
import { refuse } from '../refuse'

export const activity: Handlers<ActivityCalls> = {
  'activity/plat-activity/listPlatActivity': ({ identity }) => activitiesFor(identity.identyType === 2),

  'activity/plat-activity/getOpenShopAcvitityDetail'({ identity: { orgCode }, ask }) {
    const { shopCode = '' } = (orgCode && shops.find({ orgCode })) || {}
    const { taskOneContent, taskTwoContent, ...tasks } = inviteTasks(shopCode)
    return {
      ...tasks,
      platActivity: activityWith(ask.platActivityId),
      isOpenShop: shopCode !== '',
      // A shop takes part, and invites others, by its own code.
      activityJoinId: shopCode,
      inviteCode: shopCode,
    }
  },

  'activity/plat-activity-join/getInviteShopDetail'({ identity: { orgCode }, ask }) {
    const shop = shops.get(ask.acvivityJoinId)
    if (!shop || shop.orgCode !== orgCode) throw refuse('活动不存在')
    return inviteTasks(shop.shopCode)
  },
}
