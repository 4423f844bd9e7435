import type { QuickSettleItem, QuickSettleOrder } from '@contract/finance'
import { factsOf } from '@/components/text/FactList.vue'

/** What came of a settlement of quick trade, in its list and on its page. */
export const settledSums = (settled: QuickSettleOrder) => [
  ...factsOf(
    ['结算状态', settled.stateDesc],
    ['结算时间', settled.settleTime],
    ['结算订单', `${settled.orderNum}笔`],
    ['总结算金额', `¥${settled.settleTotalMoney}`],
    ['支付手续费', `¥${settled.channelPayTotalMoney}`],
    ['平台服务费', `¥${settled.serviceTotalMoney}`],
  ),
  { label: '实际结算金额', value: `¥${settled.settleMoney}`, sum: true },
]

/** The same of one order. */
export const settledOrder = (item: QuickSettleItem) => [
  ...factsOf(
    ['支付金额', `¥${item.orderPayMoney}`],
    ['退款金额', `¥${item.orderRefundMoney}`],
    ['支付手续费', `¥${item.channelPayMoney}`],
    ['平台服务费', `¥${item.serviceMoney}`],
  ),
  { label: '结算金额', value: `¥${item.settleMoney}`, sum: true },
]
