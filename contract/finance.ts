import type { PageAsk, PageData } from './calls'

/** One order of a settlement. */
export interface SettleOrderItem {
  orderCode: string
  orderMoney: number
  channelPayMoney: number
  orderSettleMoney: number
}

/** What the platform pays out to an organisation at once. */
export interface SettleOrder {
  settleOrderNo: string
  stateDesc: string
  settleTime: string
  orderNum: number
  settleTotalMoney: number
  /** What the payment itself has cost. */
  channelPayTotalMoney: number
  settleMoney: number
  openBankName: string
  bankAccountName: string
  bankAccountNo: string
}

export interface FinanceCalls {
  'mgr/finance/shop/pageShopSettle': { ask: PageAsk; data: PageData<SettleOrder> }
  'mgr/finance/shop/getShopSettle': {
    ask: { settleOrderNo: string }
    data: SettleOrder & { settleOrderItemList: SettleOrderItem[] }
  }
}
