import type { IdentityType } from './account'
import type { ActionEvent } from './action'

/** The business kind of a push that announces a chat message. */
export const chatPush = 1001

/** A message of the push service, and what a notification on the phone carries. */
export interface PushPayload {
  title: string
  content: string
  actionEvent?: ActionEvent
  msgBizSortId?: number
  /** Notifications with the same key replace each other when `cover` is set; 0 is no key. */
  notifyId?: number | string
  cover?: boolean
  badgeNum?: number
  /** Comes with a chat message. */
  msgParam?: {
    /** The chat accounts of the receiving identity and of the sender. */
    myUserId: string
    fromUserId: string
    myUserType: IdentityType
    myUserNo: string
    logoUrl: string
  }
  /** Set on notifications that the app made itself. */
  localMsg?: boolean
}
