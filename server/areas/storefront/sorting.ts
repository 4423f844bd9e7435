import type { GoodsSearch } from '../../records/trade/goods/goods-index'

type Sorting = Pick<GoodsSearch, 'order' | 'descending'>

const sortings: Record<number, Sorting> = {
  3: { order: 'sales', descending: true },
  4: { order: 'price', descending: true },
  5: { order: 'price', descending: false },
  6: { order: 'price', descending: true },
  7: { order: 'sales', descending: true },
}

/** What the code of an order means to buyers; all others put the newest first. */
export const sortingOf = (code: number): Sorting => sortings[code] ?? {}
