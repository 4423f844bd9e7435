import { $validate } from '@rules/validate'
import type { ChatSearchResult } from '@/components/search/types'
import { toast } from '@/platform/toast'
import { useChatData } from '@/store/chatData'
import type { ChatMessage } from '@/store/chatRecords'
import { $bizInfo } from './bizInfo'
import { broughtByLogin } from './login'
import { $timDb } from './database/timDb'
import { $timUtil } from './timUtil'

const mediaSlice = 41

/** Searches what the phone has; the chat service is never asked. */
export const $timSearch = {
  /** Adds the conversations of all identities in which a keyword stands to a list that may be shown already. */
  async searchChatRecordGlobal(keyword: string, result: ChatSearchResult[]) {
    if ($validate.isEmpty(keyword)) return
    await broughtByLogin(() => !!useChatData().timList.length)
    for (const { userId: own } of [...useChatData().timList]) {
      const found = (await $timDb.searchText(own, keyword)) ?? []
      const peers = [...new Set(found.map((message) => $timUtil.sidesOf(message).peer))]
      if (!peers.length) continue
      const [profiles, relations] = await Promise.all([
        $bizInfo.getProfiles([own, ...peers]),
        $bizInfo.getRelations(own, peers),
      ])
      for (const peer of peers) {
        const messageList = found.filter((message) => $timUtil.sidesOf(message).peer === peer)
        result.push({
          myUserProfile: profiles.get(own) ?? { imUserId: own },
          targetUserProfile: profiles.get(peer) ?? { imUserId: peer },
          bizRelation: relations.get(peer) ?? $timUtil.getBizRelationDefault(),
          messageList,
          lastMessageTime: messageList.at(-1)!.time,
        })
      }
    }
  },

  /** Adds what two wrote each other that holds a keyword, newest first. */
  async searchChatRecordUser(keyword: string, result: ChatMessage[], own: string, peer: string) {
    if ($validate.isEmpty(keyword)) return
    const isPlaced = () => !!useChatData().getCurrentTimSdk(own)
    await broughtByLogin(isPlaced)
    if (!isPlaced()) return toast('此聊天帐号未登录,无法搜索聊天记录')
    result.push(...((await $timDb.searchText(own, keyword, $timUtil.conversationOf(peer))) ?? []))
  },

  /** Pictures and films of a chat, newest first: a slice from the newest on, or from after the last one shown. */
  async searchChatRecordUserImageVideo(anchorId: string, own: string, peer: string) {
    if (!own || !peer) return { messageImgList: [], hasNext: false }
    const anchor = anchorId ? await $timDb.getMessage(own, anchorId) : null
    const found = (await $timDb.searchMedia(own, $timUtil.conversationOf(peer), anchor, mediaSlice + 1)) ?? []
    return { messageImgList: found.slice(0, mediaSlice), hasNext: found.length > mediaSlice }
  },
}
