import type { ImConversation, ImMessage, TYPES } from '@contract/im'
import type { Place } from '@contract/im-wire'

export const EVENT = {
  SDK_READY: 'SDK_READY',
  SDK_NOT_READY: 'SDK_NOT_READY',
  SDK_RELOAD: 'SDK_RELOAD',
  MESSAGE_RECEIVED: 'MESSAGE_RECEIVED',
  MESSAGE_REVOKED: 'MESSAGE_REVOKED',
  MESSAGE_DELETED: 'MESSAGE_DELETED',
  MESSAGE_READ_BY_PEER: 'MESSAGE_READ_BY_PEER',
  CONVERSATION_LIST_UPDATED: 'CONVERSATION_LIST_UPDATED',
  NET_STATE_CHANGE: 'NET_STATE_CHANGE',
  ERROR: 'ERROR',
} as const

export interface ImFailure {
  code: number
  message: string
}

export interface Deleted {
  conversationID: string
  ID: string
  time?: number
}

/** What comes with each event. */
export interface ImEvents {
  /**
   * The login holds. With `resumed`, all that happened after `since` has been told; otherwise the conversations are to be read
   * anew. It also holds while the connection is lost: messages wait, and what was missed is told later.
   */
  SDK_READY: { resumed: boolean }
  /** The login holds no longer. */
  SDK_NOT_READY: null
  /** More was missed than the service keeps: the conversations are to be read anew. */
  SDK_RELOAD: null
  /** In order. Also own ones, from whichever phone they were sent. */
  MESSAGE_RECEIVED: ImMessage[]
  MESSAGE_REVOKED: Pick<ImMessage, 'ID' | 'conversationID' | 'from' | 'to'>[]
  /** By the person, maybe on another phone; with a `time`, all up to this message. */
  MESSAGE_DELETED: Deleted[]
  /** The newest own message that the other side has read, of each conversation. */
  MESSAGE_READ_BY_PEER: Pick<ImMessage, 'ID' | 'conversationID' | 'from' | 'to' | 'time'>[]
  /** Conversations that were read, pinned, cleared or deleted, maybe on another phone. */
  CONVERSATION_LIST_UPDATED: Pick<ImConversation, 'conversationID'>[]
  NET_STATE_CHANGE: {
    state:
      | typeof TYPES.NET_STATE_CONNECTED
      | typeof TYPES.NET_STATE_CONNECTING
      | typeof TYPES.NET_STATE_DISCONNECTED
  }
  /** 2999: the login has run out and needs a new signature. */
  ERROR: ImFailure
}

export interface ImEvent<Name extends keyof ImEvents = keyof ImEvents> {
  name: Name
  data: ImEvents[Name]
  /**
   * The number of the last event that was told. Who keeps it, after what was told, passes it to the next `login` as `since` and
   * gets only the rest.
   */
  number: number
}

export interface ImageFile {
  tempFilePaths: string[]
  tempFiles: { path: string; size: number }[]
}
export interface AudioFile {
  tempFilePath: string
  /** In milliseconds. */
  duration: number
  fileSize: number
}
export interface VideoFile {
  tempFilePath: string
  /** In seconds. */
  duration: number
  size: number
  width: number
  height: number
  /** The path of its first picture. */
  thumbUrl?: string
}

export interface Picture {
  path: string
  size: number
  width: number
  height: number
}

/** What the client needs of the phone to send files. */
export interface UploadPlugin {
  /** Posts a file and gives the answer. Fails with an `ImFailure`: 503 is tried again, 2999 ends the login. */
  upload(path: string, target: { url: string; headers: Record<string, string> }): Promise<{ url: string }>
  /** A picture as it is to be sent, and a small one to show in the chat where that saves much. */
  picture(path: string): Promise<Picture & { thumb?: Picture }>
}

/** The client of one chat account. What fails rejects with an `ImFailure`. */
export interface ImSdk {
  setLogLevel(level: number): void
  registerPlugin(plugin: UploadPlugin): void
  on<Name extends keyof ImEvents, Context>(
    event: Name,
    handler: (this: Context, event: ImEvent<Name>) => unknown,
    context?: Context,
  ): void

  /** Goes on trying by itself when there is no connection. `kept` is the last event noted as kept, `since` unless given. */
  login(account: { userID: string; userSig: string; since?: number; kept?: number }): Promise<{
    data: { repeatLogin: boolean }
  }>
  /** What was told up to this event is on the phone's disk; the service need not keep it for long. */
  noteKept(number: number): void
  logout(): Promise<void>
  /** Ends the connection and silences all events. */
  destroy(): void

  getConversationList(): Promise<{ data: { conversationList: ImConversation[] } }>
  getConversationProfile(conversationID: string): Promise<{ data: { conversation: ImConversation } }>
  /** Both refuse with 2500 when the service does not know the conversation. */
  deleteConversation(conversationID: string): Promise<void>
  clearHistoryMessage(conversationID: string): Promise<void>
  pinConversation(ask: { conversationID: string; isPinned: boolean }): Promise<{
    data: { conversationID: string }
  }>
  /** Up to a message. */
  setMessageRead(ask: { conversationID: string } & Place): Promise<void>

  /** The page before a message, oldest first; without one the newest page. */
  getMessageList(ask: { conversationID: string; nextReqMessageID?: string; count?: number }): Promise<{
    data: { messageList: ImMessage[]; nextReqMessageID: string; isCompleted: boolean }
  }>
  /** Of one conversation. Messages that the service has forgotten are deleted on all phones, too. */
  deleteMessage(messages: Pick<ImMessage, 'ID' | 'conversationID'>[]): Promise<{
    data: { messageList: { ID: string }[] }
  }>

  /**
   * Fills the message itself: `status`, `time` and the addresses of its files. Waits for a lost connection. Sent again, it
   * counts once. Its files take long: `isWanted` is asked after them, and without it the message does not go out.
   */
  sendMessage(
    message: ImMessage,
    isWanted?: () => Promise<boolean>,
  ): Promise<{ data: { message: ImMessage } }>
  /** Finds the message by its `ID`. */
  revokeMessage(message: Pick<ImMessage, 'ID'>): Promise<void>
}
