import type { ImConversation } from '@contract/im'
import { refusal, type Place, type WireConversation } from '@contract/im-wire'
import { now } from '../clock'
import { sql } from '../database'
import { findIdentity } from '../records/identity/identity'
import { nameFor, profileOf } from '../records/identity/profile'
import { refuse } from '../refuse'
import { addEvent } from './events'
import { drop, keptFor } from './forget'
import { conversationWith, lineOf, messageIn, type MessageRow } from './tables'

interface ConversationRow {
  peer: string
  unread: number
  pinned: number
  /** The newest message as JSON, also when it is older than the history. A phone that has older ones shows its own. */
  last: string | null
  readTime: number
  readID: string
}

const none: ImConversation['lastMessage'] = {
  lastTime: 0,
  messageForShow: '',
  type: '',
  payload: '',
  isRevoked: false,
  fromAccount: '',
}

const find = (owner: string, peer: string) =>
  sql<ConversationRow>('SELECT * FROM imConversation WHERE owner = ? AND peer = ?', owner, peer)[0]

function need(owner: string, peer: string) {
  const conversation = find(owner, peer)
  if (!conversation) throw refuse('会话不存在', refusal.noConversation)
  return conversation
}

function shown(owner: string, { peer, unread, pinned, last }: ConversationRow): WireConversation {
  const [mine, other] = [findIdentity(owner), findIdentity(peer)]
  const profile = other && profileOf(other.identyType, other.identyCode)
  return {
    conversationID: conversationWith(peer),
    unreadCount: unread,
    isPinned: pinned === 1,
    lastMessage: last ? JSON.parse(last) : none,
    userProfile: {
      userID: peer,
      nick: mine && profile ? nameFor(mine, profile) : '',
      avatar: profile?.logo ?? '',
    },
  }
}

export const conversationsOf = (owner: string) =>
  sql<ConversationRow>('SELECT * FROM imConversation WHERE owner = ?', owner).map((row) => shown(owner, row))

/** With whom an account has chats. */
export const peersOf = (owner: string) =>
  sql<{ peer: string }>('SELECT peer FROM imConversation WHERE owner = ?', owner).map(({ peer }) => peer)

export const hasChat = (owner: string, peer: string) => find(owner, peer) !== undefined

export const conversationOf = (owner: string, peer: string) => shown(owner, need(owner, peer))

/** Brings the preview of a conversation in line with its history, unless it tells of another message than the `changed` one. */
export function refreshLast(owner: string, peer: string, changed?: string) {
  const shownID = changed && JSON.parse(find(owner, peer)?.last ?? '{}').ID
  if (shownID && shownID !== changed) return
  const [row] = sql<MessageRow>(
    `SELECT imMessage.* FROM imHistory JOIN imMessage USING (ID) WHERE owner = ? AND peer = ?
     ORDER BY imHistory.time DESC, imHistory.ID DESC LIMIT 1`,
    owner,
    peer,
  )
  let last: (ImConversation['lastMessage'] & { ID: string }) | undefined
  if (row) {
    const message = messageIn(row)
    const { ID, type, payload, isRevoked, time, from } = message
    last = {
      ID,
      lastTime: time,
      messageForShow: lineOf(message),
      type,
      payload,
      isRevoked,
      fromAccount: from,
    }
  }
  const text = last ? JSON.stringify(last) : null
  sql('UPDATE imConversation SET last = ? WHERE owner = ? AND peer = ?', text, owner, peer)
}

/** Counts a message of a conversation, which may be its first. */
export function countMessage(owner: string, peer: string, unread: 0 | 1) {
  sql(
    `INSERT INTO imConversation (owner, peer, unread) VALUES (?, ?, ?)
     ON CONFLICT DO UPDATE SET unread = unread + excluded.unread`,
    owner,
    peer,
    unread,
  )
  refreshLast(owner, peer)
}

/** How far the other side has read. */
export function readMark(owner: string, peer: string) {
  const { readTime = 0, readID = '' } = find(peer, owner) ?? {}
  return ({ time, ID }: { time: number; ID: string }) =>
    time < readTime || (time === readTime && ID <= readID)
}

/** Marks as read what stands up to a place; both sides learn of it. */
export function markRead(owner: string, peer: string, { time, ID }: Place) {
  const [later] = sql<{ unread: number }>(
    `SELECT count(*) AS unread FROM imHistory JOIN imMessage USING (ID)
     WHERE owner = ? AND peer = ? AND (imHistory.time, ID) > (?, ?) AND sender = peer`,
    owner,
    peer,
    time,
    ID,
  )
  const { unread } = later!
  if ((find(owner, peer)?.unread ?? 0) <= unread) return
  sql(
    'UPDATE imConversation SET unread = ?, readTime = ?, readID = ? WHERE owner = ? AND peer = ?',
    unread,
    time,
    ID,
    owner,
    peer,
  )
  addEvent(owner, 'changed', peer)
  addEvent(peer, 'read', owner, ID)
}

export function pin(owner: string, peer: string, pinned: boolean) {
  need(owner, peer)
  sql('UPDATE imConversation SET pinned = ? WHERE owner = ? AND peer = ?', pinned ? 1 : 0, owner, peer)
  addEvent(owner, 'changed', peer)
}

/** Takes from one side what had come until the event `number`; tells whether that was all. */
export function clearHistory(owner: string, peer: string, number: number) {
  need(owner, peer)
  const later = sql<{ kind: 'in' | 'out'; ID: string }>(
    "SELECT kind, ID FROM imEvent WHERE owner = ? AND number > ? AND peer = ? AND kind IN ('in', 'out')",
    owner,
    number,
    peer,
  )
  const gone = sql<Place>(
    `SELECT time, ID FROM imHistory WHERE owner = ? AND peer = ?
     AND ID NOT IN (SELECT value FROM json_each(?)) ORDER BY time, ID`,
    owner,
    peer,
    JSON.stringify(later.map(({ ID }) => ID)),
  )
  for (const { ID } of gone) drop(owner, peer, ID)
  const unread = later.filter(({ kind }) => kind === 'in').length
  sql('UPDATE imConversation SET unread = min(unread, ?) WHERE owner = ? AND peer = ?', unread, owner, peer)
  refreshLast(owner, peer)
  // Phones also have what is forgotten here, which is older.
  const { time, ID } = gone.at(-1) ?? { time: now() - keptFor, ID: '' }
  addEvent(owner, 'cleared', peer, `${time} ${ID}`)
  addEvent(owner, 'changed', peer)
  return !later.length
}

export function deleteConversation(owner: string, peer: string, number: number) {
  if (clearHistory(owner, peer, number))
    sql('DELETE FROM imConversation WHERE owner = ? AND peer = ?', owner, peer)
}
