import type { IdentityType } from '@contract/account'
import {
  payChannel,
  type OfflinePayConf,
  type PayChannel,
  type PayInfo,
  type PayResult,
  type PaySign,
  type RefundRecord,
  type UnwantedMoney,
} from '@contract/pay'
import { companyBank } from '@rules/company'
import { $decimalMath, sumOf } from '@rules/money'
import { paymentPage } from '@rules/pages'
import { now, timeText } from '../../../clock'
import { collection, eachAlone, schema } from '../../../database'
import { newNo, secret } from '../../../random'
import { tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import { signOf } from '../../../seen'
import { settings } from '../../../settings'
import { customerCodeOf } from '../../contacts/customer'
import { asEmployee, identityOf, isActive, ownerOf, type Identity } from '../../identity/identity'
import { notify } from '../../identity/notice'
import { mainManagerOf } from '../../organisation/employee'
import { organisations } from '../../organisation/organisation'
import { dealOf, payQuickOrder, quickOrderOf, whyNotPaid } from '../quick/quick-order'
import { quickSettingOf } from '../quick/quick-setting'
import { feesOf, payFee } from '../mall/shop-fee'
import { allowed, awaitMoney, orderOf, payOrder } from '../mall/shop-order'

interface Part {
  orderCode: string
  money: number
  /** After this moment it takes no money any more, in Unix seconds. */
  until?: number | null
  /** The sign of what is paid for, where that can change at the same price. */
  seen?: string
}

/** What can be paid: each kind tells what its orders cost somebody, and takes the money for one or says why not. */
const kinds = {
  shopOrder: {
    /** Refuses what cannot be paid any more. */
    cost(userAccountNo: string, codes: string[]): Part[] {
      const orders = codes.map((code) => orderOf({ userAccountNo }, code))
      if (!orders.every((order) => allowed(order).pay)) throw refuse('订单已支付或已取消')
      return orders.map(({ shopOrderCode, money, dueAt }) => ({
        orderCode: shopOrderCode,
        money,
        until: dueAt,
      }))
    },
    take: payOrder,
  },
  quickOrder: {
    cost(buyer: string, codes: string[]): Part[] {
      const orders = codes.map((code) => quickOrderOf({ buyer }, code))
      const reason = whyNotPaid(orders)
      if (reason) throw refuse(reason)
      const closed = orders.find(({ orgCode }) => !quickSettingOf(orgCode).allowOnlinePay)
      if (closed) throw refuse(`${organisations.get(closed.orgCode)!.orgName}未开通在线支付`)
      return orders.map((order) => ({
        orderCode: order.quickOrderCode,
        money: order.money,
        ...signOf(dealOf(order)),
      }))
    },
    take: payQuickOrder,
  },
  shopFee: {
    cost(orgCode: string, codes: string[]): Part[] {
      const fees = feesOf(orgCode, codes)
      if (fees.some(({ paid }) => paid)) throw refuse('费用已支付')
      return fees.map(({ orgPayOrderCode, money }) => ({ orderCode: orgPayOrderCode, money }))
    },
    take: payFee,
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
  unwanted: UnwantedMoney[]
}

/** Money that has gone back to who paid it. */
interface Refund {
  refundNo: string
  paySerialCode: string
  orderCode: string
  money: number
  refundTime: string
}

export const payments = collection<Payment>('payment', 'paySerialCode', { unwanted: [] })
export const refunds = collection<Refund>('refund', 'refundNo')
payments.listedBy(['orderPaySign'])
refunds.listedBy(['orderCode'], ['orderCode', 'paySerialCode'])
schema(
  `CREATE INDEX IF NOT EXISTS paymentDue ON payment (body ->> 'dueAt') WHERE body ->> 'dueAt' IS NOT NULL`,
)

const [wechat, alipay, bank] = ['wx_logo01.png', 'zfb_logo01.png', 'bank.svg'].map(
  (file) => `/static/icon/${file}`,
) as [string, string, string]
export const payChannels: PayChannel[] = [
  { payChannelId: payChannel.wechat, channelName: '微信支付', iconUrl: wechat },
  { payChannelId: payChannel.alipay, channelName: '支付宝', iconUrl: alipay },
  { payChannelId: payChannel.alipayApp, channelName: '支付宝App支付', iconUrl: alipay },
  { payChannelId: payChannel.wechatMini, channelName: '微信小程序支付', iconUrl: wechat },
  { payChannelId: payChannel.bank, channelName: '银行转账', iconUrl: bank },
]
/** For quick trade also straight to the seller, which the two tell each other about. */
export const quickPayChannels = [
  ...payChannels,
  { payChannelId: payChannel.seller, channelName: '转账给商家', iconUrl: bank },
]
export const channelName = (id: number) =>
  payChannels.find(({ payChannelId }) => payChannelId === id)!.channelName

/** Whether money for one of these orders has been paid, and has not come yet. */
export const isOnItsWay = (payer: string, codes: readonly string[]) =>
  payments
    .select("WHERE body ->> 'dueAt' IS NOT NULL AND body ->> 'payer' = ?", payer)
    .some(({ orders }) => orders.some(({ orderCode }) => codes.includes(orderCode)))

/** Refuses another price for what the buyer has just paid: the money would go back. */
export function checkPriceOpen(buyer: string, orderCode: string) {
  if (isOnItsWay(buyer, [orderCode])) throw refuse('买家已付款，款项正在到帐，现在不能修改金额')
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

/** Where the money of a bank transfer goes, and until when every order waits for it. */
function transferTo(offlinePayCode: string, orders: Part[]): OfflinePayConf {
  const ends = orders.flatMap(({ until }) => until ?? [])
  const days = 24 * 60 * 60
  return {
    ...companyBank,
    offlinePayCode,
    expireDate: timeText(Math.min(now() + 3 * days, ...ends)),
    payDesc: '转账时请务必备注付款码，逾期到账的款项将原路退回',
  }
}

/** Begins a payment. Several may be under way for an order: it takes the first that comes. */
export function startPayment(
  kind: keyof typeof kinds,
  person: Identity,
  codes: string[],
  payChannelId: number,
): PaySign {
  const payer = customerCodeOf(person)
  const orders = kinds[kind].cost(payer, codes)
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
    unwanted: [],
    payMoney: sumOf(...orders.map(({ money }) => money)),
  })
  return {
    provider: 'vemo',
    orderPaySign,
    paySerialCode,
    paySameSign,
    ...(payChannelId === payChannel.alipayApp && { alipayMiniPayParam: paymentPage }),
    ...(payChannelId === payChannel.wechatMini && {
      wechatMiniPayParam: { id: 'vemo', type: 0, path: paymentPage },
    }),
    ...(payChannelId === payChannel.bank && { offlinePayConf: transferTo(paySerialCode, orders) }),
  }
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

/** What somebody reads of money that went back to them. */
const shownRefund = ({ refundNo, paySerialCode, money, refundTime }: Readonly<Refund>): RefundRecord => ({
  refundBankRecordNo: refundNo,
  refundMoney: money,
  channelName: channelName(payments.get(paySerialCode)!.payChannelId),
  refundTime,
})
export function refundRecordOf(refundNo: string) {
  const refund = refunds.get(refundNo)
  return refund && shownRefund(refund)
}
/** What has gone back of the money for an order; to its seller only of the payment that the order has taken. */
export const refundsFor = (orderCode: string, taken?: { payOrderSerialCode: string }) =>
  refunds.filter({ orderCode, ...(taken && { paySerialCode: taken.payOrderSerialCode }) }).map(shownRefund)

/** Whoever pays reads on all phones that money is on its way, and what has come of it. */
const tellPayment = ({ paySerialCode, payerType, payerNo }: Readonly<Payment>) =>
  tellChange('payment', paySerialCode, [ownerOf({ identyType: payerType, identyCode: payerNo })])

/** The money is here. Each order takes what it waits for; what none of them wants goes back. */
function arrive(payment: Readonly<Payment>) {
  const { paySerialCode, kind, payChannelId, orders } = payment
  const record = {
    payOrderSerialCode: paySerialCode,
    channelName: channelName(payChannelId),
    payTime: timeText(),
  }
  const unwanted: UnwantedMoney[] = []
  // It may have waited here while the server was down.
  const at = Math.min(payment.dueAt ?? now(), now())
  const taken = orders.filter(({ orderCode, money, seen }) => {
    const why = kinds[kind].take(orderCode, money, record, { seen, at })
    if (why) unwanted.push({ orderCode, money, why })
    return !why
  })
  for (const { orderCode, money } of unwanted) giveBack(paySerialCode, orderCode, money)
  const paid = { state: 1, orders: taken, payMoney: sumOf(...taken.map(({ money }) => money)) } as const
  payments.change(paySerialCode, { dueAt: null, unwanted, ...(taken.length ? paid : { state: 3 }) })
  tellPayment(payment)
  if (unwanted.length) {
    const payer = identityOf(payment.payerType, payment.payerNo)
    notify(isActive(payer) || !payer.orgCode ? payer : asEmployee(mainManagerOf(payer.orgCode)), {
      title: '付款已退回',
      content: `${unwanted
        .map(({ orderCode, money, why }) => `订单${orderCode}${why}，¥${money}已原路退回`)
        .join('；')}。`,
    })
  }
}

/** Pays without waiting for a provider, as sample people have. */
export function payAtOnce(...payment: Parameters<typeof startPayment>) {
  arrive(payments.get(startPayment(...payment).paySerialCode)!)
}

/** A payment as its provider knows it. */
export function paymentWith(orderPaySign: string) {
  const payment = orderPaySign && payments.find({ orderPaySign })
  if (!payment) throw refuse('支付信息不存在')
  return payment
}

/** So much later than announced money may come. */
const tenMinutes = 600

/** A provider tells that a payment was made; it may tell so more than once. */
export function reportPayment(payment: Readonly<Payment>, speed: keyof typeof settings.paySeconds) {
  if (payment.state !== 0 || payment.dueAt !== null) return
  const dueAt = now() + settings.paySeconds[speed]
  payments.change(payment.paySerialCode, { dueAt })
  if (payment.kind === 'shopOrder')
    for (const { orderCode } of payment.orders) awaitMoney(orderCode, dueAt + tenMinutes)
  tellPayment(payment)
}

/** Takes in the payments that have arrived by now. */
export const takePayments = () =>
  eachAlone(payments.select("WHERE body ->> 'dueAt' <= ? ORDER BY body ->> 'dueAt' LIMIT 200", now()), arrive)

interface ResultAsk {
  paySerialCode: string
  /** Missing where an organisation asks for what it has paid for itself. */
  paySameSign?: string
  /** The bank is asked, too, which tells of transfers a while later by itself. */
  queryFromBank?: boolean
}

export function payResult(payer: string, ask: ResultAsk): PayResult {
  const { paySerialCode, paySameSign, queryFromBank } = ask
  const payment = payments.get(paySerialCode)
  if (payment?.payer !== payer || (paySameSign ?? payment.paySameSign) !== payment.paySameSign)
    throw refuse('支付信息不存在')
  if (payment.payChannelId === payChannel.bank && payment.state === 0) {
    // There is no bank here: that the person asks counts as its word that the money is sent.
    if (queryFromBank) arrive(payment)
    else reportPayment(payment, 'transfer')
  }
  const { orders, payMoney, state, dueAt, unwanted } = payments.get(paySerialCode)!
  return {
    paySerialCode,
    orderCodes: orders.map(({ orderCode }) => orderCode).join(),
    orderNum: orders.length,
    payMoney,
    state: dueAt === null ? state : 2,
    unwanted,
  }
}

/** What a payment costs the seller: 0.6 percent. */
export const channelFee = (money: number) =>
  $decimalMath.round($decimalMath.multiply(money, 0.006), 2).toNumber()
