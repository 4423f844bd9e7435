import { ShopOrderState } from '@contract/mall'
import { withQuery } from '@rules/addresses'
import { shopOrderPage, soldOrderPage } from '@rules/pages'
import { tellChange } from '../../../reach'
import { identityOf } from '../../identity/identity'
import { notify } from '../../identity/notice'
import { staffWith, workersWith } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import { tellStaff } from '../staff-news'
import type { StoredShopOrder } from './shop-order'

/** The accounts of all who see an order: its buyer, and the staff who have to do with buyers. */
export const shopReadersOf = ({ userAccountNo, orgCode }: Readonly<StoredShopOrder>) => [
  userAccountNo,
  ...staffWith(orgCode, business.shop, 'orders', 'refunds', 'madeOrders', 'service'),
]

/** Lets all of them read it anew. */
export const tellShopOrder = (order: Readonly<StoredShopOrder>) =>
  tellChange('shopOrder', order.shopOrderCode, shopReadersOf(order))

/** Gives those who send the orders of a shop a notice of what a buyer has done. */
export const tellSeller = (
  { orgCode, shopOrderCode }: Readonly<StoredShopOrder>,
  title: string,
  words: string,
) =>
  tellStaff(workersWith(orgCode, business.shop, 'orders'), {
    orderCode: shopOrderCode,
    title,
    words,
    page: soldOrderPage(shopOrderCode, orgCode),
    list: withQuery('/pages/mgr/shop/order/shop-order-list', { orgCode, state: ShopOrderState.toShip }),
  })

/** Gives the buyer a notice of what the seller has done. */
export const answerBuyer = (
  { userAccountNo, shopOrderCode }: Readonly<StoredShopOrder>,
  title: string,
  words: string,
) =>
  notify(identityOf(1, userAccountNo), {
    title,
    content: `订单${shopOrderCode}：${words}`,
    page: shopOrderPage(shopOrderCode),
  })
