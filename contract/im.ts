import type { IdentityType } from './account'
import type { Flag, Nothing } from './calls'

/** The words of the chat service. Phones keep messages with them, so they never change. */
export const TYPES = {
  MSG_TEXT: 'text',
  MSG_IMAGE: 'image',
  MSG_AUDIO: 'audio',
  MSG_VIDEO: 'video',
  MSG_FILE: 'file',
  MSG_CUSTOM: 'custom',
  /** A conversation of two. */
  CONV_C2C: 'C2C',
  NET_STATE_CONNECTED: 'connected',
  NET_STATE_CONNECTING: 'connecting',
  NET_STATE_DISCONNECTED: 'disconnected',
} as const

/** The chat account of one identity. Its id begins with a letter; it names folders and databases. */
export interface ImAccount {
  imUserId: string
  /** The account number, or the employee number. */
  accountNo: string
  platAccountType: IdentityType
  forbidState?: Flag
  forbidTime?: string
}

/** With what proves it to the chat service. For the login only: it is neither stored nor logged. */
export interface ImLoginAccount extends ImAccount {
  imToken: string
}

export interface ImageInfo {
  /** 0 the full picture, 1 its thumbnail. */
  type: 0 | 1
  imageUrl: string
  width: number
  height: number
  size: number
}

/** What a message of each type holds. Files of messages have addresses that end in their true extension. */
export interface Payloads {
  text: { text: string }
  /** `imageFormat` 1 jpg, 2 gif, 3 png, 4 bmp, 255 any other. */
  image: { imageFormat: number; imageInfoArray: ImageInfo[] }
  audio: { remoteAudioUrl: string; size: number; second: number }
  video: {
    remoteVideoUrl: string
    thumbUrl: string
    videoFormat: string
    videoSecond: number
    videoSize: number
    thumbSize: number
    thumbWidth: number
    thumbHeight: number
  }
  file: { fileName: string; fileUrl: string; fileSize: number }
  /** `data` is the kind of a business card; the card itself is the message's `cloudCustomData`. */
  custom: { data: string; description: string; extension: string }
}
export type MessageType = keyof Payloads

export interface ImMessageFields {
  /** Given by the sender's phone, in the order of sending; the same when the message is sent again. */
  ID: string
  /** "C2C" and the other side's IM user id. */
  conversationID: string
  conversationType: typeof TYPES.CONV_C2C
  to: string
  from: string
  flow: 'in' | 'out'
  /** Unix seconds, by the clock of the service. Messages are ordered by it, then by `ID`. */
  time: number
  status: 'unSend' | 'success' | 'fail'
  /** What was taken back is an empty text from then on. */
  isRevoked: boolean
  /** The account that took it back. */
  revoker: string
  isPeerRead: boolean
  isDeleted: boolean
  isModified: boolean
  /** What the sender's app adds, as text. */
  cloudCustomData: string
  priority: string
  /** The sender's name and picture at that time. */
  nick: string
  avatar: string
  nameCard: string
  atUserList: string[]
  needReadReceipt: boolean
  readReceiptInfo: object
  isBroadcastMessage: boolean
  isSupportExtension: boolean
}

/** A message as the chat service gives it. */
export type ImMessage = {
  [Type in MessageType]: ImMessageFields & { type: Type; payload: Payloads[Type] }
}[MessageType]

export interface ImConversation {
  /** "C2C" and the other side's IM user id. */
  conversationID: string
  type: typeof TYPES.CONV_C2C
  subType: string
  unreadCount: number
  /** The newest message; all fields empty, and `lastTime` 0, when none is left. */
  lastMessage: {
    lastTime: number
    /** A preview to show. */
    messageForShow: string
    type: MessageType | ''
    payload: Payloads[MessageType] | ''
    isRevoked: boolean
    fromAccount: string
  }
  isPinned: boolean
  userProfile: { userID: string; nick: string; avatar: string }
  remark: string
  messageRemindType: string
  groupProfile: object
  groupAtInfoList: object[]
  markList: string[]
  customData: string
  conversationGroupList: string[]
}

/** Who stands behind an IM user id. */
export interface UserProfile {
  imUserId: string
  accountType: IdentityType
  /** The account number, or the employee number. */
  accountNo: string
  nick: string
  avatar: string
  /** For employees; `shopOpen` is 1 when the organisation's shop is open. */
  employeeProfile: {
    orgCode: string
    orgName: string
    orgShortName: string
    orgEmployeeNo: string
    shopOpen: Flag
  } | null
  /** For persons. */
  userAccountProfile: { userAccountNo: string } | null
}

/** One of two identities, as the one that asks sees it. */
export interface RelationSide {
  identityType: IdentityType
  identityCode: string
  imUserId: string
  orgCode: string
  nickName: string
  /** The private name that the other one gave it. Empty, as is the next one, for the side that asks. */
  noteName: string
  /** What the other one's organisation calls a person whom it serves. */
  customerNoteName: string
  /** The name to show. */
  showName: string
  /** 1 when it refuses the other one's messages. */
  refuseChatState: Flag
  /** Whether it may buy, and sell, in quick trade. */
  quickShowBuy: boolean
  quickShowSell: boolean
  /** Whether it may look at what its organisation has sold there. */
  quickShowSold: boolean
  /** Whether its person has ever signed in on a phone. */
  loginApp: boolean
}

/** What another identity is to one's own. */
export interface BizRelation {
  customer: boolean
  customerManager: boolean
  customerService: boolean
  friendRelation: boolean
  serviceProvider: boolean
  /** Colleagues. */
  teamRelation: boolean
  /** They may chat for now, without any other relation. */
  tempChat: boolean
  canChat: boolean
  /** The other one is gone, and this is who looks after the customer instead; empty where nobody does. */
  standIn?: string
  /** The same where the other one is there, but may not be written to any more. */
  contact?: string
  /** One of the two refuses the other's messages. */
  hasRefuseChat: boolean
  myIdentityInfo: RelationSide
  targetIdentityInfo: RelationSide
}

export interface ImCalls {
  'chat/im/getImIdentityLoginKey': { ask: Nothing; data: ImLoginAccount[] }
  'chat/im/getImIdentityLoginKeyOne': {
    ask: { platAccountType: IdentityType; imUserId: string }
    data: ImLoginAccount
  }
  'chat/im/getUserProfile': { ask: { imUserIds: string[] }; data: UserProfile[] }
  'relation/getUserBizRelation': {
    ask: { myImUserId: string; targetImUserIds: string[] | string }
    data: BizRelation[]
  }
  'chat/chat-config/updateRefuseChatState': {
    ask: {
      myIdentyType: IdentityType
      targetIdentyCode: string
      targetIdentyType: IdentityType
      refuseState: Flag
    }
    data: null
  }
}
