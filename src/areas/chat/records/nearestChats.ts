import { chatOrganisation } from '@rules/names'
import { $timUtil } from '@/areas/im/timUtil'
import type { TimListEntry } from '@/store/chatData'

const most = 100

const keyOf = (chat: { myImUserId: string; targetUserId: string }) =>
  `${chat.myImUserId} ${chat.targetUserId}`

/**
 * The chats of all identities in which something was said last, each with the identity that has it. `shown` keeps by
 * what time each was placed, so that a row which is shown stays where it is, whatever is said meanwhile.
 */
export const nearestChats = (timList: TimListEntry[], shown = new Map<string, number>()) =>
  timList
    .flatMap(({ userId: myImUserId, tim: { conversationList, myProfile } }) =>
      conversationList.map(({ userProfile: peer, bizRelation, lastMessage }) => ({
        myImUserId,
        myLogoUrl: myProfile.avatar ?? '',
        targetUserId: peer.imUserId || peer.userID,
        nick: bizRelation?.targetIdentityInfo?.showName || peer.nick,
        orgShortName: chatOrganisation(peer),
        targetLogoUrl: peer.avatar,
        bizRelation: bizRelation ?? $timUtil.getBizRelationDefault(),
        lastTime: lastMessage?.lastTime ?? 0,
      })),
    )
    .map((chat) => {
      const time = shown.get(keyOf(chat)) ?? chat.lastTime
      shown.set(keyOf(chat), time)
      return { chat, time }
    })
    .sort((a, b) => b.time - a.time)
    .slice(0, most)
    .map(({ chat }) => chat)
export type NearestChatLinker = ReturnType<typeof nearestChats>[number]
