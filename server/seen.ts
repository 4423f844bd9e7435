import { outdated, type AsSeen, type Seen } from '@contract/calls'
import { hash } from './random'
import { refuse } from './refuse'

/** The sign of what somebody reads in a record that others can still change. */
export const signOf = (record: object): Seen => ({ seen: hash(JSON.stringify(record)).slice(0, 16) })

/** Refuses an answer to something else than the record says by now. Who doesn't say what they have seen goes unchecked. */
export function checkSeen(record: object, { seen }: AsSeen) {
  if (seen !== undefined && seen !== signOf(record).seen)
    throw refuse('内容刚刚有变动，请重新查看后再处理', outdated)
}
