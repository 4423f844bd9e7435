import type { IdentityType } from '@contract/account'
import type { LogisticsBill } from '@contract/mall'
import type { PayOrderRecord } from '@contract/pay'
import {
  QuickOrderState,
  type QuickOrder,
  type QuickOrderGoods,
  type QuickPayRecord,
} from '@contract/quick-trade/order'
import { has, pick } from '@rules/pick'
import { now, timeText } from '../../../clock'
import { collection, eachAlone, schema, sql } from '../../../database'
import { moneysOf } from '../../../money'
import { newNo } from '../../../random'
import { command, tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import { signOf } from '../../../seen'
import { customerCodeOf } from '../../contacts/customer'
import type { Identity } from '../../identity/identity'
import { tellStaffCount } from '../../organisation/employee-business'
import { receivingAccountOf } from '../../organisation/org-bank'
import { business } from '../../organisation/organisation'
import { noteStep } from '../order-log'
import { answerBuyer, askSeller, quickReadersOf, tellSeller } from './quick-order-readers'
import { checkSells, quickSettingOf } from './quick-setting'

type SharedFields =
  | 'quickOrderCode'
  | 'orgCode'
  | 'state'
  | 'createTime'
  | 'receiver'
  | 'phone'
  | 'receiveAddr'
  | 'buyerNote'
  | 'sellerNote'
  | 'quickOrderGoodsList'
  | 'goodsMoney'
  | 'postageMoney'
  | 'money'
  | 'offerNote'
  | 'orgReceiveAccount'
  | 'logisticsBill'
  | 'payOrderRecord'

export interface StoredQuickOrder extends Pick<QuickOrder, SharedFields> {
  /** Who sells it for the organisation. */
  sellerEmpNo: string
  /** A person, or an organisation with the employee who buys for it. */
  buyerType: IdentityType
  buyer: string
  buyerEmpNo: string
  /** The state, and whether it is paid: by this lists are read. */
  stage: string
  /** The state before the buyer has asked for something, to which a refusal leads back, and its `dueAt`. */
  stateBefore: QuickOrderState
  dueAtBefore?: number | null
  hasAfterSales: boolean
  /** The buyer lets the seller have the money at once. */
  early: boolean
  /**
   * When the next step happens by itself, in Unix seconds: it is received or settled, or a transfer can no longer be asked
   * back.
   */
  dueAt: number | null
  settleOrderNo: string
}

export const quickOrders = collection<StoredQuickOrder>('quickOrder', 'quickOrderCode')
for (const stage of [[], ['stage']] as const)
  quickOrders.listedBy(
    ['orgCode', ...stage],
    ['buyer', ...stage],
    ['orgCode', 'buyer', ...stage],
    ['orgCode', 'buyerEmpNo', ...stage],
  )
quickOrders.listedBy(['settleOrderNo'])
schema(`CREATE INDEX IF NOT EXISTS quickOrderDue ON quickOrder (body ->> 'dueAt')
  WHERE body ->> 'dueAt' IS NOT NULL`)

const days = 24 * 60 * 60
/** How long what is paid waits to be received, and then to be settled. */
const waits = { receipt: 10 * days, settlement: 7 * days }

export const stageOf = (state: QuickOrderState, paid: boolean) => `${state} ${paid ? 'paid' : 'unpaid'}`

/** Whether the seller has named a price for all that was ordered. */
export const isPriced = ({ quickOrderGoodsList }: Pick<StoredQuickOrder, 'quickOrderGoodsList'>) =>
  quickOrderGoodsList.every(({ sellPrice }) => sellPrice > 0)
/** The same as SQL that an index can hold: there the goods are text. */
export const pricedInSql = `instr(body -> 'quickOrderGoodsList', '"sellPrice":0,') = 0`

/** Whether it is paid by the word of the buyer alone, who tells of a transfer: the seller has not seen the money yet. */
export const isClaimed = ({ payOrderRecord }: Pick<StoredQuickOrder, 'payOrderRecord'>) =>
  payOrderRecord?.unconfirmed === true

/** What can be done with an order as it is. The buttons on all sides follow it, and so does every change. */
export function allowed(order: Readonly<StoredQuickOrder>) {
  const { toShip, sent, received } = QuickOrderState
  const { state, payOrderRecord, settleOrderNo, early } = order
  const paid = payOrderRecord !== undefined
  const running = [toShip, sent, received].includes(state)
  // A transfer is never settled, but it can be asked back for as long as other money.
  const over = payOrderRecord?.payType === 2 && state === received && (order.dueAt ?? 0) <= now()
  return {
    pay: !paid && running && isPriced(order),
    cancel: !paid && state === toShip,
    cancelAsSeller: (!paid || isClaimed(order)) && state === toShip,
    askToCancel: !paid && (state === sent || state === received),
    askForRefund: paid && running && !settleOrderNo && !over,
    payEarly:
      payOrderRecord?.payType === 1 && (state === sent || state === received) && !settleOrderNo && !early,
    ship: state === toShip,
    receive: state === sent,
    // Also when it was received: without a price it could never be paid.
    changeMoney: !paid && running,
    changeAddress: state === toShip,
    correctTransfer: payOrderRecord?.payType === 2 && state >= 0,
  }
}

/** The ways to pay orders together that their sellers take: through the platform, or for one order by a transfer to its seller. */
export function waysToPay(orders: readonly Readonly<StoredQuickOrder>[]) {
  const sellers = orders.map(({ orgCode }) => quickSettingOf(orgCode))
  return {
    online: sellers.every(({ allowOnlinePay }) => allowOnlinePay === 1),
    transfer: sellers.length === 1 && sellers[0]!.allowOrgPay === 1,
  }
}

/** Why orders cannot be paid together as they are, if they can't. */
export function whyNotPaid(orders: readonly Readonly<StoredQuickOrder>[]) {
  if (!orders.every(isPriced)) return '订单中有商品还没有定价，请联系商家'
  if (!orders.every((order) => allowed(order).pay)) return '订单已支付或不能支付'
  const { online, transfer } = waysToPay(orders)
  if (online || transfer) return
  return orders.length > 1 ? '有商家未开通在线支付，请逐个订单付款' : '商家暂未开通付款方式，请联系商家'
}

/** What a buyer pays for: at the same sum it can be fewer pieces. */
export const dealOf = (order: Readonly<StoredQuickOrder>) =>
  pick(order, 'quickOrderGoodsList', 'postageMoney')

/** Where a transfer goes, or has gone: the seller may choose an account for the order. */
export const accountFor = ({ orgCode, orgReceiveAccount }: Readonly<StoredQuickOrder>) =>
  orgReceiveAccount || receivingAccountOf(orgCode)

/** All that somebody relies on who packs the goods or sends the money. */
export const termsOf = (order: Readonly<StoredQuickOrder>) => ({
  ...dealOf(order),
  account: accountFor(order),
  ...pick(order, 'receiver', 'phone', 'receiveAddr'),
})

/** The same for a buyer who sends the money: somebody may have told of it before. */
export const transferTermsOf = (order: Readonly<StoredQuickOrder>) => ({
  ...termsOf(order),
  told: order.payOrderRecord && pick(order.payOrderRecord, 'payOrderSerialCode', 'buyerPayNote'),
})

function check(order: Readonly<StoredQuickOrder>, action: keyof ReturnType<typeof allowed>) {
  if (!allowed(order)[action]) throw refuse('订单状态刚刚有变化，请查看后再处理')
}

/** Whether the platform has the money, and the seller is to have it. */
export const paysOut = ({ state, payOrderRecord, early, settleOrderNo }: Readonly<StoredQuickOrder>) =>
  payOrderRecord?.payType === 1 &&
  !settleOrderNo &&
  (state === QuickOrderState.received || (state === QuickOrderState.sent && early))

function dueAtOf(order: Readonly<StoredQuickOrder>) {
  const { state, payOrderRecord } = order
  if (paysOut(order)) return now() + (order.early ? 0 : waits.settlement)
  if (state === QuickOrderState.received && payOrderRecord?.payType === 2) return now() + waits.settlement
  return state === QuickOrderState.sent && payOrderRecord ? now() + waits.receipt : null
}

/** The states of an order that has not come to an end. */
export const underWay = [QuickOrderState.toShip, QuickOrderState.sent, QuickOrderState.disputed]
function inStates(states: QuickOrderState[]) {
  const stages = states.flatMap((state) => [stageOf(state, true), stageOf(state, false)])
  return `body ->> 'stage' IN (${stages.map((stage) => `'${stage}'`)})`
}

/** What somebody has to do with: a seller not with what is sent. */
const deals = {
  orgCode: inStates([QuickOrderState.toShip, QuickOrderState.disputed]),
  buyer: inStates(underWay),
}
for (const [side, open] of Object.entries(deals))
  schema(
    `CREATE INDEX IF NOT EXISTS quickOrderDeals_${side} ON quickOrder (body ->> '${side}') WHERE ${open}`,
  )
// Those of older versions, where a seller's also held what is sent.
schema('DROP INDEX IF EXISTS quickOrderDealsOforgCode; DROP INDEX IF EXISTS quickOrderDealsOfbuyer')

/**
 * How many orders of a buyer have not come to an end, or for how many a seller has something to do. Badges show a thousand at
 * most. Every start of a phone asks for it, so it has an index of its own.
 */
export function countDeals(party: Party) {
  const side = 'orgCode' in party ? 'orgCode' : 'buyer'
  const found = `SELECT 1 FROM quickOrder WHERE body ->> '${side}' = ? AND ${deals[side]} LIMIT 1000`
  const [code] = Object.values(party) as [string]
  return sql<{ count: number }>(`SELECT count(*) AS count FROM (${found})`, code)[0]!.count
}

/** Puts these numbers on the badges of both sides. */
function tellDeals({ orgCode, buyerType, buyer }: Readonly<StoredQuickOrder>) {
  tellStaffCount('orgQuickOrderDeal', countDeals({ orgCode }), orgCode, business.quick, 'orders')
  const num = countDeals({ buyer })
  if (buyerType === 2) tellStaffCount('orgPurchaseQuickOrderDeal', num, buyer, business.purchase, 'orders')
  else
    command(buyer, 'updateUserBusinessCount', {
      userBusinessCountList: [{ type: 'userQuickOrderDeal', num }],
    })
}

const tellOrder = (order: Readonly<StoredQuickOrder>) =>
  tellChange('quickOrder', order.quickOrderCode, quickReadersOf(order))

/** Changes an order, and tells its log what has happened. */
function changeOrder(
  order: Readonly<StoredQuickOrder>,
  fields: Partial<StoredQuickOrder>,
  title: string,
  content = '',
) {
  noteStep(order.quickOrderCode, title, content)
  tellOrder(order)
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
  if (next.state !== order.state) tellDeals(order)
}

/** The seller of an order, or its buyer. */
type Party = { orgCode: string } | { buyer: string }

/**
 * What happens when nobody acts in time: paid goods that were sent are received, and a transfer can no longer be asked back.
 */
function byNow(order: Readonly<StoredQuickOrder>) {
  if (order.dueAt === null || order.dueAt > now() || paysOut(order)) return order
  if (order.state === QuickOrderState.sent)
    move(order, { state: QuickOrderState.received }, '系统自动确认收货')
  else {
    quickOrders.change(order.quickOrderCode, { dueAt: null })
    tellOrder(order)
  }
  return quickOrders.get(order.quickOrderCode)!
}

/** Orders whose time has come, the oldest first. */
export const dueQuickOrders = (most: number) =>
  quickOrders.select("WHERE body ->> 'dueAt' <= ? ORDER BY body ->> 'dueAt' LIMIT ?", now(), most)

export const receiveQuickOrders = () =>
  eachAlone(dueQuickOrders(200), ({ quickOrderCode }) => byNow(quickOrders.get(quickOrderCode)!))

/** An order as its buyer or its seller has it now; refuses those of others. */
export function quickOrderOf(party: Party, quickOrderCode: string) {
  const order = quickOrders.get(quickOrderCode)
  if (!order || !has(order, party)) throw refuse('未获取到订单信息')
  return byNow(order)
}

/** Whether somebody has ever ordered from an organisation. */
export const hasOrdered = (buyer: Identity, orgCode: string) =>
  orgCode !== '' && quickOrders.find({ orgCode, buyer: customerCodeOf(buyer) }) !== undefined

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
    quickOrderGoodsList: lines,
    ...moneysOf(lines, postageMoney),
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
  tellOrder(order)
  tellDeals(order)
  tellSeller(order, '买家已下单', isPriced(order) ? `下单¥${order.money}，请查看` : '已下单，等待您报价')
  return order
}

/** The seller grants another price for so many pieces, before the order is paid. */
export function changeQuickPrice(
  order: Readonly<StoredQuickOrder>,
  quickGoodsSkuCode: string,
  changes: Partial<Pick<QuickOrderGoods, 'sellPrice' | 'goodsAmount'>>,
) {
  check(order, 'changeMoney')
  const line = order.quickOrderGoodsList.find((one) => one.quickGoodsSkuCode === quickGoodsSkuCode)
  if (!line) throw refuse('商品不存在')
  const next = { ...line, ...changes }
  const quickOrderGoodsList = order.quickOrderGoodsList.map((one) => (one === line ? next : one))
  const before = line.sellPrice ? `¥${line.sellPrice}` : '面议'
  const changed = changeOrder(
    order,
    { quickOrderGoodsList, ...moneysOf(quickOrderGoodsList, order.postageMoney) },
    '卖家修改商品价格',
    `${line.quickGoodsName}/${line.skuName} ${before}×${line.goodsAmount} 改为 ¥${next.sellPrice}×${next.goodsAmount}`,
  )
  if (!isPriced(order) && isPriced(changed))
    answerBuyer(changed, '卖家已报价', `共¥${changed.money}，可以付款了`)
}

export function changeQuickPostage(order: Readonly<StoredQuickOrder>, postageMoney: number) {
  check(order, 'changeMoney')
  const moneys = moneysOf(order.quickOrderGoodsList, postageMoney)
  changeOrder(order, moneys, '卖家修改运费', `¥${order.postageMoney} 改为 ¥${postageMoney}`)
}

/** Only the seller reads the note, so the log says nothing of it. */
export function changeSellerNote(order: Readonly<StoredQuickOrder>, sellerNote: string) {
  quickOrders.change(order.quickOrderCode, { sellerNote })
  tellOrder(order)
}

export function changeReceiver(
  order: Readonly<StoredQuickOrder>,
  receiver: Given['receiver'],
  who: '买家' | '卖家',
) {
  check(order, 'changeAddress')
  const { phone, receiveAddr } = receiver
  changeOrder(order, receiver, `${who}修改收货地址`, `${receiver.receiver} ${phone} ${receiveAddr}`)
}

export function changeReceivingAccount(order: Readonly<StoredQuickOrder>, orgReceiveAccount: string) {
  check(order, 'changeMoney')
  changeOrder(order, { orgReceiveAccount }, '卖家修改收款账户')
}

export function cancelQuickOrder(order: Readonly<StoredQuickOrder>, who: '买家' | '卖家') {
  check(order, who === '卖家' ? 'cancelAsSeller' : 'cancel')
  const title = `${who}取消订单`
  const doubt = isClaimed(order) ? '卖家没有确认收到转账，如已转账请联系卖家退回' : ''
  move(order, { state: QuickOrderState.cancelled }, title, doubt)
  if (who === '买家') return tellSeller(order, title, '已取消订单，请不要发货', { todo: '请不要发货' })
  answerBuyer(order, title, `${doubt || '卖家已取消'}，如仍需要商品请重新下单`)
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

const noTransfer = { buyerPayNote: '', buyerPayProof: '', payNote: '', payProof: '' }

/** Money has come for an order, which takes only what was paid for just this; else gives why. */
export function payQuickOrder(
  quickOrderCode: string,
  money: number,
  record: PayOrderRecord,
  { seen }: { seen?: string },
) {
  const order = byNow(quickOrders.get(quickOrderCode)!)
  if (!allowed(order).pay) return order.state < 0 ? '已取消' : '已支付或不能支付'
  if (order.money !== money) return '金额已变化'
  if (seen && seen !== signOf(dealOf(order)).seen) return '商品已变化'
  move(order, { payOrderRecord: { ...record, ...noTransfer, payType: 1 } }, '买家已付款', `¥${money}`)
  tellSeller(
    order,
    '买家已付款',
    `已付款¥${money}${order.state === QuickOrderState.toShip ? '，请尽快发货' : ''}`,
  )
  return ''
}

/** One side tells of a transfer to the seller's own account, and may correct that. */
export function reportTransfer(
  order: Readonly<StoredQuickOrder>,
  told: Partial<QuickPayRecord>,
  title: '买家告知已转账' | '卖家确认收款',
) {
  const before = order.payOrderRecord
  if (!allowed(order).correctTransfer) check(order, 'pay')
  const record = before ?? {
    payOrderSerialCode: newNo(),
    channelName: '转账给商家',
    payTime: timeText(),
    payType: 2,
    ...noTransfer,
  }
  const unconfirmed = title !== '卖家确认收款' && (!before || isClaimed(order))
  const payOrderRecord = { ...record, ...told, unconfirmed } as QuickPayRecord
  // Kept with the order, for the seller may change the account.
  const orgReceiveAccount = accountFor(order)
  const to = orgReceiveAccount && ` 转入 ${orgReceiveAccount.replaceAll('\n', ' ')}`
  const change = before ? changeOrder : move
  change(order, { payOrderRecord, orgReceiveAccount }, title, `¥${order.money}${to}`)
  if (title === '卖家确认收款') return answerBuyer(order, title, `已收到您的转账¥${order.money}`)
  if (before) return
  // Only the seller can tell whether it has come.
  const page = '/pages/mgr/quick-trade/order/quick-order-receiver-pay-offline'
  tellSeller(order, title, `称已向贵企业账户转账¥${order.money}，请确认是否到帐`, { page })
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
