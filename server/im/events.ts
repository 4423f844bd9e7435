import type { ImAsks, ServiceFrame, WireEvent } from '@contract/im-wire'
import { now } from '../clock'
import { afterCommit, sql } from '../database'
import { openOnes } from '../reach'
import { noteOnPhone, sessions } from '../records/account/session'
import { conversationWith, messageIn, type MessageRow } from './tables'

// What happens to an account is numbered: messages, and what was read, taken back or changed. A phone names the last number
// that it knows and is told the rest, in order, after a lost connection and at the next start. Its requests are sent again
// until they are answered; a message that comes twice is told by its `ID`. So nothing is lost or doubled.

/** Who missed more is told what has gone, and to read the conversations anew. */
const mostMissed = 1000
const eventsInFrame = 200
/** Nobody has more phones: the oldest of so many connections is a dead one. */
const mostConnections = 20

/** A phone that is signed in to a chat account right now. */
export interface Connection {
  owner: string
  sessionId: string
  /** The last event that it was told. */
  number: number
  /** The hour in which it last told what it has kept. */
  toldKept?: number
  send(frame: ServiceFrame): void
  close(): void
  /** Nothing more is told to it. */
  leave?(): void
}

/** By account: a person may have several phones. */
const connections = openOnes<Connection>()

/**
 * `in` and `out` are messages; `read` names the newest message that the other side has read; `cleared` the newest one that is
 * gone, with its time before it, since it may be forgotten.
 */
type Kind = 'in' | 'out' | 'revoked' | 'read' | 'changed' | 'deleted' | 'cleared'

/** Numbers an event of an account, and tells its phones. */
export function addEvent(owner: string, kind: Kind, peer: string, ID = '') {
  const [account] = sql<{ number: number }>(
    `INSERT INTO imAccount (owner, number) VALUES (?, 1)
     ON CONFLICT DO UPDATE SET number = number + 1 RETURNING number`,
    owner,
  )
  sql('INSERT INTO imEvent VALUES (?, ?, ?, ?, ?)', owner, account!.number, kind, peer, ID)
  afterCommit(() => connections.of(owner).forEach(deliver))
}

interface EventRow extends MessageRow {
  owner: string
  number: number
  kind: Kind
  peer: string
  /** The ID that was kept with the event. */
  about: string
  /** Whether the account still has the message. */
  kept: number
}

/** By these, phones lose what they have. */
const losses: Kind[] = ['revoked', 'deleted', 'cleared']

function eventIn(row: EventRow): WireEvent[] {
  const conversationID = conversationWith(row.peer)
  if (row.kind === 'changed') return [{ kind: 'changed', conversationID }]
  if (row.kind === 'deleted') return [{ kind: 'deleted', conversationID, ID: row.about }]
  if (row.kind === 'cleared') {
    const [time, ID] = row.about.split(' ')
    return [{ kind: 'deleted', conversationID, ID: ID!, time: Number(time) }]
  }
  const [from, to] = [row.sender ?? row.peer, row.receiver ?? row.owner]
  const message = { ID: row.about, from, to, time: row.time ?? 0 }
  if (row.kind === 'revoked') return [{ kind: 'revoked', message }]
  if (row.ID === null) return []
  if (row.kind === 'read') return [{ kind: 'read', message }]
  return row.kept ? [{ kind: 'message', message: messageIn(row) }] : []
}

/** Sends all that the phone has not been told yet. */
function deliver(connection: Connection) {
  if (!sessions.get(connection.sessionId)) return connection.close()
  for (;;) {
    const rows = sql<EventRow>(
      `SELECT imEvent.owner, number, kind, imEvent.peer, imEvent.ID AS about, imMessage.*,
         imHistory.ID IS NOT NULL AS kept FROM imEvent
       LEFT JOIN imMessage ON imMessage.ID = imEvent.ID
       LEFT JOIN imHistory ON imHistory.owner = imEvent.owner AND imHistory.peer = imEvent.peer
         AND imHistory.time = imMessage.time AND imHistory.ID = imMessage.ID
       WHERE imEvent.owner = ? AND number > ? ORDER BY number LIMIT ?`,
      connection.owner,
      connection.number,
      eventsInFrame,
    )
    if (!rows.length) return
    connection.number = rows.at(-1)!.number
    connection.send({ number: connection.number, events: rows.flatMap(eventIn) })
  }
}

const accountOf = (owner: string) =>
  sql<{ number: number; phone: string | null }>(
    'SELECT number, phone FROM imAccount WHERE owner = ?',
    owner,
  )[0]

export const hasSignedIn = (owner: string) => !!accountOf(owner)?.phone

/** Tells a phone what has gone since an event. */
function tellGone({ owner, number, send }: Connection, since: number) {
  const isLoss = `kind IN (${losses.map((kind) => `'${kind}'`)})`
  const rows = sql<EventRow>(
    `SELECT *, ID AS about FROM (SELECT * FROM imGone UNION ALL SELECT * FROM imEvent WHERE ${isLoss})
     WHERE owner = ? AND number > ? ORDER BY number`,
    owner,
    since,
  )
  if (rows.length) send({ number, events: rows.flatMap(eventIn) })
}

/** Signs a phone in, and tells it what it missed since the event `since`. */
export function connect(connection: Connection, since?: number): ImAsks['login']['data'] {
  const { owner, sessionId } = connection
  sql(
    `INSERT INTO imAccount VALUES (?, 0, ?) ON CONFLICT DO UPDATE SET phone = excluded.phone
     WHERE phone IS NULL`,
    owner,
    sessionId,
  )
  const { number } = accountOf(owner)!
  const [oldest] = sql<{ number: number | null }>(
    'SELECT min(number) AS number FROM imEvent WHERE owner = ?',
    owner,
  )
  const first = Math.max(number - mostMissed, (oldest!.number ?? number + 1) - 1)
  const resumed = since !== undefined && since <= number && since >= first
  connection.number = resumed ? since : number
  afterCommit(() => {
    const others = connections.of(owner)
    if (others.length >= mostConnections) others[0]!.close()
    connection.leave = connections.add(owner, connection)
    if (since !== undefined && !resumed) tellGone(connection, since)
    deliver(connection)
  })
  return { number, resumed, time: now() }
}

/** Ends the connections of an account that can no longer be used. */
export const cutOff = (owner: string) =>
  afterCommit(() => connections.of(owner).forEach((connection) => connection.close()))

/** The time by which it is remembered what phones have kept. */
const hour = () => Math.floor(now() / 3600)

/** A phone has on its disk what it was told up to the event `number`. */
export function noteKept(connection: Connection, number: number) {
  const { owner, sessionId, toldKept } = connection
  if (toldKept === hour() || !Number.isSafeInteger(number) || number > connection.number) return
  if (!sessions.get(sessionId)) return connection.close()
  connection.toldKept = hour()
  sql(
    `INSERT INTO imKept VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET number = max(number, excluded.number)`,
    hour(),
    owner,
    noteOnPhone(sessionId, owner, number),
  )
}

interface Arrived {
  owner: string
  number: number
  kind: Kind
  peer: string
  ID: string
}

/** Forgets events that all phones of the account have had for so many seconds, at most `limit` at once, and gives them. */
export function forgetEvents(age: number, limit: number) {
  const until = hour() - age / 3600
  const old = sql<Arrived>(
    `SELECT DISTINCT imEvent.* FROM imKept JOIN imEvent
       ON imEvent.owner = imKept.owner AND imEvent.number <= imKept.number
     WHERE hour < ? LIMIT ?`,
    until,
    limit,
  )
  for (const { owner, number, kind, peer, ID } of old) {
    sql('DELETE FROM imEvent WHERE owner = ? AND number = ?', owner, number)
    if (losses.includes(kind)) sql('INSERT INTO imGone VALUES (?, ?, ?, ?, ?)', owner, number, kind, peer, ID)
  }
  if (old.length < limit) sql('DELETE FROM imKept WHERE hour < ?', until)
  return old
}
