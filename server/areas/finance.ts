import type { PageData } from '@contract/calls'
import type { FinanceCalls, SettleOrder, SettleOrderItem } from '@contract/finance'
import { pick } from '@rules/pick'
import type { Handlers } from '../call'
import { mapPage, newestPage } from '../page'
import { asEmployee } from '../records/identity/identity'
import type { Employee } from '../records/organisation/employee'
import { held, owedBetween, owedByEach, owedSum, settled, spent } from '../records/trade/money/quick-money'
import type { StoredQuickOrder } from '../records/trade/quick/quick-order'
import { partiesOf, quickBuyerView, quickSellerView } from '../records/trade/quick/quick-order-view'
import { settlementOf, settlements, settlementView } from '../records/trade/money/settlement'
import { soldOrder } from '../records/trade/mall/shop-order-view'

type Orders = PageData<Readonly<StoredQuickOrder>>
const soldBy = <Page extends Orders>(page: Page, employee: Readonly<Employee>) =>
  mapPage(page, (order) => quickSellerView(order, employee))
const boughtBy = <Page extends Orders>(page: Page, employee: Readonly<Employee>) =>
  mapPage(page, (order) => quickBuyerView(order, asEmployee(employee)))

/** Nothing of it goes to the platform itself. */
const quickSettled = <Settled extends SettleOrder>(settlement: Settled) => ({
  ...settlement,
  serviceTotalMoney: 0,
})
/** Money goes back for whole orders alone, and then nothing is paid out for them. */
const quickItem = ({ orderCode, orderMoney, channelPayMoney, orderSettleMoney }: SettleOrderItem) => ({
  orderCode,
  orderPayMoney: orderMoney,
  orderRefundMoney: 0,
  channelPayMoney,
  serviceMoney: 0,
  settleMoney: orderSettleMoney,
})

export const finance: Handlers<FinanceCalls> = {
  'mgr/finance/quick-trade/getQuickOrderCountMoney'({ employee: { orgCode } }) {
    const [waitSettle, waitPay] = [held.sum(orgCode), owedSum('orgCode', orgCode)]
    return {
      incomeTotalMoney: settled.sum(orgCode).money,
      waitSettleMoney: waitSettle.money,
      waitSettleOrderCount: waitSettle.num,
      waitPayMoney: waitPay.money,
      waitPayOrderCount: waitPay.num,
    }
  },
  'mgr/finance/quick-trade/getQuickOrderWaitPayMoney': ({ employee }) => ({
    waitPayMoney: owedSum('orgCode', employee.orgCode).money,
  }),
  'mgr/finance/quick-trade/pageWaitPayBuyerList': ({ employee, ask }) =>
    mapPage(owedByEach('orgCode', employee.orgCode, ask), ({ num, money, order }) => ({
      buyerType: order.buyerType,
      buyerUserAccountNo: order.buyerType === 1 ? order.buyer : '',
      buyerOrgCode: order.buyerType === 2 ? order.buyer : '',
      ...pick(partiesOf(order), 'buyerName', 'buyerLogo'),
      totalPayMoney: money,
      orderCnt: num,
    })),
  'mgr/finance/quick-trade/pageWaitPayBuyerDetail': ({ employee, ask }) =>
    soldBy(owedBetween(employee.orgCode, ask.buyerCode, ask), employee),
  'mgr/finance/quick-trade/getQuickOrderWaitSettleMoneyCount': ({ employee }) => ({
    waitSettleMoney: held.sum(employee.orgCode).money,
  }),
  'mgr/finance/quick-trade/pageWaitSettleQuickOrder': ({ employee, ask }) =>
    soldBy(held.page(employee.orgCode, ask), employee),
  'mgr/finance/quick-trade/getQuickOrderSettleMoneyCount': ({ employee, ask }) => ({
    incomeTotalMoney: settled.sum(employee.orgCode, ask.month).money,
  }),
  'mgr/finance/quick-trade/pageOrgSettleSuccess': ({ employee, ask }) =>
    mapPage(settled.page(employee.orgCode, ask), (one) => quickSettled(settlementView(one))),
  'mgr/finance/quick-trade/getQuickOrderSettleDetail'({ employee: { orgCode }, ask }) {
    const settlement = settlementOf({ orgCode, trade: 'quick' }, ask.settleOrderNo)
    const settleOrderItemList = settlement.settleOrderItemList.map(quickItem)
    return { ...quickSettled(settlement), settleOrderItemList }
  },

  'mgr/finance/quick-trade-purchase/getQuickOrderPurchaseCountMoney'({ employee: { orgCode } }) {
    const waitPay = owedSum('buyer', orgCode)
    return {
      outTotalMoney: spent.sum(orgCode).money,
      outWaitPayMoney: waitPay.money,
      outWaitPayCount: waitPay.num,
    }
  },
  'mgr/finance/quick-trade-purchase/getQuickOrderOutMoney': ({ employee, ask }) => ({
    outTotalMoney: spent.sum(employee.orgCode, ask.month).money,
  }),
  'mgr/finance/quick-trade-purchase/pageQuickOrderPaySuccess': ({ employee, ask }) =>
    boughtBy(spent.page(employee.orgCode, ask), employee),
  'mgr/finance/quick-trade-purchase/getOutWaitPayMoney': ({ employee }) => ({
    outWaitPayMoney: owedSum('buyer', employee.orgCode).money,
  }),
  'mgr/finance/quick-trade-purchase/pageOrderQuickPurchaseWaitPayList': ({ employee, ask }) =>
    mapPage(owedByEach('buyer', employee.orgCode, ask), ({ num, money, order }) => ({
      orgCode: order.orgCode,
      ...pick(partiesOf(order), 'sellerOrgName', 'sellerOrgLogo'),
      totalPayMoney: money,
      orderCnt: num,
    })),
  'mgr/finance/quick-trade-purchase/pagePurchaseWaitPayDetail': ({ employee, ask }) =>
    boughtBy(owedBetween(ask.sellerOrgCode, employee.orgCode, ask), employee),

  'mgr/finance/shop/pageShopSettle': ({ employee: { orgCode }, ask }) =>
    mapPage(newestPage(settlements, { orgCode, trade: 'shop' }, ask), settlementView),
  'mgr/finance/shop/getShopSettle': ({ employee: { orgCode }, ask }) =>
    settlementOf({ orgCode, trade: 'shop' }, ask.settleOrderNo),
  'mgr/finance/shop/getShopOrderInfo': ({ employee, ask }) => soldOrder(employee, ask.shopOrderCode),
}
