import { TYPES, type ImConversation } from '@contract/im'
import { toast } from '@/platform/toast'
import { wait } from '@/platform/wait'
import { appConfig } from '@/shell/appConfig'
import { useChatData } from '@/store/chatData'
import type { ChatConversation } from '@/store/chatRecords'
import { $bizInfo } from './bizInfo'
import { imCall, lines, orUnknown, remember } from './line'
import { openChat } from './openChat'
import { $timDb } from './timDb'
import { $timUtil } from './timUtil'

/** Whether the person sees a chat's newest messages right now. */
const isSeen = (own: string, peer: string) =>
  openChat.is(own, peer, { newest: true }) && !!appConfig.getAppShow()

/** What the service counts, less what was read while it could not be told. */
async function unreadCount(own: string, { conversationID, unreadCount, userProfile }: ImConversation) {
  if (!unreadCount || isSeen(own, userProfile.userID)) return 0
  const read = (await $timDb.getReads(own))?.find((read) => read.conversationID === conversationID)
  return read
    ? Math.min(unreadCount, await $timDb.countReceived(own, conversationID, read.time))
    : unreadCount
}

/** Keeps conversations of the service, with what the platform knows of the other sides, and shows them. */
async function syncConversationListToDbFromIm(own: string, found: ImConversation[]) {
  const list = found.filter(({ type }) => type === TYPES.CONV_C2C)
  if (!list.length) return
  const peers = list.map(({ userProfile }) => userProfile.userID)
  const [profiles, relations] = await Promise.all([
    $bizInfo.getProfiles(peers),
    $bizInfo.getRelations(own, peers),
  ])
  const kept = await Promise.all(
    list.map(async (conversation): Promise<ChatConversation> => {
      const { userID } = conversation.userProfile
      return {
        ...conversation,
        userProfile: { ...conversation.userProfile, ...profiles.get(userID) },
        bizRelation: relations.get(userID) ?? $timUtil.getBizRelationDefault(),
        unreadCount: await unreadCount(own, conversation),
      }
    }),
  )
  await $timDb.updateConversationDb(own, kept)
  for (const conversation of kept) useChatData().updateConversation({ userId: own, conversation })
}

/** From so many on, one list is asked for in place of each by itself. */
const many = 5

/** What the service says of some conversations, without those that it does not know; null without an answer. */
async function ask(own: string, ids: string[]) {
  if (ids.length >= many) {
    const all = await imCall(own, 'getConversationList', (sdk) => sdk.getConversationList())
    return all && all.data.conversationList.filter(({ conversationID }) => ids.includes(conversationID))
  }
  const found: ImConversation[] = []
  for (const id of ids) {
    const one = await imCall(own, 'getConversationProfile', (sdk) =>
      orUnknown(sdk.getConversationProfile(id)),
    )
    if (!one) return null
    if (one !== 'unknown') found.push(one.data.conversation)
  }
  return found
}

/** Conversations of an identity that are to be read anew. */
const changes = new Map<string, { ids: Set<string>; reading: boolean }>()
const pause = 1000

/** Reads them, at most once a second however much happens. Without an answer they wait for the next call. */
async function readChanged(own: string) {
  const changed = changes.get(own)
  if (!changed || changed.reading) return
  changed.reading = true
  try {
    while (changed.ids.size) {
      const ids = [...changed.ids]
      changed.ids.clear()
      const reached = lines.get(own)?.reached()
      const found = await ask(own, ids)
      if (found) {
        await syncConversationListToDbFromIm(own, found)
        await remember(own, reached)
      } else ids.forEach((id) => changed.ids.add(id))
      await wait(pause)
      if (!found) return
    }
  } finally {
    changed.reading = false
  }
}

/** Reads a conversation anew from the service, soon and together with others. */
function syncConversationToDbFromIm(own: string, conversationID: string) {
  if (!changes.has(own)) changes.set(own, { ids: new Set(), reading: false })
  changes.get(own)!.ids.add(conversationID)
  void readChanged(own)
}

/** Tells the service what has been read, unless something newer has come since. */
async function tellRead(own: string, conversationID: string, time: number) {
  if (await $timDb.countReceived(own, conversationID, time)) return
  const told = await imCall(own, 'setMessageRead', async (sdk) => {
    await sdk.setMessageRead({ conversationID })
    return true
  })
  if (told) await $timDb.deleteRead(own, conversationID, time)
}

/** The person has read a conversation. The phone knows it at once, the service when it can be told. */
async function updateMessageRead(own: string, conversationID: string) {
  useChatData().updateConversationUnRead({ userId: own, conversationId: conversationID })
  await $timDb.updateConversationUnRead(own, conversationID)
  const time = (await $timDb.getLastMessage(own, conversationID))?.time ?? 0
  await $timDb.addRead(own, conversationID, time)
  await tellRead(own, conversationID, time)
}

/** The conversations of every identity: kept on the phone, shown from there, followed at the chat service. */
export const $timConversation = {
  syncConversationListToDbFromIm,
  syncConversationToDbFromIm,
  /** The person has signed out: nobody waits for what was being read. */
  forget: () => changes.clear(),
  /** Does what had to wait for the connection. */
  async catchUp(own: string) {
    for (const { conversationID, time } of (await $timDb.getReads(own)) ?? [])
      await tellRead(own, conversationID, time)
    await readChanged(own)
  },

  /** Shows what the phone has kept. */
  async syncConversationListToStoreFromDb(own: string) {
    const conversationList = await $timDb.getConversationListDb(own)
    if (conversationList) useChatData().updateConversationList({ userId: own, conversationList })
  },

  async pinConversation(own: string, conversationID: string, isPinned: boolean) {
    if (!(await $timDb.updateConversationPin(own, conversationID, isPinned))) return false
    void imCall(own, 'pinConversation', (sdk) => sdk.pinConversation({ conversationID, isPinned }))
    useChatData().updateConversationPin({ userId: own, conversationId: conversationID, pin: isPinned })
    return true
  },

  async deleteConversation(own: string, conversationID: string) {
    if (!useChatData().getCurrentTimSdk(own)) return false
    const gone = await imCall(own, 'deleteConversation', (sdk) =>
      orUnknown(sdk.deleteConversation(conversationID)),
    )
    if (gone === null) {
      toast('删除该聊天失败,请检查网络!')
      return false
    }
    if (!(await $timDb.deleteConversation(own, conversationID))) {
      toast('删除该聊天失败-2')
      return false
    }
    await $timDb.clearMessage(own, conversationID)
    useChatData().deleteConversationById({ userId: own, conversationId: conversationID })
    return true
  },

  updateMessageRead,

  /** The other side has read what was sent up to a time. */
  async updateMessagePeerRead(own: string, peer: string, time: number) {
    await $timDb.updateMessagePeerRead(own, $timUtil.conversationOf(peer), time)
    if (openChat.is(own, peer)) useChatData().updateCurrentPeerRead(time)
  },
}
