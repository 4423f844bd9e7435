import type { IdentityType } from '../account'
import type { AsSeen, Flag, Nothing, PageAsk, PageData, Seen } from '../calls'
import type {
  AfterSalesReason,
  AfterSalesState,
  LogisticsBill,
  OrderCustomerService,
  ShippingForm,
} from '../mall'
import type { PayChannel, PayInfo, PayOrderRecord, PayResult, PaySign, RefundRecord } from '../pay'

/** Who buys: 1 a person, 2 an employee for an organisation, or without their code all of it. Empty for everybody. */
export interface QuickBuyer {
  buyerType: IdentityType | ''
  buyerCode: string
  buyerOrgCode: string
}

export interface QuickOrderGoods {
  quickGoodsSkuCode: string
  quickGoodsName: string
  skuName: string
  /** 0 while the two have not agreed on one. */
  sellPrice: number
  goodsAmount: number
}

/** A step of an order, or of a request about it. */
export interface QuickOrderLog {
  title: string
  content: string
  createTime: string
}

/** `payType` 1 is through the platform, 2 a transfer that the two tell each other about. */
export interface QuickPayRecord extends PayOrderRecord {
  payType: 1 | 2
  /** Only the buyer has told of the transfer: the seller has not seen the money yet. */
  unconfirmed?: boolean
  buyerPayNote: string
  buyerPayProof: string
  payNote: string
  payProof: string
}

/** The states of a quick order, which can be paid in most of them. `ShopOrderState` has the same numbers for other states. */
export enum QuickOrderState {
  toShip = 0,
  sent = 10,
  disputed = 30,
  received = 50,
  refunded = -10,
  cancelled = -20,
}

/**
 * What was ordered in a chat, as one side sees it: a flag that is missing is not set. `seen` is the sign of its goods, its prices
 * and where it goes.
 */
export interface QuickOrder extends Seen {
  quickOrderCode: string
  /** The organisation that sells. */
  orgCode: string
  sellerOrgName: string
  sellerOrgLogo: string
  sellerEmployeeName: string
  /** As outsiders know them; empty where there is no such name. */
  sellerEmployeeOutsideName: string
  buyerName: string
  buyerLogo: string
  /** The organisation that buys; empty for a person. */
  buyerOrgName: string
  buyerOrgLogo: string
  buyerEmployeeName: string
  buyerEmployeeOutsideName: string
  buyerUserImUserId: string
  state: QuickOrderState
  orderStateDesc: string
  payStateDesc: string
  createTime: string
  receiver: string
  phone: string
  receiveAddr: string
  buyerNote: string
  /** What the seller wrote to the buyer in the offer of which the order was made. */
  offerNote?: string
  /** For the seller alone. */
  sellerNote: string
  quickOrderGoodsList: QuickOrderGoods[]
  goodsMoney: number
  postageMoney: number
  money: number
  payMoney: number
  /** The seller has yet to name a price, which the sums are without. */
  open: boolean
  /** Where a transfer goes, as a text. */
  orgReceiveAccount: string
  /** The newest step. */
  orderLogList: QuickOrderLog[]
  logisticsBill?: LogisticsBill
  payOrderRecord?: QuickPayRecord
  /** For the seller, the sign of what the two have told of the money. */
  toldSeen?: string
  /** What is asked before the buyer cancels, has the seller paid early, or ends the order. */
  buyerCancleTips: string
  buyerAdvancePayTips: string
  buyerDeliveryTip: string

  showBuyerCancleButton?: boolean
  showBuyerApplyCancleButton?: boolean
  showBuyerApplyRefundButton?: boolean
  buyerAfterSalesSeeButton?: boolean
  buyerAdvancePayButton?: boolean
  showPayButton?: boolean
  showBuyerDeliveryButton?: boolean
  buyerUpdateAddress?: boolean
  buyerUpdateTransfer?: boolean
  showSellerCancleButton?: boolean
  sellerSendGoodsButton?: boolean
  sellerConfirmTransferButton?: boolean
  /** For who may answer what the buyer asks back, and for who may only read it. */
  sellerAfterSalesSeeButton?: boolean
  sellerAfterSalesReadButton?: boolean
  sellerUpdateAddress?: boolean
  sellerUpdateAccount?: boolean
  showPostageButton?: boolean
  showGoodsPriceButton?: boolean
  showSellerNoteButton?: boolean
}

/** A buyer wants to cancel an order (1), or the money back (2). */
export interface AfterSalesQuick {
  afterSalesQuickCode: string
  quickOrderCode: string
  afterSalesType: 1 | 2
  afterSalesTypeDesc: string
  applyReasonDesc: string
  applyDesc: string
  refundTotalMoney: number
  /** The money is with the seller, who has to transfer it back. */
  byTransfer: boolean
  /** Of that transfer only the buyer has told. */
  unconfirmed: boolean
  state: AfterSalesState
  stateDesc: string
  stateDetailDesc: string
  /** When the system agrees for the seller; empty where it never does. */
  agreeEndTime: string
  createTime: string
  sellerName: string
  sellerLogo: string
  sellerUserImUserId: string
  buyerName: string
  buyerLogo: string
  buyerUserImUserId: string
  /** The newest first. */
  consultList: QuickOrderLog[]
  refundBankRecord?: RefundRecord
  agreeButton: boolean
  refuseButton: boolean
  cancleButton: boolean
}

interface OneOrder {
  quickOrderCode: string
}
/** What somebody does with an order as they have found it: refused where the two have changed it since. */
interface DoneOrder extends OneOrder, AsSeen {}
interface OneRequest {
  afterSalesQuickCode: string
}
/** The newest request of an order is also found by the order. */
type OneRequestOrOrder = Partial<OneRequest & OneOrder>

/**
 * `state` is that of an order, 500 what is under way, 600 what has ended without a sale, 900 or 1000 what was received and
 * is paid or not: buyers and sellers have these two the other way round. `payState` is 1 for paid. Empty for all.
 */
export interface QuickOrderFilter extends PageAsk {
  state: number | ''
  payState: Flag | ''
}
interface OrderPage<More = unknown> {
  ask: QuickOrderFilter & More
  data: PageData<QuickOrder>
}
/** 100 is what has not ended. */
interface RequestPage {
  ask: PageAsk & { state: number | '' }
  data: PageData<AfterSalesQuick>
}
interface NewReceiver {
  ask: DoneOrder & { receiver: string; phone: string; areaId: string; receiveAddr: string }
  data: null
}

/** What buyers do with their orders: people below "quick-trade/", organisations below "mgr/purchase/quick-trade/". */
export interface QuickBuyerCalls {
  'order/getQuickOrderLog': { ask: OneOrder; data: QuickOrderLog[] }
  'order/updateAddress': NewReceiver
  'order/cancleQuickOrder': { ask: OneOrder; data: null }
  'order/tradeSucessQuickOrder': { ask: OneOrder; data: null }
  'order/advancePay': { ask: OneOrder; data: null }

  /** The codes are joined with ",". */
  'order-pay/getQuickOrderPayInfo': {
    ask: { quickOrderCodes: string }
    data: PayInfo & { quickOrderCodes: string } & Seen
  }
  'order-pay/getQuickOrderPaySign': {
    ask: { quickOrderCodes: string; payChannelId: number } & AsSeen
    data: PaySign
  }
  'order-pay/checkPayResult': {
    ask: { paySerialCode: string; paySameSign: string; queryFromBank?: boolean }
    data: PayResult
  }
  'order/pay/getQuickOrderPayInfo': { ask: OneOrder; data: QuickOrder }
  'order/pay/getOrgReceivingBankInfo': { ask: OneOrder; data: string }
  /** With a photo in the field "buyerPayProofImg", or without. */
  'order/pay/uploadPayToOrgOfflinePayInfo': { ask: DoneOrder & { buyerPayNote: string }; data: null }

  'after-sales/pageAfterSalesQuick': RequestPage
  'after-sales/getAfterSalesQuick': { ask: OneRequestOrOrder; data: AfterSalesQuick }
  'after-sales/getAfterSalesReason': {
    ask: OneOrder & { afterSalesType: 1 | 2 }
    data: AfterSalesReason[]
  }
  'after-sales/applyQuickOrderAfterSales': {
    ask: OneOrder & { afterSalesType: 1 | 2; applyReason: number; applyDesc: string }
    data: null
  }
  'after-sales/cancleAfterSalesQuick': { ask: OneRequest; data: null }
}

/** The same calls with another beginning. */
export type Below<Start extends string, Table> = {
  [Path in keyof Table & string as `${Start}${Path}`]: Table[Path]
}

export interface QuickOrderCalls
  extends Below<'quick-trade/', QuickBuyerCalls>, Below<'mgr/purchase/quick-trade/', QuickBuyerCalls> {
  /** With `orgCode` only what that organisation has sold. */
  'quick-trade/order/pagePersonalQuickOrder': OrderPage<{ orgCode?: string }>
  'quick-trade/order/getPersonalQuickOrder': { ask: OneOrder; data: QuickOrder }
  'mgr/purchase/quick-trade/order/pagePurchaseQuickOrder': OrderPage<{ sellerOrgCode: string }>
  'mgr/purchase/quick-trade/order/getPurchaseQuickOrder': { ask: OneOrder; data: QuickOrder }
  'pay-channel/getQuickOrderPayChannel': { ask: Nothing; data: PayChannel[] }
  'customer-service/getQuickOrderCustomerServiceList': {
    ask: OneOrder & { orgCode: string }
    data: OrderCustomerService[]
  }

  'mgr/quick-trade/order/pageQuickOrder': OrderPage<QuickBuyer>
  'mgr/quick-trade/order/pageSellerQuickOrder': OrderPage<QuickBuyer>
  'mgr/quick-trade/order/getQuickOrder': { ask: OneOrder; data: QuickOrder }
  'mgr/quick-trade/order/getQuickOrderLog': { ask: OneOrder; data: QuickOrderLog[] }
  'mgr/quick-trade/order/updateAddress': NewReceiver
  'mgr/quick-trade/order/cancleQuickOrder': { ask: OneOrder & Pick<QuickOrder, 'toldSeen'>; data: null }
  /** Without one of both it stays as it is. */
  'mgr/quick-trade/order/updateQuickOrderGoodsPrice': {
    ask: DoneOrder & { quickGoodsSkuCode: string; sellPrice?: string; goodsAmount?: string }
    data: null
  }
  'mgr/quick-trade/order/updateQuickOrderPostage': { ask: DoneOrder & { postageMoney: string }; data: null }
  'mgr/quick-trade/order/updateSellerNote': { ask: OneOrder & { sellerNote: string }; data: null }
  'mgr/quick-trade/order/updateReceiveAccount': { ask: OneOrder & { orgBankId: string }; data: null }
  'mgr/quick-trade/order/sendQuickOrderGoods': { ask: DoneOrder & ShippingForm; data: null }
  /** With a photo in the field "sellerPayProofImg", or without. */
  'mgr/quick-trade/order/uploadOfflienPayInfo': {
    ask: DoneOrder & Pick<QuickOrder, 'toldSeen'> & { sellerPayNote: string }
    data: null
  }

  'mgr/quick-trade/after-sales/pageAfterSalesQuick': RequestPage
  'mgr/quick-trade/after-sales/getAfterSalesQuick': { ask: OneRequestOrOrder; data: AfterSalesQuick }
  'mgr/quick-trade/after-sales/agreeAfterSalesQuick': { ask: OneRequest; data: null }
  'mgr/quick-trade/after-sales/refuseAfterSalesQuick': {
    ask: OneRequest & { refuseReason: string }
    data: null
  }

  /** The orders that two who chat have with each other. */
  'quickTrade/quickOrder/pageSellerQuickOrder': OrderPage<QuickBuyer>
  'quickTrade/quickOrder/pageBuyerQuickOrder': OrderPage<{ buyerType: IdentityType; sellerOrgCode: string }>
}
