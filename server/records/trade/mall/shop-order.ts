import { ShopOrderState, type ShopOrder, type ShopOrderGoods } from '@contract/mall'
import { costOf, sumOf } from '@rules/money'
import { pick } from '@rules/pick'
import { collection, schema } from '../../../database'

/** One kind of goods in an order, as it was when it was ordered. */
export interface OrderLine extends Omit<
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
    changeMoney: state === toPay,
    refund: state === toShip && quiet,
    ship: state === toShip && quiet,
    receive: state === sent && quiet,
    refundLine: (state === sent || state === received) && !order.settleOrderNo,
    hide: (state < 0 || state === received) && quiet && !hidden,
  }
}

/** What staff agree on with the buyer. */
export const dealOf = (order: Readonly<StoredShopOrder>) => pick(order, 'shopOrderGoodsList', 'postageMoney')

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

export const claimedOf = ({ shopOrderGoodsList, postageClaimed }: Readonly<StoredShopOrder>) =>
  sumOf(postageClaimed, ...shopOrderGoodsList.map(({ claimed }) => claimed))

export const hasBought = (userAccountNo: string, orgCode: string) =>
  shopOrders.count({ orgCode, userAccountNo }, 1) > 0
