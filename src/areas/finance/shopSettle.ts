import type { SettleOrder, SettleOrderItem } from '@contract/finance'
import { factsOf } from '@/components/text/FactList.vue'

/** What came of a settlement of the mall, in its list and on its page. */
export const settledSums = (settled: SettleOrder) => [
  ...factsOf(
    ['结算订单数', String(settled.orderNum)],
    ['结算总金额', String(settled.settleTotalMoney)],
    ['渠道支付费', String(settled.channelPayTotalMoney)],
  ),
  { label: '实际结算金额', value: String(settled.settleMoney), sum: true },
]

/** The same of one order. */
export const settledOrder = (item: SettleOrderItem) => [
  ...factsOf(['订单金额', String(item.orderMoney)], ['渠道支付费', String(item.channelPayMoney)]),
  { label: '结算金额', value: String(item.orderSettleMoney), sum: true },
]
