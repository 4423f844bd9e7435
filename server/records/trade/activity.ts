import type { ActionEvent } from '@contract/action'
import type { InviteTasks, PlatActivity } from '@contract/activity'
import { ShopOrderState } from '@contract/mall'
import { pick } from '@rules/pick'
import { refuse } from '../../refuse'
import { shops, type Shop } from './shop'
import { shopOrders } from './mall/shop-order'

const open = (actionContent: string) =>
  JSON.stringify({ actionType: 'navigateTo', actionContent } satisfies ActionEvent)
const running = { activityStateStr: '进行中', activityStateColor: '#d92424' }
const over = { activityStateStr: '已结束', activityStateColor: '#666b73' }

/** What the platform runs now, and has run lately. The first one is for organisations. */
const [invitation, ...forAll]: [PlatActivity, ...PlatActivity[]] = [
  {
    platActivityId: '1',
    activityName: '邀请企业开店',
    activityIntro: '邀请<b>2家</b>企业开通店铺，并各自卖出第一单，即完成活动任务。',
    ...running,
    actionEvent: open('/pages/open/activity/invite-shop/invite-shop'),
  },
  {
    platActivityId: '2',
    activityName: '开店学堂',
    activityIntro: '十分钟看完教程，从注册企业到上架第一件商品。',
    ...running,
    actionEvent: open('/pages/mgr/org/org-business/tour/open-shop-course'),
  },
  {
    platActivityId: '3',
    activityName: '新春采购节',
    activityIntro: '感谢大家的参与，我们明年再见。',
    ...over,
    actionEvent: JSON.stringify({ actionType: 'tips', actionContent: '活动已结束' } satisfies ActionEvent),
  },
]

export const activitiesFor = (isOrganisation: boolean) => (isOrganisation ? [invitation, ...forAll] : forAll)

export function activityWith(platActivityId: string) {
  if (platActivityId !== invitation.platActivityId) throw refuse('活动不存在')
  return invitation
}

const wanted = 2
const stateOf = (shops: readonly unknown[]) => (shops.length >= wanted ? '已完成' : '进行中')
const shown = (shop: Readonly<Shop>) => pick(shop, 'shopLogo', 'shopName', 'createTime')

/** How far a shop is with inviting others; they name its code when they open. */
export function inviteTasks(shopCode: string): InviteTasks {
  const invited = shopCode ? shops.filter({ invitedBy: shopCode }) : []
  const selling = invited.filter(({ orgCode }) =>
    shopOrders.find({ orgCode, state: ShopOrderState.received }),
  )
  return {
    taskOneStateStr: stateOf(invited),
    taskOneContent: [
      { key: '任务要求', value: `邀请${wanted}家企业开通店铺` },
      { key: '参与方式', value: '对方申请开店时，填写您的活动邀请码' },
    ],
    taskOneInviteList: invited.map(shown),
    taskTwoStateStr: stateOf(selling),
    taskTwoContent: [
      { key: '任务要求', value: `${wanted}家受邀店铺各完成一笔订单` },
      { key: '完成标准', value: '买家已确认收货' },
    ],
    taskTwoInviteList: selling.map(shown),
  }
}
