import { AfterSalesState } from '@contract/mall'
import { sumOf } from '@rules/money'
import { now, timeText } from '../../clock'
import { atFirstStart, eachAlone } from '../../database'
import { newNo } from '../../random'
import { refuse } from '../../refuse'
import { checkedText, requiredText } from '../../texts'
import { afterSales, inTime, reasons, requestOf, toAnswer, type AfterSales, type Party } from './after-sales'
import { askShop, tellBuyer, tellRequest } from './after-sales-news'
import { shopOrders } from './mall/shop-order'
import { claim, dropClaim, meetClaim, shopOrderOf } from './mall/shop-order-changes'
import { giveBack } from './money/refund'
import { noteStep } from './order-log'
import { quickOrders, type StoredQuickOrder } from './quick/quick-order'
import { dispute, endDispute, quickOrderOf } from './quick/quick-order-changes'

const day = 24 * 60 * 60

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
  const order = shopOrderOf({ userAccountNo }, orderCode)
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
      close({ trade, orgCode }, afterSalesCode, AfterSalesState.agreed, {
        title: '卖家超时未处理，系统自动同意',
      }),
  )
