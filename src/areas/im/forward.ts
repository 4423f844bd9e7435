import { $fileUtil } from '@/platform/files'
import { toast } from '@/platform/toast'
import type { ChatMessage } from '@/store/chatRecords'
import { cardContent, imageContent, videoContent, type Content, type Pair } from './content'
import { checkBizRelation } from './relation'
import { buildMessage, getTim, sendMessage } from './road'
import { $timDb } from './timDb'
import { $timUtil } from './timUtil'

async function copyOfImage(
  { imagePath, thumbPath, size }: { imagePath: string; thumbPath: string; size: number },
  pair: Pair,
) {
  for (const path of [imagePath, thumbPath])
    if (await $fileUtil.checkMediaFileExist(path, 'image')) {
      const content = await imageContent(path, size, pair)
      if (typeof content !== 'number') return content
    }
  return '图片文件不存在,转发失败'
}

/** The same content for another chat, with files of its own there; or why there is none. */
async function copyOf(message: ChatMessage, pair: Pair): Promise<Content | string> {
  const { type, cloudCustomData: data } = message
  if (type === 'text') return { type, payload: message.payload }
  if (type === 'image') return copyOfImage(data, pair)
  if (type === 'video') {
    const { videoPath: tempFilePath, videoSecond: duration, videoSize: size } = data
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
export async function forwardMessage(
  [sourceOwn, sourcePeer]: Pair,
  [own, peer]: Pair,
  ids: string[],
  note = '',
) {
  const refuse = (text: string) => {
    toast(text)
    return false
  }
  const sdk = await getTim(own)
  if (!sdk || !(await checkBizRelation(own, peer))) return false
  const messages = await $timDb.getMessageListByIds(sourceOwn, $timUtil.conversationOf(sourcePeer), ids)
  if (!messages?.length) return refuse('未找到相关聊天记录,转发失败')

  const sends: Promise<boolean>[] = []
  const send = (content: Content) => sendMessage(sdk, buildMessage(sdk, peer, content))
  for (const message of messages) {
    const content = await copyOf(message, [own, peer])
    if (typeof content !== 'string') sends.push(send(content))
    else if (ids.length === 1) return refuse(content)
  }
  if (!sends.length && !note) return refuse('发送失败-100')
  if (note) void Promise.all(sends).then(() => send({ type: 'text', payload: { text: note } }))
  return true
}
