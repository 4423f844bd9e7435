import type { GoodsPageCalls } from '@contract/storefront/goods'
import type { Handlers } from '../../call'
import { aboveCategory } from '../../records/common/category'
import { goods } from '../../records/trade/goods'
import { findGoods, goodsDetail } from '../../records/trade/goods-view'
import { hotWords, tipsFor } from '../../records/trade/hot-words'
import { shopOf, shopServiceOf } from '../../records/trade/shop'
import { orderOf } from './order'

export const goodsPage: Handlers<GoodsPageCalls> = {
  'goods/getGoodsDetail': ({ ask }) => goodsDetail(ask.goodsCode),
  'customer-service/getGoodsCustomerServiceList'({ ask }) {
    const found = goods.get(ask.goodsCode)
    return found ? shopServiceOf(shopOf(found.orgCode), aboveCategory(found.categoryId)) : []
  },

  'goods-search/searchGoodsList': ({ ask: { keyword, orderType, ...page } }) =>
    findGoods({ keyword, state: 1, ...orderOf(orderType) }, page),
  'goods-search/getGoodsSearchTip': ({ ask }) => tipsFor(ask.keyword),
  'search/getHotSearchTotal': hotWords,
}
