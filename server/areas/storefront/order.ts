import type { GoodsSearch } from '../../records/trade/goods-index'

type Order = Pick<GoodsSearch, 'order' | 'descending'>

const orders: Record<number, Order> = {
  3: { order: 'sales', descending: true },
  4: { order: 'price', descending: true },
  5: { order: 'price', descending: false },
  6: { order: 'price', descending: true },
  7: { order: 'sales', descending: true },
}

/** What the code of an order means to buyers; all others put the newest first. */
export const orderOf = (code: number): Order => orders[code] ?? {}
