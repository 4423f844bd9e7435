import type { IdentityType } from './account'

/** A campaign of the platform. */
export interface PlatActivity {
  platActivityId: string
  activityName: string
  /** With marks. */
  activityIntro: string
  activityStateStr: string
  activityStateColor: string
  /** Where it leads, as the JSON of an `ActionEvent`; may be empty. */
  actionEvent: string
}

interface InvitedShop {
  shopLogo: string
  shopName: string
  createTime: string
}

/** How far an organisation is with inviting others to open shops. */
export interface InviteShopDetail {
  isOpenShop: boolean
  platActivity: PlatActivity
  activityJoinId: string
  /** Empty for who has no shop. */
  inviteCode: string
  taskOneStateStr: string
  taskOneInviteList: InvitedShop[]
  taskTwoStateStr: string
  taskTwoInviteList: InvitedShop[]
}

interface Told {
  key: string
  value: string
}
/** The same with what each task asks for. */
export interface InviteTasks extends Omit<
  InviteShopDetail,
  'isOpenShop' | 'platActivity' | 'activityJoinId' | 'inviteCode'
> {
  taskOneContent: Told[]
  taskTwoContent: Told[]
}

export interface ActivityCalls {
  'activity/plat-activity/listPlatActivity': { ask: { myIdentyType: IdentityType }; data: PlatActivity[] }
  'activity/plat-activity/getOpenShopAcvitityDetail': {
    ask: { platActivityId: string }
    data: InviteShopDetail
  }
  'activity/plat-activity-join/getInviteShopDetail': { ask: { acvivityJoinId: string }; data: InviteTasks }
}
