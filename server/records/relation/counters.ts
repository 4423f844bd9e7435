import type { BusinessCount } from '@contract/action'
import { countPending } from '../applying/employee-apply'
import { countNewCustomers, countNewProviders } from '../contacts/service-wish'
import { isManager, type Employee } from '../organisation/employee'
import { mayIn } from '../organisation/employee-business'
import { business } from '../organisation/organisation'
import { countAsked } from '../trade/after-sales-counts'
import { countCart } from '../trade/mall/cart'
import { countQuickDeals } from '../trade/quick/quick-order-counts'
import { onlyAnswers, seesPurchases, seesSales } from '../trade/quick/quick-order-news'
import { countShopDeals } from '../trade/mall/shop-order-counts'

// The numbers behind the badges, counted whenever somebody asks.

export const userCounts = (userAccountNo: string): BusinessCount[] => [
  { type: 'userShoppingcartNum', num: countCart(userAccountNo) },
  { type: 'userQuickOrderDeal', num: countQuickDeals('buyer', userAccountNo) },
]

export const orgCounts = (employee: Readonly<Employee>): BusinessCount[] => [
  { type: 'orgEmployeeJoinApply', num: isManager(employee) ? countPending(employee.orgCode) : 0 },
  {
    type: 'orgQuickOrderDeal',
    num: seesSales(employee) ? countQuickDeals('orgCode', employee.orgCode) : 0,
  },
  {
    type: 'orgShopOrderDeal',
    num: mayIn(employee, business.shop, 'orders') ? countShopDeals(employee.orgCode) : 0,
  },
  {
    type: 'orgShopRefundDeal',
    num: mayIn(employee, business.shop, 'refunds') ? countAsked(employee.orgCode, 'shop') : 0,
  },
  { type: 'orgQuickRefundDeal', num: onlyAnswers(employee) ? countAsked(employee.orgCode, 'quick') : 0 },
  {
    type: 'orgPurchaseQuickOrderDeal',
    num: seesPurchases(employee) ? countQuickDeals('buyer', employee.orgCode) : 0,
  },
  { type: 'myCustomerNumTip', num: countNewCustomers(employee.orgEmployeeNo) },
  { type: 'myServiceProviderNumTip', num: countNewProviders(employee.orgEmployeeNo) },
]
