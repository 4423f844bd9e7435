import type { UnwantedMoney } from '@contract/pay'
import { tellChange } from '../../../reach'
import { asEmployee, identityOf, isActive, ownerOf } from '../../identity/identity'
import { notify } from '../../identity/notice'
import { mainManagerOf } from '../../organisation/employee'
import type { Payment } from './payment'

/** Whoever pays reads on all phones that money is on its way, and what has come of it. */
export const tellPayment = ({ paySerialCode, payerType, payerNo }: Readonly<Payment>) =>
  tellChange('payment', paySerialCode, [ownerOf({ identyType: payerType, identyCode: payerNo })])

/** Why an order does not take money that has come for it, as people read it after the order's number. */
export const unwantedWords = {
  cancelled: '已取消',
  refunded: '已同意退款',
  paid: '已支付',
  paidOrClosed: '已支付或不能支付',
  otherPrice: '金额已变化',
  otherGoods: '商品已变化',
  soldOut: '的商品已售罄',
  appliedAnew: '已重新申请',
}
export type Unwanted = keyof typeof unwantedWords

/** Gives whoever has paid a notice of the money that has gone back, as no order takes it. */
export function tellUnwanted({ payerType, payerNo }: Readonly<Payment>, unwanted: UnwantedMoney[]) {
  const payer = identityOf(payerType, payerNo)
  const parts = unwanted.map(({ orderCode, money, why }) => `订单${orderCode}${why}，¥${money}已原路退回`)
  notify(isActive(payer) || !payer.orgCode ? payer : asEmployee(mainManagerOf(payer.orgCode)), {
    title: '付款已退回',
    content: `${parts.join('；')}。`,
  })
}
