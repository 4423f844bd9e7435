import type { ImMessage } from '@contract/im'
import { refusal } from '@contract/im-wire'
import { toast } from '@/platform/toast'
import { useChatData } from '@/store/chatData'
import type { ChatMessage } from '@/store/chatRecords'
import type { ImFailure, ImSdk } from '@/areas/im/client/types'
import { $timDb } from '@/areas/im/database/timDb'
import { isUndecided } from '@/areas/im/line'
import { checkBizRelation, tellRefusal } from '@/areas/im/relation'
import { $timConversation } from '@/areas/im/timConversation'

/** As the chat service's client takes it. */
function outgoing(message: ChatMessage) {
  const { payload, cloudCustomData: data, reSendPayload: file } = message
  return {
    ...message,
    payload: file ? { file } : payload,
    cloudCustomData: data && JSON.stringify(data),
  } as ImMessage
}

/** Shows a message as failed: the person can send it again. */
export async function fail(own: string, { ID, conversationID }: ChatMessage) {
  await $timDb.updateMessageFailed(own, ID)
  useChatData().updateCurrentMessageStatus({ messageId: ID, status: 'fail' })
  await $timConversation.syncConversationToStoreFromDb(own, conversationID)
}

/**
 * Hands a message to the service, which tells all phones of it. One that is refused shows as failed. Tells whether it was
 * taken; without an answer this fails.
 */
export async function deliver(own: string, sdk: ImSdk, message: ChatMessage) {
  const peer = message.to
  try {
    // Ask first whether they may chat: an upload takes long.
    if (!message.reSendPayload || (await checkBizRelation(own, peer))) {
      await sdk.sendMessage(outgoing(message), async () => !(await $timDb.getDeleted(own))(message.ID))
      return true
    }
  } catch (failure) {
    if (isUndecided(failure)) throw failure
    console.warn('a message was refused', failure)
    const { code, message: reason } = failure as ImFailure
    if (code === refusal.notUnderstood) toast(reason)
    if (code === refusal.mayNotChat) await tellRefusal(own, peer)
  }
  await fail(own, message)
  return false
}
