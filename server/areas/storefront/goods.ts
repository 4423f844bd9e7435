import type { GoodsPageCalls } from '@contract/storefront/goods'
import type { Handlers } from '../../call'
import { aboveCategory } from '../../records/common/category'
import { goods } from '../../records/trade/goods'
import { goodsDetail } from '../../records/trade/goods-view'
import { shopOf, shopServiceOf } from '../../records/trade/shop'

export const goodsPage: Handlers<GoodsPageCalls> = {
  'goods/getGoodsDetail': ({ ask }) => goodsDetail(ask.goodsCode),
  'customer-service/getGoodsCustomerServiceList'({ ask }) {
    const found = goods.get(ask.goodsCode)
    return found ? shopServiceOf(shopOf(found.orgCode), aboveCategory(found.categoryId)) : []
  },
}
