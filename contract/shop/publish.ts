import type { Flag } from '../calls'
import type { AftersalesService, FreightTemplate } from '../goods'

/** One of a shop's own categories, which it keeps in two levels; goods belong to the second. */
export interface ShopGoodsSortNode {
  shopGoodsSortId: number
  goodsSortName: string
  /** How many goods it holds; 0 on the first level. */
  goodsCnt: number
}

/** The texts of a form that are JSON hold lists of these. */
export interface AttrForm {
  dynamicAttrId?: number
  attrName: string
  /** A region is told by `areaId` and `areaMergerName`. */
  inputJson?: string | { areaId?: string; areaMergerName?: string }
}
export interface SpecForm {
  specName: string
  specValues: { specValue: string }[]
}
export interface SkuForm {
  /** Its values in the order of the specs that have any. */
  skuAttrs: string[]
  skuSellPrice: string | number
  skuMarketPrice: string | number
  stock: string | number
  minBuyNum: string | number
  /** Empty without a picture. Kinds that name the same one need its file only once. */
  imgUrl: string
}

/** What the seller tells when goods are published, and can change later. */
export interface GoodsBase {
  goodsName: string
  goodsIntro: string
  shopGoodsSortId: number | ''
  /** Ids, joined with ",". */
  goodsService: string
}

export interface GoodsForm extends GoodsBase {
  shopCode: string
  orgCode: string
  categoryId: number
  brandId: number | ''
  brandName: string
  goodsDesc: string
  postageTemplateId: string
  /** 1 takes pieces out of stock when they are ordered, 2 when they are paid. */
  stockReduce: 1 | 2
  state: Flag
  goodsDynamicAttr: string
  goodsSpecs: string
  goodsSkus: string
  /** The fields that hold the pictures, in their order: "carourse_0", "detail_0", and "sku_" with the place of the kind. */
  goodsCarouselImgFiles: string[]
  goodsDetailImgFiles: string[]
  goodsSkuImgFiles: string[]
}

interface OneShop {
  shopCode: string
}

/** What the wizard reads and sends. The organisation is named in what is asked, or found by its shop. */
export interface PublishCalls {
  /** With the pictures that the form names. */
  'shop/mgr/shop/goods/saveGoods': { ask: GoodsForm; data: { goodsCode: string } }
  'shop/mgr/shop/postage-template/getShopPostageList': { ask: OneShop; data: FreightTemplate[] }
  'shop/mgr/shop/shop-service/getShopAftersalesServiceList': { ask: OneShop; data: AftersalesService[] }
  'shop-goods-sort/getShopGoodsSortNode': {
    ask: OneShop
    data: (ShopGoodsSortNode & { child: ShopGoodsSortNode[] })[]
  }
}
