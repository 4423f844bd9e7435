import { TYPES, type BizRelation, type ImMessage } from '@contract/im'
import { lastPart } from '@rules/addresses'
import { previewOf } from '@rules/chat'
import { extensionOf } from '@/platform/files/paths'
import type {
  ChatConversation,
  ChatMessage,
  CustomMessageCard,
  ImageMessageData,
  VideoMessageData,
} from '@/store/chatRecords'
import { withPicture } from './cards'

const folders = {
  all: '',
  image: 'image/',
  imagethumb: 'imagethumb/',
  audio: 'audio/',
  video: 'video/',
  videothumb: 'videothumb/',
  file: 'file/',
  /** Pictures of goods and orders. */
  card: 'customer/goods/image/',
}

/** Where the phone keeps the files that two identities sent each other. */
const getImUserFileDir = (own: string, peer: string, kind: keyof typeof folders) =>
  `_doc/chat/${own}/fileStorage/${peer}/${folders[kind]}`

/** A new file name, by the time and by chance. */
const newStem = () => `${Math.floor(Date.now() / 1000)}_${Math.floor(Math.random() * 1_000_000_000)}`

/** Where the phone keeps the picture of a card. */
const getCustomerMsgImgCachePath = (imageUrl: string, own: string, peer: string) =>
  `${getImUserFileDir(own, peer, 'card')}${newStem()}.${suffixOf(imageUrl) || 'jpg'}`

/** An address may carry a query. */
const suffixOf = (address: unknown) => extensionOf(String(address ?? '').replace(/[?#].*/s, ''))

/** What the sender's app added; nothing when it cannot be read. */
function customDataOf({ cloudCustomData }: ImMessage): Record<string, unknown> | null {
  try {
    const data = JSON.parse(cloudCustomData || 'null')
    return data && typeof data === 'object' ? data : null
  } catch {
    return null
  }
}

const sidesOf = ({ flow, from, to }: Pick<ImMessage, 'flow' | 'from' | 'to'>) =>
  flow === 'out' ? { own: from, peer: to } : { own: to, peer: from }

const imageFormats: Record<number, string> = { 1: 'jpg', 2: 'gif', 3: 'png', 4: 'bmp' }

/** Where the files of a picture, a film or a voice message go on this phone. */
function newPaths(message: ImMessage) {
  const { own, peer } = sidesOf(message)
  const stem = newStem()
  const path = (kind: keyof typeof folders, suffix: string) =>
    `${getImUserFileDir(own, peer, kind)}${stem}.${suffix}`
  switch (message.type) {
    case 'image': {
      const suffix = imageFormats[message.payload.imageFormat] ?? 'jpg'
      return { thumbPath: path('imagethumb', suffix), imagePath: path('image', suffix) }
    }
    case 'audio':
      return { audioPath: path('audio', suffixOf(message.payload.remoteAudioUrl) || 'mp3') }
    case 'video':
      return { videoPath: path('video', 'mp4'), thumbPath: path('videothumb', 'jpg') }
  }
}

function imageData({ payload }: ImMessage & { type: 'image' }) {
  const data: Partial<ImageMessageData> = {}
  for (const { type, imageUrl, width, height, size } of payload.imageInfoArray ?? []) {
    if (type === 0)
      Object.assign(data, { remoteImagePath: imageUrl, imageWidth: width, imageHeight: height, size })
    if (type === 1) Object.assign(data, { remoteThumbPath: imageUrl, thumbWidth: width, thumbHeight: height })
  }
  return data
}

const noImage = {
  remoteThumbPath: '',
  remoteImagePath: '',
  thumbWidth: 0,
  thumbHeight: 0,
  imageWidth: 0,
  imageHeight: 0,
  size: 0,
}

function videoData({ payload }: ImMessage & { type: 'video' }): Partial<VideoMessageData> {
  const {
    remoteVideoUrl,
    thumbUrl,
    thumbWidth,
    thumbHeight,
    videoFormat,
    videoSecond,
    videoSize,
    thumbSize,
  } = payload
  return {
    remoteVideoPath: remoteVideoUrl,
    remoteThumbPath: thumbUrl,
    videoFormat,
    videoSecond,
    videoSize,
    thumbSize,
    videoWidth: thumbWidth,
    videoHeight: thumbHeight,
  }
}

/**
 * A message of the chat service as the phone keeps it. The files of a received one get paths of this phone, whatever the
 * sender says; those of a sent one stay where they are.
 */
function recieverMessageDeal(message: ImMessage): ChatMessage {
  const custom = customDataOf(message)
  const sent = message.flow === 'out' && custom
  const { own, peer } = sidesOf(message)
  const data = (() => {
    switch (message.type) {
      case 'image':
        return { ...noImage, ...(sent || newPaths(message)), ...imageData(message) }
      case 'audio': {
        const { remoteAudioUrl, size, second } = message.payload
        return { myListen: 0, ...(sent || newPaths(message)), remoteAudioPath: remoteAudioUrl, size, second }
      }
      case 'video': {
        const thumb = {
          thumbWidth: Number(custom?.thumbWidth) || 960,
          thumbHeight: Number(custom?.thumbHeight) || 540,
        }
        return { ...thumb, ...(sent || newPaths(message)), ...videoData(message) }
      }
      case 'custom':
        return sent || !custom
          ? (custom ?? '')
          : withPicture(custom as unknown as CustomMessageCard, (address) =>
              getCustomerMsgImgCachePath(address, own, peer),
            )
      default:
        return ''
    }
  })()
  const isMedia = message.type === 'image' || message.type === 'audio' || message.type === 'video'
  return { ...message, payload: isMedia ? '' : message.payload, cloudCustomData: data } as ChatMessage
}

const imageSuffixes = ['jpg', 'png', 'jpeg', 'bmp', 'gif']
const fileSuffixes = ['doc', 'docx', 'txt', 'pdf', 'ppt', 'pptx', 'xls', 'xlsx']

const marks = { sending: '[发送中]', fail: '[发送失败]', success: '' }

const cardPreviews: Record<string, string> = {
  goods: '[商品消息]',
  order: '[订单消息]',
  quickOrder: '[商品交易消息]',
}

/** What chat messages and conversations look like on this phone, and where their files are. */
export const $timUtil = {
  conversationOf: (peer: string) => `${TYPES.CONV_C2C}${peer}`,
  sidesOf,
  recieverMessageDeal,
  getImUserFileDir,
  getCustomerMsgImgCachePath,
  newStem,
  suffixOf,

  /** Where a received document is kept. */
  getFilePath(message: ChatMessage & { type: 'file' }) {
    const { own, peer } = sidesOf(message)
    return getImUserFileDir(own, peer, 'file') + lastPart(message.payload.fileUrl)
  },

  /** "image", "file", or nothing for what cannot be sent. */
  checkImFileType(path?: string) {
    const suffix = extensionOf(path ?? '')
    return imageSuffixes.includes(suffix) ? 'image' : fileSuffixes.includes(suffix) ? 'file' : ''
  },

  /** The preview of a conversation's newest message. */
  getMessageForShow({ type, payload, messageForShow, isRevoked }: Partial<ChatConversation['lastMessage']>) {
    if (isRevoked) return '撤回了一条消息'
    if (!type || !payload || !messageForShow) return
    return (type === TYPES.MSG_CUSTOM && 'data' in payload && cardPreviews[payload.data]) || messageForShow
  },

  /** The same of a message that the phone has; without one, that of an empty conversation. */
  lastMessageOf(message?: ChatMessage): ChatConversation['lastMessage'] {
    const { type = '', payload, time = 0, status = 'success', from = '', isRevoked = false } = message ?? {}
    return {
      lastTime: time,
      messageForShow: marks[status] + previewOf(type, payload || {}),
      type: TYPES.MSG_TEXT,
      payload: { text: '' },
      isRevoked,
      fromAccount: from,
    }
  },

  /** Pinned conversations first, as they stand; then by their newest message. */
  sortConversationList: <Row extends { isPinned: boolean; lastMessage: { lastTime: number } }>(list: Row[]) =>
    list.sort(
      (a, b) =>
        Number(b.isPinned) - Number(a.isPinned) ||
        (a.isPinned ? 0 : b.lastMessage.lastTime - a.lastMessage.lastTime),
    ),

  /** What two identities are to each other when nobody knows. They may not chat. */
  getBizRelationDefault: (): Partial<BizRelation> => ({
    customer: false,
    customerManager: false,
    customerService: false,
    friendRelation: false,
    serviceProvider: false,
    teamRelation: false,
    tempChat: false,
  }),
}
