/** What the goods of shops are sorted by, by the codes of their searches. */
export const goodsSortings = [
  { label: '综合', codes: [1] },
  { label: '销量', codes: [7] },
  { label: '价格', codes: [5, 6] },
] as const
