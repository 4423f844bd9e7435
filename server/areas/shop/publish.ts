import type { PublishCalls } from '@contract/shop/publish'
import type { Handlers } from '../../call'
import { freightsOf } from '../../records/trade/goods/freight'
import { checkScope, sellingAt } from '../../records/trade/goods/own-goods'
import { publishForm } from '../../records/trade/goods/publishing'
import { shopWith } from '../../records/trade/shop'
import { servicesOf } from '../../records/trade/goods/shop-service'
import { sortTree } from '../../records/trade/goods/shop-sort'
import { refuse } from '../../refuse'

export const publish: Handlers<PublishCalls> = {
  'shop/mgr/shop/goods/saveGoods'({ employee, ask, files }) {
    if (sellingAt(employee) !== ask.shopCode) throw refuse('店铺标识错误')
    checkScope(employee, ask.categoryId)
    return { goodsCode: publishForm(employee.orgCode, ask, files).goodsCode }
  },
  'shop/mgr/shop/postage-template/getShopPostageList': ({ employee }) => freightsOf(employee.orgCode),
  'shop/mgr/shop/shop-service/getShopAftersalesServiceList': ({ employee }) => servicesOf(employee.orgCode),
  'shop-goods-sort/getShopGoodsSortNode': ({ ask }) =>
    sortTree(shopWith(ask.shopCode).orgCode).map(({ children, ...sort }) => ({ ...sort, child: children })),
}
