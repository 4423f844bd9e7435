import { outdated, type ApiReply } from '@contract/calls'
import type { Data, Path } from '@contract/index'
import { now } from './clock'
import { afterCommit, schema, sql } from './database'
import { Refusal } from './refuse'

schema('CREATE TABLE IF NOT EXISTS answer (key TEXT PRIMARY KEY, reply TEXT, time INTEGER)')
schema('CREATE INDEX IF NOT EXISTS "answer time" ON answer (time)')

/** Refusals, and answers to people who are not signed in: these hold tokens, which are written down nowhere. */
const unwritten = new Map<string, ApiReply>()
const mostUnwritten = 10_000

const countChanges = () => sql<{ count: number }>('SELECT total_changes() AS count')[0]!.count

interface Sent {
  path: string
  /** The number by which a phone repeats the request. */
  id: unknown
  /** Whether the person has begun it again; otherwise the phone repeats it by itself. */
  again: boolean
  userAccountNo?: string
  /** The organisation for which they act; empty for themselves. */
  orgCode: string
}

/**
 * By their names these calls set what was there before, which others may set differently a moment later. A rank is not set:
 * the call moves something up or down, which counts once.
 */
const sets = /\/(set|update|edit)(?!Rank$)[A-Z]\w*$/

/** How the keys begin of all that was set of the same records, those of an organisation or of one person. */
const settingsBeside = ({ path, userAccountNo, orgCode }: Sent) =>
  `set ${orgCode || userAccountNo} ${path.slice(0, path.lastIndexOf('/'))}`

function keyOf(sent: Sent) {
  const own = `${sent.userAccountNo} ${sent.path} ${String(sent.id)}`
  return sets.test(sent.path) ? `${settingsBeside(sent)} ${own}` : own
}

/** Whether a call only sets what somebody has set since. */
function isOvertaken(key: string, sent: Sent) {
  if (!sets.test(sent.path)) return false
  const beside = settingsBeside(sent)
  const later = 'key > ? AND key < ? AND rowid > (SELECT rowid FROM answer WHERE key = ?)'
  return sql(`SELECT 1 FROM answer WHERE ${later} LIMIT 1`, `${beside} `, `${beside}!`, key).length > 0
}

const endings = new Map<string, (data: never) => boolean>()

/** Names what a call gives and others may end, as an order: whoever begins the call again after that wants a new one. */
export function endsWhen<P extends Path>(path: P, hasEnded: (data: Data<P>) => boolean) {
  endings.set(path, hasEnded)
}

function answerTo(key: string) {
  const [kept] = sql<{ reply: string }>('SELECT reply FROM answer WHERE key = ?', key)
  return kept ? (JSON.parse(kept.reply) as ApiReply) : unwritten.get(key)
}

function remember(key: string, reply: ApiReply) {
  unwritten.set(key, reply)
  if (unwritten.size > mostUnwritten) unwritten.delete(unwritten.keys().next().value!)
}

/**
 * A browser sends a call anew when its connection ends before the answer, and so does a person who has had none. What the
 * first one changed is not changed again: the second gets the same answer, after a restart and with a new token, too. What
 * was only set is set anew where the person begins it again and somebody has set these records since; so is what has ended.
 * To be called in the transaction of the call.
 */
export function once(sent: Sent, answer: () => ApiReply) {
  if (!sent.id) return answer()
  const key = keyOf(sent)
  const first = answerTo(key)
  const isOver = ({ code, data }: ApiReply) =>
    code !== 1 || isOvertaken(key, sent) || endings.get(sent.path)?.(data as never)
  if (first && !(sent.again && isOver(first))) return first
  const before = countChanges()
  try {
    const reply = answer()
    if (countChanges() === before) return reply
    if (sent.userAccountNo) sql('REPLACE INTO answer VALUES (?, ?, ?)', key, JSON.stringify(reply), now())
    else afterCommit(() => remember(key, reply))
    return reply
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const { code, message: msg, data } = error
    // It was made, and others have changed the record since: it is done, and too old to be set anew.
    if (first?.code === 1 && sets.test(sent.path) && code === outdated) return first
    // An earlier copy of the request may still arrive, and does not do what was refused. Whose token has ended sends the same
    // request with a new one.
    if (code !== -401) remember(key, { code, msg, data })
    throw error
  }
}

/** After a day nobody repeats a call. */
export function forgetAnswers() {
  sql('DELETE FROM answer WHERE time < ?', now() - 24 * 3600)
}
