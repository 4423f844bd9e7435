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
  /** Empty for the picture of the goods. */
  skuImgUrl: string
  sellPrice: number
  marketPrice: number
  /** The fewest that can be bought at once. */
  minBuyNum: number
  /** How many there are, and how many of them nobody has ordered yet. */
  stockNum: number
  saleNum: number
  /** 1 on the shelf. */
  state: Flag
}

/** What is told about goods, such as where they come from. */
export interface GoodsAttr {
  attrName: string
  attrValue: string
}

/** What a shop promises to the buyers of some of its goods. */
export interface AftersalesService {
  shopServiceId: string
  serviceName: string
  serviceDesc: string
}

/** How a shop sends goods, and for how much. */
export interface FreightTemplate {
  postageTemplateId: string
  templateName: string
  /** 1 has a price; all else is free. */
  postageType: 1 | 2
  postageTypeStr: string
  postagePriceDesc: string
  /** 1 is free from a certain amount on. */
  postageFree: Flag
  postageFreeDesc: string
  /** In a few words. */
  postageDesc: string
  sendAreaStr: string
  sendHoursStr: string
  /** From where: the whole path, and the city. */
  sendAreaName: string
  sendAreaCityName: string
}

/** Goods as lists show them, to buyers and to the shop. */
export interface GoodsListRow {
  goodsCode: string
  /** The number that the shop knows them by. */
  stockGoodsCode: string
  goodsName: string
  goodsIntro: string
  mainImgUrl: string
  minSellPrice: number
  maxSellPrice: number
  minMarketPrice: number
  /** 1 on the shelf; of an organisation without a shop, on sale to those whom it supplies. */
  state: Flag
  /** 1 for what is not in the shop, and still supplied. */
  supplied?: Flag
  stockTotal: number
  saleTotal: number
  createTime: string
  /** Empty without a shop. */
  shopCode: string
  shopName: string
  /** The shop's own category; empty for none. */
  goodsSortName: string
  goodsServices: AftersalesService[]
  /** The first few of them. */
  attrs: GoodsAttr[]
  /** A few words on what kinds there are. */
  goodsSku: { attribute: string }[]
}

/** What both sides read of one goods. */
export interface GoodsRecord extends GoodsListRow {
  stockGoodsSpecList: SalesSpec[]
  goodsSkus: SalesSku[]
  postageTemplate: FreightTemplate | null
}

/** Goods as buyers see them. The small and the large pictures are the same ones in the same order. */
export interface GoodsDetail extends GoodsRecord {
  /** 1 on sale, 2 off the shelf. */
  goodsCountState: 1 | 2
  goodsMinCarousels: string[]
  goodsMaxCarousels: string[]
  goodsMinDeatilImgs: string[]
}

/** In place of goods that no longer exist. */
export interface GoneGoods {
  goodsCountState: 0
}

/** Goods that an organisation supplies, as lists show them. */
export interface SupplyGoods {
  supplyGoodsCode: string
  supplyGoodsName: string
  mainImgUrl: string
  /** What its cheapest and its dearest kind cost, in yuan. */
  minSellPrice: number
  maxSellPrice: number
  /** How many pieces there are. */
  saleTotal: number
  /** The category that it belongs to, one of the third level. */
  threeCategoryId: number
  attrs: GoodsAttr[]
  orgName: string
  orgLogo: string
}

/** In place of goods that are not supplied, or not any more. */
export interface GoneSupplyGoods {
  supplyGoodsCountState: 0
}

export interface SupplyGoodsDetail extends SupplyGoods {
  supplyGoodsCountState: 1
  supplyGoodsIntro: string
  orgCode: string
  updateTime: string
  stockGoodsSpecList: SalesSpec[]
  goodsSkus: (SalesSku & { supplyGoodsSkuCode: string })[]
  goodsMinCarousels: string[]
  goodsMaxCarousels: string[]
  goodsMinDeatilImgs: string[]
}
