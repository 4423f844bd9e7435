import type { IdentityType } from './account'
import type { Nothing, PageAsk, PageData } from './calls'
import type { ShopOrder } from './mall'
import type { QuickOrder } from './quick-trade/order'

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
  /** The bank's number of the transfer, and its slip, if there is one. */
  settleBankSerialCode: string
  settleProof: string
}

/** What was paid out of quick trade. */
export interface QuickSettleOrder extends SettleOrder {
  /** What the platform takes for itself. */
  serviceTotalMoney: number
}

export interface QuickSettleItem {
  orderCode: string
  orderPayMoney: number
  orderRefundMoney: number
  channelPayMoney: number
  serviceMoney: number
  settleMoney: number
}

/** What is owed between two, and how many orders it is for. */
interface Owed {
  totalPayMoney: number
  orderCnt: number
}

/** A buyer whose quick orders await payment: a person, or an organisation. */
export interface WaitPayBuyer extends Owed {
  buyerType: IdentityType
  buyerUserAccountNo: string
  buyerOrgCode: string
  buyerName: string
  buyerLogo: string
}

/** A seller whom an organisation has not paid yet. */
export interface WaitPaySeller extends Owed {
  orgCode: string
  sellerOrgName: string
  sellerOrgLogo: string
}

/** As 2026-03; empty for all that there has ever been. */
interface InMonth {
  month: string
}

/** What an organisation sells in chats. */
interface IncomeCalls {
  'mgr/finance/quick-trade/getQuickOrderCountMoney': {
    ask: Nothing
    data: {
      incomeTotalMoney: number
      waitSettleMoney: number
      waitSettleOrderCount: number
      waitPayMoney: number
      waitPayOrderCount: number
    }
  }
  'mgr/finance/quick-trade/getQuickOrderWaitPayMoney': { ask: Nothing; data: { waitPayMoney: number } }
  'mgr/finance/quick-trade/pageWaitPayBuyerList': { ask: PageAsk; data: PageData<WaitPayBuyer> }
  'mgr/finance/quick-trade/pageWaitPayBuyerDetail': {
    ask: PageAsk & { buyerType: IdentityType; buyerCode: string }
    data: PageData<QuickOrder> & Owed
  }
  'mgr/finance/quick-trade/getQuickOrderWaitSettleMoneyCount': {
    ask: Nothing
    data: { waitSettleMoney: number }
  }
  'mgr/finance/quick-trade/pageWaitSettleQuickOrder': { ask: PageAsk; data: PageData<QuickOrder> }
  'mgr/finance/quick-trade/getQuickOrderSettleMoneyCount': {
    ask: InMonth
    data: { incomeTotalMoney: number }
  }
  'mgr/finance/quick-trade/pageOrgSettleSuccess': {
    ask: PageAsk & InMonth
    data: PageData<QuickSettleOrder>
  }
  'mgr/finance/quick-trade/getQuickOrderSettleDetail': {
    ask: { settleOrderNo: string }
    data: QuickSettleOrder & { settleOrderItemList: QuickSettleItem[] }
  }
}

/** What it buys there. */
interface SpendingCalls {
  'mgr/finance/quick-trade-purchase/getQuickOrderPurchaseCountMoney': {
    ask: Nothing
    data: { outTotalMoney: number; outWaitPayMoney: number; outWaitPayCount: number }
  }
  'mgr/finance/quick-trade-purchase/getQuickOrderOutMoney': { ask: InMonth; data: { outTotalMoney: number } }
  'mgr/finance/quick-trade-purchase/pageQuickOrderPaySuccess': {
    ask: PageAsk & InMonth
    data: PageData<QuickOrder>
  }
  'mgr/finance/quick-trade-purchase/getOutWaitPayMoney': { ask: Nothing; data: { outWaitPayMoney: number } }
  'mgr/finance/quick-trade-purchase/pageOrderQuickPurchaseWaitPayList': {
    ask: PageAsk
    data: PageData<WaitPaySeller>
  }
  'mgr/finance/quick-trade-purchase/pagePurchaseWaitPayDetail': {
    ask: PageAsk & { sellerOrgCode: string }
    data: PageData<QuickOrder> & Owed
  }
}

export interface FinanceCalls extends IncomeCalls, SpendingCalls {
  'mgr/finance/shop/pageShopSettle': { ask: PageAsk; data: PageData<SettleOrder> }
  'mgr/finance/shop/getShopSettle': {
    ask: { settleOrderNo: string }
    data: SettleOrder & { settleOrderItemList: SettleOrderItem[] }
  }
  'mgr/finance/shop/getShopOrderInfo': { ask: Pick<ShopOrder, 'shopOrderCode'>; data: ShopOrder }
}
