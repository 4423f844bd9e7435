import type { IdentityType } from './account'
import type { PageAsk, PageData } from './calls'
import type { GoodsDetail, GoodsListRow } from './goods'
import type { ShopOrder } from './mall'

/** Sorted by time with 1 and 2, by what can be sold with 3 and 4, by price with 5 and 6; the first of each descends. */
interface GoodsAsk extends PageAsk {
  goodsName: string
  orderType: number | ''
}
/** The kinds that can be ordered. */
type GoodsKinds = Pick<GoodsDetail, 'stockGoodsSpecList' | 'goodsSkus'>

interface OneGoods {
  goodsCode: string
}
interface OfShop {
  orgCode: string
}

/** What a buyer and the staff of a shop, who chat with each other, find in the shop. */
export interface ShopChatCalls {
  'emp/shop/goods/pageShopGoods': { ask: GoodsAsk; data: PageData<GoodsListRow> }
  /** What the other one in the chat has ordered. */
  'emp/shop/goods/pageShopOrder': {
    ask: PageAsk & { targetIdentyType: IdentityType; targetIdentyCode: string }
    data: PageData<ShopOrder>
  }
  'emp/shop/goods/getShopOrder': { ask: Pick<ShopOrder, 'shopOrderCode'>; data: ShopOrder }

  /** To put together an order for the buyer. */
  'mgr/shop/shop-make-goods/pageShopGoods': { ask: GoodsAsk; data: PageData<GoodsListRow> }
  'mgr/shop/shop-make-goods/getGoodsSku': { ask: OneGoods; data: GoodsKinds }

  'goods-search/pageShopGoods': { ask: GoodsAsk & OfShop; data: PageData<GoodsListRow> }
  'goods-search/getGoodsSku': { ask: OneGoods & OfShop; data: GoodsKinds }
}
