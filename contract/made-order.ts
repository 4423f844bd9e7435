import type { AsSeen, Seen } from './calls'

/** A line of what staff put together for a buyer. `skuState` is that of `ShoppingCartItem`. */
export interface ShopMakeCartItem {
  shopMakeCartId: string
  goodsCode: string
  goodsSkuCode: string
  goodsName: string
  skuImgUrl: string
  specValue: string
  /** The usual price, and that for this buyer. */
  sellPrice: number
  setPrice: number
  cartNum: number
  saleNum: number
  minBuyNum: number
  skuState: number
}

/** What the staff of a shop have put together for one buyer, with a sign of the goods and their prices. */
interface ShopMakeCart extends Seen {
  nickName: string
  /** The public number of the buyer's account. */
  userName: string
  userLogo: string
  /** What the shop usually takes for these goods. */
  postagePrice: number
  items: ShopMakeCartItem[]
}

interface OneBuyer {
  userAccountNo: string
}
interface OneLine {
  shopMakeCartId: string
}

export interface MadeOrderCalls {
  'mgr/shop/shop-make-cart/getShopMakeCart': { ask: OneBuyer; data: ShopMakeCart }
  'mgr/shop/shop-make-cart/getShopMakeCartCount': { ask: OneBuyer; data: number }
  /** `addType` 1 adds to the number, 2 sets it. */
  'mgr/shop/shop-make-cart/saveShopMakeCart': {
    ask: OneBuyer & { goodsCode: string; goodsSkuCode: string; cartNum: number; addType: 1 | 2 }
    data: null
  }
  'mgr/shop/shop-make-cart/updateShopMakeCartPrice': { ask: OneLine & { setPrice: string }; data: null }
  'mgr/shop/shop-make-cart/deleteShopMakeCart': { ask: OneBuyer & OneLine; data: null }
  'mgr/shop/shop-make-cart/emptyShopMakeCart': { ask: OneBuyer; data: null }
  'mgr/shop/shop-make-cart/saveShopOrderMakeCart': {
    ask: OneBuyer & AsSeen & { postagePrice: string; orgRelationAddressId: string }
    data: { shopOrderCode: string; money: number }
  }
}
