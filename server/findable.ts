import type { PageAsk, PageData } from '@contract/calls'
import { sql, type Collection } from './database'
import { pageOf } from './page'
import { wordIndex } from './words'

type Rank<Entry> = (entry: Readonly<Entry>) => number

const mark = 'all'

/**
 * Finds the records of a collection by the words of a text, in several orders, each with the number that it goes by: the
 * highest are first, and among equals the newest. Each record that is added or changed goes through `keep`.
 */
export function findable<Entry, Order extends string>(
  kind: string,
  records: Collection<Entry>,
  textOf: (entry: Readonly<Entry>) => string,
  orders: Record<Order, Rank<Entry>>,
) {
  const indexes = Object.entries<Rank<Entry>>(orders).map(([order, rank]) => {
    const place = (entry: Readonly<Entry>) => ({ rank: rank(entry), text: textOf(entry), marks: [mark] })
    return { order, place, index: wordIndex(`${kind}By${order}`) }
  })

  function keep(id: string, before: Readonly<Entry> | undefined, after: Readonly<Entry>) {
    const { seq } = sql<{ seq: number }>(`SELECT seq FROM "${kind}" WHERE id = ?`, id)[0]!
    for (const { index, place } of indexes) index.set(seq, before && place(before), place(after))
  }

  return {
    keep,
    find(keyword: string, order: Order, page: Partial<PageAsk>): PageData<Readonly<Entry>> {
      const { index } = indexes.find((one) => one.order === order)!
      return pageOf(
        page,
        (most) => index.count({ keyword, marks: [mark] }, most),
        (limit, skip) =>
          index
            .find({ keyword, marks: [mark] }, true, limit, skip)
            .map((seq) => records.select('WHERE seq = ?', seq)[0]!),
      )
    },
  }
}
