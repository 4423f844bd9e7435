import type { PageData } from '@contract/calls'
import type { PathFor } from '@contract/index'
import type { QuickOrder, QuickOrderFilter } from '@contract/quick-trade'
import { withQuery } from '@rules/addresses'
import type { Deed } from '@/components/order/useDeeds'
import { read } from '@/shell/http'

type OneOrder = Pick<QuickOrder, 'quickOrderCode'>
/** The calls that change an order and ask for nothing more. */
export type QuickOrderChange = PathFor<OneOrder, null>
type BuyerFamily = 'quick-trade/order/' | 'mgr/purchase/quick-trade/order/'
type Page = (asked: QuickOrderFilter) => Promise<PageData<QuickOrder>>

/** Who looks at quick orders, and from where: the same list and page for all, with what differs here. */
export interface OrderSide {
  /** What the list is called. */
  title: string
  role: 'person' | 'purchaser' | 'seller'
  /** The organisation for which the viewer acts. */
  orgCode?: string
  /** The calls that both sides have for an order begin so. */
  family: BuyerFamily | 'mgr/quick-trade/order/'
  page: Page
  /** The call that gives one order. */
  one: PathFor<OneOrder, QuickOrder>
  pages: Record<'detail' | 'log' | 'logistics' | 'address', string>
  /** What can be done with an order, in the list and at the foot of its page. */
  deeds: Deed<QuickOrder, QuickOrderChange>[]
  /** The list is of one buyer or one seller: no presets, no badge. */
  ofOne?: boolean
}

const at = (page: string, orgCode?: string, more?: object) => (order: QuickOrder) =>
  withQuery(page, { quickOrderCode: order.quickOrderCode, ...more, orgCode })

/** What buyers can do; a person and an organisation differ in the pages. */
const buying = (
  family: BuyerFamily,
  pages: Record<'apply' | 'dispute' | 'pay', string>,
  orgCode?: string,
): Deed<QuickOrder, QuickOrderChange>[] => [
  {
    label: '取消订单',
    flag: 'showBuyerCancleButton',
    call: `${family}cancleQuickOrder`,
    title: '确认取消此订单',
    text: ({ buyerCancleTips }) => buyerCancleTips,
    done: '取消成功',
    failed: '取消失败:',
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
  { label: '查看售后', flag: 'buyerAfterSalesSeeButton', page: at(pages.dispute, orgCode) },
  {
    label: '提前到帐',
    flag: 'buyerAdvancePayButton',
    call: `${family}advancePay`,
    title: '确认提前到帐',
    text: ({ buyerAdvancePayTips }) => buyerAdvancePayTips,
    done: '提前到帐设置成功',
    failed: '操作失败:',
  },
  {
    label: '去付款',
    flag: 'showPayButton',
    main: true,
    page: ({ quickOrderCode: quickOrderCodes }) =>
      withQuery(pages.pay, { quickOrderCodes, comeType: 'list', orgCode }),
  },
  {
    label: '确认收货',
    flag: 'showBuyerDeliveryButton',
    main: true,
    call: `${family}tradeSucessQuickOrder`,
    title: '确认完成此订单',
    text: ({ buyerDeliveryTip }) => buyerDeliveryTip,
    done: '订单已完成',
    failed: '操作失败:',
  },
]

const own = '/pages/mgr/personal/quick-trade'

/** The person who bought. */
export const person: OrderSide = {
  title: '我的商品交易订单',
  role: 'person',
  family: 'quick-trade/order/',
  page: (asked) => read('quick-trade/order/pagePersonalQuickOrder', asked),
  one: 'quick-trade/order/getPersonalQuickOrder',
  pages: {
    detail: `${own}/quick-order-personal-detail`,
    log: `${own}/quick-order-personal-log`,
    logistics: `${own}/logistics/quick-order-personal-logistics-record`,
    address: `${own}/quick-order-personal-update-address`,
  },
  deeds: buying('quick-trade/order/', {
    apply: `${own}/after-sales/quick-order-after-sales-personal-apply`,
    dispute: `${own}/after-sales/quick-order-after-sales-personal-apply-detail`,
    pay: `${own}/pay/quick-order-pay`,
  }),
}

const bought = '/pages/mgr/purchase/quick-purchase'

/** An employee of the organisation that bought. */
export const purchaser = (orgCode: string): OrderSide => ({
  title: '商品交易采购订单',
  role: 'purchaser',
  family: 'mgr/purchase/quick-trade/order/',
  orgCode,
  page: (asked) =>
    read(
      'mgr/purchase/quick-trade/order/pagePurchaseQuickOrder',
      { ...asked, sellerOrgCode: '' },
      { orgCode },
    ),
  one: 'mgr/purchase/quick-trade/order/getPurchaseQuickOrder',
  pages: {
    detail: `${bought}/quick-order-org-purchase-detail`,
    log: `${bought}/quick-order-org-log`,
    logistics: `${bought}/logistics/quick-order-org-logistics-record`,
    address: `${bought}/quick-order-org-update-address`,
  },
  deeds: buying(
    'mgr/purchase/quick-trade/order/',
    {
      apply: `${bought}/after-sales/quick-order-after-sales-org-apply`,
      dispute: `${bought}/after-sales/quick-order-after-sales-org-apply-detail`,
      pay: `${bought}/pay/quick-order-org-purchase-pay`,
    },
    orgCode,
  ),
})

const everybody = { buyerType: '', buyerCode: '', buyerOrgCode: '' } as const
const sold = '/pages/mgr/quick-trade/order'

/** An employee of the organisation that sold. */
export const seller = (orgCode: string): OrderSide => ({
  title: '商品交易订单管理',
  role: 'seller',
  family: 'mgr/quick-trade/order/',
  orgCode,
  page: (asked) => read('mgr/quick-trade/order/pageQuickOrder', { ...asked, ...everybody }, { orgCode }),
  one: 'mgr/quick-trade/order/getQuickOrder',
  pages: {
    detail: `${sold}/quick-order-detail`,
    log: `${sold}/quick-order-log`,
    logistics: `${sold}/logistics/quick-order-logistics-record`,
    address: `${sold}/quick-order-update-address`,
  },
  deeds: [
    {
      label: '取消订单',
      flag: 'showSellerCancleButton',
      call: 'mgr/quick-trade/order/cancleQuickOrder',
      title: '确认取消此订单',
      text: () => '未付款未发货订单商家可以取消',
      done: '取消成功',
      failed: '取消失败:',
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
      main: true,
      page: at(`${sold}/after-sales/quick-order-after-sales-detail`, orgCode),
    },
  ],
})

/** The same viewer, at what one provider has sold to them or one customer has bought. */
export const ofOne = (side: OrderSide, detail: string, page: Page): OrderSide => ({
  ...side,
  title: '商品交易订单',
  ofOne: true,
  page,
  pages: { ...side.pages, detail },
})
