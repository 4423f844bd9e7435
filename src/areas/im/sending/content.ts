import type { Payloads } from '@contract/im'
import { $fileUtil, extensionOf, readFile, writeOrHold } from '@/platform/files'
import { saveFirstFrame } from '@/platform/media'
import type { ChatMessage, CustomMessageCard, MediaData } from '@/store/chatRecords'
import { withPicture } from '@/areas/im/cards'
import type { AudioFile, ImageFile, VideoFile } from '@/areas/im/client/types'
import { $timUtil } from '@/areas/im/timUtil'

/** What a message is made of. The file of a picture, a sound or a film is kept until it has arrived. */
export type Content =
  | { type: 'text'; payload: Payloads['text'] }
  | { type: 'custom'; payload: Payloads['custom']; data: CustomMessageCard }
  | { type: 'image' | 'audio' | 'video'; file: ImageFile | AudioFile | VideoFile; data: MediaData }

/** The two identities of a chat, the own one first. */
export type Pair = [own: string, peer: string]
type Folder = Parameters<typeof $timUtil.getImUserFileDir>[2]

/** Copies a file into a chat, for this run only where the phone cannot keep it. Gives its new path, or nothing. */
async function copyIntoChat(source: string, pair: Pair, kind: Folder, name: string) {
  const path = $timUtil.getImUserFileDir(...pair, kind) + name
  const file = await readFile(source).catch(() => null)
  if (file) await writeOrHold(path, file)
  return file ? path : ''
}

/** What a chat takes as it is; other pictures go as smaller JPEGs. */
const largestPicture = 5 * 1024 * 1024
export const isSendable = (path: string, size: number) =>
  size <= largestPicture && ['jpg', 'png'].includes(extensionOf(path))

/** Why a picture that cannot be read is not sent. */
function refusalOf(path: string, size: number) {
  if (isSendable(path, size)) return '发送失败:code-102'
  return size > largestPicture ? '图片大小超过最大限制' : '不支持此图片格式'
}

/** A picture, kept twice: as itself and as its thumbnail. Gives why it cannot be sent otherwise. */
export async function imageContent(source: string, size: number, pair: Pair): Promise<Content | string> {
  const name = `${$timUtil.newStem()}.${extensionOf(source)}`
  const thumbPath = await copyIntoChat(source, pair, 'imagethumb', name)
  if (!thumbPath) return '发送失败:code-100'
  const imagePath = await copyIntoChat(source, pair, 'image', name)
  if (!imagePath) return '发送失败:code-101'
  const info = await $fileUtil.getImageInfo(imagePath)
  if (!info) return refusalOf(source, size)
  const { width, height } = info
  return {
    type: 'image',
    file: { tempFilePaths: [imagePath], tempFiles: [{ path: imagePath, size }] },
    data: {
      thumbPath,
      imagePath,
      remoteThumbPath: thumbPath,
      remoteImagePath: imagePath,
      size,
      thumbWidth: width,
      thumbHeight: height,
      imageWidth: width,
      imageHeight: height,
    },
  }
}

export async function audioContent(source: string, pair: Pair): Promise<Content | undefined> {
  const audioPath = await copyIntoChat(source, pair, 'audio', `${$timUtil.newStem()}.${extensionOf(source)}`)
  if (!audioPath) return
  const duration = (await $fileUtil.getAudioInfo(audioPath))?.duration ?? 0
  const size = await $fileUtil.getFileSize(audioPath)
  return {
    type: 'audio',
    file: { tempFilePath: audioPath, duration: Math.round(duration * 1000), fileSize: size },
    data: { audioPath, remoteAudioPath: audioPath, size, second: Math.round(duration), myListen: 0 },
  }
}

/** A film with its first picture. */
export async function videoContent(film: VideoFile, pair: Pair): Promise<Content | undefined> {
  const stem = $timUtil.newStem()
  const videoPath = await copyIntoChat(film.tempFilePath, pair, 'video', `${stem}.mp4`)
  const thumbPath = `${$timUtil.getImUserFileDir(...pair, 'videothumb')}${stem}.jpg`
  const thumb = videoPath && (await saveFirstFrame(videoPath, thumbPath))
  if (!thumb) return
  const { duration, size, width, height } = film
  return {
    type: 'video',
    file: { tempFilePath: videoPath, duration, size, width, height, thumbUrl: thumbPath },
    data: {
      videoPath,
      thumbPath,
      remoteVideoPath: videoPath,
      remoteThumbPath: thumbPath,
      videoFormat: 'mp4',
      videoSecond: duration,
      videoSize: size,
      videoWidth: width,
      videoHeight: height,
      thumbSize: 0,
      thumbWidth: thumb.width,
      thumbHeight: thumb.height,
    },
  }
}

/** A card, whose picture gets a path of its own in this chat. */
export const cardContent = (card: CustomMessageCard, pair: Pair): Content => ({
  type: 'custom',
  payload: { data: card.customerMsgType, description: '', extension: '' },
  data: withPicture(card, (address) => $timUtil.getCustomerMsgImgCachePath(address, ...pair)),
})

/** What a failed message was made of; nothing for one that this app cannot send. */
export function contentOf(message: ChatMessage): Content | undefined {
  const { type, cloudCustomData: data, reSendPayload: file } = message
  if (type === 'text') return { type, payload: message.payload }
  if (type === 'custom') return data ? cardContent(data, [message.from, message.to]) : undefined
  return type === 'file' || !file ? undefined : { type, file: file as VideoFile, data }
}
