import type { PageAsk } from '@contract/calls'
import { AfterSalesState, ShopOrderState } from '@contract/mall'
import { withQuery } from '@rules/addresses'
import { sumOf } from '@rules/money'
import { shopRequestPage } from '@rules/pages'
import { has } from '@rules/pick'
import { now, timeText } from '../../clock'
import { atFirstStart, collection, eachAlone, schema } from '../../database'
import { newestPage } from '../../page'
import { newNo } from '../../random'
import { tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { checkedText, requiredText } from '../../texts'
import { keepsAccounts } from '../contacts/account-cancel'
import { identityOf } from '../identity/identity'
import { notify } from '../identity/notice'
import { tellStaffCount, workersWith } from '../organisation/employee-business'
import { business } from '../organisation/organisation'
import { noteStep } from './order-log'
import { tellStaff } from './staff-news'
import { giveBack } from './money/payment'
import { owedSum } from './money/quick-money'
import {
  countDeals,
  dispute,
  endDispute,
  isClaimed,
  quickOrderOf,
  quickOrders,
  type StoredQuickOrder,
} from './quick/quick-order'
import { answerBuyer, quickReadersOf } from './quick/quick-order-readers'
import {
  claim,
  dropClaim,
  meetClaim,
  orderOf,
  shopReadersOf,
  shopOrders,
  type Claim,
} from './mall/shop-order'

/** A buyer wants money back, or an order cancelled, and the seller has a say in it. */
export interface AfterSales {
  afterSalesCode: string
  trade: keyof typeof trades
  orderCode: string
  /** The person, or the organisation, with the employee who has asked for it. */
  buyer: string
  askedBy: string
  orgCode: string
  /** In the mall 1 is for a whole order, 2 for one line; in quick trade 1 to cancel, 2 for the money. */
  type: 1 | 2
  applyReason: number
  applyDesc: string
  photos: string[]
  refundTotalMoney: number
  createTime: string
  refuseReason: string
  state: AfterSalesState
  /** The refund that came of it. */
  refundNo: string
  /** When the seller has agreed by saying nothing. */
  dueAt: number | null
  /** What of a mall order it is about. */
  goodsSkuCode: string
  asked?: Claim
}

const blank = { photos: [] as string[], askedBy: '' }
const afterSales = collection<AfterSales, typeof blank>('afterSales', 'afterSalesCode', blank)
for (const party of ['buyer', 'orgCode'] as const)
  afterSales.listedBy([party, 'trade'], [party, 'trade', 'state'], [party, 'trade', 'orderCode'])
schema(`CREATE INDEX IF NOT EXISTS afterSalesDue ON afterSales (body ->> 'dueAt')
  WHERE body ->> 'dueAt' IS NOT NULL`)

const day = 24 * 60 * 60
/** How long the seller may take before the system agrees for them, and how they read of it. */
const toAnswer = 3 * day
const inTime = '请在3天内处理，超时系统自动同意'

/** New ones go to the end, for their numbers are kept. */
export const reasons = [
  ...['不想要了', '商品信息描述不符', '质量问题', '少件/漏发', '与商家协商一致'],
  ...['地址或规格选错了', '商家迟迟未发货'],
]

/** The reasons that fit goods on their way or there, or those that were not sent yet. */
export const reasonsFor = (unsent: boolean) =>
  (unsent ? [0, 5, 6, 4] : [0, 1, 2, 3, 4]).map((applyReason) => ({
    applyReason,
    applyReasonDesc: reasons[applyReason]!,
  }))

export const requestStates = {
  [AfterSalesState.waiting]: '待商家同意',
  [AfterSalesState.agreed]: '已完成',
  [AfterSalesState.refused]: '商家已拒绝',
  [AfterSalesState.withdrawn]: '已取消',
}

const details = {
  [AfterSalesState.waiting]: '请等待商家处理',
  [AfterSalesState.agreed]: '商家已同意',
  [AfterSalesState.refused]: '商家不同意，如有疑问可联系商家',
  [AfterSalesState.withdrawn]: '买家已取消售后',
}

/** Whether the seller has the money that is asked back, by a transfer of which the platform only heard. */
export const isByTransfer = ({ trade, type, orderCode }: Readonly<AfterSales>) =>
  trade === 'quick' && type === 2 && quickOrders.get(orderCode)!.payOrderRecord?.payType === 2

/** What became of a request, and why; or who has to do something about it. */
export function detailOf(request: Readonly<AfterSales>, sells: boolean, mayAnswer = false) {
  const { state, refuseReason, refundNo } = request
  if (state === AfterSalesState.agreed && isByTransfer(request)) {
    const back = isClaimed(quickOrders.get(request.orderCode)!)
      ? '买家称已转账，如已到帐请转账退回'
      : '请把款项转账退回买家'
    return `商家已同意，${sells ? back : '请与商家确认退款转账'}`
  }
  if (state === AfterSalesState.waiting && sells)
    return mayAnswer ? '买家正在等待您处理' : '请等待负责售后的同事处理'
  return refuseReason || (refundNo ? '商家已同意，款项已原路退回' : details[state])
}

const outcomes = {
  [AfterSalesState.agreed]: '卖家同意售后申请',
  [AfterSalesState.refused]: '卖家拒绝售后申请',
  [AfterSalesState.withdrawn]: '买家取消售后',
}

/** How an order of each trade goes on. Gives the payment from which money goes back, if the platform has it. */
const trades = {
  shop({ orderCode, asked }: Readonly<AfterSales>, agreed: boolean) {
    const order = shopOrders.get(orderCode)!
    ;(agreed ? meetClaim : dropClaim)(order, asked!)
    return order.payOrderRecord!.payOrderSerialCode
  },
  quick({ orderCode, type }: Readonly<AfterSales>, agreed: boolean, outcome: string) {
    const order = quickOrders.get(orderCode)!
    endDispute(order, type, agreed, outcome)
    return order.payOrderRecord?.payType === 1 ? order.payOrderRecord.payOrderSerialCode : ''
  },
}

/** How many buyers of a shop wait for an answer; badges need no more than a thousand. */
export const countAsked = (orgCode: string) =>
  afterSales.count({ orgCode, trade: 'shop', state: AfterSalesState.waiting }, 1000)

/** Lets everybody who sees a request read it anew. */
function tellRequest({ trade, orderCode, afterSalesCode, orgCode }: Readonly<AfterSales>) {
  const isMall = trade === 'shop'
  const readers = isMall
    ? shopReadersOf(shopOrders.get(orderCode)!)
    : quickReadersOf(quickOrders.get(orderCode)!)
  tellChange('afterSales', afterSalesCode, readers)
  if (isMall) tellStaffCount('orgShopRefundDeal', countAsked(orgCode), orgCode, business.shop, 'refunds')
}

/** Gives those who answer the buyers of a shop a notice of what one of them asks. */
const askShop = ({ orgCode, afterSalesCode, orderCode, refundTotalMoney }: Readonly<AfterSales>) =>
  tellStaff(workersWith(orgCode, business.shop, 'refunds'), {
    orderCode,
    title: '买家申请退款',
    words: `希望退款¥${refundTotalMoney}，${inTime}`,
    todo: inTime,
    page: shopRequestPage(afterSalesCode, orgCode),
    list: withQuery('/pages/mgr/shop/order/after-sales/shop-order-after-sales-list', {
      orgCode,
      state: AfterSalesState.waiting,
    }),
  })

/** Gives the buyer a notice of what became of a request. */
function tellBuyer(request: Readonly<AfterSales>, title: string) {
  const { trade, orderCode, buyer, afterSalesCode } = request
  const words = detailOf(request, false)
  if (trade === 'quick') return answerBuyer(quickOrders.get(orderCode)!, title, words, request.askedBy)
  const content = `订单${orderCode}：${words}`
  notify(identityOf(1, buyer), { title, content, page: shopRequestPage(afterSalesCode) })
}

/** Without the account, nobody could ask for the goods or the money. */
keepsAccounts('未完成的订单或售后', '/pages/mgr/personal/shopping_workbench', (buyer) => {
  const own = { userAccountNo: buyer, hidden: false }
  const orders =
    shopOrders.count(
      [
        { ...own, state: ShopOrderState.toPay },
        { ...own, state: ShopOrderState.toShip },
        { ...own, state: ShopOrderState.sent },
      ],
      1,
    ) +
    countDeals({ buyer }) +
    owedSum('buyer', buyer).num
  return orders + afterSales.count({ trade: 'shop', buyer, state: AfterSalesState.waiting }, 1) > 0
})

type Asked = Pick<AfterSales, 'trade' | 'orderCode' | 'buyer' | 'orgCode' | 'type'> & Partial<AfterSales>

/** So many requests for an order a buyer may take back in a day: each of them calls the seller. */
const mostWithdrawn = 10

function request(asked: Asked & Pick<AfterSales, 'applyReason' | 'refundTotalMoney'>, received?: boolean) {
  const { trade, buyer, orderCode } = asked
  const lately = timeText(now() - day)
  const withdrawn = afterSales
    .filter({ trade, buyer, orderCode })
    .filter(({ state, createTime }) => state === AfterSalesState.withdrawn && createTime > lately)
  if (withdrawn.length >= mostWithdrawn)
    throw refuse('您今天取消售后的次数过多，请明天再申请，或直接联系商家')
  const made = afterSales.add({
    afterSalesCode: newNo(),
    createTime: timeText(),
    applyDesc: '',
    photos: [],
    goodsSkuCode: '',
    state: AfterSalesState.waiting,
    refuseReason: '',
    refundNo: '',
    dueAt: null,
    ...asked,
  })
  const goods = received === undefined ? '' : received ? '已收货' : '未收货'
  const told = [reasons[made.applyReason], goods, made.applyDesc].filter(Boolean)
  noteStep(made.afterSalesCode, '买家申请售后', told.join('，'))
  tellRequest(made)
  return made
}

/** Asks for money back: for a whole order of the mall, or so much for one kind of goods in it. */
export function applyForRefund(
  userAccountNo: string,
  ask: { shopOrderCode: string; applyReason: number },
  line?: {
    goodsSkuCode: string
    refundMoney: number
    received: boolean
    applyDesc: string
    photos: string[]
  },
) {
  const { shopOrderCode: orderCode, applyReason } = ask
  const { goodsSkuCode = '', refundMoney, received, photos = [] } = line ?? {}
  if (!reasons[applyReason]) throw refuse('请选择退款原因')
  const order = orderOf({ userAccountNo }, orderCode)
  const asked = claim(order, goodsSkuCode, refundMoney)
  const fields = {
    trade: 'shop',
    orderCode,
    buyer: userAccountNo,
    orgCode: order.orgCode,
    goodsSkuCode,
    type: goodsSkuCode ? 2 : 1,
    asked,
    applyReason,
    applyDesc: checkedText(line?.applyDesc ?? '', '申请说明', 300),
    photos,
    refundTotalMoney: sumOf(asked.ofPostage, ...Object.values(asked.ofGoods)),
    dueAt: now() + toAnswer,
  } as const
  askShop(request(fields, received))
}

/**
 * When the system gives the money back by itself. It can't where the money went straight to the seller, or goods are on their
 * way.
 */
const dueAtOf = (type: 1 | 2, order: Readonly<StoredQuickOrder>) =>
  type === 2 && order.payOrderRecord?.payType === 1 ? now() + toAnswer : null

// Requests that were made when nothing was given back without the seller.
atFirstStart('quick requests in time', () => {
  const waiting = "body ->> 'trade' = 'quick' AND body ->> 'state' = 0 AND body ->> 'dueAt' IS NULL"
  for (const { afterSalesCode, type, orderCode } of afterSales.select(`WHERE ${waiting}`)) {
    const dueAt = dueAtOf(type, quickOrders.get(orderCode)!)
    if (dueAt) afterSales.change(afterSalesCode, { dueAt })
  }
})

/** Asks to cancel a quick order that was sent, or for its money. */
export function applyForQuickOrder(
  buyer: string,
  ask: { quickOrderCode: string; afterSalesType: 1 | 2; applyReason: number; applyDesc: string },
  askedBy = '',
) {
  const { quickOrderCode: orderCode, afterSalesType: type, applyReason } = ask
  if (!reasons[applyReason]) throw refuse('请选择退款原因')
  const applyDesc = checkedText(ask.applyDesc, '申请说明', 300)
  const order = quickOrderOf({ buyer }, orderCode)
  const dueAt = dueAtOf(type, order)
  dispute(order, type, dueAt ? inTime : '请尽快处理')
  request({
    trade: 'quick',
    orderCode,
    buyer,
    askedBy,
    orgCode: order.orgCode,
    type,
    applyReason,
    applyDesc,
    refundTotalMoney: type === 2 ? order.money : 0,
    dueAt,
  })
}

/** A buyer in one of the trades, or a seller: rights in the one are none in the other. */
type Party = Pick<AfterSales, 'trade'> & ({ buyer: string } | { orgCode: string })

/** A request of this buyer, or to this seller, by its code or the newest about an order; refuses those of others. */
export function requestOf(party: Party, afterSalesCode: string, orderCode = '') {
  const found = afterSalesCode
    ? afterSales.get(afterSalesCode)
    : afterSales.newest({ ...party, orderCode }, 1)[0]
  if (!found || !has(found, party)) throw refuse('未获取到售后单信息')
  return found
}

/** Asked for as a state, this is all that has not ended. Only an answer is ever waited for: the money goes back at once. */
const inProcess = 100

/** A page of what this buyer asks back, or is asked of this seller; without a state, all of it. */
export function pageRequests(party: Party, ask: PageAsk & { state?: number | '' }) {
  const state =
    ask.state === inProcess ? AfterSalesState.waiting : (ask.state as AfterSalesState | '' | undefined)
  return newestPage(afterSales, { ...party, ...(typeof state === 'number' && { state }) }, ask)
}

function close(
  party: Party,
  afterSalesCode: string,
  state: Exclude<AfterSalesState, AfterSalesState.waiting>,
  { refuseReason = '', title = outcomes[state] } = {},
) {
  const found = requestOf(party, afterSalesCode)
  if (found.state !== AfterSalesState.waiting) throw refuse('该售后单已处理')
  const { orderCode, refundTotalMoney } = found
  const paySerialCode = trades[found.trade](found, state === AfterSalesState.agreed, title)
  const back = state === AfterSalesState.agreed && paySerialCode && refundTotalMoney > 0
  const refundNo = back ? giveBack(paySerialCode, orderCode, refundTotalMoney).refundNo : ''
  const closed = afterSales.change(afterSalesCode, { state, refuseReason, refundNo, dueAt: null })
  noteStep(afterSalesCode, title, refuseReason)
  tellRequest(found)
  if (state !== AfterSalesState.withdrawn) tellBuyer(closed, title)
}

export const agree = (seller: Party, code: string) => close(seller, code, AfterSalesState.agreed)
export const decline = (seller: Party, code: string, reason: string) =>
  close(seller, code, AfterSalesState.refused, { refuseReason: requiredText(reason, '拒绝原因', 100) })
export const withdraw = (buyer: Party, code: string) => close(buyer, code, AfterSalesState.withdrawn)

/** Agrees to what the seller has left unanswered for too long. */
export const agreeToOldRequests = () =>
  eachAlone(
    afterSales.select("WHERE body ->> 'dueAt' <= ? ORDER BY body ->> 'dueAt' LIMIT 200", now()),
    ({ trade, orgCode, afterSalesCode }) =>
      close({ trade, orgCode }, afterSalesCode, 5, { title: '卖家超时未处理，系统自动同意' }),
  )
