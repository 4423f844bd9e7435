import type { LogisticsBill } from '@contract/mall'
import type { PayOrderRecord } from '@contract/pay'
import { QuickOrderState, type QuickOrderGoods, type QuickPayRecord } from '@contract/quick-trade/order'
import { has } from '@rules/pick'
import { now, timeText } from '../../../clock'
import { eachAlone } from '../../../database'
import { moneysOf } from '../../../money'
import { newNo } from '../../../random'
import { refuse } from '../../../refuse'
import { signOf } from '../../../seen'
import { customerCodeOf } from '../../contacts/customer'
import type { Identity } from '../../identity/identity'
import { checkNotPaying, isOnItsWay } from '../money/payment'
import type { Unwanted } from '../money/payment-news'
import { noteStep } from '../order-log'
import {
  accountFor,
  allowed,
  dealOf,
  isClaimed,
  paysOut,
  quickOrders,
  stageOf,
  type StoredQuickOrder,
} from './quick-order'
import { tellQuickDeals } from './quick-order-counts'
import { answerBuyer, askSeller, tellQuickOrder, tellSeller } from './quick-order-news'
import { checkSells } from './quick-setting'

const days = 24 * 60 * 60
/** How long what is paid waits to be received, and then to be settled. */
const waits = { receipt: 10 * days, settlement: 7 * days }

function check(order: Readonly<StoredQuickOrder>, action: keyof ReturnType<typeof allowed>) {
  if (!allowed(order)[action]) throw refuse('订单状态刚刚有变化，请查看后再处理')
}

function dueAtOf(order: Readonly<StoredQuickOrder>) {
  const { state, payOrderRecord } = order
  if (paysOut(order)) return now() + (order.early ? 0 : waits.settlement)
  if (state === QuickOrderState.received && payOrderRecord?.payType === 2) return now() + waits.settlement
  return state === QuickOrderState.sent && payOrderRecord ? now() + waits.receipt : null
}

/** Changes an order, and tells its log what has happened. */
function changeOrder(
  order: Readonly<StoredQuickOrder>,
  fields: Partial<StoredQuickOrder>,
  title: string,
  content = '',
) {
  noteStep(order.quickOrderCode, title, content)
  tellQuickOrder(order)
  return quickOrders.change(order.quickOrderCode, fields)
}

/** The same for a step on its way. */
function move(
  order: Readonly<StoredQuickOrder>,
  fields: Partial<StoredQuickOrder>,
  title: string,
  content = '',
) {
  const next = { ...order, ...fields }
  const stage = stageOf(next.state, next.payOrderRecord !== undefined)
  changeOrder(order, { dueAt: dueAtOf(next), ...fields, stage }, title, content)
  if (next.state !== order.state) tellQuickDeals(order)
}

/**
 * What happens when nobody acts in time: paid goods that were sent are received, and a transfer can no longer be asked back.
 */
function byNow(order: Readonly<StoredQuickOrder>) {
  if (order.dueAt === null || order.dueAt > now() || paysOut(order)) return order
  if (order.state === QuickOrderState.sent)
    move(order, { state: QuickOrderState.received }, '系统自动确认收货')
  else {
    quickOrders.change(order.quickOrderCode, { dueAt: null })
    tellQuickOrder(order)
  }
  return quickOrders.get(order.quickOrderCode)!
}

/** Orders whose time has come, the oldest first. */
export const dueQuickOrders = (most: number) =>
  quickOrders.select("WHERE body ->> 'dueAt' <= ? ORDER BY body ->> 'dueAt' LIMIT ?", now(), most)

export const receiveQuickOrders = () =>
  eachAlone(dueQuickOrders(200), ({ quickOrderCode }) => byNow(quickOrders.get(quickOrderCode)!))

/** The seller of an order, or its buyer. */
type Party = { orgCode: string } | { buyer: string }

/** An order as its buyer or its seller has it now; refuses those of others. */
export function quickOrderOf(party: Party, quickOrderCode: string) {
  const order = quickOrders.get(quickOrderCode)
  if (!order || !has(order, party)) throw refuse('未获取到订单信息')
  return byNow(order)
}

/** Goods in an order, with what they cost. It is `open` until all of them have a price. */
const priced = (quickOrderGoodsList: QuickOrderGoods[], postageMoney: number) => ({
  quickOrderGoodsList,
  open: quickOrderGoodsList.some(({ sellPrice }) => !sellPrice),
  ...moneysOf(quickOrderGoodsList, postageMoney),
})

interface Given {
  orgCode: string
  sellerEmpNo: string
  buyer: Identity
  lines: QuickOrderGoods[]
  receiver: Pick<StoredQuickOrder, 'receiver' | 'phone' | 'receiveAddr'>
  postageMoney?: number
  buyerNote?: string
  offerNote?: string
}

/** Orders goods from an organisation. What it costs may be settled afterwards. */
export function placeQuickOrder({ orgCode, sellerEmpNo, buyer, lines, receiver, ...given }: Given) {
  checkSells(orgCode)
  if (buyer.orgCode === orgCode) throw refuse('不能购买本企业的商品')
  const { postageMoney = 0, buyerNote = '', offerNote } = given
  const order = quickOrders.add({
    quickOrderCode: newNo(),
    orgCode,
    sellerEmpNo,
    createTime: timeText(),
    buyerType: buyer.identyType,
    buyer: customerCodeOf(buyer),
    buyerEmpNo: buyer.orgCode && buyer.identyCode,
    state: QuickOrderState.toShip,
    stateBefore: QuickOrderState.toShip,
    stage: stageOf(QuickOrderState.toShip, false),
    ...priced(lines, postageMoney),
    ...receiver,
    buyerNote,
    offerNote,
    sellerNote: '',
    orgReceiveAccount: '',
    hasAfterSales: false,
    early: false,
    dueAt: null,
    settleOrderNo: '',
  })
  noteStep(order.quickOrderCode, '买家已下单')
  tellQuickOrder(order)
  tellQuickDeals(order)
  tellSeller(order, '买家已下单', order.open ? '已下单，等待您报价' : `下单¥${order.money}，请查看`)
  return order
}

/** The seller grants another price for so many pieces, before the order is paid. */
export function changeQuickPrice(
  order: Readonly<StoredQuickOrder>,
  quickGoodsSkuCode: string,
  changes: Partial<Pick<QuickOrderGoods, 'sellPrice' | 'goodsAmount'>>,
) {
  checkNotPaying(order.buyer, order.quickOrderCode, '修改金额')
  check(order, 'changeMoney')
  const line = order.quickOrderGoodsList.find((one) => one.quickGoodsSkuCode === quickGoodsSkuCode)
  if (!line) throw refuse('商品不存在')
  const next = { ...line, ...changes }
  const lines = order.quickOrderGoodsList.map((one) => (one === line ? next : one))
  const before = line.sellPrice ? `¥${line.sellPrice}` : '面议'
  const changed = changeOrder(
    order,
    priced(lines, order.postageMoney),
    '卖家修改商品价格',
    `${line.quickGoodsName}/${line.skuName} ${before}×${line.goodsAmount} 改为 ¥${next.sellPrice}×${next.goodsAmount}`,
  )
  if (order.open && !changed.open) answerBuyer(changed, '卖家已报价', `共¥${changed.money}，可以付款了`)
}

export function changeQuickPostage(order: Readonly<StoredQuickOrder>, postageMoney: number) {
  checkNotPaying(order.buyer, order.quickOrderCode, '修改金额')
  check(order, 'changeMoney')
  const moneys = moneysOf(order.quickOrderGoodsList, postageMoney)
  changeOrder(order, moneys, '卖家修改运费', `¥${order.postageMoney} 改为 ¥${postageMoney}`)
}

/** Who does something with an order, as its log names them. */
const sides = { buyer: '买家', seller: '卖家' }
type Side = keyof typeof sides

/** Only the seller reads the note, so the log says nothing of it. */
export function changeSellerNote(order: Readonly<StoredQuickOrder>, sellerNote: string) {
  quickOrders.change(order.quickOrderCode, { sellerNote })
  tellQuickOrder(order)
}

export function changeReceiver(order: Readonly<StoredQuickOrder>, receiver: Given['receiver'], by: Side) {
  check(order, 'changeAddress')
  const { phone, receiveAddr } = receiver
  changeOrder(order, receiver, `${sides[by]}修改收货地址`, `${receiver.receiver} ${phone} ${receiveAddr}`)
}

export function changeReceivingAccount(order: Readonly<StoredQuickOrder>, orgReceiveAccount: string) {
  check(order, 'changeMoney')
  changeOrder(order, { orgReceiveAccount }, '卖家修改收款账户')
}

export function cancelQuickOrder(order: Readonly<StoredQuickOrder>, by: Side) {
  if (by === 'seller') checkNotPaying(order.buyer, order.quickOrderCode, '取消订单')
  check(order, by === 'seller' ? 'cancelAsSeller' : 'cancel')
  const title = `${sides[by]}取消订单`
  const doubt = isClaimed(order) ? '卖家没有确认收到转账，如已转账请联系卖家退回' : ''
  move(order, { state: QuickOrderState.cancelled }, title, doubt)
  if (by === 'buyer') return tellSeller(order, title, '已取消订单，请不要发货', { todo: '请不要发货' })
  answerBuyer(order, title, `${doubt || '卖家已取消'}，如仍需要商品请重新下单`)
}

const noTransfer = { buyerPayNote: '', buyerPayProof: '', payNote: '', payProof: '' }

/** Money has come for an order, which takes only what was paid for just this; else says why. */
export function payQuickOrder(
  quickOrderCode: string,
  money: number,
  record: PayOrderRecord,
  { seen }: { seen?: string },
): Unwanted | undefined {
  const order = byNow(quickOrders.get(quickOrderCode)!)
  if (order.state === QuickOrderState.refunded) return 'refunded'
  if (!allowed(order).pay) return order.state < 0 ? 'cancelled' : 'paidOrClosed'
  if (order.money !== money) return 'otherPrice'
  if (seen && seen !== signOf(dealOf(order)).seen) return 'otherGoods'
  move(order, { payOrderRecord: { ...record, ...noTransfer, payType: 1 } }, '买家已付款', `¥${money}`)
  tellSeller(
    order,
    '买家已付款',
    `已付款¥${money}${order.state === QuickOrderState.toShip ? '，请尽快发货' : ''}`,
  )
}

const transferTold = { buyer: '买家告知已转账', seller: '卖家确认收款' }

/** One side tells of a transfer to the seller's own account, and may correct that. */
export function reportTransfer(order: Readonly<StoredQuickOrder>, told: Partial<QuickPayRecord>, by: Side) {
  const title = transferTold[by]
  const before = order.payOrderRecord
  if (!allowed(order).correctTransfer) check(order, 'pay')
  // The buyer may mean that very payment, which their word must not send back.
  if (by === 'buyer' && !before && isOnItsWay(order.buyer, [order.quickOrderCode]))
    throw refuse('已有一笔付款在途中，如另外转账给了商家，请联系商家退回')
  const record = before ?? {
    payOrderSerialCode: newNo(),
    channelName: '转账给商家',
    payTime: timeText(),
    payType: 2,
    ...noTransfer,
  }
  const unconfirmed = by === 'buyer' && (!before || before.unconfirmed)
  const payOrderRecord = { ...record, ...told, unconfirmed } as QuickPayRecord
  // Kept with the order, for the seller may change the account.
  const orgReceiveAccount = accountFor(order)
  const to = orgReceiveAccount && ` 转入 ${orgReceiveAccount.replaceAll('\n', ' ')}`
  const change = before ? changeOrder : move
  change(order, { payOrderRecord, orgReceiveAccount }, title, `¥${order.money}${to}`)
  if (by === 'seller') return answerBuyer(order, title, `已收到您的转账¥${order.money}`)
  if (!unconfirmed) return
  // Only the seller can tell whether it has come, also after a correction.
  const page = '/pages/mgr/quick-trade/order/quick-order-receiver-pay-offline'
  tellSeller(order, title, `称已向贵企业账户转账¥${order.money}，请确认是否到帐`, { page })
}

export function shipQuickOrder(order: Readonly<StoredQuickOrder>, logisticsBill: LogisticsBill) {
  check(order, 'ship')
  const { logisticsCompanyName, logisticsCode, sendTypeDesc } = logisticsBill
  move(
    order,
    { state: QuickOrderState.sent, logisticsBill },
    '卖家已发货',
    `${logisticsCompanyName || sendTypeDesc} ${logisticsCode}`,
  )
  answerBuyer(order, '卖家已发货', '商品已发出，请留意收货')
}

export function receiveQuickOrder(order: Readonly<StoredQuickOrder>) {
  check(order, 'receive')
  move(order, { state: QuickOrderState.received }, '买家确认收货')
}

export function payEarly(order: Readonly<StoredQuickOrder>) {
  check(order, 'payEarly')
  move(order, { early: true, dueAtBefore: order.dueAt }, '买家同意提前到帐')
}

/**
 * The buyer wants to cancel what was sent (1), or the money back (2); until that is settled nothing else happens. `until` says
 * how soon the seller is to answer.
 */
export function dispute(order: Readonly<StoredQuickOrder>, type: 1 | 2, until: string) {
  check(order, type === 1 ? 'askToCancel' : 'askForRefund')
  // An order that was to be paid out early waits for the usual time again.
  const dueAtBefore = order.early ? order.dueAtBefore : order.dueAt
  const fields = {
    state: QuickOrderState.disputed,
    stateBefore: order.state,
    dueAtBefore,
    hasAfterSales: true,
    early: false,
  } as const
  const title = type === 1 ? '买家申请取消订单' : '买家申请退款'
  move(order, fields, title)
  const doubt = isClaimed(order) ? '(称已转账，尚未确认到帐)' : ''
  askSeller(order, title, type === 1 ? '希望取消订单' : `希望退款¥${order.money}${doubt}`, until)
}

/** The seller agrees, or the order goes on as before, with the payout at the same time as before. */
export function endDispute(order: Readonly<StoredQuickOrder>, type: 1 | 2, agreed: boolean, title: string) {
  const { stateBefore, dueAtBefore: dueAt } = order
  if (agreed) move(order, { state: type === 1 ? QuickOrderState.cancelled : QuickOrderState.refunded }, title)
  else move(order, { state: stateBefore, ...(dueAt && { dueAt }) }, title)
}

export const settleQuickOrder = (order: Readonly<StoredQuickOrder>, settleOrderNo: string) =>
  move(order, { settleOrderNo }, '平台已结算')

/** It cannot be paid out yet: it is tried again a day later. */
export const postponeQuickOrder = ({ quickOrderCode }: Readonly<StoredQuickOrder>) =>
  quickOrders.change(quickOrderCode, { dueAt: now() + days })
