import { quickPayPage } from '@rules/pages'
import { read } from '@/shell/http'
import { tabsFor } from './filter'
import {
  orderAt,
  seeOrder,
  type BuyerFamily,
  type BuyingSide,
  type OrderSide,
  type Query,
} from './orderSides'

/** All that people and organisations have in common when they buy. */
function buying(family: BuyerFamily, pages: BuyingSide['pages'], orgCode?: string) {
  const toPay = (quickOrderCodes: string) => quickPayPage(quickOrderCodes, 'list', orgCode ?? '')
  const deeds: OrderSide['deeds'] = [
    {
      label: '取消订单',
      flag: 'showBuyerCancleButton',
      call: `${family}order/cancleQuickOrder`,
      title: '确认取消此订单',
      text: ({ buyerCancleTips }) => buyerCancleTips,
      done: '取消成功',
      failed: '取消失败:',
      noAnswer: '取消异常',
    },
    {
      label: '申请取消',
      flag: 'showBuyerApplyCancleButton',
      page: orderAt(pages.apply, orgCode, { afterSalesType: 1 }),
    },
    {
      label: '申请退款',
      flag: 'showBuyerApplyRefundButton',
      page: orderAt(pages.apply, orgCode, { afterSalesType: 2 }),
    },
    { label: '查看售后', flag: 'buyerAfterSalesSeeButton', page: orderAt(pages.request, orgCode) },
    {
      label: '提前到帐',
      flag: 'buyerAdvancePayButton',
      call: `${family}order/advancePay`,
      title: '确认提前到帐',
      text: ({ buyerAdvancePayTips }) => buyerAdvancePayTips,
      done: '提前到帐设置成功',
      failed: '操作失败:',
      noAnswer: '操作异常',
    },
    {
      label: '去付款',
      flag: 'showPayButton',
      main: true,
      page: ({ quickOrderCode }) => toPay(quickOrderCode),
    },
    {
      label: '确认收货',
      flag: 'showBuyerDeliveryButton',
      main: true,
      call: `${family}order/tradeSucessQuickOrder`,
      title: '确认完成此订单',
      text: ({ buyerDeliveryTip }) => buyerDeliveryTip,
      done: '订单已完成',
      failed: '操作失败:',
      noAnswer: '操作异常',
    },
  ]
  const answers: OrderSide['answers'] = [
    seeOrder(pages.order, orgCode),
    {
      label: '取消售后',
      flag: 'cancleButton',
      call: `${family}after-sales/cancleAfterSalesQuick`,
      title: '确认取消此售后单',
      text: () => '取消后不可恢复,商品交易订单在未结算前还可以再次申请,是否确定取消',
      done: '取消成功',
      failed: '取消失败:',
      noAnswer: '取消异常',
    },
  ]
  return { family, pages, pay: toPay, deeds, answers, orgCode }
}

const own = '/pages/mgr/personal/quick-trade'
const ownRequests = `${own}/after-sales/quick-order-after-sales-personal`

/** The person who bought. */
export const person = (): BuyingSide => ({
  ...buying('quick-trade/', {
    orders: `${own}/quick-order-personal-list`,
    order: `${own}/quick-order-personal-detail`,
    log: `${own}/quick-order-personal-log`,
    logistics: `${own}/logistics/quick-order-personal-logistics-record`,
    address: `${own}/quick-order-personal-update-address`,
    apply: `${ownRequests}-apply`,
    request: `${ownRequests}-apply-detail`,
    requestLog: `${ownRequests}-log`,
    transfer: `${own}/pay/quick-order-pay-offline`,
  }),
  role: 'person',
  correction: `${own}/pay/quick-order-pay-offline-update`,
  titles: {
    orders: '我的商品交易订单',
    order: '商品交易订单',
    requests: '商品交易售后管理',
    request: '售后单详情',
    pay: '商品交易订单支付',
    transfer: '商品交易线下支付',
  },
  page: (asked) => read('quick-trade/order/pagePersonalQuickOrder', asked),
  one: 'quick-trade/order/getPersonalQuickOrder',
  tabs: tabsFor('person'),
  counter: 'userQuickOrderDeal',
})

const bought = '/pages/mgr/purchase/quick-purchase'
const boughtRequests = `${bought}/after-sales/quick-order-after-sales-org`

/** An employee of the organisation that bought, from everybody or from one seller. */
export const purchaser = ({ orgCode = '', sellerOrgCode = '' }: Query): BuyingSide => ({
  ...buying(
    'mgr/purchase/quick-trade/',
    {
      orders: `${bought}/quick-order-org-purchase-list`,
      order: `${bought}/quick-order-org-purchase-detail`,
      log: `${bought}/quick-order-org-log`,
      logistics: `${bought}/logistics/quick-order-org-logistics-record`,
      address: `${bought}/quick-order-org-update-address`,
      apply: `${boughtRequests}-apply`,
      request: `${boughtRequests}-apply-detail`,
      requestLog: `${boughtRequests}-log`,
      transfer: `${bought}/pay/quick-order-org-purchase-offline`,
    },
    orgCode,
  ),
  role: 'purchaser',
  correction: `${bought}/pay/quick-order-org-purchase-offline?again=1`,
  titles: {
    orders: '商品交易采购订单',
    order: '商品交易采购订单',
    requests: '商品交易采购售后管理',
    request: '商品交易采购售后单详情',
    pay: '商品交易采购订单支付',
    transfer: '快捷采购线下支付',
  },
  page: (asked) =>
    read('mgr/purchase/quick-trade/order/pagePurchaseQuickOrder', { ...asked, sellerOrgCode }, { orgCode }),
  one: 'mgr/purchase/quick-trade/order/getPurchaseQuickOrder',
  tabs: tabsFor('purchaser'),
  counter: sellerOrgCode ? undefined : 'orgPurchaseQuickOrderDeal',
})

/** The same, who goes through the books: orders are looked at and paid, and then the way leads back there. */
export function bookkeeper(query: Query): OrderSide {
  const side = purchaser(query)
  const { orgCode = '' } = side
  const pay = (quickOrderCodes: string) => quickPayPage(quickOrderCodes, 'finacePurchaseWaitPay', orgCode)
  return {
    ...side,
    pay,
    deeds: [
      seeOrder(side.pages.order, orgCode),
      {
        label: '去付款',
        flag: 'showPayButton',
        main: true,
        page: ({ quickOrderCode }) => pay(quickOrderCode),
      },
    ],
  }
}
