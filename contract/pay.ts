/** A way to pay. 10 and 20 in the app, 40 to the seller's account, 50 and 60 in another app, 70 by bank transfer. */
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
}

/** What a phone needs to have a payment made, and to ask for it afterwards. */
export interface PaySign {
  provider: string
  orderPaySign: string
  paySerialCode: string
  paySameSign: string
}

/** `state` is 1 once the money has come. */
export interface PayResult {
  paySerialCode: string
  orderCodes: string
  orderNum: number
  payMoney: number
  state: number
}

/** How an order was paid. */
export interface PayOrderRecord {
  payOrderSerialCode: string
  channelName: string
  payTime: string
}

export interface PayCalls {
  /** What the provider of a payment tells the server: here the phone does, for there is none. */
  'pay/report': { ask: { orderPaySign: string }; data: null }
}
