import type { GoodsPageCalls } from '@contract/storefront/goods'
import type { Handlers } from '../../call'
import { noteReader } from '../../readers'
import { aboveCategory } from '../../records/common/category'
import { publicGoods } from '../../records/trade/goods/goods'
import { goodsDetail } from '../../records/trade/goods/goods-view'
import { shopOf, shopServiceOf } from '../../records/trade/shop'

export const goodsPage: Handlers<GoodsPageCalls> = {
  'goods/getGoodsDetail'({ caller, ask }) {
    const found = publicGoods(ask.goodsCode)
    if (found) noteReader(caller.userAccountNo, 'goods', found.goodsCode)
    return goodsDetail(found)
  },
  'customer-service/getGoodsCustomerServiceList'({ caller, ask }) {
    const found = publicGoods(ask.goodsCode)
    if (!found) return []
    const shop = shopOf(found.orgCode)
    noteReader(caller.userAccountNo, 'shop', shop.shopCode)
    return shopServiceOf(shop, aboveCategory(found.categoryId))
  },
}
