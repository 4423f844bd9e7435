import { AfterSalesState, ShopOrderState } from '@contract/mall'
import { command } from '../../reach'
import { keepsAccounts } from '../contacts/account-cancel'
import { employeesWith, tellStaffCount } from '../organisation/employee-business'
import { business } from '../organisation/organisation'
import { afterSales, type AfterSales } from './after-sales'
import { shopOrders } from './mall/shop-order'
import { owedSum } from './money/quick-money'
import { countQuickDeals } from './quick/quick-order-counts'
import { onlyAnswers } from './quick/quick-order-news'

/** How many buyers wait for an answer in a trade; badges need no more than a thousand. */
export const countAsked = (orgCode: string, trade: AfterSales['trade']) =>
  afterSales.count({ orgCode, trade, state: AfterSalesState.waiting }, 1000)

/** Puts this number on the badges of those who answer; in quick trade others have it among their orders. */
export function tellAsked(orgCode: string, trade: AfterSales['trade']) {
  const num = countAsked(orgCode, trade)
  if (trade === 'shop') return tellStaffCount('orgShopRefundDeal', num, orgCode, business.shop, 'refunds')
  const orgBusinessCountList = [{ type: 'orgQuickRefundDeal', num }]
  for (const { userAccountNo } of employeesWith(orgCode, business.quick, 'refunds').filter(onlyAnswers))
    command(userAccountNo, 'updateOrgBusinessCount', { orgCode, orgBusinessCountList })
}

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
