/** One way to sort a list, by the codes that the server knows. */
export interface Sorting {
  label: string
  /** A second tap takes the second one: the other way round. */
  codes: readonly [first: number, second?: number]
  /** A tap after the last one ends the sorting. */
  ends?: boolean
  /** The first one begins with what is newest, most or dearest. */
  falls?: boolean
}

/** What the list is sorted by after a tap; undefined for nothing. */
export function sortedAfter({ codes: [first, second], ends }: Sorting, current: number | undefined) {
  if (current === first) return second ?? (ends ? undefined : first)
  return current === second && ends ? undefined : first
}
