import type { RefundRecord } from '@contract/pay'
import { sumOf } from '@rules/money'
import { timeText } from '../../../clock'
import { collection } from '../../../database'
import { newNo } from '../../../random'
import { channelName } from './pay-channel'
import { payments } from './payment'

/** Money that has gone back to who paid it. */
interface Refund {
  refundNo: string
  paySerialCode: string
  orderCode: string
  money: number
  refundTime: string
}

export const refunds = collection<Refund>('refund', 'refundNo')
refunds.listedBy(['orderCode'], ['orderCode', 'paySerialCode'])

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
