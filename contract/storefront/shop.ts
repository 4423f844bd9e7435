import type { PageAsk, PageData } from '../calls'
import type { GoodsListRow } from '../goods'
import type { OrderCustomerService } from '../mall'
import type { ShopGoodsSortNode } from '../shop/publish'
import type { ShopProfile } from '../shop/staff'

interface OneShop {
  shopCode: string
}

/** A picture that leads to goods, or nowhere. */
interface ShownAd {
  resourceUrl: string
  goodsCode: string
}

/** A shop as everybody sees it. */
export interface ShopPageCalls {
  'shop/getShopInfo': { ask: OneShop; data: ShopProfile }
  'shop/getRecommend': { ask: OneShop; data: { carouselList: ShownAd[]; picList: ShownAd[] } }
  /** What sells best. */
  'shop/getShopIndexGoods': { ask: OneShop; data: GoodsListRow[] }
  /** 1 recommended, 2 hot. */
  'shop/getNaviGoods': { ask: OneShop & { naviType: 1 | 2 }; data: GoodsListRow[] }
  'shop/getLastPublish': { ask: OneShop; data: GoodsListRow[] }
  /** Sorted as the search of all goods. */
  'shop/queryShopGoodsPage': {
    ask: OneShop & PageAsk & { keywords: string; orderType: number; shopGoodsSortId: number | null }
    data: PageData<GoodsListRow>
  }
  'shop/getShopSort': { ask: OneShop; data: (ShopGoodsSortNode & { children: ShopGoodsSortNode[] })[] }
  'customer-service/getShopCustomerServiceList': { ask: OneShop; data: OrderCustomerService[] }
}
