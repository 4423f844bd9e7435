import {
  payChannel,
  type OfflinePayConf,
  type PayResult,
  type PaySign,
  type UnwantedMoney,
} from '@contract/pay'
import { companyBank } from '@rules/company'
import { sumOf } from '@rules/money'
import { paymentPage } from '@rules/pages'
import { now, timeText } from '../../../clock'
import { eachAlone } from '../../../database'
import { newNo, secret } from '../../../random'
import { refuse } from '../../../refuse'
import { signOf } from '../../../seen'
import { settings } from '../../../settings'
import { customerCodeOf } from '../../contacts/customer'
import type { Identity } from '../../identity/identity'
import { organisations } from '../../organisation/organisation'
import { feesOf, payFee } from '../mall/shop-fee'
import { allowed } from '../mall/shop-order'
import { awaitMoney, shopOrderOf, payShopOrder } from '../mall/shop-order-changes'
import { dealOf, whyNotPaid } from '../quick/quick-order'
import { payQuickOrder, quickOrderOf } from '../quick/quick-order-changes'
import { quickSettingOf } from '../quick/quick-setting'
import { channelName, payChannels } from './pay-channel'
import { payments, type Part, type Payment } from './payment'
import { tellPayment, tellUnwanted, unwantedWords } from './payment-news'
import { giveBack } from './refund'

/** What can be paid: each kind tells what its orders cost somebody, and takes the money for one or says why not. */
const kinds = {
  shopOrder: {
    /** Refuses what cannot be paid any more. */
    cost(userAccountNo: string, codes: string[]): Part[] {
      const orders = codes.map((code) => shopOrderOf({ userAccountNo }, code))
      if (!orders.every((order) => allowed(order).pay)) throw refuse('订单已支付或已取消')
      return orders.map(({ shopOrderCode, money, dueAt }) => ({
        orderCode: shopOrderCode,
        money,
        until: dueAt,
      }))
    },
    take: payShopOrder,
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
  kind: Payment['kind'],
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
    const reason = kinds[kind].take(orderCode, money, record, { seen, at })
    if (reason) unwanted.push({ orderCode, money, why: unwantedWords[reason] })
    return !reason
  })
  for (const { orderCode, money } of unwanted) giveBack(paySerialCode, orderCode, money)
  const paid = { state: 1, orders: taken, payMoney: sumOf(...taken.map(({ money }) => money)) } as const
  payments.change(paySerialCode, { dueAt: null, unwanted, ...(taken.length ? paid : { state: 3 }) })
  tellPayment(payment)
  if (unwanted.length) tellUnwanted(payment, unwanted)
}

/** Pays without waiting for a provider, as sample people have. */
export function payAtOnce(...payment: Parameters<typeof startPayment>) {
  arrive(payments.get(startPayment(...payment).paySerialCode)!)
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

/** Takes in all payments that have arrived by now: what is left would find its order overdue. */
export const takePayments = () =>
  eachAlone(payments.select("WHERE body ->> 'dueAt' <= ? ORDER BY body ->> 'dueAt'", now()), arrive)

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
