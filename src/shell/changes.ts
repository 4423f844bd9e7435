import type { RecordKind } from '@contract/changes'
import { change } from './http'
import { server } from './post'

/** Reads a record anew; without an id, all that are shown. */
type Reader = (id?: string) => unknown

const readers = new Map<RecordKind, Set<Reader>>()
const told = new Map<string, ReturnType<typeof setTimeout>>()
/** A phone hears of its own change twice, by the answer and by the server's command: within this time it reads anew once. */
const mergeTime = 100
/** The server's time when a record, or all of a kind, was last read anew. */
const readAfter = new Map<string, number>()

/** Calls `reader` whenever records of a kind have changed; gives a way to end that. */
export function onChanged(kind: RecordKind, reader: Reader) {
  const all = readers.get(kind) ?? new Set()
  readers.set(kind, all.add(reader))
  return () => void all.delete(reader)
}

/**
 * To be called when the server has agreed to a change: pages that show the record, or without an id any of the kind, read it
 * anew. Ends when they have.
 */
export async function changed(kind: RecordKind, id?: string) {
  for (const [key, timer] of told)
    if (key === `${kind} ${id}` || (id === undefined && key.startsWith(`${kind} `))) {
      clearTimeout(timer)
      told.delete(key)
    }
  readAfter.set(`${kind} ${id}`, server.moment)
  await Promise.all([...(readers.get(kind) ?? [])].map((read) => read(id)))
}

/**
 * `change` for a service whose calls all change records of a kind: pages that show them read them anew. After a refusal too,
 * for others may have changed them.
 */
export const changeOf =
  (kind: RecordKind, id?: string): typeof change =>
  async (path, ask, options) => {
    try {
      const data = await change(path, ask, options)
      await changed(kind, id)
      return data
    } catch (error) {
      void changed(kind, id)
      throw error
    }
  }

/**
 * The server tells of a change. Of this phone's own changes it tells, too: what was read anew after that `moment` is left
 * alone.
 */
export function changedElsewhere(kind: RecordKind, id?: string, moment = Infinity) {
  const key = `${kind} ${id}`
  if ([key, `${kind} undefined`].some((known) => moment <= (readAfter.get(known) ?? 0))) return
  clearTimeout(told.get(key))
  told.set(
    key,
    setTimeout(() => changed(kind, id), mergeTime),
  )
}

/** The phone was not connected: anything may have changed. */
export function mayHaveChanged() {
  // The clock of a server that has restarted may be another one.
  readAfter.clear()
  readers.forEach((_, kind) => changedElsewhere(kind))
}
