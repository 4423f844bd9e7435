import type { AsSeen, Flag, Nothing, PageAsk, PageData, Seen } from './calls'
import type { QuickOrderLog } from './quick-trade/order'
import type { PayChannel, PayInfo, PayOrderRecord, PayResult, PaySign, RefundRecord } from './pay'

/** What a person fills in about where goods are to be sent. */
export interface ReceiverForm {
  truename: string
  mobilePhone: string
  /** The street. */
  areaId: string
  address: string
}

export interface ReceiverAddress extends ReceiverForm, Seen {
  receiverAddressId: string
  /** The names of province, city, district and street, joined with ",". */
  areaName: string
  /** The district, and the names down to it. */
  lv3_areaId: string
  lv3_areaName: string
  street: string
  /** 1 is where goods go when nothing else is said. */
  defaultAddress: Flag
}

/** `skuState` is 1 on sale, 2 off the shelf, 3 no longer there, 4 sold out. */
export interface ShoppingCartItem {
  shoppingCartId: string
  goodsCode: string
  goodsSkuCode: string
  goodsName: string
  specValue: string
  skuImgUrl: string
  sellPrice: number
  cartNum: number
  saleNum: number
  /** No fewer are sold. */
  minBuyNum: number
  skuState: number
}

/** What a cart holds of one shop. */
export interface ShoppingCartGroup {
  shopCode: string
  shopName: string
  shopLogo: string
  orgCode: string
  items: ShoppingCartItem[]
  money: number
  postagePrice: number
}

export interface ShopOrderGoods {
  goodsCode: string
  goodsSkuCode: string
  goodsName: string
  skuSpec: string
  skuImgUrl: string
  sellPrice: number
  goodsAmount: number
  canRefundApply: boolean
  /** The most that can still be refunded for this line, and how much of it is postage. */
  refundResidueMoney: number
  postageResidueMoney: number
}

/** A point on the way of a parcel. */
interface LogisticsRecord {
  stateDesc: string
  recordDesc: string
  recordTime: string
  /** The name of a drawing. */
  appIcon?: string
}

/** One that carries parcels, with the letter below which it is found. */
export interface LogisticsCompany {
  logisticsCompanyId: number
  logisticsCompanyName: string
  firstPin: string
  oftenUse: Flag
}

/** What a seller fills in about a parcel. `sendType` is 1 by a company of the list, 2 by another one, 3 without. */
export interface ShippingForm {
  sendType: 1 | 2 | 3
  logisticsCode: string
  /** Of the list; empty for every other way. */
  logisticsCompanyId: number | ''
  /** As it was typed. */
  logisticsCompanyName: string
  sendNote: string
}

/** How an order was sent. */
export interface LogisticsBill {
  logisticsBillCode: string
  logisticsCompanyName: string
  logisticsCode: string
  /** The way of sending, in words. */
  sendTypeDesc: string
  sendNote: string
  logisticsBillImg: string[]
  /** The newest first. */
  logisticsRecordList: LogisticsRecord[]
}

/** The states of an order of the mall. Quick orders have the same numbers for other states: enums can't be mixed up. */
export enum ShopOrderState {
  toPay = 0,
  toShip = 10,
  sent = 30,
  received = 50,
  refunded = -10,
  cancelled = -20,
}

/** An order as one side sees it: a flag that is missing is not set. */
export interface ShopOrder extends Seen {
  shopOrderCode: string
  orgCode: string
  shopCode: string
  shopName: string
  shopLogo: string
  userName: string
  userLogo: string
  buyerImUserId: string
  state: ShopOrderState
  orderStateDesc: string
  createTime: string
  payEndTime: string
  deliveryEndTime: string
  sendTime: string
  receiver: string
  phone: string
  receiveAddr: string
  buyerNote: string
  goodsMoney: number
  postageMoney: number
  money: number
  payMoney: number
  shopOrderGoodsList: ShopOrderGoods[]
  payOrderRecord?: PayOrderRecord
  logisticsBill?: LogisticsBill
  /** What has gone back to the buyer, told on the order's own page. */
  refundList?: RefundRecord[]

  showPayButton?: boolean
  showCancleButton?: boolean
  showDeleteButton?: boolean
  showLogisticsButton?: boolean
  showRefundButton?: boolean
  showDeliveryButton?: boolean
  showRefundDealButton?: boolean
  /** The buyer asks for money back, and this reader may answer. */
  mayAnswerRefund?: boolean
  showGoodsAfterSalesApplyButton?: boolean
  showSendGoodsButton?: boolean
  showPostageButton?: boolean
}

/** Somebody who answers the buyers of a shop. */
export interface OrderCustomerService {
  employeeName: string
  employeeLogo: string
  orgName: string
  imUserId: string
  /** 1 for who has another name and another job for people outside the organisation. */
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
}

export interface AfterSalesReason {
  applyReason: number
  applyReasonDesc: string
}

/** How far a buyer's request is, in every trade. */
export enum AfterSalesState {
  waiting = 0,
  agreed = 5,
  refused = -1,
  withdrawn = -2,
}

/** Money that a buyer wants back. */
export interface AfterSalesShop {
  afterSalesShopCode: string
  shopOrderCode: string
  /** 1 the whole order, 2 one line of it. */
  afterSalesType: 1 | 2
  afterSalesTypeDesc: string
  state: AfterSalesState
  stateDesc: string
  /** What became of it, and why. */
  stateDetailDesc: string
  createTime: string
  applyReasonDesc: string
  applyDesc: string
  /** Up to three photos. */
  applyImg: string[]
  refundTotalMoney: number
  agreeEndTime: string
  /** What has happened, the newest first. */
  consultList: QuickOrderLog[]
  refundBankRecord?: RefundRecord
  shopCode: string
  shopLogo: string
  shopName: string
  /** Of the one line that it is about, else empty. */
  skuImgUrl: string
  goodsName: string
  skuSpec: string
  sellPrice: number
  goodsAmount: number
  userLogo: string
  userShowName: string
  /** Who reads it may agree; a buyer may withdraw. */
  agreeButton: boolean
  refuseButton: boolean
}

type OneAddress = Pick<ReceiverAddress, 'receiverAddressId'>
interface OneOrder {
  shopOrderCode: string
}
type OneRequest = Pick<AfterSalesShop, 'afterSalesShopCode'>
/** Empty for every state. */
interface InState extends PageAsk {
  state?: number | ''
}

export interface MallCalls {
  'receiver-address/listReceiverAddress': { ask: Nothing; data: ReceiverAddress[] }
  'receiver-address/getReceiverAddress': { ask: OneAddress; data: ReceiverAddress }
  'receiver-address/getReceiverAddressDefault': { ask: Nothing; data: ReceiverAddress | null }
  'receiver-address/saveReceiverAddress': { ask: ReceiverForm; data: null }
  'receiver-address/updateReceiverAddress': { ask: ReceiverForm & OneAddress & AsSeen; data: null }
  'receiver-address/deleteReceiverAddress': { ask: OneAddress; data: null }
  'receiver-address/setDefaultAdress': { ask: OneAddress; data: null }

  /** `buyType` is 1 for what is bought without the cart. */
  'shoppingcart/getShoppingcart': {
    ask: { buyType?: Flag; shoppingcartIds?: string[] }
    data: ShoppingCartGroup[]
  }
  /** `addType` 2 sets the number, all else adds to it. */
  'shoppingcart/saveShoppingcart': {
    ask: { goodsSkuCode: string; cartNum: number; addType?: 1 | 2; buyType?: Flag }
    data: { shoppingCartId: string }
  }
  'shoppingcart/deleteShoppingcart': { ask: { shoppingcartIds: string[] }; data: null }

  /** `orderNote` is empty, or a list of {orgCode, note} as JSON. */
  'shop-order/saveShopOrder': {
    ask: {
      shoppingcartIds: string[]
      /** How many of each the buyer has read: refused where another phone has changed that. */
      cartNums?: number[]
      buyType: Flag
      receiverAddressId: string
      payChannelId: number | ''
      orderNote: string
      /** What the buyer has read that it all costs: refused where it costs something else by now. */
      money?: number
    }
    /** `payAppSign` is there when the orders can be paid at once, in the app. */
    data: { orderCodes: string[]; payAppSign?: PaySign }
  }
  'shop-order/pagePersonalShopOrder': { ask: InState & { orgCode?: string }; data: PageData<ShopOrder> }
  'shop-order/getPersonalShopOrder': { ask: OneOrder; data: ShopOrder }
  'shop-order/cancleShopOrder': { ask: OneOrder; data: null }
  'shop-order/deleteShopOrder': { ask: OneOrder; data: null }
  'shop-order/deliveryShopOrder': { ask: OneOrder; data: null }

  'customer-service/getShopOrderCustomerServiceList': {
    ask: { orgCode: string }
    data: OrderCustomerService[]
  }

  'pay-channel/getShopOrderPayChannel': { ask: Nothing; data: PayChannel[] }
  'shop-order/getShopOrderPayInfo': {
    ask: { shopOrderCodes: string }
    data: PayInfo & { shopOrderCodes: string }
  }
  /** With `money` only for as much as the buyer has read. */
  'shop-order/getShopOrderPaySign': {
    ask: { shopOrderCodes: string; payChannelId: number; money?: number }
    data: PaySign
  }
  'shop-order/checkPayResult': { ask: { paySerialCode: string; paySameSign: string }; data: PayResult }

  /** `goodsState` is 1 when the goods are there. */
  'shop-order/after-sales/getAfterSalesReason': {
    ask: { afterSalesType: 1 | 2; goodsState: Flag | '' }
    data: AfterSalesReason[]
  }
  'shop-order/after-sales/applyShopOrderRefund': { ask: OneOrder & { applyReason: number }; data: null }
  /** With up to three photos in the fields "afterSalesShop_0" to "_2". */
  'shop-order/after-sales/applyShopOrderGoodsRefund': {
    ask: OneOrder & {
      goodsSkuCode: string
      goodsState: Flag
      applyReason: number
      refundMoney: string
      applyDesc: string
    }
    data: null
  }
  'shop-order/after-sales/pageMyAfterSalesShop': { ask: InState; data: PageData<AfterSalesShop> }
  'shop-order/after-sales/getAfterSalesShop': { ask: OneRequest; data: AfterSalesShop }
  'shop-order/after-sales/cancleAfterSalesShop': { ask: OneRequest; data: null }

  'mgr/shop/shop-order/pageShopOrder': { ask: InState; data: PageData<ShopOrder> }
  'mgr/shop/shop-order/getShopOrder': { ask: OneOrder; data: ShopOrder }
  /** What one customer has ordered. */
  'mgr/org/org-customer/pageCustomerShopOrder': {
    ask: InState & { customerCode: string }
    data: PageData<ShopOrder>
  }
  'mgr/org/org-customer/getCustomerShopOrder': { ask: OneOrder; data: ShopOrder }
  'mgr/shop/shop-order/updateShopOrderGoodsPrice': {
    ask: OneOrder & AsSeen & { goodsSkuCode: string; sellPrice: string }
    data: null
  }
  'mgr/shop/shop-order/updateShopOrderPostage': {
    ask: OneOrder & AsSeen & { postageMoney: string }
    data: null
  }
  /** With up to three photos in the fields "logisticsBillImg_0" to "_2". */
  'mgr/shop/shop-order/sendShopOrderGoods': { ask: OneOrder & ShippingForm; data: null }
  'logistics/logistics-company/getLogisticsCompanyList': { ask: Nothing; data: LogisticsCompany[] }
  'mgr/shop/after-sales-shop/pageAfterSalesShop': { ask: InState; data: PageData<AfterSalesShop> }
  'mgr/shop/after-sales-shop/getAfterSalesShop': { ask: OneRequest; data: AfterSalesShop }
  'mgr/shop/after-sales-shop/agreeAfterSalesShop': { ask: OneRequest; data: null }
  'mgr/shop/after-sales-shop/refuseAfterSalesShop': {
    ask: OneRequest & { refuseReason: string }
    data: null
  }
}
