import { TYPES } from '@contract/im'
import type { Place } from '@contract/im-wire'
import type { ChatConversation, ChatMessage } from '@/store/chatRecords'
import { opened, table } from './table'

export type Stored<Entry> = Entry & { myImUserId: string; targetImUserId: string }

export const conversations = table<Stored<ChatConversation>>('im_conversation', {
  conversationID: 'key',
  myImUserId: 'text',
  targetImUserId: 'text',
  type: 'text',
  subType: 'text',
  unreadCount: 'integer',
  lastMessage: 'json',
  groupProfile: 'json',
  userProfile: 'json',
  groupAtInfoList: 'json',
  remark: 'text',
  isPinned: 'flag',
  messageRemindType: 'text',
  markList: 'json',
  customData: 'json',
  bizRelation: 'json',
  conversationGroupList: 'json',
})

export const messages = table<Stored<ChatMessage>>('im_message', {
  ID: 'key',
  myImUserId: 'text',
  targetImUserId: 'text',
  type: 'text',
  payload: 'json',
  conversationID: 'text',
  conversationType: 'text',
  to: 'text',
  from: 'text',
  flow: 'text',
  time: 'integer',
  status: 'text',
  isRevoked: 'flag',
  priority: 'text',
  nick: 'text',
  avatar: 'text',
  isPeerRead: 'flag',
  nameCard: 'text',
  atUserList: 'json',
  cloudCustomData: 'json',
  isDeleted: 'flag',
  isModified: 'flag',
  needReadReceipt: 'flag',
  readReceiptInfo: 'json',
  isBroadcastMessage: 'mark',
  isSupportExtension: 'mark',
  revoker: 'text',
  reSendPayload: 'json',
})

/** Messages whose file is still to be fetched. */
export const missing = table<{ ID: string }>('im_missing', { ID: 'key' })

/**
 * How far an identity's chats are known: every message up to `time`, every event up to `number`; up to `kept` with the files
 * that are fetched before anybody looks at them.
 */
export interface Progress {
  number: number
  kept: number
  time: number
  /** When all conversations were last asked for, in Unix seconds. */
  checked: number
}
export const progress = table<Progress>('im_progress', {
  imUserId: 'key',
  number: 'integer',
  kept: 'integer',
  time: 'integer',
  checked: 'integer',
})
export const noProgress: Progress = { number: 0, kept: 0, time: 0, checked: 0 }

/** What people do that the chat service is to hear of, with what belongs to it. */
export interface Changes {
  /** A message that stands among the others, `sending`. `inTurn` waits for the files of those before it. */
  send: { inTurn: boolean }
  /** Older builds don't say where it stood. */
  delete: { conversationID: string } | null
  revoke: null
  /** Up to this message. */
  read: Place
  pin: { isPinned: boolean }
}
/** `about` is the ID of the message or of the conversation. */
export type Change = {
  [Kind in keyof Changes]: { kind: Kind; about: string; more: Changes[Kind] }
}[keyof Changes]

export const changes = table<Change>('im_change', { kind: 'key', about: 'key', more: 'json' })

// Used in the indexes and in the questions: SQLite takes an index only where both are the same.
export const isMedia = `type in ('${TYPES.MSG_IMAGE}', '${TYPES.MSG_VIDEO}')`
export const isUnread = `flow = 'out' and isPeerRead = 'false'`
export const isUnsent = `status != 'success'`

/** Gives the name of an identity's database, which is open from then on. */
export const initImDb = (imUserId: string) =>
  opened(
    `${imUserId}_im`,
    [
      ...[conversations, messages, progress, changes].flatMap(({ create }) => create),
      // Pages are read along these indexes, so they cost the same however long the chat is.
      'create index if not exists im_message_order on im_message (conversationID, time, ID)',
      `create index if not exists im_message_media on im_message (conversationID, time, ID) where ${isMedia}`,
      `create index if not exists im_message_unread on im_message (conversationID, time) where ${isUnread}`,
      `create index if not exists im_message_unsent on im_message (time, ID) where ${isUnsent}`,
      // Without its change, which can be lost with damage, a message would be on its way for ever.
      `update im_message set status = 'fail' where ${isUnsent} and status = 'sending'
      and ID not in (select about from im_change where kind = 'send')`,
      // New tables stand last: one that has lost its first page is read as if it had just been made.
      ...missing.create,
      // Older builds fetched files only when their chat was opened.
      `insert or ignore into im_missing select ID from im_message
      where exists (select 1 from im_progress where kept is null) and status = 'success' and isRevoked = 'false'
      and type in ('${TYPES.MSG_AUDIO}', '${TYPES.MSG_IMAGE}', '${TYPES.MSG_FILE}')`,
      'update im_progress set kept = 0 where kept is null',
    ],
    // The chat service is asked anew for all that it still has.
    'delete from im_progress',
  )
