import { TYPES, type ImConversation } from '@contract/im'
import { toast } from '@/platform/toast'
import { wait } from '@/platform/wait'
import { appConfig } from '@/shell/appConfig'
import { useChatData } from '@/store/chatData'
import type { ChatConversation } from '@/store/chatRecords'
import type { Change } from './database/chatTables'
import { $bizInfo } from './bizInfo'
import { imCall, lines, orUnknown, remember } from './line'
import { openChat } from './openChat'
import { $timDb } from './database/timDb'
import { $timUtil } from './timUtil'

/** Whether the person sees a chat's newest messages right now. */
const isSeen = (own: string, peer: string) =>
  openChat.is(own, peer, { newest: true }) && !!appConfig.getAppShow()

/** A conversation of the service with what the person has done and the service has not heard of. */
async function withChanges(own: string, conversation: ImConversation, changes: Change[]) {
  const { conversationID, userProfile } = conversation
  let { unreadCount, isPinned } = conversation
  if (isSeen(own, userProfile.userID)) unreadCount = 0
  for (const change of changes)
    if (change.about !== conversationID) continue
    else if (change.kind === 'pin') isPinned = change.more.isPinned
    else if (change.kind === 'read' && unreadCount)
      unreadCount = Math.min(unreadCount, await $timDb.countReceived(own, conversationID, change.more))
  return { ...conversation, unreadCount, isPinned }
}

/**
 * Conversations of the service with the newest message that the phone has: the service forgets messages, and then does not
 * know what came before one that the person deletes. What it tells counts where the phone does not know it yet.
 */
async function withNewest(own: string, told: ImConversation[]) {
  const ids = told.map(({ conversationID }) => conversationID)
  const found = await $timDb.getLastMessages(own, ids)
  const newest = new Map(found?.map((message) => [message.conversationID, message]))
  const known = lines.get(own)?.known.time ?? 0
  return told.map((conversation) => {
    const message = newest.get(conversation.conversationID)
    if (!message || conversation.lastMessage.lastTime > Math.max(known, message.time)) return conversation
    return { ...conversation, lastMessage: $timUtil.lastMessageOf(message) }
  })
}

/** Conversations as they are shown: one whose newest message is still to be sent tells of it. */
async function withUnsent(own: string, reading: Promise<ChatConversation[] | null>) {
  // Both are asked for at the same moment: what the person does meanwhile is shown after this.
  const [list, messages] = await Promise.all([reading, $timDb.getUnsent(own)])
  const unsent = new Map(messages?.map((message) => [message.conversationID, message]))
  return (list ?? []).map((conversation) => {
    const message = unsent.get(conversation.conversationID)
    if (!message || message.time < conversation.lastMessage.lastTime) return conversation
    return { ...conversation, lastMessage: $timUtil.lastMessageOf(message) }
  })
}

/** Keeps conversations of the service, with what the platform knows of the other sides, and shows them. */
async function syncConversationListToDbFromIm(own: string, found: ImConversation[]) {
  const list = found.filter(({ type }) => type === TYPES.CONV_C2C)
  if (!list.length) return
  const peers = list.map(({ userProfile }) => userProfile.userID)
  const [profiles, relations, changes, newest] = await Promise.all([
    $bizInfo.getProfiles(peers),
    $bizInfo.getRelations(own, peers),
    $timDb.getChanges(own),
    withNewest(own, list),
  ])
  const kept = await Promise.all(
    newest.map(async (conversation): Promise<ChatConversation> => {
      const { userID } = conversation.userProfile
      return {
        ...(await withChanges(own, conversation, changes ?? [])),
        userProfile: { ...conversation.userProfile, ...profiles.get(userID) },
        bizRelation: relations.get(userID) ?? $timUtil.getBizRelationDefault(),
      }
    }),
  )
  await $timDb.updateConversationDb(own, kept)
  for (const conversation of await withUnsent(own, Promise.resolve(kept)))
    useChatData().updateConversation({ userId: own, conversation })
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

async function removeFromPhone(own: string, conversationID: string) {
  if (!(await $timDb.deleteConversation(own, conversationID))) return false
  useChatData().deleteConversationById({ userId: own, conversationId: conversationID })
  return true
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
        // The service no longer has it: the person has deleted it, maybe on another phone.
        for (const id of ids)
          if (!found.some(({ conversationID }) => conversationID === id)) await removeFromPhone(own, id)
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

/** The person has read what the phone has of a conversation. */
async function updateMessageRead(own: string, conversationID: string) {
  useChatData().updateConversationUnRead({ userId: own, conversationId: conversationID })
  const last = await $timDb.getLastMessage(own, conversationID)
  if (last && (await $timDb.updateConversationUnRead(own, conversationID, last))) lines.get(own)?.handOver()
}

/** The conversations of every identity: kept on the phone, shown from there, followed at the chat service. */
export const $timConversation = {
  syncConversationListToDbFromIm,
  syncConversationToDbFromIm,
  /** The person has signed out: nobody waits for what was being read. */
  forget: () => changes.clear(),
  /** Reads what could not be read without a connection. */
  catchUp: readChanged,

  /** Shows what the phone has kept: all conversations, or one. */
  async syncConversationListToStoreFromDb(own: string) {
    const conversationList = await withUnsent(own, $timDb.getConversationListDb(own))
    useChatData().updateConversationList({ userId: own, conversationList })
  },
  /** Messages of one have been deleted. */
  async showWhatIsLeft(own: string, conversationID: string) {
    const newest = await $timDb.getLastMessage(own, conversationID)
    await $timDb.updateConversationLast(own, conversationID, $timUtil.lastMessageOf(newest ?? undefined))
    await $timConversation.syncConversationToStoreFromDb(own, conversationID)
  },
  async syncConversationToStoreFromDb(own: string, conversationID: string) {
    for (const conversation of await withUnsent(own, $timDb.getCoversationDb(own, conversationID)))
      useChatData().updateConversation({ userId: own, conversation })
  },

  async pinConversation(own: string, conversationID: string, isPinned: boolean) {
    if (!(await $timDb.updateConversationPin(own, conversationID, isPinned))) return false
    lines.get(own)?.handOver()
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
    if (!(await removeFromPhone(own, conversationID))) {
      toast('删除该聊天失败-2')
      return false
    }
    await $timDb.clearMessage(own, conversationID)
    // Of a message that never went out the service tells nothing.
    if (openChat.is(own, conversationID.slice(TYPES.CONV_C2C.length))) useChatData().clearCurrentMessage()
    return true
  },

  updateMessageRead,

  /** The other side has read what was sent up to a time. */
  async updateMessagePeerRead(own: string, peer: string, time: number) {
    await $timDb.updateMessagePeerRead(own, $timUtil.conversationOf(peer), time)
    if (openChat.is(own, peer)) useChatData().updateCurrentPeerRead(time)
  },
}
