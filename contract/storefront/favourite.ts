import type { Flag, PageAsk, PageData } from '../calls'
import type { GoodsListRow } from '../goods'
import type { ShopProfile } from '../shop/staff'

/** Something that a person wants to find again: 1 goods, 2 a shop. */
export interface Favourite {
  collectType: 1 | 2
  targetCode: string
}

interface UserGoodsCollect extends Pick<
  GoodsListRow,
  'goodsName' | 'mainImgUrl' | 'minSellPrice' | 'shopCode' | 'shopName' | 'state' | 'saleTotal'
> {
  /** The code of the goods. */
  targetCode: string
}

interface UserShopCollect extends Pick<ShopProfile, 'shopCode' | 'shopName' | 'shopLogo' | 'shopIntro'> {
  /** The code of the shop. */
  targetCode: string
}

/** 0 puts the newest first, as all others do. */
interface SortedPage extends PageAsk {
  orderType: number
}

export interface FavouriteCalls {
  'user-collect/getUserCollectState': { ask: Favourite; data: { collectState: Flag } }
  'user-collect/saveUserCollect': { ask: Favourite; data: null }
  'user-collect/deleteUserCollect': { ask: Favourite; data: null }
  'user-collect/pageUserGoodsCollect': { ask: SortedPage; data: PageData<UserGoodsCollect> }
  'user-collect/pageUserShopCollect': { ask: SortedPage; data: PageData<UserShopCollect> }
}
