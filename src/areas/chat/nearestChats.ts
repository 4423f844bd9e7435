import { $timUtil } from '@/areas/im/timUtil'
import type { TimListEntry } from '@/store/chatData'
import { organisationOf } from './useSides'

const most = 100

/** The chats of all identities in which something was said last, each with the identity that has it. */
export const nearestChats = (timList: TimListEntry[]) =>
  timList
    .flatMap(({ userId: myImUserId, tim: { conversationList, myProfile } }) =>
      conversationList.map(({ userProfile: peer, bizRelation, lastMessage }) => ({
        myImUserId,
        myLogoUrl: myProfile.avatar ?? '',
        targetUserId: peer.imUserId || peer.userID,
        nick: bizRelation?.targetIdentityInfo?.showName || peer.nick,
        orgShortName: organisationOf(peer),
        targetLogoUrl: peer.avatar,
        bizRelation: bizRelation ?? $timUtil.getBizRelationDefault(),
        lastTime: lastMessage?.lastTime ?? 0,
      })),
    )
    .sort((a, b) => b.lastTime - a.lastTime)
    .slice(0, most)
export type NearestChatLinker = ReturnType<typeof nearestChats>[number]
