import type { Flag, PageAsk, PageData } from './calls'
import type { GoodsListRow } from './goods'

export interface ShopCalls {
  /** Names the organisation in what is asked. An empty `state` is for both. */
  'shop/mgr/shop/goods/queryShopGoodsPage': {
    ask: PageAsk & {
      orgCode: string
      shopCode: string
      keyword: string
      state: Flag | ''
      /** Only what is sold out. */
      stockZero: boolean
    }
    data: PageData<GoodsListRow>
  }
  'mgr/shop/goods/updateState': { ask: { goodsCode: string; state: Flag }; data: null }
}
