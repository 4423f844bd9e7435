import type { RecordKind } from '@contract/changes'
import { change } from './http'
import { server } from './post'

/** Reads a record anew; without an id, all that are shown. */
type Reader = (id?: string) => unknown

const readers = new Map<RecordKind, Set<Reader>>()
const told = new Map<string, ReturnType<typeof setTimeout>>()
/** The server tells of a change at the moment at which it answers the phone that made it: both together are one. */
const mergeTime = 100
/** After which moment of the server a record, or a kind, was read anew last. */
const readAfter = new Map<string, number>()

/** Says who shows records of a kind; gives the way to end that. */
export function onChanged(kind: RecordKind, reader: Reader) {
  const all = readers.get(kind) ?? new Set()
  readers.set(kind, all.add(reader))
  return () => void all.delete(reader)
}

/**
 * To be called when the server has agreed to a change: whatever shows the record reads it anew. Without an id all of the
 * kind are meant. Who waits for it goes on when the new state is there.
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
 * `change` for a service whose calls all change records of a kind: whatever shows them reads them anew. After a refusal too,
 * for then others have been faster.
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
 * Somebody else, or another phone of the person, has changed a record. The server tells this phone of its own changes too,
 * which it may have read anew since that moment.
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

/** Nobody has heard for a while what has changed. */
export function mayHaveChanged() {
  // The server may have started anew, with another clock.
  readAfter.clear()
  readers.forEach((_, kind) => changedElsewhere(kind))
}
