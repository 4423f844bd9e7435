import { AfterSalesState, type AfterSalesShop } from '@contract/mall'
import type { RefundRecord } from '@contract/pay'
import { factsOf } from '@/components/text/FactList.vue'
import type { OrderDetail, OrderLine, OrderSummary } from './order'

/** How far what buyers ask back is, for tabs above a list. */
export const requestStates = {
  全部: '',
  待同意: AfterSalesState.waiting,
  处理中: 100,
  已完成: AfterSalesState.agreed,
} as const

/** What requests have in common, in every trade. */
type Request = Pick<
  AfterSalesShop,
  | 'afterSalesTypeDesc'
  | 'state'
  | 'stateDesc'
  | 'stateDetailDesc'
  | 'createTime'
  | 'applyReasonDesc'
  | 'applyDesc'
  | 'refundTotalMoney'
  | 'refundBankRecord'
  | 'agreeEndTime'
>

interface Shown extends Pick<OrderSummary, 'party' | 'buttons' | 'open'> {
  /** The numbers of the request and of its order. */
  code: string
  orderCode: string
  /** The goods that it is about, where that is not the whole order. */
  lines?: OrderLine[]
}

const deadlineOf = ({ agreeEndTime }: Request) =>
  agreeEndTime ? [`超过${agreeEndTime}时间,系统自动同意`] : []

/** What a buyer asks back, on a card as orders have it. */
export const afterSalesSummary = (
  request: Request,
  { code, orderCode, lines = [], ...shown }: Shown,
): OrderSummary => ({
  ...shown,
  state: request.stateDesc,
  turn: shown.buttons.some(({ main }) => main)
    ? 'mine'
    : request.state === AfterSalesState.waiting
      ? 'theirs'
      : 'over',
  lines,
  facts: [
    ...factsOf(['售后单编号', code], ['订单编号', orderCode]),
    { label: '售后类型', value: request.afterSalesTypeDesc, icon: 'refund' },
    { label: '申请原因', value: request.applyReasonDesc },
  ],
  time: `申请时间: ${request.createTime}`,
  total: request.refundTotalMoney > 0 ? { label: '退款金额：', money: request.refundTotalMoney } : undefined,
  notes: deadlineOf(request),
})

/** What a buyer has got back, and where. */
export const refundFacts = (refund: RefundRecord) =>
  factsOf(
    ['退款金额', `¥${refund.refundMoney}`],
    ['退款渠道', refund.channelName],
    ['退款时间', refund.refundTime],
    ['退款流水号', refund.refundBankRecordNo, true],
  )

interface Told extends Omit<OrderDetail, 'state' | 'notes' | 'facts'> {
  code: string
  /** What the order is called there, and its number. */
  order: [label: string, orderCode: string]
  /** Who has sold it, and who wants something back. */
  parties: [label: string, name: string][]
}

/** The same on a page of its own, with where the money is. */
export const afterSalesDetail = (
  { refundBankRecord: refund, ...request }: Request,
  { code, order, parties, ...told }: Told,
): OrderDetail => ({
  ...told,
  state: request.stateDesc,
  ended: request.state === AfterSalesState.agreed ? 'done' : request.state < 0 ? 'closed' : undefined,
  notes: [request.stateDetailDesc, ...deadlineOf(request), `申请时间: ${request.createTime}`],
  facts: [
    {
      title: '售后单信息',
      facts: factsOf(
        ['售后单编号', code, true],
        [...order, true],
        ...parties,
        ['售后单类型', request.afterSalesTypeDesc],
        ['退款金额', request.refundTotalMoney > 0 ? `¥${request.refundTotalMoney}` : undefined],
        ['申请原因', request.applyReasonDesc],
        ['申请说明', request.applyDesc],
      ),
    },
    ...(refund ? [{ title: '退款信息', facts: refundFacts(refund) }] : []),
  ],
})
