import type { PageAsk } from '@contract/calls'
import { AfterSalesState } from '@contract/mall'
import { has } from '@rules/pick'
import { collection, schema } from '../../database'
import { newestPage } from '../../page'
import { refuse } from '../../refuse'
import type { Claim } from './mall/shop-order'
import { isClaimed, quickOrders } from './quick/quick-order'

/** A buyer wants money back, or an order cancelled, and the seller has a say in it. */
export interface AfterSales {
  afterSalesCode: string
  trade: 'shop' | 'quick'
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
export const afterSales = collection<AfterSales, typeof blank>('afterSales', 'afterSalesCode', blank)
for (const party of ['buyer', 'orgCode'] as const)
  afterSales.listedBy([party, 'trade'], [party, 'trade', 'state'], [party, 'trade', 'orderCode'])
schema(`CREATE INDEX IF NOT EXISTS afterSalesDue ON afterSales (body ->> 'dueAt')
  WHERE body ->> 'dueAt' IS NOT NULL`)

/** How long the seller may take before the system agrees for them, and how they read of it. */
export const toAnswer = 3 * 24 * 60 * 60
export const inTime = '请在申请后3天内处理，超时系统自动同意'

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

/** A buyer in one of the trades, or a seller: rights in the one are none in the other. */
export type Party = Pick<AfterSales, 'trade'> & ({ buyer: string } | { orgCode: string })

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
