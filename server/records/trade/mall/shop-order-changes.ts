import type { AsSeen } from '@contract/calls'
import { ShopOrderState, type LogisticsBill } from '@contract/mall'
import type { PayOrderRecord } from '@contract/pay'
import { cartMark } from '@rules/cart'
import { sumOf } from '@rules/money'
import { has } from '@rules/pick'
import { now, timeText } from '../../../clock'
import { eachAlone } from '../../../database'
import { moneysOf } from '../../../money'
import { newNo } from '../../../random'
import { refuse } from '../../../refuse'
import { checkSeen } from '../../../seen'
import { receiverOf } from '../../account/receiver-address'
import { postageOf } from '../goods/freight'
import {
  countSold,
  goods,
  inStock,
  returnStock,
  sendStock,
  skus,
  skuStateOf,
  takeStock,
} from '../goods/goods'
import { checkNotPaying } from '../money/payment'
import type { Unwanted } from '../money/payment-news'
import type { CartLine } from './cart'
import {
  allowed,
  claimedOf,
  dealOf,
  isDisputed,
  residueOf,
  shopOrders,
  type Claim,
  type OrderLine,
  type StoredShopOrder,
} from './shop-order'
import { tellShopDeals } from './shop-order-counts'
import { answerBuyer, tellSeller, tellShopOrder } from './shop-order-news'

const minutes = 60
const days = 24 * 60 * minutes
/** How long an order waits to be paid, to be received, and then to be settled. */
export const waits = { payment: 30 * minutes, receipt: 10 * days, settlement: 7 * days }

function check(order: Readonly<StoredShopOrder>, action: keyof ReturnType<typeof allowed>) {
  if (!allowed(order)[action]) throw refuse('订单状态刚刚有变化，请查看后再处理')
}

function changeOrder(order: Readonly<StoredShopOrder>, fields: Partial<StoredShopOrder>) {
  tellShopOrder(order)
  const changed = shopOrders.change(order.shopOrderCode, fields)
  if (allowed(changed).ship !== allowed(order).ship) tellShopDeals(order)
  return changed
}

/** Ends an order, and puts its pieces on sale again. */
function end(order: Readonly<StoredShopOrder>, state: ShopOrderState) {
  for (const { kept, goodsSkuCode, goodsAmount } of order.shopOrderGoodsList)
    if (kept) returnStock(goodsSkuCode, goodsAmount)
  const shopOrderGoodsList = order.shopOrderGoodsList.map((line) => ({ ...line, kept: false }))
  return changeOrder(order, { state, dueAt: null, shopOrderGoodsList })
}

const finish = (order: Readonly<StoredShopOrder>) =>
  changeOrder(order, { state: ShopOrderState.received, dueAt: now() + waits.settlement })

/** What happens to an order when nobody acts in time. */
function byNow(order: Readonly<StoredShopOrder>, at = now()) {
  if (order.dueAt === null || order.dueAt > at) return order
  if (order.state === ShopOrderState.toPay) return end(order, ShopOrderState.cancelled)
  if (order.state === ShopOrderState.sent)
    return allowed(order).receive ? finish(order) : changeOrder(order, { dueAt: now() + days })
  return order
}

/** Orders in a state whose time has come, the oldest first. */
export const dueShopOrders = (state: ShopOrderState, most: number) =>
  shopOrders.select(
    "WHERE body ->> 'state' = ? AND body ->> 'dueAt' <= ? ORDER BY body ->> 'dueAt' LIMIT ?",
    state,
    now(),
    most,
  )

/** Cancels what was not paid in time, and receives what nobody has complained about. */
export const endOverdueOrders = () =>
  eachAlone(
    [...dueShopOrders(ShopOrderState.toPay, 200), ...dueShopOrders(ShopOrderState.sent, 200)],
    ({ shopOrderCode }) => byNow(shopOrders.get(shopOrderCode)!),
  )

/** The seller of an order, or its buyer. */
type Party = { orgCode: string } | { userAccountNo: string }

/** An order as its buyer or its seller has it now; refuses those of others. */
export function shopOrderOf(party: Party, shopOrderCode: string) {
  const order = shopOrders.get(shopOrderCode)
  if (!order || !has(order, party)) throw refuse('订单不存在')
  return byNow(order)
}

/** What a line of a cart costs. */
const priceOf = ({ skuCode, setPrice }: CartLine) => setPrice || (skus.get(skuCode)?.sellPrice ?? 0)

interface Given {
  userAccountNo: string
  orgCode: string
  lines: readonly CartLine[]
  address: Parameters<typeof receiverOf>[0]
  buyerNote: string
  postageMoney?: number
}

/** Orders what lines of a cart hold of one shop. Refuses what cannot be had. */
export function placeShopOrder({ userAccountNo, orgCode, lines, address, buyerNote, ...given }: Given) {
  const shopOrderGoodsList = lines.map((line): OrderLine => {
    const sku = skus.get(line.skuCode)
    if (!sku) throw refuse('部分商品已失效，请重新选择')
    const { goodsName, mainImgUrl, stockReduce } = goods.get(sku.goodsCode)!
    const mark = cartMark({ ...sku, skuState: skuStateOf(sku), cartNum: line.cartNum })
    if (mark) throw refuse(`${goodsName}${mark}，请重新选择`)
    if (line.cartNum < sku.minBuyNum) throw refuse(`${goodsName}最低购买数为：${sku.minBuyNum}`)
    if (stockReduce === 1) takeStock(line.skuCode, line.cartNum)
    return {
      goodsCode: sku.goodsCode,
      goodsSkuCode: sku.goodsSkuCode,
      goodsName,
      skuSpec: sku.specValue,
      skuImgUrl: sku.skuImgUrl || mainImgUrl,
      sellPrice: priceOf(line),
      goodsAmount: line.cartNum,
      kept: stockReduce === 1,
      claimed: 0,
      disputed: false,
    }
  })
  const sold = shopOrderGoodsList.map(({ goodsCode }) => goods.get(goodsCode)!)
  const moneys = moneysOf(shopOrderGoodsList, given.postageMoney ?? postageOf(sold))
  const order = shopOrders.add({
    shopOrderCode: newNo(),
    userAccountNo,
    orgCode,
    state: ShopOrderState.toPay,
    createTime: timeText(),
    sendTime: '',
    ...receiverOf(address),
    buyerNote,
    shopOrderGoodsList,
    ...moneys,
    postageClaimed: 0,
    hasAfterSales: false,
    hidden: false,
    settleOrderNo: '',
    dueAt: now() + waits.payment,
  })
  tellShopOrder(order)
  return order
}

/** The seller grants another price, or other postage, before the order is paid. */
export function changeMoney(
  order: Readonly<StoredShopOrder>,
  {
    goodsSkuCode,
    sellPrice,
    postageMoney = order.postageMoney,
  }: { goodsSkuCode?: string; sellPrice?: number; postageMoney?: number },
  seen: AsSeen,
) {
  checkNotPaying(order.userAccountNo, order.shopOrderCode, '修改金额')
  check(order, 'changeMoney')
  checkSeen(dealOf(order), seen)
  if (goodsSkuCode && !order.shopOrderGoodsList.some((line) => line.goodsSkuCode === goodsSkuCode))
    throw refuse('商品不存在')
  const shopOrderGoodsList = order.shopOrderGoodsList.map((line) =>
    line.goodsSkuCode === goodsSkuCode && sellPrice ? { ...line, sellPrice } : line,
  )
  changeOrder(order, { shopOrderGoodsList, ...moneysOf(shopOrderGoodsList, postageMoney) })
}

export function cancelShopOrder(order: Readonly<StoredShopOrder>) {
  check(order, 'cancel')
  end(order, ShopOrderState.cancelled)
}

/** An order that was paid in time waits for its money, which may be a while on its way. */
export function awaitMoney(shopOrderCode: string, until: number) {
  const { state, dueAt } = byNow(shopOrders.get(shopOrderCode)!)
  if (state === ShopOrderState.toPay && dueAt! < until) shopOrders.change(shopOrderCode, { dueAt: until })
}

/** Money has come for an order. It takes only what it waits for, and only while there is something to send; else says why. */
export function payShopOrder(
  shopOrderCode: string,
  money: number,
  payOrderRecord: PayOrderRecord,
  { at }: { at: number },
): Unwanted | undefined {
  const order = byNow(shopOrders.get(shopOrderCode)!, at)
  if (order.state === ShopOrderState.refunded) return 'refunded'
  if (!allowed(order).pay) return order.state < 0 ? 'cancelled' : 'paid'
  if (order.money !== money) return 'otherPrice'
  const missing = order.shopOrderGoodsList.filter(({ kept }) => !kept)
  if (!missing.every(({ goodsSkuCode, goodsAmount }) => inStock(goodsSkuCode, goodsAmount))) {
    end(order, ShopOrderState.cancelled)
    return 'soldOut'
  }
  for (const { goodsSkuCode, goodsAmount } of missing) takeStock(goodsSkuCode, goodsAmount)
  for (const { goodsCode, goodsAmount } of order.shopOrderGoodsList) countSold(goodsCode, goodsAmount)
  const shopOrderGoodsList = order.shopOrderGoodsList.map((line) => ({ ...line, kept: true }))
  changeOrder(order, { state: ShopOrderState.toShip, dueAt: null, payOrderRecord, shopOrderGoodsList })
  tellSeller(order, '买家已付款', `已付款¥${money}，请尽快发货`)
}

export function shipShopOrder(order: Readonly<StoredShopOrder>, logisticsBill: LogisticsBill) {
  check(order, 'ship')
  for (const { goodsSkuCode, goodsAmount } of order.shopOrderGoodsList) sendStock(goodsSkuCode, goodsAmount)
  const shopOrderGoodsList = order.shopOrderGoodsList.map((line) => ({ ...line, kept: false }))
  const dueAt = now() + waits.receipt
  changeOrder(order, {
    state: ShopOrderState.sent,
    sendTime: timeText(),
    dueAt,
    logisticsBill,
    shopOrderGoodsList,
  })
  answerBuyer(order, '卖家已发货', '商品已发出，请留意收货')
}

export function receiveShopOrder(order: Readonly<StoredShopOrder>) {
  check(order, 'receive')
  finish(order)
}

/** The order leaves the buyer's lists; the seller keeps it. */
export function hideShopOrder(order: Readonly<StoredShopOrder>) {
  check(order, 'hide')
  changeOrder(order, { hidden: true })
}

/** What each step of a claim adds to the money that is claimed, and whether the seller has yet to answer. */
const claimSteps = {
  asked: { share: 1, disputed: true },
  dropped: { share: -1, disputed: false },
  met: { share: 0, disputed: false },
}

function changeClaim(
  order: Readonly<StoredShopOrder>,
  { ofGoods, ofPostage }: Claim,
  step: keyof typeof claimSteps,
) {
  const { share, disputed } = claimSteps[step]
  return changeOrder(order, {
    hasAfterSales: true,
    postageClaimed: sumOf(order.postageClaimed, share * ofPostage),
    shopOrderGoodsList: order.shopOrderGoodsList.map((line) => {
      const money = ofGoods[line.goodsSkuCode]
      return money === undefined ? line : { ...line, claimed: sumOf(line.claimed, share * money), disputed }
    }),
  })
}

/** The buyer wants money back: all of what was not sent yet, or so much for one kind of goods. */
export function claim(order: Readonly<StoredShopOrder>, goodsSkuCode = '', money = 0): Claim {
  check(order, goodsSkuCode ? 'refundLine' : 'refund')
  const lines = order.shopOrderGoodsList.filter((line) => !goodsSkuCode || line.goodsSkuCode === goodsSkuCode)
  if (!lines.length) throw refuse('商品不存在')
  if (lines.some(({ disputed }) => disputed)) throw refuse('您有正在处理的售后单，未完成前不能再次申请')
  const left = lines.map((line) => [line.goodsSkuCode, residueOf(order, line)] as const)
  const [, { money: most, postage }] = left[0]!
  if (goodsSkuCode && !(money > 0)) throw refuse('请输入正确的退款金额')
  if (goodsSkuCode && money > most) throw refuse(`退款金额最多可退:${most}`)
  const ofOne = Math.min(money, sumOf(most, -postage))
  const asked = goodsSkuCode
    ? { ofGoods: { [goodsSkuCode]: ofOne }, ofPostage: sumOf(money, -ofOne) }
    : {
        ofGoods: Object.fromEntries(left.map(([code, { money }]) => [code, sumOf(money, -postage)])),
        ofPostage: postage,
      }
  changeClaim(order, asked, 'asked')
  return asked
}

/** The money stays with the seller. */
export const dropClaim = (order: Readonly<StoredShopOrder>, asked: Claim) =>
  changeClaim(order, asked, 'dropped')

/** The money goes back. An order of which nothing is left has ended; what is only asked for may still stay with the seller. */
export function meetClaim(order: Readonly<StoredShopOrder>, asked: Claim) {
  const changed = changeClaim(order, asked, 'met')
  if (claimedOf(changed) === changed.money && !isDisputed(changed)) end(changed, ShopOrderState.refunded)
}

export const settleShopOrder = (order: Readonly<StoredShopOrder>, settleOrderNo: string) =>
  changeOrder(order, { settleOrderNo, dueAt: null })

/** It can't be settled yet, and is tried again a day later. */
export const postponeShopOrder = ({ shopOrderCode }: Readonly<StoredShopOrder>) =>
  shopOrders.change(shopOrderCode, { dueAt: now() + days })
