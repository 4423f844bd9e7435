import type { PageData } from '@contract/calls'
import type { PathFor } from '@contract/index'
import type {
  AfterSalesQuick,
  QuickOrder,
  QuickOrderFilter,
  QuickOrderState,
} from '@contract/quick-trade/order'
import { withQuery } from '@rules/addresses'
import type { Deed } from '@/components/order/useDeeds'
import type { OrderTab } from './filter'

type OneOrder = Pick<QuickOrder, 'quickOrderCode'>
/** The calls that change an order and ask for nothing more. */
export type QuickOrderChange = PathFor<OneOrder, null>
/** The same for a request about one; whoever refuses it tells why. */
export type QuickRequestChange =
  | PathFor<Pick<AfterSalesQuick, 'afterSalesQuickCode'>, null>
  | 'mgr/quick-trade/after-sales/refuseAfterSalesQuick'
export type BuyerFamily = 'quick-trade/' | 'mgr/purchase/quick-trade/'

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
  tellsPay?: QuickOrderState[]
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

/** An order's address on a page. */
export const orderAt = (page: string, orgCode?: string, more?: object) => (order: OneOrder) =>
  withQuery(page, { quickOrderCode: order.quickOrderCode, ...more, orgCode })

export const seeOrder = (page: string, orgCode?: string) =>
  ({ label: '查看订单', flag: 'quickOrderCode', page: orderAt(page, orgCode) }) as const
