/** What supplied goods are sorted by, by the codes of their searches. */
export const supplySortings = [
  { label: '综合', codes: [0] },
  { label: '价格', codes: [4, 5] },
] as const
