import type { Flag } from '@contract/calls'
import type { GoodsAttr, SalesSku, SalesSpec } from '@contract/goods'
import { timeText } from '../../../clock'
import { atFirstStart, collection } from '../../../database'
import { newNo } from '../../../random'
import { readersOf } from '../../../readers'
import { tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import { staffWith } from '../../organisation/employee-business'
import { business, organisations } from '../../organisation/organisation'
import { indexGoods, isOnlySupplied } from './goods-index'
import { countSoldBy } from '../shop'

/** What an organisation sells: in its shop, to those whom it supplies, or both. Each kind of it is a record of its own. */
export interface Goods {
  goodsCode: string
  orgCode: string
  goodsName: string
  /** What is told about it. Whoever publishes it may write it in two parts; from then on it is one text: `textOf`. */
  goodsIntro: string
  goodsDesc: string
  /** One of the fourth level. */
  categoryId: number
  brandName: string
  /** Of the shop's own categories; 0 for none. */
  shopGoodsSortId: number
  /** Empty for the shop's usual one. */
  postageTemplateId: string
  serviceIds: string[]
  attrs: GoodsAttr[]
  /** The pictures at the top, of which the first one stands for the goods, and those below the text. */
  mainImgUrl: string
  carousels: string[]
  details: string[]
  /** 1 on the shelf of the shop. */
  state: Flag
  /** 1 for those to whom the organisation supplies goods. */
  supplied: Flag
  /** 1 keeps the pieces of an order for its buyer at once, 2 when it is paid. */
  stockReduce: 1 | 2
  stockGoodsSpecList: SalesSpec[]
  minSellPrice: number
  maxSellPrice: number
  minMarketPrice: number
  /** How many pieces there are, how many of them can be ordered, and how many were paid. */
  stockTotal: number
  saleTotal: number
  soldTotal: number
  createTime: string
  /** When somebody has changed what is told about it. */
  updateTime: string
  /** 1 for what was taken off the shelf of the shop, or waits for its place there. */
  withdrawn: Flag
  /** Where the goods were on sale until their last kind was taken off; they return there with the first that comes back. */
  emptied: '' | 'state' | 'supplied'
}

/** New goods, unless more is told. */
const blank = {
  goodsIntro: '',
  goodsDesc: '',
  brandName: '',
  shopGoodsSortId: 0,
  postageTemplateId: '',
  serviceIds: [],
  attrs: [],
  details: [],
  state: 1,
  supplied: 0,
  stockReduce: 1,
  stockGoodsSpecList: [],
  soldTotal: 0,
  withdrawn: 0,
  emptied: '',
} satisfies Partial<Goods>
export const goods = collection<Goods, typeof blank>('goods', 'goodsCode', blank)
export const skus = collection<SalesSku>('goodsSku', 'goodsSkuCode')

/** All that is told about goods, as everybody reads it and the seller changes it. Lists show how it begins. */
export const textOf = ({ goodsIntro, goodsDesc }: Readonly<Goods>) =>
  goodsDesc.startsWith(goodsIntro) ? goodsDesc : [goodsIntro, goodsDesc].filter(Boolean).join('\n')

const hasShop = (orgCode: string) => organisations.get(orgCode)!.shopCode !== ''

// Older versions noted `withdrawn` only of what had been on the shelf, and not of what waited for its place there.
atFirstStart('goods that are only supplied', () => {
  for (const one of goods.select("WHERE body ->> 'state' = 0 AND body ->> 'withdrawn' = 0"))
    if (one.supplied || one.emptied === 'supplied' || !hasShop(one.orgCode))
      indexGoods({ ...one, withdrawn: 1 }, one)
    else goods.change(one.goodsCode, { withdrawn: 1 })
})

/** Goods at which everybody may look; what was never in a shop is only for those whom it is supplied to. */
export function publicGoods(goodsCode: string) {
  const found = goods.get(goodsCode)
  return found && hasShop(found.orgCode) && !isOnlySupplied(found) ? found : undefined
}

/** Goods that are on sale, or not: in a shop, or without one to those whom the organisation supplies. */
export const onSale = (shopCode: string, state: Flag): Partial<Goods> =>
  shopCode ? { state, supplied: 0, withdrawn: state ? 0 : 1 } : { state: 0, supplied: state }

/** What the kinds on the shelf cost, and how many pieces of them can be ordered; of all, where none is there. */
function offeredBy(kinds: readonly Readonly<SalesSku>[]) {
  const shelved = kinds.filter(({ state }) => state)
  const offered = shelved.length ? shelved : kinds
  return {
    minSellPrice: Math.min(...offered.map(({ sellPrice }) => sellPrice)),
    maxSellPrice: Math.max(...offered.map(({ sellPrice }) => sellPrice)),
    minMarketPrice: Math.min(...offered.map(({ marketPrice }) => marketPrice)),
    saleTotal: offered.reduce((sum, { saleNum }) => sum + saleNum, 0),
  }
}

/** Something by which the kinds of some goods differ, with its values. */
export const specOf = (specName: string, values: readonly string[]): SalesSpec => ({
  specName,
  selectValue: '',
  specValues: values.map((specValue) => ({ specName, specValue })),
})

/** The same for several, by their names. */
export const specList = (specs: Record<string, readonly string[]>) =>
  Object.entries(specs).map(([specName, values]) => specOf(specName, values))

export type NewSku = Pick<SalesSku, 'skuAttrs' | 'sellPrice' | 'stockNum'> & Partial<SalesSku>

/** New goods of an organisation, on the shelf of its shop unless they are told to be elsewhere. */
export function publish(
  fields: Pick<Goods, 'orgCode' | 'goodsName' | 'categoryId'> & Partial<Goods>,
  kinds: NewSku[],
) {
  const goodsCode = newNo()
  const made = kinds.map((kind) =>
    skus.add({
      goodsSkuCode: newNo(),
      goodsCode,
      specValue: kind.skuAttrs.join(),
      skuImgUrl: '',
      marketPrice: kind.sellPrice,
      minBuyNum: 1,
      saleNum: kind.stockNum,
      state: 1,
      ...kind,
    }),
  )
  const { mainImgUrl = '' } = fields
  const added = goods.add({
    goodsCode,
    mainImgUrl,
    carousels: mainImgUrl ? [mainImgUrl] : [],
    ...offeredBy(made),
    stockTotal: made.reduce((sum, { stockNum }) => sum + stockNum, 0),
    createTime: timeText(),
    updateTime: timeText(),
    ...fields,
  })
  indexGoods(undefined, added)
  return added
}

/** The only way to change goods: keeps their places in all lists. */
export function changeGoods(goodsCode: string, fields: Partial<Goods>) {
  const before = goods.get(goodsCode)!
  const withdrawn = before.state && fields.state === 0 ? 1 : before.withdrawn
  indexGoods(before, goods.change(goodsCode, { withdrawn, ...fields }))
}

/** All who manage or supply goods learn of new or changed ones, and whoever looks at them or at their shop. */
export const tellGoods = ({ goodsCode, orgCode }: Readonly<Goods>) =>
  tellChange('goods', goodsCode, [
    ...staffWith(orgCode, business.shop, 'goods'),
    ...staffWith(orgCode, business.supply),
    ...readersOf('goods', goodsCode),
    ...readersOf('shop', organisations.get(orgCode)!.shopCode),
  ])

/** The seller changes what is told about goods, or whether they are on the shelf. */
export function editGoods(edited: Readonly<Goods>, fields: Partial<Goods>) {
  changeGoods(edited.goodsCode, { ...fields, updateTime: timeText() })
  tellGoods(edited)
}

/** Without any kind on sale, goods are off the shelf until one comes back. */
function shelfFor({ state, supplied, emptied }: Readonly<Goods>, hasKinds: boolean): Partial<Goods> {
  if (hasKinds) return emptied ? { [emptied]: 1, emptied: '' } : {}
  return state || supplied ? { state: 0, supplied: 0, emptied: state ? 'state' : 'supplied' } : {}
}

/** The seller changes kinds of some goods. */
export function editSkus(changed: Readonly<Goods>, changes: [goodsSkuCode: string, Partial<SalesSku>][]) {
  for (const [goodsSkuCode, fields] of changes) skus.change(goodsSkuCode, fields)
  const kinds = skus.filter({ goodsCode: changed.goodsCode })
  const hasKinds = kinds.some(({ state }) => state)
  editGoods(changed, { ...offeredBy(kinds), ...shelfFor(changed, hasKinds) })
}

/** 1 on sale, 2 off the shelf, 3 no longer there, 4 sold out. Where goods are not for everybody, `isOffered` says for whom. */
export function skuStateOf(
  sku: Readonly<SalesSku> | undefined,
  isOffered = ({ state }: Readonly<Goods>) => state === 1,
) {
  const found = sku && goods.get(sku.goodsCode)
  if (!found) return 3
  if (!sku.state || !isOffered(found)) return 2
  return sku.saleNum > 0 ? 1 : 4
}

/** Changes how many pieces can be ordered, and how many there are. */
function changeStock(goodsSkuCode: string, sale: number, stock: number) {
  const sku = skus.get(goodsSkuCode)!
  const { saleTotal, stockTotal } = goods.get(sku.goodsCode)!
  skus.change(goodsSkuCode, { saleNum: sku.saleNum + sale, stockNum: sku.stockNum + stock })
  // As in `offeredBy`: kinds off the shelf count where none is on it.
  const counts = sku.state || !skus.count({ goodsCode: sku.goodsCode, state: 1 }, 1)
  changeGoods(sku.goodsCode, { saleTotal: saleTotal + (counts ? sale : 0), stockTotal: stockTotal + stock })
}

export const inStock = (goodsSkuCode: string, count: number) =>
  (skus.get(goodsSkuCode)?.saleNum ?? 0) >= count

/** Keeps pieces for a buyer. Refuses more than there are. */
export function takeStock(goodsSkuCode: string, count: number) {
  if (!inStock(goodsSkuCode, count)) throw refuse('商品库存不足')
  changeStock(goodsSkuCode, -count, 0)
}

/** Pieces that were kept are on sale again. */
export const returnStock = (goodsSkuCode: string, count: number) => changeStock(goodsSkuCode, count, 0)

/** Pieces that were kept have left the shop. */
export const sendStock = (goodsSkuCode: string, count: number) => changeStock(goodsSkuCode, 0, -count)

export function countSold(goodsCode: string, count: number) {
  const { orgCode, soldTotal } = goods.get(goodsCode)!
  changeGoods(goodsCode, { soldTotal: soldTotal + count })
  countSoldBy(orgCode, count)
}
