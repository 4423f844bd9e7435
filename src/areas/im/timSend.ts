import { extensionOf } from '@/platform/files'
import { toast } from '@/platform/toast'
import { useChatData } from '@/store/chatData'
import type { ChatMessage, CustomMessageCard } from '@/store/chatRecords'
import { fillCard } from './cards'
import type { VideoFile } from './client/types'
import { audioContent, cardContent, contentOf, imageContent, videoContent } from './content'
import { forwardMessage } from './forward'
import { imCall } from './line'
import { buildMessage, getTim, sendMessage } from './road'
import { $timMessage } from './timMessage'
import { $timConversation } from './timConversation'

const megabyte = 1024 * 1024

function refuse(text: string) {
  toast(text)
  return false
}

/** Sends a card without waiting for it. */
const sendCard =
  (kind: CustomMessageCard['customerMsgType']) => async (own: string, peer: string, record: object) => {
    const sdk = await getTim(own)
    if (!sdk) return false
    void sendMessage(sdk, buildMessage(sdk, peer, cardContent(fillCard(kind, record), [own, peer])))
    return true
  }

/**
 * Sends messages from an own identity to someone, both named by their IM user ids. What is refused is told to the
 * person, and gives false.
 */
export const $timSend = {
  async sendTextMessage(own: string, peer: string, text: string) {
    const sdk = await getTim(own)
    if (!sdk) return false
    void sendMessage(sdk, buildMessage(sdk, peer, { type: 'text', payload: { text } }))
    return true
  },

  /** Ends when the picture has arrived. */
  async sendImageMessage(own: string, peer: string, path: string, size: number) {
    const sdk = await getTim(own)
    if (!sdk) return false
    if (!['jpg', 'png'].includes(extensionOf(path))) return refuse('不支持此图片格式')
    if (size > 5 * megabyte) return refuse('图片大小超过最大限制')
    const content = await imageContent(path, size, [own, peer])
    if (typeof content === 'number') return refuse(`发送失败:code-${content}`)
    return sendMessage(sdk, buildMessage(sdk, peer, content))
  },

  async sendAudioMessage(own: string, peer: string, path: string) {
    const sdk = await getTim(own)
    if (!sdk) return false
    const content = await audioContent(path, [own, peer])
    if (typeof content === 'number') return refuse(`发送失败:code-${content}`)
    void sendMessage(sdk, buildMessage(sdk, peer, content))
    return true
  },

  async sendVideoMessage(own: string, peer: string, film: VideoFile) {
    const sdk = await getTim(own)
    if (!sdk) return false
    if (film.duration > 30) return refuse('视频时长不能超过30秒')
    if (extensionOf(film.tempFilePath) !== 'mp4') return refuse('只能送格式为mp4的视频')
    if (film.size > 100 * megabyte) return refuse('视频文件大小超过100MB')
    const content = await videoContent(film, [own, peer])
    if (!content) return refuse('发送失败:code-100')
    void sendMessage(sdk, buildMessage(sdk, peer, content))
    return true
  },

  sendGoodsCustomMessage: sendCard('goods'),
  sendOrderCustomMessage: sendCard('order'),
  sendQuickOrderCustomMessage: sendCard('quickOrder'),
  sendGoodsSelectCustomMessage: sendCard('goodsPreselection'),

  /** Sends a failed message again, as the same one. */
  async resendMessage(message: ChatMessage) {
    const { ID, from, to, status } = message
    if (status === 'success') return refuse('消息已发送成功')
    const sdk = await getTim(from)
    const content = sdk && contentOf(message)
    if (!content) return false
    const outgoing = buildMessage(sdk, to, content, ID)
    useChatData().updateCurrentMessageStatus({ messageId: ID, status: 'sending' })
    setTimeout(() => sendMessage(sdk, outgoing, true), 1000)
    return true
  },

  /** Takes back an own message. */
  async revokedMessage(message: ChatMessage) {
    const { ID, from, conversationID } = message
    if (!(await getTim(from))) return false
    const done = await imCall(from, 'revokeMessage', async (sdk) => {
      await sdk.revokeMessage({ ID })
      return true
    })
    if (!done) return refuse('消息撤回失败-1')
    await $timMessage.markRevoked(from, [message])
    $timConversation.syncConversationToDbFromIm(from, conversationID)
    return true
  },

  forwardMessage,
}
