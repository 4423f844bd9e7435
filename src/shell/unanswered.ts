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
/** As long as an order waits to be paid. What was begun earlier is over. */
const longest = 30 * 60_000

/** What asks for a code, or gives tokens, leaves no trace on the disk. */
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

/** Other calls have changed these records, as an order empties a cart: what was begun about them is over. */
export const settle = (about: string) => keep(known().filter((change) => change.about !== about))

/**
 * Gives the number to send a change with: the one that it had when it was begun before and no answer came, also on another
 * page or before a reload. Once it is answered, the same is a new wish. So it is when the person has changed something else
 * of these records since, which may have undone the first.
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
    answered() {
      const over = new Set([requestId, ...settled.map((change) => change.requestId)])
      keep(known().filter((change) => !over.has(change.requestId)))
    },
  }
}
