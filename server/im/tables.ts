import type { WireMessage } from '@contract/im-wire'
import { previewOf } from '@rules/chat'
import { atFirstStart, schema, sql } from '../database'

// Both sides of a chat share its messages; what each of them still has of it stands in a history of their own. `imKept` says
// up to which event all phones of an account had kept everything in an hour. Of the events that are forgotten, those by which
// phones lose something stay in `imGone`.
schema(`
  CREATE TABLE IF NOT EXISTS imMessage (
    ID TEXT PRIMARY KEY, sender TEXT, receiver TEXT, time INTEGER, revoked INTEGER, body TEXT
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS imHistory (
    owner TEXT, peer TEXT, time INTEGER, ID TEXT, PRIMARY KEY (owner, peer, time, ID)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS imConversation (
    owner TEXT, peer TEXT, unread INTEGER DEFAULT 0, pinned INTEGER DEFAULT 0, last TEXT,
    readTime INTEGER DEFAULT 0, readID TEXT DEFAULT '', PRIMARY KEY (owner, peer)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS imEvent (
    owner TEXT, number INTEGER, kind TEXT, peer TEXT, ID TEXT, PRIMARY KEY (owner, number)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS imGone (
    owner TEXT, number INTEGER, kind TEXT, peer TEXT, ID TEXT, PRIMARY KEY (owner, number)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS imKept (
    hour INTEGER, owner TEXT, number INTEGER, PRIMARY KEY (hour, owner)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS imAccount (owner TEXT PRIMARY KEY, number INTEGER, phone TEXT) WITHOUT ROWID;
  -- Those of a message have no time: they go with it.
  CREATE TABLE IF NOT EXISTS imFile (url TEXT PRIMARY KEY, owner TEXT, time INTEGER) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS imFileTime ON imFile (time);
`)
// Older versions noted there what one of the phones had kept.
atFirstStart('events on all phones', () => void sql('DELETE FROM imKept'))

export interface MessageRow {
  ID: string
  sender: string
  receiver: string
  time: number
  revoked: number
  /** All else of it, as JSON. */
  body: string
}

export const messageIn = (row: MessageRow, isPeerRead = false): WireMessage => ({
  ID: row.ID,
  from: row.sender,
  to: row.receiver,
  time: row.time,
  isRevoked: row.revoked === 1,
  isPeerRead,
  ...JSON.parse(row.body),
})

/** A message in one line. */
export const lineOf = ({ isRevoked, type, payload }: WireMessage) =>
  isRevoked ? '撤回了一条消息' : previewOf(type, payload)

export const conversationWith = (peer: string) => `C2C${peer}`
export const peerIn = (conversationID: string) => conversationID.slice(3)
