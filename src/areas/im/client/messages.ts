import { TYPES, type ImageInfo, type ImConversation, type ImMessage, type MessageType } from '@contract/im'
import type { WireConversation, WireMessage } from '@contract/im-wire'
import { extensionOf } from '@/platform/files/paths'
import { serviceTime } from './clock'
import type { AudioFile, ImageFile, Picture, UploadPlugin, VideoFile } from './types'

const day = 24 * 3600 * 1000
let lastTick = 0

/** New messages sort after all that have been seen, even where the clocks of phones differ. */
export function noteID(ID: string) {
  const tick = parseInt(ID.slice(0, 9), 36)
  if (tick < Date.now() + day) lastTick = Math.max(lastTick, tick)
}

/** Sorts in the order of sending. */
function newID() {
  lastTick = Math.max(Date.now(), lastTick + 1)
  const random = Array.from(crypto.getRandomValues(new Uint8Array(12)), (byte) => (byte % 36).toString(36))
  return `${lastTick.toString(36).padStart(9, '0')}-${random.join('')}`
}

export const conversationOf = (conversation: WireConversation): ImConversation => ({
  type: TYPES.CONV_C2C,
  subType: '',
  remark: '',
  messageRemindType: '',
  groupProfile: {},
  groupAtInfoList: [],
  markList: [],
  customData: '',
  conversationGroupList: [],
  ...conversation,
})

/** A message of the service as the account `userID` has it. */
export function messageOf(message: WireMessage, userID: string): ImMessage {
  const isOwn = message.from === userID
  return {
    conversationID: `C2C${isOwn ? message.to : message.from}`,
    conversationType: TYPES.CONV_C2C,
    flow: isOwn ? 'out' : 'in',
    status: 'success',
    revoker: message.isRevoked ? message.from : '',
    isDeleted: false,
    isModified: false,
    priority: 'Normal',
    nameCard: '',
    atUserList: [],
    needReadReceipt: false,
    readReceiptInfo: {},
    isBroadcastMessage: false,
    isSupportExtension: false,
    ...message,
  } as ImMessage
}

/** A message that is to be sent. Its payload is what it says, or the `file` that it has to bring. */
export function draftOf(from: string, to: string, type: MessageType, payload: object): ImMessage {
  const draft = {
    ID: newID(),
    type,
    payload,
    from,
    to,
    time: serviceTime(),
    isRevoked: false,
    isPeerRead: false,
    cloudCustomData: '',
    nick: '',
    avatar: '',
  }
  return { ...messageOf(draft as WireMessage, from), status: 'unSend' }
}

const formats: Record<string, number> = { jpg: 1, gif: 2, png: 3, bmp: 4 }

/** Brings the files of a message to the service; gives what the service is told. */
export async function uploaded(
  type: MessageType,
  file: unknown,
  plugin: UploadPlugin,
  bring: (path: string) => Promise<string>,
): Promise<ImMessage['payload']> {
  const bringPicture = async (type: 0 | 1, { path, width, height, size }: Picture): Promise<ImageInfo> => ({
    type,
    imageUrl: await bring(path),
    width,
    height,
    size,
  })
  if (type === TYPES.MSG_IMAGE) {
    const { thumb, ...picture } = await plugin.picture((file as ImageFile).tempFiles[0]!.path)
    const small = thumb && (await bringPicture(1, thumb))
    const full = await bringPicture(0, picture)
    return {
      imageFormat: formats[extensionOf(full.imageUrl)] ?? 255,
      imageInfoArray: [full, small ?? { ...full, type: 1 }],
    }
  }
  if (type === TYPES.MSG_AUDIO) {
    const { tempFilePath, duration, fileSize } = file as AudioFile
    return {
      remoteAudioUrl: await bring(tempFilePath),
      size: fileSize,
      second: Math.round(duration / 1000),
    }
  }
  const video = file as VideoFile
  const thumb = video.thumbUrl && (await plugin.picture(video.thumbUrl))
  const thumbUrl = video.thumbUrl ? await bring(video.thumbUrl) : ''
  const remoteVideoUrl = await bring(video.tempFilePath)
  return {
    remoteVideoUrl,
    thumbUrl,
    videoFormat: extensionOf(remoteVideoUrl),
    videoSecond: Math.round(video.duration),
    videoSize: video.size,
    thumbSize: 0,
    thumbWidth: thumb ? thumb.width : video.width,
    thumbHeight: thumb ? thumb.height : video.height,
  }
}
