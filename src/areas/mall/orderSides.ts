import type { PageAsk, PageData } from '@contract/calls'
import type { Ask, PathFor } from '@contract/index'
import type { ShopOrder } from '@contract/mall'
import { withQuery } from '@rules/addresses'
import type { Deed } from '@/components/order/useDeeds'
import { read } from '@/shell/http'

type OneOrder = Pick<ShopOrder, 'shopOrderCode'>
/** The calls that change an order and ask for nothing more. */
export type ShopOrderChange = PathFor<OneOrder, null>

/** Who looks at the orders of a shop, and from where: the same list and page for all, with what differs here. */
export interface OrderSide {
  /** What the list is called. */
  title: string
  /** The viewer bought; else the viewer sells. */
  buys: boolean
  /** The organisation for which the viewer acts. */
  orgCode?: string
  /** A page of the orders that the viewer sees; an empty state is any. */
  page: (asked: PageAsk & { state: number | '' }) => Promise<PageData<ShopOrder>>
  /** The call that gives one of them. */
  one: PathFor<OneOrder, ShopOrder>
  /** Where one order is told, and the way of its parcel. */
  detail: string
  logistics: string
  /** The list has no tabs, and does not say how the orders stand. */
  plain?: boolean
  /** What can be done with an order in the list. */
  deeds: Deed<ShopOrder, ShopOrderChange>[]
  /** What of it the page of the order offers too. */
  atFoot: string[]
}

/** An order's address, with the organisation for which the viewer acts. */
const at = (page: string, orgCode?: string) => (order: ShopOrder) =>
  withQuery(page, { shopOrderCode: order.shopOrderCode, orgCode })

const own = '/pages/mgr/personal/shoporder'
const ownLogistics = `${own}/shop-order-personal-logistics-record`

/** The person who bought. */
export const buyer: OrderSide = {
  title: '商城订单',
  buys: true,
  page: (asked) => read('shop-order/pagePersonalShopOrder', asked),
  one: 'shop-order/getPersonalShopOrder',
  detail: `${own}/shop-order-personal-detail`,
  logistics: ownLogistics,
  atFoot: ['查看物流', '去付款', '查看退款申请'],
  deeds: [
    {
      label: '删除订单',
      flag: 'showDeleteButton',
      call: 'shop-order/deleteShopOrder',
      title: '确认删除订单',
      text: () => '删除订单后不可恢复,是否确认删除',
      done: '订单已删除',
      failed: '删除失败：',
    },
    { label: '查看物流', flag: 'showLogisticsButton', page: at(ownLogistics) },
    {
      label: '取消订单',
      flag: 'showCancleButton',
      call: 'shop-order/cancleShopOrder',
      title: '确认取消订单',
      text: () => '取消订单后不可恢复,是否确认取消',
      done: '订单已取消',
      failed: '取消失败：',
    },
    {
      label: '申请退款',
      flag: 'showRefundButton',
      page: at(`${own}/after-sales/shop-order-after-sales-order-refund-apply`),
    },
    {
      label: '去付款',
      flag: 'showPayButton',
      main: true,
      page: ({ shopOrderCode: shopOrderCodes }) =>
        withQuery(`${own}/shop-order-pay`, { shopOrderCodes, comeType: 'order' }),
    },
    {
      label: '确认收货',
      flag: 'showDeliveryButton',
      main: true,
      call: 'shop-order/deliveryShopOrder',
      title: '确认收货',
      text: () => '请确保您已收到货物,如未收到货物请勿点击确认收货',
      done: '订单确认收货成功',
      failed: '订单确认收货失败：',
    },
    {
      label: '查看退款申请',
      flag: 'showRefundDealButton',
      // What has arrived is to be confirmed first.
      main: ({ showDeliveryButton }) => !showDeliveryButton,
      page: () => `${own}/after-sales/shop-order-after-sales-personal-list`,
    },
  ],
}

/** The same person, at what one organisation has sold to them. */
export const buyerAtOne = (sellerCode: string): OrderSide => ({
  ...buyer,
  title: '我的订单',
  plain: true,
  deeds: [],
  page: (asked) => read('shop-order/pagePersonalShopOrder', { ...asked, orgCode: sellerCode }),
})

const shop = '/pages/mgr/shop/order'

/** The buyer asks for money back, and waits for an answer. */
export const isDisputed = ({ shopOrderGoodsList }: ShopOrder) =>
  shopOrderGoodsList.some(({ canRefundApply }) => !canRefundApply)

/** Where the staff of a shop see its orders: on pages of their own, and where the way of a parcel is told. */
const sellingAt = (orgCode: string, folder: string, logistics: string) => ({
  orgCode,
  detail: `${folder}/shop-order-detail`,
  logistics: `${folder}/${logistics}`,
  deeds: [
    { label: '查看物流', flag: 'showLogisticsButton', page: at(`${folder}/${logistics}`, orgCode) },
    {
      label: '去发货',
      flag: 'showSendGoodsButton',
      main: true,
      page: at(`${shop}/logistics/shop_order_send`, orgCode),
    },
    {
      label: '查看退款申请',
      flag: 'showRefundDealButton',
      main: ({ mayAnswerRefund }) => mayAnswerRefund === true,
      page: () => withQuery(`${shop}/after-sales/shop-order-after-sales-list`, { orgCode }),
    },
  ] satisfies OrderSide['deeds'],
})

/** An employee of the organisation whose shop has sold. */
export const seller = (orgCode: string): OrderSide => ({
  ...sellingAt(orgCode, shop, 'logistics/shop-order-logistics-record'),
  title: '店铺订单',
  buys: false,
  page: (asked) => read('mgr/shop/shop-order/pageShopOrder', asked, { orgCode }),
  one: 'mgr/shop/shop-order/getShopOrder',
  atFoot: ['查看物流', '去发货', '查看退款申请'],
})

/** The same employee, at what one customer has bought. */
export const sellerToOne = (orgCode: string, customerCode = ''): OrderSide => ({
  ...seller(orgCode),
  ...sellingAt(
    orgCode,
    '/pages/mgr/org/customer-manage/customer-biz/shop-order',
    'logistics/shop-order-logistics-record',
  ),
  title: 'TA的订单',
  page: (asked) =>
    read('mgr/org/org-customer/pageCustomerShopOrder', { ...asked, customerCode }, { orgCode }),
  one: 'mgr/org/org-customer/getCustomerShopOrder',
})

/** Puts the card of an order into the chat on the page below. */
const send: OrderSide['deeds'][number] = {
  label: '发送',
  flag: 'shopOrderCode',
  main: true,
  handTo: 'sendOrderCustomMessage',
}

/** The person who bought, choosing an order for the chat with the seller. */
export const buyerInChat = (sellerCode: string): OrderSide => ({ ...buyerAtOne(sellerCode), deeds: [send] })

/** An employee who has come from a chat, and only reads. */
export const sellerInChat = (orgCode: string): OrderSide => ({
  ...seller(orgCode),
  ...sellingAt(orgCode, '/pages/chat/application/org/shop', 'shop-order-logistics-record'),
  one: 'emp/shop/goods/getShopOrder',
  deeds: [],
})

/** The same employee, choosing an order of the one in the chat. */
export const sellerChooses = (
  orgCode: string,
  buyer: Pick<Ask<'emp/shop/goods/pageShopOrder'>, 'targetIdentyType' | 'targetIdentyCode'>,
): OrderSide => ({
  ...sellerInChat(orgCode),
  plain: true,
  page: (asked) => read('emp/shop/goods/pageShopOrder', { ...asked, ...buyer }, { orgCode }),
  deeds: [send],
})
