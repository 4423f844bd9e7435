import { AfterSalesState, ShopOrderState } from '@contract/mall'
import { keepsAccounts } from '../contacts/account-cancel'
import { tellStaffCount } from '../organisation/employee-business'
import { business } from '../organisation/organisation'
import { afterSales } from './after-sales'
import { shopOrders } from './mall/shop-order'
import { owedSum } from './money/quick-money'
import { countQuickDeals } from './quick/quick-order-counts'

/** How many buyers of a shop wait for an answer; badges need no more than a thousand. */
export const countAsked = (orgCode: string) =>
  afterSales.count({ orgCode, trade: 'shop', state: AfterSalesState.waiting }, 1000)

/** Puts this number on the badges of the shop. */
export const tellAsked = (orgCode: string) =>
  tellStaffCount('orgShopRefundDeal', countAsked(orgCode), orgCode, business.shop, 'refunds')

/** Without the account, nobody could ask for the goods or the money. */
keepsAccounts('未完成的订单或售后', '/pages/mgr/personal/shopping_workbench', (buyer) => {
  const own = { userAccountNo: buyer, hidden: false }
  const orders =
    shopOrders.count(
      [
        { ...own, state: ShopOrderState.toPay },
        { ...own, state: ShopOrderState.toShip },
        { ...own, state: ShopOrderState.sent },
      ],
      1,
    ) +
    countQuickDeals('buyer', buyer) +
    owedSum('buyer', buyer).num
  return orders + afterSales.count({ trade: 'shop', buyer, state: AfterSalesState.waiting }, 1) > 0
})
