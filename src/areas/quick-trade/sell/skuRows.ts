import type { QuickGoodsSku } from '@contract/quick-trade/manage'

/** What people type about one kind of goods. No price: that is named for each buyer. */
interface SkuForm {
  skuName: string
  minSellNum: number | string
  sellPrice: number | null
}

/** A kind as it is sent: one that nobody has touched has no `type`, and keeps all that it was loaded with. */
export type SkuRow = SkuForm & Partial<Omit<QuickGoodsSku, keyof SkuForm>> & { type?: 'add' | 'update' }

/** Puts what was typed in the place of a row, or on top. */
export const withSku = (rows: readonly SkuRow[], form: SkuForm, place?: number): SkuRow[] =>
  place === undefined
    ? [{ type: 'add', ...form }, ...rows]
    : rows.map((row, index) =>
        index === place ? { ...row, ...form, type: row.type === 'add' ? 'add' : 'update' } : row,
      )

/** Takes a kind off the shelf, or puts it back. */
export const withState = (rows: readonly SkuRow[], place: number): SkuRow[] =>
  rows.map((row, index) =>
    index === place ? { ...row, state: row.state === 1 ? 0 : 1, type: 'update' } : row,
  )
