import type { Flag } from './calls'

/** One of the things by which the kinds of goods differ, such as the colour. */
export interface SalesSpec {
  specName: string
  specValues: { specName: string; specValue: string }[]
  /** What the buyer has chosen; empty when it is sent. */
  selectValue: string
}

/** One kind of goods, such as the red one in XL. */
export interface SalesSku {
  goodsSkuCode: string
  goodsCode: string
  /** Its values in the order of the specs, joined with ",". */
  specValue: string
  skuAttrs: string[]
  skuImgUrl: string
  sellPrice: number
  marketPrice: number
  /** The fewest that can be bought at once. */
  minBuyNum: number
  /** How many there are, and how many of them nobody has ordered yet. */
  stockNum: number
  saleNum: number
  state: Flag
}

/** Goods as lists show them. */
export interface GoodsListRow {
  goodsCode: string
  goodsName: string
  goodsIntro: string
  mainImgUrl: string
  minSellPrice: number
  maxSellPrice: number
  minMarketPrice: number
  /** 1 on the shelf. */
  state: Flag
  stockTotal: number
  saleTotal: number
  createTime: string
  shopCode: string
  shopName: string
}

export interface GoodsDetail extends GoodsListRow {
  /** 1 on sale, 2 off the shelf, 0 gone. */
  goodsCountState: 0 | 1 | 2
  stockGoodsSpecList: SalesSpec[]
  goodsSkus: SalesSku[]
}
