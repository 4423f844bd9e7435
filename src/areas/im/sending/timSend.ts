import { longestText } from '@rules/chat'
import { extensionOf } from '@/platform/files'
import type { ChosenImage } from '@/platform/media'
import { toast } from '@/platform/toast'
import { wait } from '@/platform/wait'
import { appConfig } from '@/shell/appConfig'
import { useChatData } from '@/store/chatData'
import type { ChatMessage, CustomMessageCard } from '@/store/chatRecords'
import { fillCard } from '@/areas/im/cards'
import type { VideoFile } from '@/areas/im/client/types'
import { audioContent, cardContent, contentOf, imageContent, videoContent, type Content } from './content'
import { forwardMessage } from './forward'
import { lines } from '@/areas/im/line'
import { hasChats, newMessage, sendMessages } from './sendMessages'
import { $timDb } from '@/areas/im/database/timDb'

const megabyte = 1024 * 1024
/** How long people wait for an answer before they are told that it takes longer. */
const patience = 3000

function refuse(text: string) {
  toast(text)
  return false
}

const send = (own: string, peer: string, ...contents: Content[]) =>
  sendMessages(
    own,
    contents.map((content) => newMessage([own, peer], content)),
  )

const sendCard =
  (kind: CustomMessageCard['customerMsgType']) => async (own: string, peer: string, record: object) =>
    (await hasChats(own)) && send(own, peer, cardContent(fillCard(kind, record), [own, peer]))

/**
 * Sends messages from an own identity to someone, both named by their IM user ids. What is refused is told to the person,
 * and gives false. Everything else is on the phone's disk when a call ends, and is sent even if the app is closed then.
 */
export const $timSend = {
  async sendTextMessage(own: string, peer: string, text: string) {
    if (!(await hasChats(own))) return false
    if (text.length > longestText) return refuse(`消息不超过${longestText}个字`)
    return send(own, peer, { type: 'text', payload: { text } })
  },

  /** Shows all pictures at once; they go one after the other. One that is refused holds up no other. */
  async sendImageMessage(own: string, peer: string, pictures: ChosenImage[]) {
    if (!(await hasChats(own))) return false
    const found = await Promise.all(pictures.map(({ path, size }) => imageContent(path, size, [own, peer])))
    for (const failure of found) if (typeof failure === 'string') toast(failure)
    const contents = found.filter((content) => typeof content !== 'string')
    return !!contents.length && send(own, peer, ...contents)
  },

  async sendAudioMessage(own: string, peer: string, path: string) {
    if (!(await hasChats(own))) return false
    const content = await audioContent(path, [own, peer])
    return content ? send(own, peer, content) : refuse('发送失败:code-100')
  },

  async sendVideoMessage(own: string, peer: string, film: VideoFile) {
    if (!(await hasChats(own))) return false
    if (film.duration > 30) return refuse('视频时长不能超过30秒')
    if (extensionOf(film.tempFilePath) !== 'mp4') return refuse('只能送格式为mp4的视频')
    if (film.size > 100 * megabyte) return refuse('视频文件大小超过100MB')
    const content = await videoContent(film, [own, peer])
    return content ? send(own, peer, content) : refuse('发送失败:code-100')
  },

  sendGoodsCustomMessage: sendCard('goods'),
  sendOrderCustomMessage: sendCard('order'),
  sendQuickOrderCustomMessage: sendCard('quickOrder'),
  sendGoodsSelectCustomMessage: sendCard('goodsPreselection'),

  /** Sends a failed message again, as the same one. */
  async resendMessage(message: ChatMessage) {
    const { ID, from, to, status } = message
    if (status === 'success') return refuse('消息已发送成功')
    const content = (await hasChats(from)) && contentOf(message)
    if (!content) return false
    useChatData().updateCurrentMessageStatus({ messageId: ID, status: 'sending' })
    return sendMessages(from, [newMessage([from, to], content, ID)])
  },

  /** Takes back an own message, as soon as there is a connection; the service decides whether it is too late. */
  async revokedMessage({ ID, from }: ChatMessage) {
    if (!(await hasChats(from))) return false
    if (!(await $timDb.revokeMessage(from, ID))) return refuse('消息撤回失败-1')
    void lines.get(from)?.handOver()
    if (appConfig.getAppNetworkState()) await wait(patience)
    const isWaiting = (await $timDb.getChanges(from))?.some(
      ({ kind, about }) => kind === 'revoke' && about === ID,
    )
    if (isWaiting) toast('网络未连接，连接后会撤回')
    return true
  },

  forwardMessage,
}
