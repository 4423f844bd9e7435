/** The ways to pay, by their numbers. */
export const payChannel = {
  /** In the app itself. */
  wechat: 10,
  alipay: 20,
  /** To the seller's own account, without the platform. */
  seller: 40,
  /** In another app. */
  alipayApp: 50,
  wechatMini: 60,
  /** By a bank transfer to the platform. */
  bank: 70,
} as const

/** The app itself takes the payment, without another app or a bank. */
export const paysInApp = (payChannelId: unknown) =>
  payChannelId === payChannel.wechat || payChannelId === payChannel.alipay

export interface PayChannel {
  payChannelId: number
  channelName: string
  iconUrl: string
}

/** What the orders cost that are to be paid together; their codes are joined with ",". */
export interface PayInfo {
  orderNum: number
  goodsMoney: number
  postageMoney: number
  payMoney: number
  /** Money for one of them is on its way already. */
  onItsWay: boolean
  /** Why nothing can be paid, or not any more. */
  over?: string
  /** The seller has yet to name a price, which the sums are without. */
  open?: boolean
  /** The channels that all sellers take; missing where they have no say in it. */
  payChannelIds?: number[]
}

/** The account to which a bank transfer goes, with the code by which it is known there. */
export interface OfflinePayConf {
  bankName: string
  bankSubbranchName: string
  bankAccountName: string
  bankAccountNo: string
  offlinePayCode: string
  /** Until when the money has to be there. */
  expireDate: string
  payDesc: string
}

/** What a phone needs to have a payment made, and to ask for it afterwards. */
export interface PaySign {
  provider: string
  orderPaySign: string
  paySerialCode: string
  paySameSign: string
  /** Where another app takes the payment, for `wechatMini` and `alipayApp`. */
  wechatMiniPayParam?: { id: string; type: number; path: string }
  alipayMiniPayParam?: string
  /** For `bank`. */
  offlinePayConf?: OfflinePayConf
}

/** Money that went back at once, because an order did not wait for it any more. */
export interface UnwantedMoney {
  orderCode: string
  money: number
  /** Follows the number of the order in a sentence. */
  why: string
}

/** `state` is 1 once an order has taken money, 2 while it is on its way, 3 when all of it went back. */
export interface PayResult {
  paySerialCode: string
  orderCodes: string
  orderNum: number
  payMoney: number
  state: number
  unwanted: UnwantedMoney[]
}

/** How an order was paid. */
export interface PayOrderRecord {
  payOrderSerialCode: string
  channelName: string
  payTime: string
}

/** Money that has gone back to who paid it. */
export interface RefundRecord {
  refundBankRecordNo: string
  refundMoney: number
  channelName: string
  refundTime: string
}

/** What stands between the server and the provider of a payment. Here the phone takes its part, for there is none. */
export interface PayCalls {
  'pay/getPayment': { ask: { orderPaySign: string }; data: { payMoney: number; channelName: string } }
  /** The payment was made; `late` when its money takes longer than usual. */
  'pay/report': { ask: { orderPaySign: string; late?: boolean }; data: null }
}
