import type { ImMessage } from '@contract/im'
import { $fileUtil } from '@/platform/files'
import { toast } from '@/platform/toast'
import { appConfig } from '@/shell/appConfig'
import { useChatData } from '@/store/chatData'
import type { ChatMessage } from '@/store/chatRecords'
import type { Deleted } from './client/types'
import { serviceTime } from './client/clock'
import { tellFull } from './keeping'
import { imCall, lines, orUnknown } from './line'
import { openChat } from './openChat'
import { $timConversation } from './timConversation'
import { $timDb } from './database/timDb'
import { $timFile } from './timFile'
import { $timUtil } from './timUtil'

const day = 24 * 3600
/** How many messages the service is asked for at once. */
const syncPage = 100
const deletedAtOnce = 10
/** A chat may have very many. */
const clearedAtOnce = 500

/**
 * Keeps those messages of one conversation that the phone doesn't have, and gives them; nothing when they cannot be kept. One
 * that was taken back is marked so. What the person has deleted stays away.
 */
async function keepNew(own: string, conversationID: string, found: ImMessage[], heard = false) {
  const stored = await $timDb.getMessageListByIds(
    own,
    conversationID,
    found.map(({ ID }) => ID),
  )
  if (!stored) return null
  const isDeleted = await $timDb.getDeleted(own)
  const known = new Map(stored.map((message) => [message.ID, message]))
  const revoked = found.filter(({ ID, isRevoked }) => isRevoked && known.get(ID)?.isRevoked === false)
  if (revoked.length) await markRevoked(own, revoked)
  const fresh = found
    .filter(({ ID }) => !isDeleted(ID) && known.get(ID)?.status !== 'success')
    .map($timUtil.recieverMessageDeal)
  for (const { type, flow, time, cloudCustomData: data } of fresh) {
    if (heard && type === 'audio' && flow === 'in') data.myListen = 1
    if ((type === 'image' || type === 'video') && time < serviceTime() - day) data.arrived = serviceTime()
  }
  if (await $timDb.addMessages(own, fresh, $timFile.withFiles(fresh))) return fresh
  tellFull()
  return null
}

async function markRevoked(own: string, messages: Pick<ImMessage, 'ID'>[]) {
  for (const { ID } of messages) {
    useChatData().updateCurrentMessageRevoked(ID)
    useChatData().updateDeleteMessageId(ID)
  }
  return $timDb.updateMessageRevoked(
    own,
    messages.map(({ ID }) => ID),
  )
}

/**
 * Brings the messages of a conversation since a time from the service to the phone, and to the screen when it shows the
 * newest. Tells whether the phone now has them all.
 */
async function syncMessageToDbFromIm(own: string, conversationID: string, since = 0) {
  const found: ImMessage[] = []
  let nextReqMessageID = ''
  for (let more = true; more;) {
    const ask = { conversationID, nextReqMessageID, count: syncPage }
    const page = (await imCall(own, 'getMessageList', (sdk) => sdk.getMessageList(ask)))?.data
    if (!page) return false
    const wanted = page.messageList.filter(({ time }) => time >= since)
    found.unshift(...wanted)
    nextReqMessageID = page.nextReqMessageID
    more = !page.isCompleted && !!wanted.length && wanted.length === page.messageList.length
  }
  const fresh = await keepNew(own, conversationID, found, true)
  if (fresh?.length) show(own, fresh)
  return !!fresh
}

/** Shows messages of one conversation that the phone has just got, if the person is looking at its end. */
function show(own: string, messages: ChatMessage[]) {
  const { peer } = $timUtil.sidesOf(messages[0]!)
  if (!openChat.is(own, peer)) return
  if (!useChatData().currentConversation.downOver)
    return messages.forEach((message) => useChatData().updateCurrentMessageOne(message))
  useChatData().addMessageList(messages)
  if (appConfig.getAppShow() && messages.some(({ flow }) => flow === 'in'))
    void $timConversation.updateMessageRead(own, $timUtil.conversationOf(peer))
}

/** Where the page of a chat begins: the newest messages, those before or after one, or those around one. */
export type PageMode = 0 | 1 | 2 | 3
/** How many messages stand before the one that was searched for. */
const context = 2

interface Page {
  messageList: ChatMessage[]
  /** Whether the page reaches the newest message; not told by pages of older ones. */
  downOver?: boolean
}

/** One page of what the phone has of a conversation, oldest first. */
async function pageMessageList(
  own: string,
  conversationID: string,
  pageSize: number,
  anchorId = '',
  mode: PageMode = 0,
): Promise<Page> {
  const anchor =
    mode && anchorId
      ? ((await $timDb.getMessage(own, anchorId)) ??
        useChatData().currentConversation.messageList.find(({ ID }) => ID === anchorId))
      : undefined
  if (!anchor)
    return {
      messageList: (await $timDb.getMessageListLast(own, conversationID, pageSize)) ?? [],
      downOver: true,
    }
  const before = (count: number) => $timDb.getMessageListBefore(own, conversationID, anchor, count)
  if (mode === 1) return { messageList: (await before(pageSize)) ?? [] }

  const after = (await $timDb.getMessageListAfter(own, conversationID, anchor, pageSize + 1)) ?? []
  const around = mode === 3 ? [...((await before(context)) ?? []), anchor] : []
  return { messageList: [...around, ...after.slice(0, pageSize)], downOver: after.length <= pageSize }
}

/** Messages older than all that the phone has, from the service. */
async function fetchOlder(own: string, conversationID: string, count: number) {
  const oldest = await $timDb.getFirstMessage(own, conversationID)
  const ask = { conversationID, nextReqMessageID: oldest?.ID ?? '', count }
  const page = (await imCall(own, 'getMessageList', (sdk) => sdk.getMessageList(ask)))?.data
  const kept = page && (await keepNew(own, conversationID, page.messageList, true))
  return kept ?? []
}

/** The files of a message on this phone. */
function filesOf(message: ChatMessage) {
  const { type, cloudCustomData: data } = message
  switch (type) {
    case 'image':
      return [data.imagePath, data.thumbPath]
    case 'audio':
      return [data.audioPath]
    case 'video':
      return [data.videoPath, data.thumbPath]
    case 'file':
      return [$timUtil.getFilePath(message)]
    default:
      return []
  }
}

/** Takes messages that are gone off the screen, and their files off the phone. */
function forget(messages: ChatMessage[]) {
  for (const path of messages.flatMap(filesOf)) if (path) void $fileUtil.deleteFile(path)
  for (const { ID } of messages) {
    useChatData().deleteCurrentMessageById(ID)
    useChatData().updateDeleteMessageId(ID)
  }
}

/** Chat histories: from the service to the phone, from there page by page to the screen. */
export const $timMessage = {
  keepNew,
  markRevoked,
  syncMessageToDbFromIm,

  /** Messages that have just arrived, in order. Tells whether the phone has kept them. */
  async receive(own: string, messages: ImMessage[]) {
    let kept = true
    for (const conversationID of new Set(messages.map(({ conversationID }) => conversationID))) {
      const found = messages.filter((message) => message.conversationID === conversationID)
      const fresh = await keepNew(own, conversationID, found)
      kept &&= !!fresh
      // What cannot be kept is shown all the same.
      const shown = fresh ?? found.map($timUtil.recieverMessageDeal)
      if (shown.length) show(own, shown)
    }
    return kept
  },

  pageMessageList,
  fetchOlder,

  /** Empties the chat of two, at the service and on the phone. */
  async clearMessage(own: string, peer: string, showToast = false) {
    const conversationID = $timUtil.conversationOf(peer)
    const fail = (text: string) => {
      toast(text)
      return false
    }
    const cleared = await imCall(own, 'clearHistoryMessage', (sdk) =>
      orUnknown(sdk.clearHistoryMessage(conversationID)).then(() => true),
    )
    if (!cleared) return fail('清除聊天记录失败,请检查网络!')
    if (!(await $timDb.clearMessage(own, conversationID))) return fail('清除聊天记录失败-1')
    if (openChat.is(own, peer)) useChatData().clearCurrentMessage()
    $fileUtil.clearDiretory($timUtil.getImUserFileDir(own, peer, 'all'))
    $timConversation.syncConversationToDbFromIm(own, conversationID)
    if (showToast) toast('清除聊天记录成功')
    return true
  },

  /** Deletes messages of the chat of two for the person, with their files; the other side keeps them. */
  async deleteMessage(own: string, peer: string, ids: string[]) {
    const refusal =
      (!appConfig.getAppNetworkState() && '未连接网络') ||
      (ids.length > deletedAtOnce && `一次最多删除${deletedAtOnce}条数据!`) ||
      (!useChatData().getCurrentTimSdk(own) && '未找到聊天对象,删除失败')
    if (refusal) {
      toast(refusal)
      return false
    }
    const conversationID = $timUtil.conversationOf(peer)
    const messages = (await $timDb.getMessageListByIds(own, conversationID, ids)) ?? []
    if (!(await $timDb.deleteMessage(own, conversationID, ids))) {
      toast('删除消息失败-1')
      return true
    }
    void lines.get(own)?.handOver()
    void $timConversation.showWhatIsLeft(own, conversationID)
    forget(messages)
    return true
  },
  /** The person has deleted messages on another phone. Tells whether they are gone here too. */
  async removeDeleted(own: string, deleted: Deleted[]) {
    let gone = true
    for (const { conversationID, ID, time } of deleted) {
      let found: ChatMessage[] | null
      do {
        found = await (time === undefined
          ? $timDb.getMessageListByIds(own, conversationID, [ID])
          : $timDb.getMessageListUntil(own, conversationID, { time, ID }, clearedAtOnce))
        gone &&= !!found && (await $timDb.removeMessage(own, found))
        forget(found ?? [])
      } while (gone && found?.length === clearedAtOnce)
    }
    return gone
  },

  /** The person has heard a voice message. */
  async updateAudioMessageListen(own: string, { ID }: ChatMessage) {
    await $timDb.updateMessageAudioListen(own, ID)
    useChatData().updateCurrentMessageAudioListen(ID)
  },
}
