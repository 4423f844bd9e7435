import type { PageAsk, PageData } from '@contract/calls'
import type { GoneGoods, GoodsDetail, GoodsListRow, GoodsRecord } from '@contract/goods'
import type { GoodsPicture, OwnGoods } from '@contract/shop/goods'
import { pick } from '@rules/pick'
import { pageOf } from '../../../page'
import { signOf } from '../../../seen'
import { categoryWith } from '../../common/category'
import { freightOf } from './freight'
import { goods, skus, textOf, type Goods } from './goods'
import { searchIndex, type GoodsSearch } from './goods-index'
import { shops } from '../shop'
import { servicesWith } from './shop-service'
import { sortName } from './shop-sort'

/** So much of a list stands in a row. */
const few = 4

export function goodsRow(one: Readonly<Goods>): GoodsListRow {
  const [spec] = one.stockGoodsSpecList
  const shop = shops.find({ orgCode: one.orgCode })
  return {
    ...pick(one, 'goodsCode', 'goodsName', 'mainImgUrl', 'createTime'),
    ...pick(one, 'minSellPrice', 'maxSellPrice', 'minMarketPrice', 'stockTotal', 'saleTotal'),
    state: shop ? one.state : one.supplied,
    ...(shop && !one.state && { supplied: one.supplied }),
    shopCode: shop?.shopCode ?? '',
    shopName: shop?.shopName ?? '',
    goodsIntro: textOf(one).split('\n', 1)[0]!.slice(0, 200),
    stockGoodsCode: one.goodsCode,
    goodsSortName: sortName(one.shopGoodsSortId),
    goodsServices: servicesWith(one.serviceIds),
    attrs: one.attrs.slice(0, few),
    goodsSku: spec?.specValues.slice(0, few).map(({ specValue }) => ({ attribute: specValue })) ?? [],
  }
}

const goodsRecord = (one: Readonly<Goods>): GoodsRecord => ({
  ...goodsRow(one),
  goodsIntro: textOf(one),
  attrs: one.attrs,
  stockGoodsSpecList: one.stockGoodsSpecList,
  goodsSkus: skus.filter({ goodsCode: one.goodsCode }),
  postageTemplate: freightOf(one),
})

/** Goods as every buyer sees them; what is off the shelf says so. */
export function goodsDetail(found: Readonly<Goods> | undefined): GoodsDetail | GoneGoods {
  if (!found || !shops.find({ orgCode: found.orgCode })) return { goodsCountState: 0 }
  const record = goodsRecord(found)
  const goodsSkus = record.goodsSkus.filter(({ state }) => state)
  return {
    ...record,
    goodsSkus,
    goodsCountState: found.state && goodsSkus.length ? 1 : 2,
    goodsMinCarousels: found.carousels,
    goodsMaxCarousels: found.carousels,
    goodsMinDeatilImgs: found.details,
  }
}

const pictureOf = (address: string): GoodsPicture => ({
  resourceFileId: address,
  thumUrl: address,
  fileName: address.slice(address.lastIndexOf('/') + 1),
})

/** What pages change of goods, and send back: all but where they are on sale, and how they sell. */
export function formOf(one: Readonly<Goods>) {
  const { state, supplied, withdrawn, emptied, stockTotal, saleTotal, soldTotal, updateTime, ...form } = one
  const kinds = skus.filter({ goodsCode: one.goodsCode })
  return [
    form,
    ...kinds.map((sku) => pick(sku, 'sellPrice', 'marketPrice', 'minBuyNum', 'state', 'skuImgUrl')),
  ]
}

/** The same as the seller's staff see them. */
export function ownGoodsDetail(one: Readonly<Goods>): OwnGoods {
  const record = goodsRecord(one)
  const names = one.stockGoodsSpecList.filter(({ specValues }) => specValues.length)
  return {
    ...record,
    ...signOf(formOf(one)),
    brandName: one.brandName,
    postageTemplateId: record.postageTemplate?.postageTemplateId ?? '',
    shopGoodsSortId: one.shopGoodsSortId || null,
    categoryMergerName: categoryWith(one.categoryId)?.mergerName.replaceAll(',', '->') ?? '',
    goodsSkus: record.goodsSkus.map((sku) => ({
      ...sku,
      skuArray: sku.skuAttrs.map((specValue, place) => ({
        specName: names[place]?.specName ?? '',
        specValue,
      })),
    })),
    goodsCarouselsResource: one.carousels.map(pictureOf),
    goodsDetailResource: one.details.map(pictureOf),
  }
}

/** A page of goods, in the shop or not. */
export function findGoods(search: GoodsSearch, page: PageAsk): PageData<GoodsListRow> {
  const { count, read } = searchIndex(search)
  return pageOf(page, count, (limit, skip) => goodsAt(read(limit, skip)).map(goodsRow))
}

/** The goods with these numbers in the index. */
export const goodsAt = (seqs: number[]) => seqs.map((seq) => goods.select('WHERE seq = ?', seq)[0]!)
