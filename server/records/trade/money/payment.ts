import type { IdentityType } from '@contract/account'
import { final } from '@contract/calls'
import type { PayInfo, UnwantedMoney } from '@contract/pay'
import { sumOf } from '@rules/money'
import { collection, schema } from '../../../database'
import { refuse } from '../../../refuse'

export interface Part {
  orderCode: string
  money: number
  /** After this moment it takes no money any more, in Unix seconds. */
  until?: number | null
  /** The sign of what is paid for, where that can change at the same price. */
  seen?: string
}

/** Money for one or several orders, on its way or here. */
export interface Payment {
  paySerialCode: string
  kind: 'shopOrder' | 'quickOrder' | 'shopFee'
  /** Known to the phone that pays, and to the provider. */
  paySameSign: string
  orderPaySign: string
  /** The person, or the organisation with the employee who pays. */
  payer: string
  payerType: IdentityType
  payerNo: string
  payChannelId: number
  /** What each order costs. */
  orders: Part[]
  /** 0 awaited, 1 taken by at least one order, 3 given back whole. */
  state: 0 | 1 | 3
  payMoney: number
  /** When the money arrives that the provider has told of. */
  dueAt: number | null
  unwanted: UnwantedMoney[]
}

export const payments = collection<Payment>('payment', 'paySerialCode', { unwanted: [] })
payments.listedBy(['orderPaySign'])
schema(
  `CREATE INDEX IF NOT EXISTS paymentDue ON payment (body ->> 'dueAt') WHERE body ->> 'dueAt' IS NOT NULL`,
)

/** A payment as its provider knows it. */
export function paymentWith(orderPaySign: string) {
  const payment = orderPaySign && payments.find({ orderPaySign })
  if (!payment) throw refuse('支付信息不存在', final)
  return payment
}

/** Whether money for one of these orders has been paid, and has not come yet. */
export const isOnItsWay = (payer: string, codes: readonly string[]) =>
  payments
    .select("WHERE body ->> 'dueAt' IS NOT NULL AND body ->> 'payer' = ?", payer)
    .some(({ orders }) => orders.some(({ orderCode }) => codes.includes(orderCode)))

/** Refuses a seller what would send back the money that the buyer has just paid. */
export function checkNotPaying(buyer: string, orderCode: string, deed: string) {
  if (isOnItsWay(buyer, [orderCode])) throw refuse(`买家已付款，款项正在到帐，现在不能${deed}`)
}

/** What orders cost together. */
export const payInfoOf = (
  payer: string,
  codes: readonly string[],
  orders: readonly Readonly<{ goodsMoney: number; postageMoney: number; money: number }>[],
): PayInfo => ({
  onItsWay: isOnItsWay(payer, codes),
  orderNum: orders.length,
  goodsMoney: sumOf(...orders.map(({ goodsMoney }) => goodsMoney)),
  postageMoney: sumOf(...orders.map(({ postageMoney }) => postageMoney)),
  payMoney: sumOf(...orders.map(({ money }) => money)),
})
