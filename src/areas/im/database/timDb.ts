import { TYPES } from '@contract/im'
import type { Place } from '@contract/im-wire'
import { pick } from '@rules/pick'
import { $sqliteDbUtil, type Value, type Values } from '@/platform/database'
import type { ChatConversation, ChatMessage } from '@/store/chatRecords'
import {
  changes,
  conversations,
  initImDb,
  isMedia,
  isUnread,
  isUnsent,
  messages,
  missing,
  progress,
  type Change,
  type Progress,
  type Stored,
} from './chatTables'

type Step = [statement: string, values?: Values]

const run = (own: string, statement: string, ...values: Value[]) =>
  $sqliteDbUtil.executeSql(initImDb(own), statement, values)
const find = <Found extends ChatMessage>(own: string, condition: string, ...values: Value[]) =>
  messages.find(initImDb(own), condition, values) as Promise<Stored<Found>[] | null>

const first = async <Entry>(found: Promise<Entry[] | null>) => (await found)?.[0] ?? null
const reversed = async <Entry>(found: Promise<Entry[] | null>) => (await found)?.reverse() ?? null

const delivered = `where conversationID = ? and status = 'success'`

const rowsOf = (own: string, list: ChatMessage[]) =>
  list.map((message) => ({
    ...message,
    myImUserId: own,
    targetImUserId: message.flow === 'in' ? message.from : message.to,
  }))

/** A text as it stands inside stored JSON. */
const inJson = (text: string) => JSON.stringify(text).slice(1, -1)

/** The signs by which a search means any text. */
const asItIs = (text: string) => text.replace(/[%_!]/g, '!$&')

const deletion = 'delete from im_message where ID in (select value from json_each(?))'
/** What was deleted since the app was opened: answers of the service that were on their way may still hold it. */
const deleted = new Set<string>()
const noteDeleted = (own: string, ids: string[]) => ids.forEach((ID) => deleted.add(`${own} ${ID}`))

/** Keeps what the person has done, for the phone and for the chat service: both or nothing. */
const make = (own: string, made: Change[], ...steps: Step[]) =>
  $sqliteDbUtil.executeTransaction(initImDb(own), [...steps, changes.writing(made)])

/**
 * The chats of every identity on this phone, each in a database of its own. Nothing here throws: what cannot be read is
 * null, and what cannot be written is false.
 */
export const $timDb = {
  initImDb,
  updateConversationDb: (own: string, changed: ChatConversation[]) =>
    conversations.write(
      initImDb(own),
      changed.map((entry) => ({ ...entry, myImUserId: own, targetImUserId: entry.userProfile.userID })),
    ),
  /** Writes only who the other sides are, and what to the identity. */
  updateConversationPeers: (own: string, changed: ChatConversation[]) =>
    run(
      own,
      `update im_conversation
        set userProfile = peer.value ->> 'userProfile', bizRelation = peer.value ->> 'bizRelation'
        from json_each(?) peer where conversationID = peer.value ->> 'conversationID'`,
      JSON.stringify(changed.map((entry) => pick(entry, 'conversationID', 'userProfile', 'bizRelation'))),
    ),
  getConversationListDb: (own: string) => conversations.find(initImDb(own)),
  /** Whether it is read and has no conversation. */
  isEmpty: async (own: string) => (await conversations.find(initImDb(own), 'limit 1'))?.length === 0,
  updateConversationPin: (own: string, conversationID: string, isPinned: boolean) =>
    make(
      own,
      [{ kind: 'pin', about: conversationID, more: { isPinned } }],
      [
        'update im_conversation set isPinned = ? where conversationID = ?',
        [String(isPinned), conversationID],
      ],
    ),
  /** The person has read a conversation up to a message. */
  updateConversationUnRead: (own: string, conversationID: string, { time, ID }: Place) =>
    make(
      own,
      [{ kind: 'read', about: conversationID, more: { time, ID } }],
      ['update im_conversation set unreadCount = 0 where conversationID = ?', [conversationID]],
    ),
  updateConversationLast: (
    own: string,
    conversationID: string,
    lastMessage: ChatConversation['lastMessage'],
  ) =>
    run(
      own,
      'update im_conversation set lastMessage = ? where conversationID = ?',
      JSON.stringify(lastMessage),
      conversationID,
    ),
  getCoversationDb: (own: string, conversationID: string) =>
    conversations.find(initImDb(own), 'where conversationID = ?', [conversationID]),
  deleteConversation: (own: string, conversationID: string) =>
    run(own, 'delete from im_conversation where conversationID = ?', conversationID),

  /** Writes messages of one identity, all or none. */
  updateMessageDb: (own: string, changed: ChatMessage[]) =>
    messages.write(initImDb(own), rowsOf(own, changed)),
  /** The same of new ones, some of which have files that are to be fetched. */
  addMessages: (own: string, added: ChatMessage[], withFiles: ChatMessage[]) =>
    withFiles.length
      ? $sqliteDbUtil.executeTransaction(initImDb(own), [
          messages.writing(rowsOf(own, added)),
          missing.writing(withFiles),
        ])
      : $timDb.updateMessageDb(own, added),
  /** Messages whose file is still to be fetched, but for some; the newest first. */
  getMissing: (own: string, count: number, except: string[] = []) =>
    find(
      own,
      `where ID in (select ID from im_missing except select value from json_each(?))
        order by time desc, ID desc limit ?`,
      JSON.stringify(except),
      count,
    ),
  deleteMissing: (own: string, ids: string[]) =>
    run(own, 'delete from im_missing where ID in (select value from json_each(?))', JSON.stringify(ids)),
  getMessage: (own: string, ID: string) => first(find(own, 'where ID = ?', ID)),
  /** Oldest first. The plus has them looked up by their IDs, not in the whole conversation. */
  getMessageListByIds: (own: string, conversationID: string, ids: string[]) =>
    find(
      own,
      'where +conversationID = ? and ID in (select value from json_each(?)) order by time, ID',
      conversationID,
      JSON.stringify(ids),
    ),
  /** The newest message that the chat service has had. */
  getLastMessage: (own: string, conversationID: string) =>
    first(find(own, `${delivered} order by time desc, ID desc limit 1`, conversationID)),
  /** The same of each of some conversations. */
  getLastMessages: (own: string, conversationIDs: string[]) =>
    find(
      own,
      `where ID in (select (select ID from im_message
        where conversationID = value and status = 'success' order by time desc, ID desc limit 1) from json_each(?))`,
      JSON.stringify(conversationIDs),
    ),
  /** The oldest one. */
  getFirstMessage: (own: string, conversationID: string) =>
    first(find(own, `${delivered} order by time, ID limit 1`, conversationID)),

  /** What the chat service does not have, in all conversations; the newest last. */
  getUnsent: (own: string) => find(own, `where ${isUnsent} order by time, ID`),

  /** The newest messages of a conversation, oldest of them first. */
  getMessageListLast: (own: string, conversationID: string, count: number) =>
    reversed(
      find(own, 'where conversationID = ? order by time desc, ID desc limit ?', conversationID, count),
    ),
  /** Those just before a message, oldest first. */
  getMessageListBefore: (own: string, conversationID: string, { time, ID }: Place, count: number) =>
    reversed(
      find(
        own,
        'where conversationID = ? and (time, ID) < (?, ?) order by time desc, ID desc limit ?',
        conversationID,
        time,
        ID,
        count,
      ),
    ),
  /** What the service has had up to a message. */
  getMessageListUntil: (own: string, conversationID: string, { time, ID }: Place, count: number) =>
    find(own, `${delivered} and (time, ID) <= (?, ?) limit ?`, ...[conversationID, time, ID, count]),
  /** Those just after a message, oldest first. */
  getMessageListAfter: (own: string, conversationID: string, { time, ID }: Place, count: number) =>
    find(
      own,
      'where conversationID = ? and (time, ID) > (?, ?) order by time, ID limit ?',
      conversationID,
      time,
      ID,
      count,
    ),

  /**
   * Texts that hold a keyword, newest first; of one conversation or of all. Few are read out of their JSON, where a line
   * break is an "n" too.
   */
  searchText: (own: string, keyword: string, conversationID?: string) =>
    find<ChatMessage & { type: 'text' }>(
      own,
      `where type = ? and payload like ? escape '!' and payload ->> 'text' like ? escape '!' and isRevoked = 'false'
        ${conversationID ? 'and conversationID = ?' : ''} order by time desc, ID desc`,
      ...[
        TYPES.MSG_TEXT,
        `{"text":"%${asItIs(inJson(keyword))}%"}`,
        `%${asItIs(keyword)}%`,
        ...(conversationID ? [conversationID] : []),
      ],
    ),
  /** Pictures and films of a conversation, newest first, from before a message or from the newest on. */
  searchMedia: (own: string, conversationID: string, before: Place | null, count: number) =>
    find(
      own,
      `where conversationID = ? and ${isMedia} and isRevoked = 'false'
        ${before ? 'and (time, ID) < (?, ?)' : ''} order by time desc, ID desc limit ?`,
      conversationID,
      ...(before ? [before.time, before.ID] : []),
      count,
    ),

  async clearMessage(own: string, conversationID: string) {
    const onTheirWay = await find(own, "where conversationID = ? and status = 'sending'", conversationID)
    const ids = (onTheirWay ?? []).map(({ ID }) => ID)
    if (ids.length && !(await $timDb.deleteMessage(own, conversationID, ids))) return false
    return run(own, 'delete from im_message where conversationID = ?', conversationID)
  },
  deleteMessage(own: string, conversationID: string, ids: string[]) {
    noteDeleted(own, ids)
    return make(
      own,
      ids.map((ID) => ({ kind: 'delete', about: ID, more: { conversationID } })),
      // What is on its way may arrive all the same: it is taken back first.
      [
        `replace into im_change (kind, about, more) select 'revoke', ID, '' from im_message
          where ID in (select value from json_each(?)) and status = 'sending'`,
        [JSON.stringify(ids)],
      ],
      [deletion, [JSON.stringify(ids)]],
    )
  },
  /** The same where the service has told of it. */
  removeMessage(own: string, list: ChatMessage[]) {
    const ids = list.map(({ ID }) => ID)
    noteDeleted(own, ids)
    return run(own, deletion, JSON.stringify(ids))
  },
  /** Gives the question whether the person has deleted a message, which the service may still tell of. */
  async getDeleted(own: string) {
    const waiting = (await changes.find(initImDb(own), "where kind = 'delete'")) ?? []
    return (ID: string) => deleted.has(`${own} ${ID}`) || waiting.some(({ about }) => about === ID)
  },
  revokeMessage: (own: string, ID: string) => make(own, [{ kind: 'revoke', about: ID, more: null }]),
  /** Messages that are to be sent from now on. */
  sendMessage: (own: string, list: ChatMessage[]) =>
    make(
      own,
      list.map(({ ID, reSendPayload: file }) => ({
        kind: 'send',
        about: ID,
        more: { inTurn: !!file || list.length > 1 },
      })),
      messages.writing(rowsOf(own, list)),
    ),
  updateMessageFailed: (own: string, ID: string) =>
    run(own, `update im_message set status = 'fail' where ID = ?`, ID),
  updateMessagePeerRead: (own: string, conversationID: string, time: number) =>
    run(
      own,
      `update im_message set isPeerRead = 'true' where conversationID = ? and time <= ? and ${isUnread}`,
      conversationID,
      time,
    ),
  updateMessageAudioListen: (own: string, ID: string) =>
    run(
      own,
      `update im_message set cloudCustomData = json_set(cloudCustomData, '$.myListen', 1)
        where ID = ? and flow = 'in' and cloudCustomData != ''`,
      ID,
    ),
  updateMessageRevoked: (own: string, ids: string[]) =>
    run(
      own,
      `update im_message set isRevoked = 'true' where ID in (select value from json_each(?))`,
      JSON.stringify(ids),
    ),

  getProgress: (own: string) => first(progress.find(initImDb(own))),
  saveProgress: (own: string, known: Progress) =>
    progress.write(initImDb(own), [{ imUserId: own, ...known }]),

  /** What the chat service has not answered yet, in the order in which it was done. */
  getChanges: (own: string) => changes.find(initImDb(own), 'order by rowid'),
  /** The service has answered. What the person has done since about the same stays. */
  deleteChange(own: string, { kind, about, more }: Change) {
    if (kind === 'delete') noteDeleted(own, [about])
    return run(
      own,
      'delete from im_change where kind = ? and about = ? and more = ?',
      kind,
      about,
      more ? JSON.stringify(more) : '',
    )
  },

  /** How many messages of the other side came after one. */
  async countReceived(own: string, conversationID: string, { time, ID }: Place) {
    const rows = await $sqliteDbUtil.executeSelectSql<{ count: number }>(
      initImDb(own),
      `select count(*) count from im_message
        where conversationID = ? and (time, ID) > (?, ?) and flow = 'in' and isRevoked = 'false'`,
      [conversationID, time, ID],
    )
    return rows?.[0]?.count ?? 0
  },
}
