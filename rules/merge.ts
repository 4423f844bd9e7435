const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Whether two values say the same, lists and records by what they hold. */
export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * What somebody makes of a record that others change meanwhile: whatever they have left as they found it is as it is now,
 * field by field, a list as a whole. Where both have changed the same, theirs stays, and `clash` is told what it is now.
 */
export function merge(
  mine: unknown,
  found: unknown,
  now: unknown,
  clash: (now: unknown, ...path: string[]) => void,
): unknown {
  if (isSame(mine, found) || isSame(mine, now)) return now
  if (!isRecord(mine) || !isRecord(now)) {
    if (!isSame(found, now)) clash(now)
    return mine
  }
  const before = isRecord(found) ? found : {}
  const fields = Object.keys({ ...mine, ...now }).map((field) => [
    field,
    merge(mine[field], before[field], now[field], (value, ...path) => clash(value, field, ...path)),
  ])
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined))
}
