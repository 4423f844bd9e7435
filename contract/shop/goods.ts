import type { AsSeen, Flag, Nothing, PageAsk, PageData, Seen } from '../calls'
import type { AftersalesService, FreightTemplate, GoodsListRow, GoodsRecord, SalesSku } from '../goods'
import type { GoodsBase, ShopGoodsSortNode } from './publish'

/** A picture that the server has. */
export interface GoodsPicture {
  resourceFileId: string
  thumUrl: string
  fileName: string
}

/** Goods as their shop sees them. */
export interface OwnGoods extends Omit<GoodsRecord, 'goodsSkus'>, Seen {
  categoryMergerName: string
  brandName: string
  /** Of the shop's own categories; null for none. */
  shopGoodsSortId: number | null
  postageTemplateId: string
  goodsSkus: (SalesSku & { skuArray: { specName: string; specValue: string }[] })[]
  goodsCarouselsResource: GoodsPicture[]
  goodsDetailResource: GoodsPicture[]
}

/** A picture in the JSON of a form: "normal" stays, "add" comes with its file in the field `name`, "delete" goes. */
export interface PictureForm {
  type: 'normal' | 'add' | 'delete'
  name: string
  resourceId?: string
}

/** One kind in the JSON of a form. `imgState` is 0 for the same picture, 1 for the one in `skuImgFileName`, 2 for none. */
export interface SkuChange {
  goodsSkuCode: string
  sellPrice: string | number
  marketPrice: string | number
  minBuyNum: string | number
  state: Flag
  imgState: 0 | 1 | 2
  skuImgFileName: string
}

interface OneGoods {
  goodsCode: string
}

/** What the staff of a shop do with what it sells. An empty filter is none. */
export interface GoodsCalls {
  /** Names the organisation in what is asked. `stockZero` asks for what is out of stock. */
  'shop/mgr/shop/goods/queryShopGoodsPage': {
    ask: PageAsk & {
      orgCode: string
      shopCode: string
      keyword: string
      state: Flag | ''
      stockZero: boolean
      shopGoodsSortId?: number | ''
      orderType?: number | ''
    }
    data: PageData<GoodsListRow>
  }
  /** Sorted by time with 1 and 2, by what can be sold with 3 and 4, by price with 5 and 6; the first of each descends. */
  'mgr/shop/goods/pageShopGoods': {
    ask: PageAsk & { goodsName: string; state: Flag | ''; orderType: number | ''; salesOver: 1 | '' }
    data: PageData<GoodsListRow>
  }
  'mgr/shop/goods/getGoodsDetail': { ask: OneGoods; data: OwnGoods }
  'mgr/shop/goods/updateState': { ask: OneGoods & { state: Flag }; data: null }
  /** The lists of pictures are JSON of `PictureForm`. */
  'mgr/shop/goods/updateGoodsBaseInfo': {
    ask: OneGoods & AsSeen & GoodsBase & { goodsCarouselImg: string; goodsDetailImg: string }
    data: null
  }
  /** `goodsSkus` is JSON of `SkuChange`. */
  'mgr/shop/goods/updateGoodsSkuApp': { ask: OneGoods & AsSeen & { goodsSkus: string }; data: null }
  'mgr/shop/goods/updateGoodsPostage': { ask: OneGoods & AsSeen & { postageTemplateId: string }; data: null }
  'mgr/shop/open/getShopGoodsSortNode': {
    ask: Partial<OneGoods>
    data: (ShopGoodsSortNode & { children: ShopGoodsSortNode[] })[]
  }
  'mgr/shop/open/getShopAftersalesServiceList': { ask: Nothing; data: AftersalesService[] }
  'mgr/shop/open/getShopPostageList': { ask: Nothing; data: FreightTemplate[] }
}
