import type { AfterSalesShop } from '@contract/mall'
import { factsOf } from '@/components/text/FactList.vue'
import type { OrderLine, OrderSummary } from './order'

/** How far what buyers ask back is, for tabs above a list. */
export const requestStates = { 全部: '', 待同意: 0, 处理中: 100, 已完成: 5 } as const

/** What requests have in common, in every trade. */
type Request = Pick<
  AfterSalesShop,
  'afterSalesTypeDesc' | 'state' | 'stateDesc' | 'createTime' | 'applyReasonDesc' | 'refundTotalMoney'
>

interface Shown extends Pick<OrderSummary, 'party' | 'buttons' | 'open'> {
  /** The numbers of the request and of its order. */
  code: string
  orderCode: string
  /** The goods that it is about, where that is not the whole order. */
  lines?: OrderLine[]
  notes?: string[]
}

/** What a buyer asks back, on a card as orders have it. */
export const afterSalesSummary = (
  request: Request,
  { code, orderCode, lines = [], notes = [], ...shown }: Shown,
): OrderSummary => ({
  ...shown,
  state: request.stateDesc,
  turn: shown.buttons.some(({ main }) => main) ? 'mine' : request.state === 0 ? 'theirs' : 'over',
  lines,
  facts: factsOf(
    ['售后单编号', code],
    ['订单编号', orderCode],
    ['售后类型', request.afterSalesTypeDesc],
    ['申请原因', request.applyReasonDesc],
  ),
  time: request.createTime,
  total: request.refundTotalMoney > 0 ? { label: '退款金额：', money: request.refundTotalMoney } : undefined,
  notes,
})
