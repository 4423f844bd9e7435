import type { GoodsListRow, SalesSku, SalesSpec } from '@contract/goods'

/** One respect in which the kinds of some goods differ, and what there is of it. */
export interface Spec extends Pick<SalesSpec, 'specName'> {
  specValues: { specValue: string }[]
}

/** What a buyer chooses by. */
export type Sku = Pick<
  SalesSku,
  'goodsSkuCode' | 'specValue' | 'skuAttrs' | 'sellPrice' | 'saleNum' | 'minBuyNum' | 'skuImgUrl'
>

/** Why some goods cannot be bought; empty when everybody can. `left` counts the pieces: where nothing else is said, those to order. */
export const goodsMark = (
  { state, supplied, saleTotal = 1 }: Partial<Pick<GoodsListRow, 'state' | 'supplied' | 'saleTotal'>>,
  left = saleTotal,
) => [state === 0 && (supplied ? '仅供应' : '已下架'), left <= 0 && '已售罄'].filter(Boolean).join('\n')

/** What somebody wants the goods to be, by the names of the specs. */
export type Wishes = Readonly<Record<string, string>>

/** Whether there is a kind with this value that is also all else that was chosen; it may be sold out. */
export function isOffered(skus: readonly Sku[], wishes: Wishes, { specName }: Spec, value: string) {
  const wanted = Object.values({ ...wishes, [specName]: value }).filter(Boolean)
  return skus.some(({ skuAttrs }) => wanted.every((wish) => skuAttrs.includes(wish)))
}

/** The one kind that is meant, once there is a choice for every spec. */
export function chosenSku<Kind extends Sku>(specs: readonly Spec[], skus: readonly Kind[], wishes: Wishes) {
  const values = specs.map(({ specName }) => wishes[specName])
  if (!values.length || !values.every(Boolean)) return undefined
  return skus.find(({ specValue }) => specValue === values.join())
}

/** Why so many of what was chosen cannot be bought; empty when they can. */
export function skuFault(specs: readonly Spec[], skus: readonly Sku[], wishes: Wishes, count: number) {
  const sku = chosenSku(specs, skus, wishes)
  const open = specs.find(({ specName }) => !wishes[specName])
  if (!sku && open) return `请选择:${open.specName}`
  if (!sku || sku.saleNum <= 0) return '已售罄无法购买'
  return count < sku.minBuyNum ? `最低购买数为:${sku.minBuyNum}` : ''
}
