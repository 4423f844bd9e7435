const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Whether two values say the same, lists and records by what they hold. */
export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

const entriesIn = (list: unknown) =>
  Array.isArray(list) ? list.map((entry): string => JSON.stringify(entry)) : []

/** Each entry comes and goes by itself. Who has only added some at the end leaves the others in the order that they have now. */
function mergeLists(...lists: [mine: unknown, found: unknown, now: unknown]) {
  const [mine, found, now] = lists.map(entriesIn) as [string[], string[], string[]]
  const kept = found.filter((one) => mine.includes(one))
  const hasMoved = !isSame(mine.slice(0, kept.length), kept)
  return [...new Set(hasMoved ? [...mine, ...now] : [...now, ...mine])]
    .filter((one) => !found.includes(one) || (mine.includes(one) && now.includes(one)))
    .map((one): unknown => JSON.parse(one))
}

/** What people call a field, or one within another; nothing for one that only goes with its neighbour, as an id. */
export type NameOf = (...path: string[]) => string | undefined

/**
 * What somebody makes of a record that others change meanwhile: whatever they have left as they found it is as it is now,
 * field by field, and entry by entry in a list. What has a name is one thing, a list too. Where both have changed the same,
 * theirs stays, and `clash` is told what it is now.
 */
export function merge(
  mine: unknown,
  found: unknown,
  now: unknown,
  nameOf: NameOf,
  clash: (name: string, now: unknown) => void,
  ...path: string[]
): unknown {
  if (isSame(mine, found) || isSame(mine, now)) return now
  const name = path.length ? nameOf(...path) : undefined
  if (name && !isSame(found, now)) clash(name, now)
  if (!name && Array.isArray(mine)) return mergeLists(mine, found, now)
  if (name || !isRecord(mine) || !isRecord(now)) return mine
  const before = isRecord(found) ? found : {}
  const fields = Object.keys({ ...mine, ...now }).map((field) => [
    field,
    merge(mine[field], before[field], now[field], nameOf, clash, ...path, field),
  ])
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined))
}
