import { useChatData } from '@/store/chatData'
import { $bizInfo } from './bizInfo'
import { imCall } from './line'
import { $timConversation } from './timConversation'
import { $timMessage } from './timMessage'
import { $timUtil } from './timUtil'

/** How many people are asked about at each start: more than a screen shows. */
const newest = 20

export const $timSync = {
  /**
   * Asks who those are with whom an identity has chatted lately, and what they are to it: while it is not connected, the phone
   * hears of no change.
   */
  async syncPeers(own: string) {
    const shown = $timUtil.sortConversationList([...(useChatData().getConversationListByImUserId(own) ?? [])])
    const peers = shown.slice(0, newest).map(({ userProfile }) => userProfile.userID)
    await Promise.all([$bizInfo.syncBizRelation(own, peers, true), $bizInfo.getUserProfileLast(peers)])
  },

  /**
   * Reads all conversations of an identity anew, with whom they are held, and the messages of those in which something
   * happened since a time. Gives the time of the newest message, or nothing unless the phone now has them all.
   */
  async syncTimInfo(own: string, since: number) {
    const reply = await imCall(own, 'getConversationList', (sdk) => sdk.getConversationList())
    if (!reply) return
    const found = reply.data.conversationList
    const shown = useChatData().getConversationListByImUserId(own) ?? []
    const peers = [...new Set([...found, ...shown].map(({ userProfile }) => userProfile.userID))]
    await Promise.all([$bizInfo.syncBizRelation(own, peers, true), $bizInfo.syncUserProfile([...peers, own])])
    await $timConversation.syncConversationListToDbFromIm(own, found)
    useChatData().updateLoaded(own)

    // What people are most likely to open comes first.
    const busy = found
      .map(({ conversationID, lastMessage }) => ({ conversationID, time: lastMessage.lastTime }))
      .filter(({ time }) => time && time >= since)
      .sort((a, b) => b.time - a.time)
    for (const { conversationID } of busy)
      if (!(await $timMessage.syncMessageToDbFromIm(own, conversationID, since))) return
    return busy[0]?.time ?? since
  },
}
