import type { PageData } from '@contract/calls'
import type { PathFor } from '@contract/index'
import type { AfterSalesQuick, QuickBuyer, QuickOrder, QuickOrderFilter } from '@contract/quick-trade/order'
import { withQuery } from '@rules/addresses'
import { quickPayPage } from '@rules/pages'
import type { Deed } from '@/components/order/useDeeds'
import { read } from '@/shell/http'
import { tabsFor, tabsInChat, type OrderTab } from './filter'

type OneOrder = Pick<QuickOrder, 'quickOrderCode'>
/** The calls that change an order and ask for nothing more. */
export type QuickOrderChange = PathFor<OneOrder, null>
/** The same for a request about one; whoever refuses it tells why. */
export type QuickRequestChange =
  | PathFor<Pick<AfterSalesQuick, 'afterSalesQuickCode'>, null>
  | 'mgr/quick-trade/after-sales/refuseAfterSalesQuick'
type BuyerFamily = 'quick-trade/' | 'mgr/purchase/quick-trade/'

/** Who looks at quick orders, and from where: the same pages for all, with what differs here. */
export interface OrderSide {
  role: 'person' | 'purchaser' | 'seller'
  /** The organisation for which the viewer acts. */
  orgCode?: string
  /** What the pages are called. */
  titles: Record<'orders' | 'order' | 'requests' | 'request' | 'transfer', string>
  /** The calls that all sides have begin so. */
  family: BuyerFamily | 'mgr/quick-trade/'
  page: (asked: QuickOrderFilter) => Promise<PageData<QuickOrder>>
  /** The call that gives one order. */
  one: PathFor<OneOrder, QuickOrder>
  pages: Record<'orders' | 'order' | 'log' | 'logistics' | 'address' | 'request' | 'requestLog', string>
  /** Where the buyer corrects what they have told of a transfer. */
  correction?: string
  /** Where several orders are paid together. */
  pay?: (quickOrderCodes: string) => string
  /** What can be done with an order, in the list and at the foot of its page. */
  deeds: Deed<QuickOrder, QuickOrderChange>[]
  /** What can be done with a buyer's request about one. */
  answers: Deed<AfterSalesQuick, QuickRequestChange>[]
  tabs: OrderTab[]
  /** The name of the counter that tells how many orders are under way. */
  counter?: string
  /** The list is of one buyer or one seller: it takes no presets, and keeps what was asked about paying. */
  ofOne?: boolean
  /** In which states a list tells, too, whether orders are paid; else while they are under way, and once received. */
  tellsPay?: number[]
  /** An order is chosen, and none is opened. */
  chooses?: boolean
}

/** What a page was opened with. */
export type Query = Partial<Record<string, string>>
export type Viewer = (query: Query) => OrderSide
export type Buyer = (query: Query) => BuyingSide

/** Buyers also pay, and ask back in a form of their own. */
export interface BuyingSide extends OrderSide {
  family: BuyerFamily
  titles: OrderSide['titles'] & Record<'pay', string>
  pages: OrderSide['pages'] & Record<'apply' | 'transfer', string>
}

const at = (page: string, orgCode?: string, more?: object) => (order: OneOrder) =>
  withQuery(page, { quickOrderCode: order.quickOrderCode, ...more, orgCode })

const seeOrder = (page: string, orgCode?: string) =>
  ({ label: '查看订单', flag: 'quickOrderCode', page: at(page, orgCode) }) as const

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
      page: at(pages.apply, orgCode, { afterSalesType: 1 }),
    },
    {
      label: '申请退款',
      flag: 'showBuyerApplyRefundButton',
      page: at(pages.apply, orgCode, { afterSalesType: 2 }),
    },
    { label: '查看售后', flag: 'buyerAfterSalesSeeButton', page: at(pages.request, orgCode) },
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
  correction: `${bought}/pay/quick-order-org-purchase-offline`,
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

/** The buyer to whom a seller's list is narrowed; empty for all. */
const buyerIn = ({ buyerType, buyerCode = '', buyerOrgCode = '' }: Query): QuickBuyer => ({
  buyerType: buyerType === '1' ? 1 : buyerType === '2' ? 2 : '',
  buyerCode,
  buyerOrgCode,
})

const sold = '/pages/mgr/quick-trade/order'
const soldRequests = `${sold}/after-sales/quick-order-after-sales`

/** An employee of the organisation that sold, to everybody or to one buyer. */
export const seller: Viewer = (query) => {
  const { orgCode = '' } = query
  const buyer = buyerIn(query)
  const pages = {
    orders: `${sold}/quick-order-list`,
    order: `${sold}/quick-order-detail`,
    log: `${sold}/quick-order-log`,
    logistics: `${sold}/logistics/quick-order-logistics-record`,
    address: `${sold}/quick-order-update-address`,
    request: `${soldRequests}-detail`,
    requestLog: `${soldRequests}-log`,
  }
  return {
    role: 'seller',
    family: 'mgr/quick-trade/',
    orgCode,
    titles: {
      orders: '商品交易订单管理',
      order: '商品交易订单',
      requests: '商品交易售后管理',
      request: '售后单详情',
      transfer: '商品交易线下确认收款',
    },
    page: (asked) => read('mgr/quick-trade/order/pageQuickOrder', { ...asked, ...buyer }, { orgCode }),
    one: 'mgr/quick-trade/order/getQuickOrder',
    pages,
    tabs: tabsFor('seller'),
    counter: buyer.buyerType ? undefined : 'orgQuickOrderDeal',
    deeds: [
      {
        label: '取消订单',
        flag: 'showSellerCancleButton',
        call: 'mgr/quick-trade/order/cancleQuickOrder',
        title: '确认取消此订单',
        text: () => '未付款未发货订单商家可以取消',
        done: '取消成功',
        failed: '取消失败:',
        noAnswer: '取消异常',
      },
      {
        label: '去发货',
        flag: 'sellerSendGoodsButton',
        main: true,
        page: at(`${sold}/logistics/quick-order-send`, orgCode),
      },
      {
        label: '处理售后',
        flag: 'sellerAfterSalesSeeButton',
        // It stays when the request is answered.
        main: ({ state }) => state === 30,
        page: at(pages.request, orgCode),
      },
    ],
    answers: [
      seeOrder(pages.order, orgCode),
      {
        label: '拒绝',
        flag: 'refuseButton',
        call: 'mgr/quick-trade/after-sales/refuseAfterSalesQuick',
        title: '拒绝售后申请',
        refuses: true,
        done: '拒绝成功',
        failed: '拒绝失败:',
        noAnswer: '拒绝异常',
      },
      {
        label: '同意',
        flag: 'agreeButton',
        main: true,
        call: 'mgr/quick-trade/after-sales/agreeAfterSalesQuick',
        title: '确认同意此售后单',
        text: ({ afterSalesType, refundTotalMoney }) =>
          afterSalesType === 1
            ? '同意后商品交易订单将取消(不可恢复),请确认'
            : `同意后商品交易订单将退款¥${refundTotalMoney}给买方,请确认`,
        done: '同意售后单成功',
        failed: '同意失败:',
        noAnswer: '同意异常',
      },
    ],
  }
}

/** The same viewer, at what one provider has sold to them or one customer has bought. */
function ofOne(side: OrderSide, folder: string, page: OrderSide['page'] = side.page): OrderSide {
  const title = '商品交易订单'
  return {
    ...side,
    titles: { ...side.titles, orders: title, order: title },
    page,
    pages: { ...side.pages, order: `${folder}/quick-trade/order/quick-order-detail` },
    tabs: tabsFor(side.role, true),
    counter: undefined,
    ofOne: true,
    tellsPay: side.role === 'seller' ? [0, 50] : undefined,
  }
}

export const personAtOne: Viewer = (query) =>
  ofOne(person(), '/pages/mgr/personal/service-provider/service-provider-biz', (asked) =>
    read('quick-trade/order/pagePersonalQuickOrder', { ...asked, orgCode: query.sellerOrgCode }),
  )

export const purchaserAtOne: Viewer = (query) =>
  ofOne(purchaser(query), '/pages/mgr/org/service-manage/service-provider-biz')

export const sellerToOne: Viewer = (query) =>
  ofOne(seller(query), '/pages/mgr/org/customer-manage/customer-biz', (asked) =>
    read(
      'mgr/quick-trade/order/pageSellerQuickOrder',
      { ...asked, ...buyerIn(query) },
      { orgCode: query.orgCode },
    ),
  )

/** Somebody who chooses an order for the chat on the page below. */
const inChat = (side: OrderSide, page: OrderSide['page']): OrderSide => ({
  ...side,
  titles: { ...side.titles, orders: '发送订单' },
  page,
  tabs: tabsInChat,
  counter: undefined,
  ofOne: true,
  tellsPay: [0, 50],
  chooses: true,
  deeds: [{ label: '发送', flag: 'quickOrderCode', handTo: 'sendQuickOrderCustomMessage' }],
})

export const sellerInChat: Viewer = (query) =>
  inChat(seller(query), (asked) =>
    read(
      'quickTrade/quickOrder/pageSellerQuickOrder',
      { ...asked, ...buyerIn(query) },
      { orgCode: query.orgCode },
    ),
  )

export const buyerInChat: Viewer = (query) => {
  const { orgCode: sellerOrgCode = '', buyerOrgCode } = query
  const buyer = buyerOrgCode ? purchaser({ orgCode: buyerOrgCode }) : person()
  return inChat(buyer, (asked) =>
    read(
      'quickTrade/quickOrder/pageBuyerQuickOrder',
      { ...asked, buyerType: buyerOrgCode ? 2 : 1, sellerOrgCode },
      { orgCode: buyerOrgCode },
    ),
  )
}
