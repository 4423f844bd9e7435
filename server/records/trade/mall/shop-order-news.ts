import { ShopOrderState } from '@contract/mall'
import { withQuery } from '@rules/addresses'
import { shopOrderPage, soldOrderPage } from '@rules/pages'
import { identityOf } from '../../identity/identity'
import { notify } from '../../identity/notice'
import { workersWith } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import { tellStaff } from '../staff-news'
import type { StoredShopOrder } from './shop-order'

/** Gives those who send the orders of a shop a notice that one was paid. */
export const tellPaid = ({ orgCode, shopOrderCode, money }: Readonly<StoredShopOrder>) =>
  tellStaff(workersWith(orgCode, business.shop, 'orders'), {
    orderCode: shopOrderCode,
    title: '买家已付款',
    words: `已付款¥${money}，请尽快发货`,
    page: soldOrderPage(shopOrderCode, orgCode),
    list: withQuery('/pages/mgr/shop/order/shop-order-list', { orgCode, state: ShopOrderState.toShip }),
  })

/** Gives the buyer a notice that the goods are on their way. */
export const tellSent = ({ userAccountNo, shopOrderCode }: Readonly<StoredShopOrder>) =>
  notify(identityOf(1, userAccountNo), {
    title: '卖家已发货',
    content: `订单${shopOrderCode}：商品已发出，请留意收货`,
    page: shopOrderPage(shopOrderCode),
  })
