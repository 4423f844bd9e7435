import { fingerprint } from '@rules/fingerprint'
import { storage } from '@/platform/storage'
import { newRequestId } from './post'

/** A change that has had no answer: the server may have made it all the same. */
interface Unanswered {
  /** By this number the server knows it again. */
  requestId: string
  /** What was asked, which may hold what nobody else is to read. */
  print: string
  /** The records that it is about: its path without the last part. */
  about: string
  time: number
}

export const unansweredKey = 'unansweredChanges'
const most = 30
/** As long as an order waits to be paid: what was begun earlier is no longer meant. */
const longest = 30 * 60_000

/** Calls for codes and tokens are remembered in memory only. */
const staysOff = ({ about }: Unanswered) => about === 'login' || about === 'validate'
let undisclosed: Unanswered[] = []

const known = () =>
  [...(storage.get<Unanswered[]>(unansweredKey) || []), ...undisclosed].filter(
    ({ time }) => Date.now() - time < longest,
  )

function keep(changes: Unanswered[]) {
  undisclosed = changes.filter(staysOff)
  const written = changes.filter((change) => !staysOff(change)).slice(-most)
  if (written.length) storage.set(unansweredKey, written)
  else storage.remove(unansweredKey)
}

/** To be called when another call has changed these records, as an order empties a cart: the same change is then a new wish. */
export const settle = (about: string) => keep(known().filter((change) => change.about !== about))

/**
 * Gives the number to send a change with. A change that was begun before and had no answer keeps its number, also on another
 * page or after a reload. It gets a new one once the server has agreed to it, or to another change of the same records: that
 * may have undone it.
 */
export function beginChange(path: string, asked: unknown) {
  const print = fingerprint(JSON.stringify([path, asked]))
  const about = path.slice(0, path.lastIndexOf('/'))
  const before = known()
  const first = before.find((change) => change.print === print)
  const requestId = first?.requestId ?? newRequestId()
  if (!first) keep([...before, { requestId, print, about, time: Date.now() }])
  const settled = first ? [first] : before.filter((change) => change.about === about)
  return {
    requestId,
    again: !!first,
    agreed() {
      const over = new Set([requestId, ...settled.map((change) => change.requestId)])
      keep(known().filter((change) => !over.has(change.requestId)))
    },
  }
}
