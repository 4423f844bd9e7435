import type { IdentityType } from '@contract/account'
import type { PayChannel, PayInfo, PayResult, PaySign } from '@contract/pay'
import { $decimalMath, sumOf } from '@rules/money'
import { now, timeText } from '../../clock'
import { collection, eachAlone, schema } from '../../database'
import { newNo, secret } from '../../random'
import { refuse } from '../../refuse'
import { settings } from '../../settings'
import { customerCodeOf } from '../contacts/customer'
import { identityOf, type Identity } from '../identity/identity'
import { notify } from '../identity/notice'
import { allowed as mayPayQuick, payQuickOrder, quickOrderOf } from './quick-order'
import { quickSettingOf } from './quick-setting'
import { allowed, orderOf, payOrder } from './shop-order'

interface Part {
  orderCode: string
  money: number
}

/** What can be paid: each kind tells what its orders cost somebody, and takes the money for one. */
const kinds = {
  shopOrder: {
    /** Refuses what cannot be paid any more. */
    cost(userAccountNo: string, codes: string[]): Part[] {
      const orders = codes.map((code) => orderOf({ userAccountNo }, code))
      if (!orders.every((order) => allowed(order).pay)) throw refuse('订单已支付或已取消，请刷新后再试')
      return orders.map(({ shopOrderCode, money }) => ({ orderCode: shopOrderCode, money }))
    },
    take: payOrder,
  },
  quickOrder: {
    cost(buyer: string, codes: string[]): Part[] {
      const orders = codes.map((code) => quickOrderOf({ buyer }, code))
      if (!orders.every((order) => mayPayQuick(order).pay)) throw refuse('订单已支付或不能支付，请刷新后再试')
      if (!orders.every(({ orgCode }) => quickSettingOf(orgCode).allowOnlinePay))
        throw refuse('商家未开通在线支付')
      return orders.map(({ quickOrderCode, money }) => ({ orderCode: quickOrderCode, money }))
    },
    take: payQuickOrder,
  },
}

/** Money for one or several orders, on its way or here. */
interface Payment {
  paySerialCode: string
  kind: keyof typeof kinds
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
}

/** Money that has gone back to who paid it. */
interface Refund {
  refundNo: string
  paySerialCode: string
  orderCode: string
  money: number
  refundTime: string
}

export const payments = collection<Payment>('payment', 'paySerialCode')
export const refunds = collection<Refund>('refund', 'refundNo')
schema(
  `CREATE INDEX IF NOT EXISTS paymentDue ON payment (body ->> 'dueAt') WHERE body ->> 'dueAt' IS NOT NULL`,
)

export const payChannels: PayChannel[] = [
  { payChannelId: 10, channelName: '微信支付', iconUrl: '/static/icon/wx_logo01.png' },
  { payChannelId: 20, channelName: '支付宝', iconUrl: '/static/icon/zfb_logo01.png' },
]
/** For quick trade also straight to the seller, which the two tell each other about. */
export const quickPayChannels = [...payChannels, { payChannelId: 40, channelName: '转账给商家', iconUrl: '' }]

/** What orders cost together. */
export const payInfoOf = (
  orders: readonly Readonly<{ goodsMoney: number; postageMoney: number; money: number }>[],
): PayInfo => ({
  orderNum: orders.length,
  goodsMoney: sumOf(...orders.map(({ goodsMoney }) => goodsMoney)),
  postageMoney: sumOf(...orders.map(({ postageMoney }) => postageMoney)),
  payMoney: sumOf(...orders.map(({ money }) => money)),
})

/** Begins a payment. Several may be under way for an order: it takes the first that comes. */
export function startPayment(
  kind: keyof typeof kinds,
  person: Identity,
  codes: string[],
  payChannelId: number,
): PaySign {
  const payer = customerCodeOf(person)
  const orders = kinds[kind].cost(payer, [...new Set(codes)])
  if (!orders.length) throw refuse('没有订单数据')
  if (!payChannels.some((channel) => channel.payChannelId === payChannelId)) throw refuse('请选择支付方式')
  const { paySerialCode, paySameSign, orderPaySign } = payments.add({
    paySerialCode: newNo(),
    paySameSign: secret(),
    orderPaySign: secret(),
    kind,
    payer,
    payerType: person.identyType,
    payerNo: person.identyCode,
    payChannelId,
    orders,
    state: 0,
    dueAt: null,
    payMoney: sumOf(...orders.map(({ money }) => money)),
  })
  return { provider: 'vemo', orderPaySign, paySerialCode, paySameSign }
}

/** Gives back money of a payment; never more than has come for the order. */
export function giveBack(paySerialCode: string, orderCode: string, money: number) {
  const { orders } = payments.get(paySerialCode)!
  const paid = orders.find((order) => order.orderCode === orderCode)!.money
  const before = refunds.filter({ paySerialCode, orderCode }).map((refund) => refund.money)
  if (!(money > 0) || sumOf(money, ...before) > paid)
    throw new Error(`Order ${orderCode} has not paid so much`)
  return refunds.add({ refundNo: newNo(), paySerialCode, orderCode, money, refundTime: timeText() })
}

/** The money is here. Each order takes what it waits for; what none of them wants goes back. */
function arrive({ paySerialCode, kind, payChannelId, orders, ...payment }: Readonly<Payment>) {
  const { channelName } = payChannels.find((channel) => channel.payChannelId === payChannelId)!
  const record = { payOrderSerialCode: paySerialCode, channelName, payTime: timeText() }
  const taken = orders.filter(({ orderCode, money }) => kinds[kind].take(orderCode, money, record))
  const unwanted = orders.filter((order) => !taken.includes(order))
  for (const { orderCode, money } of unwanted) giveBack(paySerialCode, orderCode, money)
  const paid = { state: 1, orders: taken, payMoney: sumOf(...taken.map(({ money }) => money)) } as const
  payments.change(paySerialCode, { dueAt: null, ...(taken.length ? paid : { state: 3 }) })
  if (unwanted.length)
    notify(identityOf(payment.payerType, payment.payerNo), {
      title: '付款已退回',
      content: `订单${unwanted.map(({ orderCode }) => orderCode).join('、')}已支付或已取消，款项已原路退回`,
    })
}

/** Pays without waiting for a provider, as sample people have. */
export function payAtOnce(...payment: Parameters<typeof startPayment>) {
  arrive(payments.get(startPayment(...payment).paySerialCode)!)
}

/** A provider tells that a payment was made; it may tell so more than once. */
export function reportPayment(orderPaySign: string) {
  const payment = orderPaySign && payments.find({ orderPaySign })
  if (!payment) throw refuse('支付信息不存在')
  if (payment.state === 0 && payment.dueAt === null)
    payments.change(payment.paySerialCode, { dueAt: now() + settings.paySeconds })
}

/** Takes in the payments that have arrived by now. */
export const takePayments = () =>
  eachAlone(payments.select("WHERE body ->> 'dueAt' <= ? ORDER BY body ->> 'dueAt' LIMIT 200", now()), arrive)

export function payResult(payer: string, paySerialCode: string, paySameSign: string): PayResult {
  const payment = payments.get(paySerialCode)
  if (payment?.payer !== payer || payment.paySameSign !== paySameSign) throw refuse('支付信息不存在')
  const { orders, payMoney, state } = payment
  const orderCodes = orders.map(({ orderCode }) => orderCode).join()
  return { paySerialCode, orderCodes, orderNum: orders.length, payMoney, state }
}

/** What a payment costs the seller: 0.6 percent. */
export const channelFee = (money: number) =>
  $decimalMath.round($decimalMath.multiply(money, 0.006), 2).toNumber()
