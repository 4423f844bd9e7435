import { toast } from '@/platform/toast'
import type { ChatMessage } from '@/store/chatRecords'
import { cardContent, imageContent, videoContent, type Content, type Pair } from './content'
import { bringMedia } from './media'
import { checkBizRelation } from '@/areas/im/relation'
import { hasChats, newMessage, sendMessages } from './sendMessages'
import { $timDb } from '@/areas/im/database/timDb'
import { $timUtil } from '@/areas/im/timUtil'

const noNetwork = '转发失败,请检查网络'

/** The same content for another chat, with files of its own there; or why there is none. */
async function copyOf(message: ChatMessage, pair: Pair): Promise<Content | string> {
  const { type, cloudCustomData: data } = message
  // Its sender may have thought better of it while the person chose whom to send it to.
  if (message.isRevoked) return '消息已撤回,转发失败'
  if (type === 'text') return { type, payload: message.payload }
  if (type === 'image') {
    const found = await bringMedia(data.imagePath, data.remoteImagePath)
    if (found === 'out of reach') return noNetwork
    const content = await imageContent(found === 'here' ? data.imagePath : data.thumbPath, data.size, pair)
    return typeof content === 'string' ? '图片文件不存在,转发失败' : content
  }
  if (type === 'video') {
    const { videoPath: tempFilePath, videoSecond: duration, videoSize: size } = data
    if ((await bringMedia(tempFilePath, data.remoteVideoPath)) === 'out of reach') return noNetwork
    const film = { tempFilePath, duration, size, width: data.videoWidth, height: data.videoHeight }
    return (await videoContent(film, pair)) ?? '视频文件不存在,转发失败'
  }
  if (type === 'custom' && data && data.customerMsgType === 'goods') return cardContent(data, pair)
  return '发送失败-100'
}

/**
 * Sends copies of messages from one chat to another, in the order of their time, and a note after them. What cannot be
 * forwarded is left out of several. Tells whether anything is on its way.
 */
export async function forwardMessage([sourceOwn, sourcePeer]: Pair, to: Pair, ids: string[], note = '') {
  const refuse = (text: string) => {
    toast(text)
    return false
  }
  if (!(await hasChats(to[0])) || !(await checkBizRelation(...to))) return false
  const messages = await $timDb.getMessageListByIds(sourceOwn, $timUtil.conversationOf(sourcePeer), ids)
  if (!messages?.length) return refuse('未找到相关聊天记录,转发失败')

  const contents: Content[] = []
  for (const message of messages) {
    const content = await copyOf(message, to)
    if (typeof content !== 'string') contents.push(content)
    else if (ids.length === 1) return refuse(content)
  }
  if (note) contents.push({ type: 'text', payload: { text: note } })
  if (!contents.length) return refuse('发送失败-100')
  return sendMessages(
    to[0],
    contents.map((content) => newMessage(to, content)),
  )
}
