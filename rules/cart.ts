import type { ShoppingCartItem } from '@contract/mall'

export type CartLine = Pick<ShoppingCartItem, 'skuState' | 'saleNum' | 'cartNum'>

/** Why so many cannot be bought; empty when they can. */
export const cartMark = ({ skuState, saleNum, cartNum }: CartLine) =>
  ({ 2: '已下架', 3: '已失效', 4: '已售罄' })[skuState] ?? (saleNum < cartNum ? '库存不足' : '')

/** How many to ask for after a tap on plus or minus, where fewer than `least` are not sold: then none, or so many. */
export const steppedCount = (count: number, asked: number, least: number) =>
  asked >= least ? asked : asked > count ? least : 0
