import type { ImageInfo, MessageType, Payloads } from '@contract/im'
import { refusal } from '@contract/im-wire'
import { longestText } from '@rules/chat'
import { sql } from '../database'
import { isPicture } from '../picture-size'
import { refuse } from '../refuse'

type Given = Record<string, unknown>

/** A field as the text that it is to be; whatever else came is no text. */
export const text = (value: unknown) => (typeof value === 'string' ? value : '')
export const number = (value: unknown) => (Number.isFinite(value) ? Math.max(0, Number(value)) : 0)
const record = (value: unknown): Given => (value && typeof value === 'object' ? (value as Given) : {})

/** The address of a file that the sender has brought here; phones fetch no other. It stays as long as the message. */
function fileOf(sender: string, url: unknown) {
  const [file] = sql<{ url: string }>(
    'UPDATE imFile SET time = NULL WHERE url = ? AND owner = ? RETURNING url',
    text(url),
    sender,
  )
  if (!file) throw refuse('文件不存在', refusal.notUnderstood)
  return file.url
}

const pictureOf = (sender: string, value: unknown): ImageInfo => {
  const given = record(value)
  const imageUrl = fileOf(sender, given.imageUrl)
  // The size of other files was not checked, and some browsers show them all the same.
  if (!isPicture(imageUrl.split('.').pop()!)) throw refuse('不支持的图片格式', refusal.notUnderstood)
  return {
    type: given.type === 1 ? 1 : 0,
    imageUrl,
    width: number(given.width),
    height: number(given.height),
    size: number(given.size),
  }
}

/** What a message of each type may hold, whatever else was sent. */
const payloads: { [Type in MessageType]: (given: Given, sender: string) => Payloads[Type] } = {
  text(given) {
    const typed = text(given.text)
    if (typed.length > longestText) throw refuse(`消息不超过${longestText}个字`, refusal.notUnderstood)
    return { text: typed }
  },
  image: (given, sender) => ({
    imageFormat: number(given.imageFormat),
    imageInfoArray: [given.imageInfoArray]
      .flat()
      .slice(0, 3)
      .map((picture) => pictureOf(sender, picture)),
  }),
  audio: (given, sender) => ({
    remoteAudioUrl: fileOf(sender, given.remoteAudioUrl),
    size: number(given.size),
    second: number(given.second),
  }),
  video: (given, sender) => ({
    remoteVideoUrl: fileOf(sender, given.remoteVideoUrl),
    thumbUrl: given.thumbUrl ? fileOf(sender, given.thumbUrl) : '',
    videoFormat: text(given.videoFormat),
    videoSecond: number(given.videoSecond),
    videoSize: number(given.videoSize),
    thumbSize: number(given.thumbSize),
    thumbWidth: number(given.thumbWidth),
    thumbHeight: number(given.thumbHeight),
  }),
  file: (given, sender) => ({
    fileName: text(given.fileName),
    fileUrl: fileOf(sender, given.fileUrl),
    fileSize: number(given.fileSize),
  }),
  custom: (given) => ({
    data: text(given.data),
    description: text(given.description),
    extension: text(given.extension),
  }),
}

export function checkedPayload(type: unknown, given: unknown, sender: string) {
  if (typeof type !== 'string' || !Object.hasOwn(payloads, type))
    throw refuse('不支持的消息类型', refusal.notUnderstood)
  return { type, payload: payloads[type as MessageType](record(given), sender) }
}
