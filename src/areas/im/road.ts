import { TYPES, type ImMessage } from '@contract/im'
import { toast } from '@/platform/toast'
import { useChatData } from '@/store/chatData'
import type { ChatMessage } from '@/store/chatRecords'
import type { ImSdk } from './client/types'
import type { Content } from './content'
import { lines } from './line'
import { broughtByLogin } from './login'
import { openChat } from './openChat'
import { checkBizRelation } from './relation'
import { $timConversation } from './timConversation'
import { $timDb } from './timDb'
import { $timUtil } from './timUtil'
import { handed, underWay } from './underWay'

interface Outgoing {
  /** The service fills it while it is sent. */
  message: ImMessage
  /** The same for the screen and the phone. */
  shown: ChatMessage
}

const makers = {
  text: 'createTextMessage',
  image: 'createImageMessage',
  audio: 'createAudioMessage',
  video: 'createVideoMessage',
  custom: 'createCustomMessage',
} as const

const readyLine = (own: string) => useChatData().getCurrentTimSdk(own)?.isSDKReady && lines.get(own)

/** The identity's client, if it can send; the person is told when it cannot. */
export async function getTim(own: string) {
  await broughtByLogin(() => !!readyLine(own))
  const line = readyLine(own)
  if (line) return line.sdk
  toast('聊天帐号未登录,请检查网络或刷新')
  return null
}

export function buildMessage(sdk: ImSdk, to: string, content: Content, ID?: string): Outgoing {
  const isMedia = 'file' in content
  const payload = isMedia ? { file: content.file } : content.payload
  const draft = { to, conversationType: TYPES.CONV_C2C, payload }
  const message = sdk[makers[content.type]](draft as never)
  const data = 'data' in content ? content.data : ''
  if (ID) message.ID = ID
  message.cloudCustomData = data && JSON.stringify(data)
  const shown = {
    ...message,
    status: 'sending',
    payload: isMedia ? '' : payload,
    cloudCustomData: data,
    reSendPayload: isMedia ? content.file : '',
  }
  return { message, shown: shown as ChatMessage }
}

/** Hands messages to the service in the order in which they were written, although each is checked first. */
function handOver<Result>(conversation: string, hand: () => Promise<Result>) {
  const turn = (handed.get(conversation) ?? Promise.resolve()).then(hand, hand)
  handed.set(conversation, turn)
  return turn
}

/** Kept first: a chat that is opened meanwhile shows the message as it was, and hears of the change. */
async function settle(own: string, message: ChatMessage) {
  await $timDb.updateMessageDb(own, [message])
  useChatData().updateCurrentMessageOne(message)
  underWay.delete(message.ID)
  if (message.status === 'success') $timConversation.syncConversationToDbFromIm(own, message.conversationID)
}

/** The road of every message: on the screen and on the phone at once, then checked, then sent. Tells whether it arrived. */
export async function sendMessage(sdk: ImSdk, { message, shown }: Outgoing, again = false) {
  const { from: own, to: peer, ID } = shown
  underWay.add(ID)
  if (!again && openChat.is(own, peer, { newest: true })) useChatData().addMessageList([shown])
  void $timDb.updateMessageDb(own, [shown])
  try {
    const { sent } = await handOver(own + peer, async () => {
      if (!(await checkBizRelation(own, peer))) throw new Error('the two may not chat')
      return { sent: again ? sdk.resendMessage(message) : sdk.sendMessage(message) }
    })
    await sent
    await settle(own, $timUtil.recieverMessageDeal(message))
    return true
  } catch (error) {
    console.warn('a message was not sent', error)
    await settle(own, { ...shown, status: 'fail' })
    return false
  }
}
