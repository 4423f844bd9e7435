import type { ServiceFrame, WireEvent } from '@contract/im-wire'
import { afterCommit, sql } from '../database'
import { sessions } from '../records/account/session'
import { conversationWith, messageIn, type MessageRow } from './tables'

// What happens to an account is numbered: messages, and what was read, taken back or changed. A phone names the last number
// that it knows and is told the rest, in order, after a lost connection and at the next start. Its requests are sent again
// until they are answered; a message that comes twice is told by its `ID`. So nothing is lost or doubled.

/** Who missed more is told to read the conversations anew. */
const keptEvents = 1000
const eventsInFrame = 200

/** A phone that is signed in to a chat account right now. */
export interface Connection {
  owner: string
  sessionId: string
  /** The last event that it was told. */
  number: number
  send(frame: ServiceFrame): void
  close(): void
}

/** One for each account. */
const connections = new Map<string, Connection>()

/** `in` and `out` are messages; `read` names the newest message that the other side has read. */
type Kind = 'in' | 'out' | 'revoked' | 'read' | 'changed'

/** Numbers an event of an account, and tells its phone. */
export function addEvent(owner: string, kind: Kind, peer: string, ID = '') {
  const [account] = sql<{ number: number }>(
    `INSERT INTO imAccount (owner, number) VALUES (?, 1)
     ON CONFLICT DO UPDATE SET number = number + 1 RETURNING number`,
    owner,
  )
  const { number } = account!
  sql('INSERT INTO imEvent VALUES (?, ?, ?, ?, ?)', owner, number, kind, peer, ID)
  sql('DELETE FROM imEvent WHERE owner = ? AND number <= ?', owner, number - keptEvents)
  afterCommit(() => {
    const connection = connections.get(owner)
    if (connection) deliver(connection)
  })
}

interface EventRow extends MessageRow {
  number: number
  kind: Kind
  peer: string
  /** Whether the account still has the message. */
  kept: number
}

function eventIn(row: EventRow): WireEvent[] {
  if (row.kind === 'changed') return [{ kind: 'changed', conversationID: conversationWith(row.peer) }]
  if (row.ID === null) return []
  const { ID, sender: from, receiver: to, time } = row
  if (row.kind === 'read' || row.kind === 'revoked')
    return [{ kind: row.kind, message: { ID, from, to, time } }]
  return row.kept ? [{ kind: 'message', message: messageIn(row) }] : []
}

/** Sends all that the phone has not been told yet. */
function deliver(connection: Connection) {
  if (!sessions.get(connection.sessionId)) return connection.close()
  for (;;) {
    const rows = sql<EventRow>(
      `SELECT number, kind, imEvent.peer, imMessage.*, imHistory.ID IS NOT NULL AS kept FROM imEvent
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

export const lastEvent = (owner: string) => accountOf(owner)?.number ?? 0

export const hasSignedIn = (owner: string) => !!accountOf(owner)?.phone

/** Whether another phone has signed in since this one did. */
export function isTakenOver(owner: string, phone: string) {
  const last = accountOf(owner)?.phone
  return !!last && last !== phone
}

/** Signs a phone in, and the one before it out. Tells it what it missed since the event `since`. */
export function connect(connection: Connection, phone: string, since?: number) {
  const { owner } = connection
  sql(
    `INSERT INTO imAccount VALUES (?, 0, ?) ON CONFLICT DO UPDATE SET phone = excluded.phone
     WHERE phone IS NOT excluded.phone`,
    owner,
    phone,
  )
  const { number } = accountOf(owner)!
  const resumed = since !== undefined && since <= number && since >= number - keptEvents
  connection.number = resumed ? since : number
  afterCommit(() => {
    const before = connections.get(owner)
    connections.set(owner, connection)
    if (before && before !== connection) {
      before.send({ takenOver: true })
      before.close()
    }
    deliver(connection)
  })
  return { number, resumed }
}

/** Ends the connection of an account that may be used no more. */
export const cutOff = (owner: string) => afterCommit(() => connections.get(owner)?.close())

export function disconnect(connection: Connection) {
  if (connections.get(connection.owner) === connection) connections.delete(connection.owner)
}
