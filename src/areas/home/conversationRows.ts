import { withQuery } from '@rules/addresses'
import { chatName } from '@rules/names'
import { chatPage } from '@rules/pages'
import type { IdentityMessage } from '@contract/message'
import { $timUtil } from '@/areas/im/timUtil'
import { $account } from '@/shell/account'
import { identyMessageApi } from '@/shell/notices'
import type { ChatConversation } from '@/store/chatRecords'

/** A conversation of an own identity as the list shows it. */
export function conversationRow(myUserId: string, conversation: ChatConversation) {
  const { userProfile, bizRelation, lastMessage, conversationID, isPinned, unreadCount } = conversation
  const { accountType, accountNo, imUserId, userID, nick, avatar } = userProfile
  const name = bizRelation.targetIdentityInfo?.showName || nick
  return {
    conversationID,
    /** Empty for what has no menu. */
    myUserId,
    isPinned,
    lastMessage,
    unreadCount,
    bizRelation,
    picture: avatar,
    name: chatName(name, userProfile),
    preview: $timUtil.getMessageForShow(lastMessage),
    url: chatPage({
      myUserId,
      targetUserId: imUserId || userID,
      targetIdentyType: accountType,
      targetIdentyCode: accountNo,
    }),
  }
}
export type ConversationRow = ReturnType<typeof conversationRow>

/** The notices of an identity stand among its conversations, also when there are none. */
export function noticeRow(
  which: { identyType: number; orgCode: string },
  notices?: IdentityMessage,
): ConversationRow {
  const [newest] = notices?.messageInfoPage?.records ?? []
  const isMissing = !notices && $account.isMissing(identyMessageApi.initAllIdentyMessage)
  return {
    conversationID: 'SYS_MESSAGE_ID',
    myUserId: '',
    isPinned: false,
    lastMessage: { lastTime: newest?.parseCreateTime ?? 0 } as ConversationRow['lastMessage'],
    unreadCount: notices?.unreadNum ?? 0,
    bizRelation: {},
    picture: '/static/icon_tz-xt.png',
    name: '系统通知',
    preview: isMissing ? '加载失败，下拉重试' : newest?.content,
    url: withQuery('/pages/chat/system-message', which),
  }
}
