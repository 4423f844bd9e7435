import { sql } from '../../database'
import { hasWords, wordIndex } from '../../words'
import type { Goods } from './goods'

/** In what order goods can be listed, and the number that each order goes by. */
const orders = {
  newest: { index: wordIndex('goodsByAge'), rank: () => 0 },
  price: {
    index: wordIndex('goodsByPrice'),
    rank: ({ minSellPrice }: Readonly<Goods>) => Math.min(Math.round(minSellPrice * 100), 2 ** 31 - 1),
  },
  // In steps of about five percent: not every sale moves the goods.
  sales: {
    index: wordIndex('goodsBySales'),
    rank: ({ soldTotal }: Readonly<Goods>) => Math.floor(Math.log1p(soldTotal) * 20),
  },
}

/** Everything has it: it is asked for where nobody names a word. */
const any = 'any'
const markOf = (orgCode: string) => `shop${orgCode}`

/** Keeps goods in all orders for as long as they are on the shelf. */
export function indexGoods(before: Readonly<Goods> | undefined, goods: Readonly<Goods>) {
  const { seq } = sql<{ seq: number }>('SELECT seq FROM goods WHERE id = ?', goods.goodsCode)[0]!
  for (const { index, rank } of Object.values(orders)) {
    const placed = (one: Readonly<Goods> | undefined) =>
      one?.state ? { rank: rank(one), text: one.goodsName, marks: [any, markOf(one.orgCode)] } : undefined
    index.set(seq, placed(before), placed(goods))
  }
}

export interface GoodsSearch {
  keyword: string
  /** Only those of one shop. */
  orgCode?: string
  order: keyof typeof orders
  descending: boolean
}

/** Goods on the shelf: how many there are, up to a number, and the `seq` of some. */
export function searchIndex({ keyword, orgCode, order, descending }: GoodsSearch) {
  const marks = orgCode ? [markOf(orgCode)] : hasWords(keyword) ? [] : [any]
  const { index } = orders[order]
  return {
    count: (most: number) => index.count(keyword, marks, most),
    read: (limit: number, skip: number) => index.find(keyword, marks, descending, limit, skip),
  }
}
