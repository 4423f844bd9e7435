import type { QuickGoodsSku } from '@contract/quick-trade/manage'
import { isSame } from '@rules/merge'

/** What people type about one kind of goods. No price: that is named for each buyer. */
interface SkuForm {
  skuName: string
  minSellNum: number | string
  sellPrice: number | null
}

/** A kind on the page: one that was loaded keeps all that it was loaded with. */
export type SkuRow = SkuForm & Partial<Omit<QuickGoodsSku, keyof SkuForm>>

/** Puts what was typed in the place of a row, or on top. */
export const withSku = (rows: readonly SkuRow[], form: SkuForm, place?: number): SkuRow[] =>
  place === undefined
    ? [form, ...rows]
    : rows.map((row, index) => (index === place ? { ...row, ...form } : row))

/** Takes a kind off the shelf, or puts it back. */
export const withState = (rows: readonly SkuRow[], place: number): SkuRow[] =>
  rows.map((row, index) => (index === place ? { ...row, state: row.state === 1 ? 0 : 1 } : row))

/** The kinds as they are sent: a `type` says which are new, or have changed since they were loaded. */
export const sentSkus = (rows: readonly SkuRow[], loaded: readonly SkuRow[] = []) =>
  JSON.stringify(
    rows.map((row) => {
      const before = loaded.find(({ quickGoodsSkuCode }) => quickGoodsSkuCode === row.quickGoodsSkuCode)
      return isSame(row, before) ? row : { type: before ? 'update' : 'add', ...row }
    }),
  )
