import type { BizRelation, ImConversation, ImMessageFields, Payloads, UserProfile } from '@contract/im'

interface Arrival {
  /** When it reached the phone, in Unix seconds, if that was long after it was sent. */
  arrived?: number
}

/** What the phone knows of a picture that was sent or received. Local paths first, where to fetch them after. */
export interface ImageMessageData extends Arrival {
  thumbPath: string
  imagePath: string
  remoteThumbPath: string
  remoteImagePath: string
  thumbWidth: number
  thumbHeight: number
  imageWidth: number
  imageHeight: number
  /** In bytes. */
  size: number
}

interface AudioMessageData {
  audioPath: string
  remoteAudioPath: string
  size: number
  second: number
  /** 1 once the receiver has heard it. */
  myListen: 0 | 1
}

export interface VideoMessageData extends Arrival {
  videoPath: string
  thumbPath: string
  remoteVideoPath: string
  remoteThumbPath: string
  videoFormat: string
  videoSecond: number
  videoSize: number
  videoWidth: number
  videoHeight: number
  thumbSize: number
  thumbWidth: number
  thumbHeight: number
}

type Shown<Name extends string> = Record<Name, string | number>

export interface GoodsCard extends Shown<'goodsCode' | 'goodsIntro' | 'minSellPrice' | 'maxSellPrice'> {
  customerMsgType: 'goods'
  goodsName: string
  mainImgUrl: string
  /** Where the phone keeps the picture. */
  cachePath: string
}

export interface OrderCard extends Shown<
  | 'shopOrderCode'
  | 'skuSpec'
  | 'sellPrice'
  | 'goodsAmount'
  | 'createTime'
  | 'money'
  | 'postageMoney'
  | 'goodsCnt'
  | 'notice'
> {
  customerMsgType: 'order'
  goodsName: string
  skuImgUrl: string
  cachePath: string
}

export interface QuickOrderCard extends Shown<
  | 'quickOrderCode'
  | 'skuName'
  | 'sellPrice'
  | 'goodsAmount'
  | 'moneyAmount'
  | 'postageMoney'
  | 'goodsCnt'
  | 'createTime'
  | 'notice'
> {
  customerMsgType: 'quickOrder'
  goodsName: string
}

export interface GoodsPreselectionCard extends Shown<
  'quickPreselectionCode' | 'skuName' | 'goodsAmount' | 'goodsCnt' | 'createTime' | 'notice'
> {
  customerMsgType: 'goodsPreselection'
  goodsName: string
}

export type CustomMessageCard = GoodsCard | OrderCard | QuickOrderCard | GoodsPreselectionCard

export type MediaData = ImageMessageData | AudioMessageData | VideoMessageData

interface Fields extends Omit<ImMessageFields, 'status' | 'cloudCustomData'> {
  status: 'sending' | 'success' | 'fail'
  /** What it takes to send a failed message again. */
  reSendPayload?: object | ''
}

/** A message as the phone keeps and shows it: what belongs to its files or its card is in `cloudCustomData`. */
export type ChatMessage = Fields &
  (
    | { type: 'text'; payload: Payloads['text']; cloudCustomData: '' }
    | { type: 'image'; payload: ''; cloudCustomData: ImageMessageData }
    | { type: 'audio'; payload: ''; cloudCustomData: AudioMessageData }
    | { type: 'video'; payload: ''; cloudCustomData: VideoMessageData }
    | { type: 'file'; payload: Payloads['file']; cloudCustomData: '' }
    /** Without a card when the sender's app gave none that can be read. */
    | { type: 'custom'; payload: Payloads['custom']; cloudCustomData: CustomMessageCard | '' }
  )

/** A conversation as the phone keeps and shows it, with what the platform knows of the other side. */
export interface ChatConversation extends Omit<ImConversation, 'userProfile'> {
  userProfile: ImConversation['userProfile'] & Partial<UserProfile>
  bizRelation: Partial<BizRelation>
}
