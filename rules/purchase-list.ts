const greeting = '您好，我想采购：'

export const purchaseLine = (goods: string, kind: string, count: number) =>
  `${goods} ${kind} × ${count}`.replace(/\s+/g, ' ')

/** Puts a purchase list into what is typed in a chat. One that is there already gives way to it; all else stays. */
export function withPurchases(typed: string, lines: string[]) {
  const list = [greeting, ...lines].join('\n')
  const [before, ...after] = typed.split(greeting)
  if (!after.length) return [typed, list].filter(Boolean).join('\n')
  // Its lines go whole. Of one that the person has gone on with, only the beginning goes.
  return before + list + after.join(greeting).replace(/\n.+ × \d+(?=\n|$)|.+ × \d+/g, '')
}
