import type { IdentityType } from '@contract/account'
import { QuickOrderState, type QuickOrder } from '@contract/quick-trade/order'
import { pick } from '@rules/pick'
import { now } from '../../../clock'
import { atFirstStart, collection, schema, sql } from '../../../database'
import { customerCodeOf } from '../../contacts/customer'
import type { Identity } from '../../identity/identity'
import { receivingAccountOf } from '../../organisation/org-bank'
import { quickSettingOf } from './quick-setting'

type SharedFields =
  | 'quickOrderCode'
  | 'orgCode'
  | 'state'
  | 'createTime'
  | 'receiver'
  | 'phone'
  | 'receiveAddr'
  | 'buyerNote'
  | 'sellerNote'
  | 'quickOrderGoodsList'
  | 'goodsMoney'
  | 'postageMoney'
  | 'money'
  | 'open'
  | 'offerNote'
  | 'orgReceiveAccount'
  | 'logisticsBill'
  | 'payOrderRecord'

export interface StoredQuickOrder extends Pick<QuickOrder, SharedFields> {
  /** Who sells it for the organisation. */
  sellerEmpNo: string
  /** A person, or an organisation with the employee who buys for it. */
  buyerType: IdentityType
  buyer: string
  buyerEmpNo: string
  /** The state, and whether it is paid: by this lists are read. */
  stage: string
  /** The state before the buyer has asked for something, to which a refusal leads back, and its `dueAt`. */
  stateBefore: QuickOrderState
  dueAtBefore?: number | null
  hasAfterSales: boolean
  /** The buyer lets the seller have the money at once. */
  early: boolean
  /**
   * When the next step happens by itself, in Unix seconds: it is received or settled, or a transfer can no longer be asked
   * back.
   */
  dueAt: number | null
  settleOrderNo: string
}

const blank = { open: false }
export const quickOrders = collection<StoredQuickOrder, typeof blank>('quickOrder', 'quickOrderCode', blank)
for (const stage of [[], ['stage']] as const)
  quickOrders.listedBy(
    ['orgCode', ...stage],
    ['buyer', ...stage],
    ['orgCode', 'buyer', ...stage],
    ['orgCode', 'buyerEmpNo', ...stage],
  )
quickOrders.listedBy(['settleOrderNo'])
schema(`CREATE INDEX IF NOT EXISTS quickOrderDue ON quickOrder (body ->> 'dueAt')
  WHERE body ->> 'dueAt' IS NOT NULL`)
// Older versions looked for goods without a price each time.
atFirstStart('quick orders without a price', () => {
  const unpriced = "SELECT 1 FROM json_each(body, '$.quickOrderGoodsList') WHERE value ->> 'sellPrice' = 0"
  sql(`UPDATE quickOrder SET body = json_set(body, '$.open', json('true')) WHERE EXISTS (${unpriced})`)
})

export const stageOf = (state: QuickOrderState, paid: boolean) => `${state} ${paid ? 'paid' : 'unpaid'}`

/** Whether it is paid by the word of the buyer alone, who tells of a transfer: the seller has not seen the money yet. */
export const isClaimed = ({ payOrderRecord }: Pick<StoredQuickOrder, 'payOrderRecord'>) =>
  payOrderRecord?.unconfirmed === true

/** What can be done with an order as it is. The buttons on all sides follow it, and so does every change. */
export function allowed(order: Readonly<StoredQuickOrder>) {
  const { toShip, sent, received } = QuickOrderState
  const { state, payOrderRecord, settleOrderNo, early } = order
  const paid = payOrderRecord !== undefined
  const running = [toShip, sent, received].includes(state)
  // A transfer is never settled, but it can be asked back for as long as other money.
  const over = payOrderRecord?.payType === 2 && state === received && (order.dueAt ?? 0) <= now()
  return {
    pay: !paid && running && !order.open,
    cancel: !paid && state === toShip,
    cancelAsSeller: (!paid || isClaimed(order)) && state === toShip,
    askToCancel: !paid && (state === sent || state === received),
    askForRefund: paid && running && !settleOrderNo && !over,
    payEarly:
      payOrderRecord?.payType === 1 && (state === sent || state === received) && !settleOrderNo && !early,
    ship: state === toShip,
    receive: state === sent,
    // Also when it was received: without a price it could never be paid.
    changeMoney: !paid && running,
    changeAddress: state === toShip,
    correctTransfer: payOrderRecord?.payType === 2 && state >= 0,
  }
}

/** The ways to pay orders together that their sellers take: through the platform, or for one order by a transfer to its seller. */
export function waysToPay(orders: readonly Readonly<StoredQuickOrder>[]) {
  const sellers = orders.map(({ orgCode }) => quickSettingOf(orgCode))
  return {
    online: sellers.every(({ allowOnlinePay }) => allowOnlinePay === 1),
    transfer: sellers.length === 1 && sellers[0]!.allowOrgPay === 1,
  }
}

/** Why orders cannot be paid together as they are, if they can't. */
export function whyNotPaid(orders: readonly Readonly<StoredQuickOrder>[]) {
  if (orders.some(({ open }) => open)) return '订单中有商品还没有定价，请联系商家'
  if (!orders.every((order) => allowed(order).pay)) return '订单已支付或不能支付'
  const { online, transfer } = waysToPay(orders)
  if (online || transfer) return
  return orders.length > 1 ? '有商家未开通在线支付，请逐个订单付款' : '商家暂未开通付款方式，请联系商家'
}

/** What a buyer pays for: at the same sum it can be fewer pieces. */
export const dealOf = (order: Readonly<StoredQuickOrder>) =>
  pick(order, 'quickOrderGoodsList', 'postageMoney')

/** Where a transfer goes, or has gone: the seller may choose an account for the order. */
export const accountFor = ({ orgCode, orgReceiveAccount }: Readonly<StoredQuickOrder>) =>
  orgReceiveAccount || receivingAccountOf(orgCode)

/** All that somebody relies on who packs the goods or sends the money. */
export const termsOf = (order: Readonly<StoredQuickOrder>) => ({
  ...dealOf(order),
  account: accountFor(order),
  ...pick(order, 'receiver', 'phone', 'receiveAddr'),
})

/** The same for a buyer who sends the money: somebody may have told of it before. */
export const transferTermsOf = (order: Readonly<StoredQuickOrder>) => ({
  ...termsOf(order),
  told: order.payOrderRecord && pick(order.payOrderRecord, 'payOrderSerialCode', 'buyerPayNote'),
})

/** Whether the platform has the money, and the seller is to have it. */
export const paysOut = ({ state, payOrderRecord, early, settleOrderNo }: Readonly<StoredQuickOrder>) =>
  payOrderRecord?.payType === 1 &&
  !settleOrderNo &&
  (state === QuickOrderState.received || (state === QuickOrderState.sent && early))

/** The states of an order that has not come to an end. */
export const underWay = [QuickOrderState.toShip, QuickOrderState.sent, QuickOrderState.disputed]

/** Whether somebody has ever ordered from an organisation. */
export const hasOrdered = (buyer: Identity, orgCode: string) =>
  orgCode !== '' && quickOrders.find({ orgCode, buyer: customerCodeOf(buyer) }) !== undefined
