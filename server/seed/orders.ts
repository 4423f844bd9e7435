import { payChannel } from '@contract/pay'
import { ago, now, timeText } from '../clock'
import { newNo } from '../random'
import { defaultAddressOf } from '../records/account/receiver-address'
import { identityOf } from '../records/identity/identity'
import { buyNowCart, dropLines, putInCart } from '../records/trade/mall/cart'
import { goods, skus } from '../records/trade/goods/goods'
import { payments } from '../records/trade/money/payment'
import { startPayment, takePayments } from '../records/trade/money/payment-changes'
import { shopOrders } from '../records/trade/mall/shop-order'
import {
  placeShopOrder,
  receiveShopOrder,
  shipShopOrder,
  shopOrderOf,
} from '../records/trade/mall/shop-order-changes'

const day = 24 * 60 * 60

/** How far a sample order is: to be paid, to be sent, sent, received. */
export type Reached = 0 | 10 | 30 | 50

/** A person has bought from one shop some days ago: so many of each kind, by its code. Gives the order's code. */
export function order(
  userAccountNo: string,
  bought: [skuCode: string, num: number][],
  days = 0,
  reached: Reached = 0,
) {
  const { orgCode } = goods.get(skus.get(bought[0]![0])!.goodsCode)!
  const lines = bought.map(([skuCode, num]) => putInCart(buyNowCart(userAccountNo), skuCode, num))
  const address = defaultAddressOf(userAccountNo)!
  const { shopOrderCode } = placeShopOrder({ userAccountNo, orgCode, lines, address, buyerNote: '' })
  dropLines(lines)

  const after = (later: number) => timeText(now() - (days - later) * day)
  const current = () => shopOrderOf({ orgCode }, shopOrderCode)
  // Whoever looks around the next day still finds something to pay.
  shopOrders.change(shopOrderCode, { createTime: after(0), dueAt: now() + 3 * day })
  if (reached >= 10) {
    const { paySerialCode } = startPayment(
      'shopOrder',
      identityOf(1, userAccountNo),
      [shopOrderCode],
      payChannel.wechat,
    )
    payments.change(paySerialCode, { dueAt: now() })
    takePayments()
    shopOrders.change(shopOrderCode, {
      payOrderRecord: { ...current().payOrderRecord!, payTime: after(0) },
    })
  }
  if (reached >= 30) {
    const points = [
      ['运输中', '快件已到达杭州西湖集散点', 1],
      ['已揽收', '顺丰速运已收取快件', 0.75],
      ['已发货', '商家已发货，等待揽收', 0.5],
    ] as const
    shipShopOrder(current(), {
      logisticsBillCode: newNo(),
      logisticsCompanyName: '顺丰速运',
      sendTypeDesc: '快递物流',
      logisticsCode: `SF${shopOrderCode.slice(-12)}`,
      sendNote: '',
      logisticsBillImg: [],
      logisticsRecordList: points.map(([stateDesc, recordDesc, later]) => ({
        stateDesc,
        recordDesc,
        recordTime: after(later),
      })),
    })
    shopOrders.change(shopOrderCode, { sendTime: after(0.5) })
  }
  // Received two days later, so that older ones are paid out soon after the start.
  if (reached === 50) ago(Math.max(0, days - 2) * day, () => receiveShopOrder(current()))
  return shopOrderCode
}
