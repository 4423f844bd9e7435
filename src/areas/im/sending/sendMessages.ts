import { useChatData } from '@/store/chatData'
import type { ChatMessage } from '@/store/chatRecords'
import { draftOf } from '@/areas/im/client/messages'
import type { Content, Pair } from './content'
import { deliver, fail } from './deliver'
import { tellFull } from '@/areas/im/keeping'
import { lines } from '@/areas/im/line'
import { broughtByLogin, tellNoChats } from '@/areas/im/login'
import { openChat } from '@/areas/im/openChat'
import { $timConversation } from '@/areas/im/timConversation'
import { $timDb } from '@/areas/im/database/timDb'

/** Whether the phone has the chats of an identity, which may be just signing in; the person is told when it has not. */
export async function hasChats(own: string) {
  const isThere = () => !!useChatData().getCurrentTimSdk(own)
  await broughtByLogin(isThere)
  if (!isThere()) tellNoChats(own, '聊天帐号未登录,请检查网络或刷新')
  return isThere()
}

/** A new message, or a failed one that is sent again as the same one. */
export function newMessage([own, peer]: Pair, content: Content, ID?: string) {
  const file = 'file' in content ? content.file : ''
  const payload = 'file' in content ? '' : content.payload
  const draft = draftOf(own, peer, content.type, payload || {})
  const data = 'data' in content ? content.data : ''
  const message = { ...draft, status: 'sending', payload, cloudCustomData: data, reSendPayload: file }
  return { ...message, ID: ID ?? draft.ID } as ChatMessage
}

/**
 * Keeps messages of one chat on the phone's disk and shows them; from then on they are sent even if the app is closed. Without
 * room on the disk it waits until they have arrived. Tells whether they are safe.
 */
export async function sendMessages(own: string, messages: ChatMessage[]) {
  const [{ to: peer, conversationID }] = messages as [ChatMessage]
  const isKept = await $timDb.sendMessage(own, messages)
  if (openChat.is(own, peer, { newest: true })) useChatData().addMessageList(messages)
  const line = lines.get(own)
  if (isKept) {
    line?.handOver()
    void $timConversation.syncConversationToStoreFromDb(own, conversationID)
    return true
  }
  tellFull()
  const sent = messages.map(async (message) => {
    const taken = line && (await deliver(own, line.sdk, message).catch(() => false))
    if (!taken) await fail(own, message)
    return taken
  })
  return (await Promise.all(sent)).every(Boolean)
}
