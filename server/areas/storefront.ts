import type { StorefrontCalls } from '@contract/storefront'
import type { Handlers } from '../call'
import { categoriesOf } from '../records/common/category'
import { serviceBetween } from '../records/contacts/customer'
import { asEmployee, identitiesOf, personal } from '../records/identity/identity'
import { organisations } from '../records/organisation/organisation'
import { orgProfile } from '../records/relation/relation-books'
import { findGoods, goodsDetail } from '../records/trade/goods-view'
import { suppliedGoods, supplyGoodsDetail } from '../records/trade/supply'
import { refuse } from '../refuse'

/** What the codes of an order mean; all others put the newest first. */
const orders: Record<number, { order: 'price' | 'sales'; descending: boolean }> = {
  3: { order: 'sales', descending: true },
  4: { order: 'price', descending: true },
  5: { order: 'price', descending: false },
  6: { order: 'price', descending: true },
  7: { order: 'sales', descending: true },
}

export const storefront: Handlers<StorefrontCalls> = {
  'goods/getGoodsDetail': ({ ask }) => goodsDetail(ask.goodsCode),
  'goods-search/searchGoodsList': ({ ask: { keyword, orderType, ...page } }) =>
    findGoods({ keyword, state: 1, ...orders[orderType] }, page),

  'supply/goods/getSupplyGoodsDetail': ({ caller, ask }) =>
    supplyGoodsDetail(ask.supplyGoodsCode, identitiesOf(caller)),

  'supply/getMySupplyByOrg'(call) {
    const { orgCode, myIdentyType } = call.ask
    if (!organisations.get(orgCode)) throw refuse('该组织不存在')
    const mine = myIdentyType === 2 ? asEmployee(call.employee) : personal(call.caller)
    const service = serviceBetween({ orgCode }, mine)
    const supplyGoodsList = service ? suppliedGoods(service) : []
    const categoryList = categoriesOf(supplyGoodsList.map(({ threeCategoryId }) => threeCategoryId))
    return { orgInfo: orgProfile(orgCode), categoryList, supplyGoodsList }
  },
}
