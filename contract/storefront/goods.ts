import type { Nothing, PageAsk, PageData } from '../calls'
import type { GoneGoods, GoodsDetail, GoodsListRow } from '../goods'
import type { OrderCustomerService } from '../mall'

interface OneGoods {
  goodsCode: string
}

/** Finding goods, and reading about them. */
export interface GoodsPageCalls {
  'goods/getGoodsDetail': { ask: OneGoods; data: GoodsDetail | GoneGoods }
  'customer-service/getGoodsCustomerServiceList': { ask: OneGoods; data: OrderCustomerService[] }

  /** Sorted by 3 or 7 how much was sold, 5 the lowest price, 4 or 6 the highest; otherwise the newest first. */
  'goods-search/searchGoodsList': {
    ask: PageAsk & { keyword: string; orderType: number }
    data: PageData<GoodsListRow>
  }
  /** What somebody may be about to type. */
  'goods-search/getGoodsSearchTip': { ask: { keyword: string }; data: string[] }
  /** What many look for, by what is searched. */
  'search/getHotSearchTotal': {
    ask: Nothing
    data: { goodsHot: string[]; shopHot: string[]; supplyHot: string[]; orgInfoHot: string[] }
  }
}
