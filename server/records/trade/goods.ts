import type { Flag, PageAsk, PageData } from '@contract/calls'
import type { GoodsDetail, GoodsListRow, SalesSku, SalesSpec } from '@contract/goods'
import { pick } from '@rules/pick'
import { timeText } from '../../clock'
import { collection, schema, sql } from '../../database'
import { pageOf } from '../../page'
import { newNo } from '../../random'
import { refuse } from '../../refuse'
import { indexGoods, searchIndex, type GoodsSearch } from './goods-index'
import { shopOf } from './shop'

/** What a shop sells. Each kind of it is a record of its own. */
export interface Goods extends Omit<GoodsListRow, 'shopCode' | 'shopName'> {
  orgCode: string
  categoryId: number
  /** 1 keeps the pieces of an order for its buyer at once, 2 when it is paid. */
  stockReduce: 1 | 2
  /** How many pieces were paid. */
  soldTotal: number
  stockGoodsSpecList: SalesSpec[]
}

export const goods = collection<Goods>('goods', 'goodsCode')
schema("CREATE INDEX IF NOT EXISTS goodsOfSeller ON goods (body ->> 'orgCode')")
export const skus = collection<SalesSku>('goodsSku', 'goodsSkuCode')

type NewSku = Pick<SalesSku, 'skuAttrs' | 'sellPrice' | 'stockNum'> & Partial<SalesSku>

/** Puts new goods into an organisation's shop. */
export function publish(
  fields: Pick<Goods, 'orgCode' | 'goodsName' | 'categoryId'> & Partial<Goods>,
  kinds: NewSku[],
) {
  const goodsCode = newNo()
  const [prices, stock] = [kinds.map(({ sellPrice }) => sellPrice), kinds.map(({ stockNum }) => stockNum)]
  const total = stock.reduce((sum, num) => sum + num, 0)
  for (const kind of kinds)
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
    })
  const made = goods.add({
    goodsCode,
    goodsIntro: '',
    mainImgUrl: '',
    state: 1,
    stockReduce: 1,
    soldTotal: 0,
    stockGoodsSpecList: [],
    createTime: timeText(),
    stockTotal: total,
    saleTotal: total,
    minSellPrice: Math.min(...prices),
    maxSellPrice: Math.max(...prices),
    minMarketPrice: Math.min(...kinds.map(({ marketPrice, sellPrice }) => marketPrice ?? sellPrice)),
    ...fields,
  })
  indexGoods(undefined, made)
  return made
}

/** Changes what goods are shown as, or whether they are on the shelf. */
export function changeGoods(goodsCode: string, fields: Partial<Goods>) {
  const before = goods.get(goodsCode)!
  indexGoods(before, goods.change(goodsCode, fields))
}

/** 1 on sale, 2 off the shelf, 3 no longer there, 4 sold out. */
export function skuStateOf(sku: Readonly<SalesSku> | undefined) {
  const { state } = (sku && goods.get(sku.goodsCode)) ?? {}
  if (!sku || state === undefined) return 3
  if (!sku.state || !state) return 2
  return sku.saleNum > 0 ? 1 : 4
}

/** Changes how many pieces can be ordered, and how many there are. */
function changeStock(goodsSkuCode: string, sale: number, stock: number) {
  const sku = skus.get(goodsSkuCode)!
  const { saleTotal, stockTotal } = goods.get(sku.goodsCode)!
  skus.change(goodsSkuCode, { saleNum: sku.saleNum + sale, stockNum: sku.stockNum + stock })
  goods.change(sku.goodsCode, { saleTotal: saleTotal + sale, stockTotal: stockTotal + stock })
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

export const countSold = (goodsCode: string, count: number) =>
  changeGoods(goodsCode, { soldTotal: goods.get(goodsCode)!.soldTotal + count })

function goodsRow({ orgCode, ...fields }: Readonly<Goods>): GoodsListRow {
  const { goodsCode, goodsName, goodsIntro, mainImgUrl, state, createTime, ...numbers } = fields
  return {
    goodsCode,
    goodsName,
    goodsIntro,
    mainImgUrl,
    state,
    createTime,
    ...pick(shopOf(orgCode), 'shopCode', 'shopName'),
    ...pick(numbers, 'minSellPrice', 'maxSellPrice', 'minMarketPrice', 'stockTotal', 'saleTotal'),
  }
}

export function goodsDetail(goodsCode: string): GoodsDetail {
  const found = goods.get(goodsCode)
  if (!found) throw refuse('此商品不存在或已下架')
  return {
    ...goodsRow(found),
    goodsCountState: found.state ? 1 : 2,
    stockGoodsSpecList: found.stockGoodsSpecList,
    goodsSkus: skus.filter({ goodsCode }),
  }
}

/** A page of the goods on the shelf. */
export function findGoods(search: GoodsSearch, page: PageAsk): PageData<GoodsListRow> {
  const { count, read } = searchIndex(search)
  return pageOf(page, count, (limit, skip) =>
    read(limit, skip).map((seq) => goodsRow(goods.select('WHERE seq = ?', seq)[0]!)),
  )
}

/** Goods of the organisation itself; refuses those of others. */
export function ownGoods(orgCode: string, goodsCode: string) {
  const found = goods.get(goodsCode)
  if (found?.orgCode !== orgCode) throw refuse('商品不存在')
  return found
}

/** A page of what an organisation sells, or has sold, for its staff: the newest first. */
export function findOwnGoods(
  orgCode: string,
  { keyword, state, soldOut = false }: { keyword: string; state?: Flag; soldOut?: boolean },
  page: PageAsk,
): PageData<GoodsListRow> {
  const where = `WHERE body ->> 'orgCode' = ? AND instr(lower(body ->> 'goodsName'), lower(?))
    AND body ->> 'state' = ifnull(?, body ->> 'state') AND (NOT ? OR body ->> 'saleTotal' <= 0)`
  const values = [orgCode, keyword.trim(), state ?? null, Number(soldOut)]
  return pageOf(
    page,
    () => sql<{ count: number }>(`SELECT count(*) AS count FROM goods ${where}`, ...values)[0]!.count,
    (limit, skip) =>
      goods.select(`${where} ORDER BY seq DESC LIMIT ? OFFSET ?`, ...values, limit, skip).map(goodsRow),
  )
}
