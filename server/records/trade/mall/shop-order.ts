import type { AsSeen } from '@contract/calls'
import { ShopOrderState, type LogisticsBill, type ShopOrder, type ShopOrderGoods } from '@contract/mall'
import type { PayOrderRecord } from '@contract/pay'
import { cartMark } from '@rules/cart'
import { costOf, sumOf } from '@rules/money'
import { has, pick } from '@rules/pick'
import { now, timeText } from '../../../clock'
import { collection, eachAlone, schema, sql } from '../../../database'
import { moneysOf } from '../../../money'
import { newNo } from '../../../random'
import { tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import { checkSeen } from '../../../seen'
import { receiverOf } from '../../account/receiver-address'
import { staffWith, tellStaffCount } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import type { CartLine } from './cart'
import { tellPaid, tellSent } from './shop-order-news'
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

/** One kind of goods in an order, as it was when it was ordered. */
interface OrderLine extends Omit<
  ShopOrderGoods,
  'canRefundApply' | 'refundResidueMoney' | 'postageResidueMoney'
> {
  /** Whether its pieces are kept for the buyer. */
  kept: boolean
  /** How much of its money was given back, or is asked for. */
  claimed: number
  /** Whether a request for it awaits an answer. */
  disputed: boolean
}

type SharedFields =
  | 'shopOrderCode'
  | 'orgCode'
  | 'state'
  | 'createTime'
  | 'sendTime'
  | 'receiver'
  | 'phone'
  | 'receiveAddr'
  | 'buyerNote'
  | 'goodsMoney'
  | 'postageMoney'
  | 'money'
  | 'payOrderRecord'
  | 'logisticsBill'

export interface StoredShopOrder extends Pick<ShopOrder, SharedFields> {
  /** Who buys: always a person. */
  userAccountNo: string
  shopOrderGoodsList: OrderLine[]
  postageClaimed: number
  /** Whether the buyer has ever asked for money back. */
  hasAfterSales: boolean
  /** The buyer has deleted it. */
  hidden: boolean
  /** When the next step happens by itself, in Unix seconds: it is cancelled, received or settled. */
  dueAt: number | null
  settleOrderNo: string
}

export const shopOrders = collection<StoredShopOrder>('shopOrder', 'shopOrderCode')
for (const state of [[], ['state']] as const)
  shopOrders.listedBy(
    ['orgCode', ...state],
    ['orgCode', 'userAccountNo', ...state],
    ['userAccountNo', 'hidden', ...state],
    ['userAccountNo', 'hidden', 'orgCode', ...state],
  )
shopOrders.listedBy(['settleOrderNo'])
schema(`CREATE INDEX IF NOT EXISTS shopOrderDue ON shopOrder (body ->> 'state', body ->> 'dueAt')
  WHERE body ->> 'dueAt' IS NOT NULL`)

const minutes = 60
const days = 24 * 60 * minutes
/** How long an order waits to be paid, to be received, and then to be settled. */
const waits = { payment: 30 * minutes, receipt: 10 * days, settlement: 7 * days }

export const isDisputed = ({ shopOrderGoodsList }: Readonly<StoredShopOrder>) =>
  shopOrderGoodsList.some(({ disputed }) => disputed)

/** What can be done with an order as it is. The buttons on both sides follow it, and so does every change. */
export function allowed(order: Readonly<StoredShopOrder>) {
  const { toPay, toShip, sent, received } = ShopOrderState
  const { state, hidden } = order
  const quiet = !isDisputed(order)
  return {
    pay: state === toPay,
    cancel: state === toPay,
    changePrice: state === toPay,
    refund: state === toShip && quiet,
    ship: state === toShip && quiet,
    receive: state === sent && quiet,
    refundLine: (state === sent || state === received) && !order.settleOrderNo,
    hide: (state < 0 || state === received) && quiet && !hidden,
  }
}

function check(order: Readonly<StoredShopOrder>, action: keyof ReturnType<typeof allowed>) {
  if (!allowed(order)[action]) throw refuse('订单状态刚刚有变化，请查看后再处理')
}

/** The buyer, and the staff who have to do with buyers. */
export const shopReadersOf = ({ userAccountNo, orgCode }: Readonly<StoredShopOrder>) => [
  userAccountNo,
  ...staffWith(orgCode, business.shop, 'orders', 'refunds', 'madeOrders', 'service'),
]
const tellOrder = (order: Readonly<StoredShopOrder>) =>
  tellChange('shopOrder', order.shopOrderCode, shopReadersOf(order))

/** How many orders a shop has to send, and may: badges need no more than a thousand. */
export const countToSend = (orgCode: string) =>
  sql<{ count: number }>(
    `SELECT count(*) AS count FROM (
      SELECT 1 FROM shopOrder WHERE body -> 'orgCode' = ? AND body -> 'state' = '${ShopOrderState.toShip}' AND NOT EXISTS (
        SELECT 1 FROM json_each(body, '$.shopOrderGoodsList') WHERE value ->> 'disputed'
      ) LIMIT 1000)`,
    // As JSON, as it stands in the index of the lists.
    JSON.stringify(orgCode),
  )[0]!.count

function changeOrder(order: Readonly<StoredShopOrder>, fields: Partial<StoredShopOrder>) {
  tellOrder(order)
  const changed = shopOrders.change(order.shopOrderCode, fields)
  const { orgCode } = order
  if (allowed(changed).ship !== allowed(order).ship)
    tellStaffCount('orgShopOrderDeal', countToSend(orgCode), orgCode, business.shop, 'orders')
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

/** It can't be settled yet, and is tried again a day later. */
export const postpone = ({ shopOrderCode }: Readonly<StoredShopOrder>) =>
  shopOrders.change(shopOrderCode, { dueAt: now() + days })

/** What happens to an order when nobody acts in time. */
function byNow(order: Readonly<StoredShopOrder>, at = now()) {
  if (order.dueAt === null || order.dueAt > at) return order
  if (order.state === ShopOrderState.toPay) return end(order, ShopOrderState.cancelled)
  if (order.state === ShopOrderState.sent)
    return allowed(order).receive ? finish(order) : changeOrder(order, { dueAt: now() + days })
  return order
}

/** Orders in a state whose time has come, the oldest first. */
export const dueOrders = (state: ShopOrderState, most: number) =>
  shopOrders.select(
    "WHERE body ->> 'state' = ? AND body ->> 'dueAt' <= ? ORDER BY body ->> 'dueAt' LIMIT ?",
    state,
    now(),
    most,
  )

/** Cancels what was not paid in time, and receives what nobody has complained about. */
export const endOverdueOrders = () =>
  eachAlone(
    [...dueOrders(ShopOrderState.toPay, 200), ...dueOrders(ShopOrderState.sent, 200)],
    ({ shopOrderCode }) => byNow(shopOrders.get(shopOrderCode)!),
  )

/** The buyer of a record, or its seller. */
type Party = { userAccountNo: string } | { orgCode: string }

/** An order as its buyer or its seller has it now; refuses those of others. */
export function orderOf(party: Party, shopOrderCode: string) {
  const order = shopOrders.get(shopOrderCode)
  if (!order || !has(order, party)) throw refuse('订单不存在')
  return byNow(order)
}

export const hasBought = (userAccountNo: string, orgCode: string) =>
  shopOrders.count({ orgCode, userAccountNo }, 1) > 0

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
export function placeOrder({ userAccountNo, orgCode, lines, address, buyerNote, ...given }: Given) {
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
  tellOrder(order)
  return order
}

/** What staff agree on with the buyer. */
export const dealOf = (order: Readonly<StoredShopOrder>) => pick(order, 'shopOrderGoodsList', 'postageMoney')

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
  check(order, 'changePrice')
  checkSeen(dealOf(order), seen)
  if (goodsSkuCode && !order.shopOrderGoodsList.some((line) => line.goodsSkuCode === goodsSkuCode))
    throw refuse('商品不存在')
  const shopOrderGoodsList = order.shopOrderGoodsList.map((line) =>
    line.goodsSkuCode === goodsSkuCode && sellPrice ? { ...line, sellPrice } : line,
  )
  changeOrder(order, { shopOrderGoodsList, ...moneysOf(shopOrderGoodsList, postageMoney) })
}

export function cancelOrder(order: Readonly<StoredShopOrder>) {
  check(order, 'cancel')
  end(order, ShopOrderState.cancelled)
}

/** An order that was paid in time waits for its money, which may be a while on its way. */
export function awaitMoney(shopOrderCode: string, until: number) {
  const { state, dueAt } = byNow(shopOrders.get(shopOrderCode)!)
  if (state === ShopOrderState.toPay && dueAt! < until) shopOrders.change(shopOrderCode, { dueAt: until })
}

/** Money has come for an order. It takes only what it waits for, and only while there is something to send; else gives why. */
export function payOrder(
  shopOrderCode: string,
  money: number,
  payOrderRecord: PayOrderRecord,
  { at }: { at: number },
) {
  const order = byNow(shopOrders.get(shopOrderCode)!, at)
  if (!allowed(order).pay) return order.state < 0 ? '已取消' : '已支付'
  if (order.money !== money) return '金额已变化'
  const missing = order.shopOrderGoodsList.filter(({ kept }) => !kept)
  if (!missing.every(({ goodsSkuCode, goodsAmount }) => inStock(goodsSkuCode, goodsAmount))) {
    end(order, ShopOrderState.cancelled)
    return '的商品已售罄'
  }
  for (const { goodsSkuCode, goodsAmount } of missing) takeStock(goodsSkuCode, goodsAmount)
  for (const { goodsCode, goodsAmount } of order.shopOrderGoodsList) countSold(goodsCode, goodsAmount)
  const shopOrderGoodsList = order.shopOrderGoodsList.map((line) => ({ ...line, kept: true }))
  changeOrder(order, { state: ShopOrderState.toShip, dueAt: null, payOrderRecord, shopOrderGoodsList })
  tellPaid(order)
  return ''
}

export function shipOrder(order: Readonly<StoredShopOrder>, logisticsBill: LogisticsBill) {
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
  tellSent(order)
}

export function receiveOrder(order: Readonly<StoredShopOrder>) {
  check(order, 'receive')
  finish(order)
}

/** The order leaves the buyer's lists; the seller keeps it. */
export function hideOrder(order: Readonly<StoredShopOrder>) {
  check(order, 'hide')
  changeOrder(order, { hidden: true })
}

/** What a buyer wants back: so much for each kind of goods, and so much of the postage. */
export interface Claim {
  ofGoods: Record<string, number>
  ofPostage: number
}

/** The most that can still be given back of a line, and how much of it is postage. */
export function residueOf({ postageMoney, postageClaimed }: Readonly<StoredShopOrder>, line: OrderLine) {
  const postage = sumOf(postageMoney, -postageClaimed)
  return { postage, money: sumOf(costOf(line.sellPrice, line.goodsAmount), -line.claimed, postage) }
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

export const claimedOf = ({ shopOrderGoodsList, postageClaimed }: Readonly<StoredShopOrder>) =>
  sumOf(postageClaimed, ...shopOrderGoodsList.map(({ claimed }) => claimed))

export const settleOrder = (order: Readonly<StoredShopOrder>, settleOrderNo: string) =>
  changeOrder(order, { settleOrderNo, dueAt: null })
