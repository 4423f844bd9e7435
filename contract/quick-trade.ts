import type { IdentityType } from './account'
import type { Flag, Nothing, PageAsk, PageData, Seen } from './calls'
import type { AfterSalesReason, LogisticsBill, OrderCustomerService, ShippingForm } from './mall'
import type { PayChannel, PayInfo, PayOrderRecord, PayResult, PaySign, RefundRecord } from './pay'

/** One kind of what an organisation sells in chats. */
export interface QuickGoodsSku {
  quickGoodsSkuCode: string
  skuName: string
  /** 0 while there is none: the seller names it for each order. */
  sellPrice: number
  /** The fewest that can be ordered. */
  minSellNum: number
  /** 1 on sale. */
  state: Flag
}

export interface QuickGoods {
  quickGoodsCode: string
  quickGoodsName: string
  /** 1 on the shelf. */
  state: Flag
  quickGoodsSkuList: QuickGoodsSku[]
}

/** Goods to choose from, with what a cart holds of them. */
export interface QuickGoodsChoice extends QuickGoods {
  minSellPrice: number
  maxSellPrice: number
  quickGoodsSkuList: (QuickGoodsSku & { cartNum: number })[]
}

/** A line of a cart. It can be ordered while both states are 1. */
export interface QuickCartItem extends Pick<
  QuickGoodsSku,
  'quickGoodsSkuCode' | 'skuName' | 'sellPrice' | 'minSellNum'
> {
  quickCartId: string
  quickGoodsName: string
  /** The price for this buyer; 0 while none is set. */
  setPrice: number
  cartNum: number
  goodsState: Flag
  skuState: Flag
}

/** Who buys: 1 a person, 2 an organisation through an employee, whose code may be missing. Empty for everybody. */
export interface QuickBuyer {
  buyerType: IdentityType | ''
  buyerCode: string
  buyerOrgCode: string
}

/** What staff put together: `createType` 2 for the other one in a chat, 3 to be shared. */
interface SellerCart extends QuickBuyer {
  createType: 2 | 3
}

/** What somebody wants to have from an organisation, through one of its employees. */
interface BuyerCart {
  buyerType: IdentityType
  orgCode: string
  sellerEmpNo: string
}

export interface QuickOrderGoods {
  quickGoodsSkuCode: string
  quickGoodsName: string
  skuName: string
  /** 0 while the two have not agreed on one. */
  sellPrice: number
  goodsAmount: number
}

/** Goods that a seller offers at a price, until somebody orders them. */
export interface QuickPreselection {
  /** Whoever has it may read the offer. */
  quickPreselectionCode: string
  createType: 2 | 3
  /** 1 open, 2 ordered. */
  state: 1 | 2
  /** 1 when its time is over. */
  expiryState: Flag
  expiryTime: string
  /** For whom it was made; empty for one that is shared. */
  buyerType: IdentityType | ''
  buyerUserLogo: string
  buyerNickName: string
  buyerEmployeeLogo: string
  buyerEmployeeShowName: string
  buyerOrgName: string
  sellerEmployeeLogo: string
  sellerEmployeeShowName: string
  sellerOrgName: string
  goodsList: QuickOrderGoods[]
  note: string
  goodsMoney: number
  postageMoney: number
  money: number
  /** The order that was made of it. */
  quickOrderCode: string
  createTime: string
  notice: string
}

/** What it takes to show a card in a WeChat chat. */
export interface WxShareParam {
  originalId: string
  devVerion: number
  webUrl: string
  quickPreselectionPath: string
  quickPreselectionImageUrl: string
  quickOrderPath: string
  quickOrderImageUrl: string
}

/** Somebody whom an employee can send an offer. */
export interface FriendsCustomer {
  customerType: IdentityType
  customerPersonCode: string
  customerName: string
  customerLogo: string
  customerOrgName: string
  customerImUserId: string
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
  buyerPayNote: string
  buyerPayProof: string
  payNote: string
  payProof: string
}

/** 0 awaits shipment, 10 receipt; 30 is disputed, 50 received, -10 refunded, -20 cancelled. */
export type QuickOrderState = 0 | 10 | 30 | 50 | -10 | -20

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
  /** For the seller alone. */
  sellerNote: string
  quickOrderGoodsList: QuickOrderGoods[]
  goodsMoney: number
  postageMoney: number
  money: number
  payMoney: number
  /** Where a transfer goes, as a text. */
  orgReceiveAccount: string
  /** The newest step. */
  orderLogList: QuickOrderLog[]
  logisticsBill?: LogisticsBill
  payOrderRecord?: QuickPayRecord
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
  showSellerCancleButton?: boolean
  sellerSendGoodsButton?: boolean
  sellerAfterSalesSeeButton?: boolean
  sellerUpdateAddress?: boolean
  showPostageButton?: boolean
  showGoodsPriceButton?: boolean
  showSellerNoteButton?: boolean
}

/** A buyer wants to cancel an order (1), or the money back (2). `state` is that of `AfterSalesShop`. */
export interface AfterSalesQuick {
  afterSalesQuickCode: string
  quickOrderCode: string
  afterSalesType: 1 | 2
  afterSalesTypeDesc: string
  applyReasonDesc: string
  applyDesc: string
  refundTotalMoney: number
  state: number
  stateDesc: string
  stateDetailDesc: string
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

/** How buyers may pay an organisation. */
export interface QuickPaySet {
  allowOnlinePay: Flag
  allowOrgPay: Flag
  /** With marks. */
  desc: string
}

interface ServiceEmployee {
  orgEmployeeNo: string
  employeeName: string
  employeeLogo: string
  mainManager: Flag
  subManager: Flag
}

interface OneOrder {
  quickOrderCode: string
}
/** What somebody has done with an order outside the app: refused where the two have changed it since. */
interface DoneOrder extends OneOrder, Seen {}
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
/** 100 is what is being refunded. */
interface RequestPage {
  ask: PageAsk & { state: number | '' }
  data: PageData<AfterSalesQuick>
}
interface NewReceiver {
  ask: OneOrder & { receiver: string; phone: string; areaId: string; receiveAddr: string }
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
    ask: { quickOrderCodes: string; payChannelId: number } & Seen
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

export interface QuickTradeCalls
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
  'mgr/quick-trade/order/cancleQuickOrder': { ask: OneOrder; data: null }
  'mgr/quick-trade/order/updateQuickOrderGoodsPrice': {
    ask: OneOrder & { quickGoodsSkuCode: string; sellPrice: string; goodsAmount: string }
    data: null
  }
  'mgr/quick-trade/order/updateQuickOrderPostage': { ask: OneOrder & { postageMoney: string }; data: null }
  'mgr/quick-trade/order/updateSellerNote': { ask: OneOrder & { sellerNote: string }; data: null }
  'mgr/quick-trade/order/updateReceiveAccount': { ask: OneOrder & { orgBankId: string }; data: null }
  'mgr/quick-trade/order/sendQuickOrderGoods': { ask: DoneOrder & ShippingForm; data: null }
  /** With a photo in the field "sellerPayProofImg", or without. */
  'mgr/quick-trade/order/uploadOfflienPayInfo': { ask: DoneOrder & { sellerPayNote: string }; data: null }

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

  'mgr/quickTrade/sell/quickGoods/listQuickGoods': {
    ask: SellerCart & { quickGoodsName: string }
    data: QuickGoodsChoice[]
  }
  /** Sets how many there are; 0 takes the line out. */
  'mgr/quickTrade/quickCart/saveOrUpdateQuickCartOfSeller': {
    ask: SellerCart & { quickGoodsSkuCode: string; cartNum: number }
    data: null
  }
  'mgr/quickTrade/quickCart/listQuickCart': {
    ask: Omit<SellerCart, 'buyerOrgCode'>
    data: {
      buyerInfo: { userLogo: string; employeeLogo: string; orgName: string }
      buyerName: string
      cartList: QuickCartItem[]
    }
  }
  'mgr/quickTrade/quickCart/setPrice': {
    ask: SellerCart & { quickCartId: string; setPrice: string }
    data: null
  }
  'mgr/quickTrade/quickCart/deleteQuickCart': { ask: SellerCart & { quickCartId: string }; data: null }
  'mgr/quickTrade/quickCart/clearQuickCart': { ask: SellerCart; data: null }

  /** How long an offer can hold, in hours. */
  'quickTrade/preselection/getExpiryRange': {
    ask: Nothing
    data: { expiryRange: { key: string; value: number }[]; defulatIndex: number }
  }
  'mgr/quickTrade/preselection/saveQuickPreselection': {
    ask: SellerCart & { expiryHour: number; postageMoney: string; note: string }
    /** It goes into the chat with its buyer; one that is shared has none yet. */
    data: { quickPreselectionVO: QuickPreselection; quickPreselectionCode: string; buyerImUserId: string }
  }
  'mgr/quickTrade/preselection/getQuickPreselection': {
    ask: { quickPreselectionCode: string }
    data: QuickPreselection
  }
  'mgr/quickTrade/preselection/queryFriendsCustomer': { ask: { keyword: string }; data: FriendsCustomer[] }
  /** `quickOrderLink` is the page of the buyer's own order. */
  'quickTrade/preselection/getQuickPreselection': {
    ask: { quickPreselectionCode: string }
    data: {
      quickPreselection: QuickPreselection
      isBuyer: boolean
      /** Not every employee orders for their organisation. */
      mayOrder: boolean
      quickOrderLink: string
    }
  }
  'quickTrade/preselection/createQuickOrderOfBuyer': {
    ask: { quickPreselectionCode: string; buyerType: IdentityType; receiverAddressId: string }
    data: OneOrder
  }
  'app/getWXShareParam': { ask: { type: number }; data: WxShareParam }

  'quickTrade/quickGoods/listQuickGoods': {
    ask: BuyerCart & { quickGoodsName: string }
    data: { goodsList: QuickGoodsChoice[]; cartList: QuickCartItem[] }
  }
  'quickTrade/quickCart/saveOrUpdateQuickCartOfBuyer': {
    ask: BuyerCart & { quickGoodsSkuCode: string; cartNum: number }
    data: null
  }
  'quickTrade/quickCart/listQuickCart': {
    ask: BuyerCart
    data: { orgInfo: { orgName: string; orgLogo: string }; cartList: QuickCartItem[] }
  }
  'quickTrade/quickCart/deleteQuickCart': { ask: BuyerCart & { quickCartId: string }; data: null }
  'quickTrade/quickCart/clearQuickCart': { ask: BuyerCart; data: null }
  'quickTrade/quickCart/createOrderOfBuyer': {
    ask: BuyerCart & { receiverAddressId: string; note: string }
    data: OneOrder
  }

  'mgr/quickTrade/quickGoods/listQuickGoods': {
    ask: { quickGoodsName: string; state: Flag | null }
    data: QuickGoods[]
  }
  'mgr/quickTrade/quickGoods/getQuickGoodsDetail': { ask: { quickGoodsCode: string }; data: QuickGoods }
  /** The kinds as JSON: those with the `type` "add" are new, those with "update" have changed. */
  'mgr/quickTrade/quickGoods/saveQuickGoods': {
    ask: { quickGoodsName: string; quickGoodsSkuJson: string }
    data: null
  }
  'mgr/quickTrade/quickGoods/updateQuickGoods': {
    ask: { quickGoodsCode: string; quickGoodsName: string; quickGoodsSkuJson: string }
    data: null
  }
  'mgr/quickTrade/quickGoods/updateQuickGoodsState': {
    ask: { quickGoodsCode: string; state: Flag }
    data: null
  }

  /** The trade, and its branch. `linkUrl` is the page that comes next. */
  'mgr/quickTrade/quick-trade-apply/applyQuickTrade': {
    ask: { professionIds: string[] }
    data: { linkUrl: string }
  }
  'mgr/quickTrade/quick-trade/getQuickTrade': {
    ask: Nothing
    data: {
      quickTrade: {
        professionId: string
        professionName: string
        areaId: string
        /** Separated by commas. */
        mergerName: string
        marketName: string
      }
      customerServiceIm: string
    }
  }
  'mgr/quickTrade/quick-trade/joinPlan': { ask: { areaId: string; marketId: string }; data: null }
  'mgr/quickTrade/quick-trade/getQuickCustomerService': { ask: Nothing; data: ServiceEmployee }
  'mgr/quickTrade/quick-trade/getQuickEmployeeList': {
    ask: Nothing
    data: { list: ServiceEmployee[]; customerServiceEmp: ServiceEmployee }
  }
  'mgr/quickTrade/quick-trade/setQuickCustomerService': { ask: { orgEmployeeNo: string }; data: null }

  'mgr/org/org-biz-pay-set/getQuickPaySet': { ask: Nothing; data: QuickPaySet }
  'mgr/org/org-biz-pay-set/getOrgReceivingBankInfo': { ask: Nothing; data: string }
  'mgr/org/org-biz-pay-set/setOrgQuickOnlinePaySet': { ask: { allowOnlinePay: Flag }; data: null }
  'mgr/org/org-biz-pay-set/setOrgQuickOrgPaySet': { ask: { allowOrgPay: Flag }; data: null }
}
