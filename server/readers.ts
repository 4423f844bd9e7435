import type { RecordKind } from '@contract/changes'
import { channels } from './reach'

/** So much of what a person has read last is followed. */
const most = 200

/** What those who are connected have read of what is open to everybody, the latest last, by their accounts. */
const read = new Map<string, Set<string>>()

/** Lets a person learn of changes to what they read here. */
export function noteReader(userAccountNo: string, kind: RecordKind, ...ids: string[]) {
  const seen = read.get(userAccountNo) ?? new Set()
  read.set(userAccountNo, seen)
  for (const id of ids) {
    seen.delete(`${kind} ${id}`)
    seen.add(`${kind} ${id}`)
  }
  for (const oldest of seen) {
    if (seen.size <= most) break
    seen.delete(oldest)
  }
}

/** Who may still show a record. Phones that come back read anew what they show, so those that are away are forgotten. */
export function readersOf(kind: RecordKind, id: string) {
  for (const userAccountNo of read.keys()) if (!channels.of(userAccountNo).length) read.delete(userAccountNo)
  return [...read].filter(([, seen]) => seen.has(`${kind} ${id}`)).map(([userAccountNo]) => userAccountNo)
}
