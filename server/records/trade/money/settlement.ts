import type { SettleOrder, SettleOrderItem } from '@contract/finance'
import { ShopOrderState } from '@contract/mall'
import { sumOf } from '@rules/money'
import { has, pick } from '@rules/pick'
import { timeText } from '../../../clock'
import { collection, eachAlone } from '../../../database'
import { newNo } from '../../../random'
import { tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import { managersOf } from '../../organisation/employee'
import { settleBankOf } from '../../organisation/org-bank'
import { bankSlip } from './bank-slip'
import { channelFee } from './pay-channel'
import { paysOut, quickOrders } from '../quick/quick-order'
import { dueQuickOrders, postponeQuickOrder, settleQuickOrder } from '../quick/quick-order-changes'
import { claimedOf, isDisputed, shopOrders } from '../mall/shop-order'
import { dueShopOrders, postponeShopOrder, settleShopOrder } from '../mall/shop-order-changes'

interface Settlement extends SettleOrder {
  orgCode: string
  trade: keyof typeof trades
}

const blank = { settleBankSerialCode: '', settleProof: '' }
export const settlements = collection<Settlement, typeof blank>('settlement', 'settleOrderNo', blank)
settlements.listedBy(['orgCode', 'trade'])

/** So many orders are settled at once at most: a phone shows all of them on one page. */
const most = 200

/** An order whose money is to be paid out. */
interface Due {
  orgCode: string
  orderCode: string
  /** What the seller has earned by it. */
  money: number
  ready: boolean
  settle(settleOrderNo: string): unknown
  postpone(): unknown
}

const trades = {
  shop: {
    due: () =>
      dueShopOrders(ShopOrderState.received, most).map((order): Due => ({
        orgCode: order.orgCode,
        orderCode: order.shopOrderCode,
        money: sumOf(order.money, -claimedOf(order)),
        ready: !isDisputed(order),
        settle: (settleOrderNo) => settleShopOrder(order, settleOrderNo),
        postpone: () => postponeShopOrder(order),
      })),
    items: (settleOrderNo: string) =>
      shopOrders
        .filter({ settleOrderNo })
        .map((order) => itemOf(order.shopOrderCode, sumOf(order.money, -claimedOf(order)))),
  },
  quick: {
    due: () =>
      dueQuickOrders(most)
        .filter(paysOut)
        .map((order): Due => ({
          orgCode: order.orgCode,
          orderCode: order.quickOrderCode,
          money: order.money,
          ready: true,
          settle: (settleOrderNo) => settleQuickOrder(order, settleOrderNo),
          postpone: () => postponeQuickOrder(order),
        })),
    items: (settleOrderNo: string) =>
      quickOrders.filter({ settleOrderNo }).map((order) => itemOf(order.quickOrderCode, order.money)),
  },
}

function itemOf(orderCode: string, orderMoney: number): SettleOrderItem {
  const channelPayMoney = channelFee(orderMoney)
  return { orderCode, orderMoney, channelPayMoney, orderSettleMoney: sumOf(orderMoney, -channelPayMoney) }
}

/** Pays out to a seller what was received long enough ago; what is disputed waits. */
function settle(trade: keyof typeof trades, orgCode: string, orders: Due[]) {
  const bank = settleBankOf(orgCode)
  const ready = orders.filter((order) => bank && order.ready)
  for (const order of orders) if (!ready.includes(order)) order.postpone()
  if (!bank || !ready.length) return
  const settleOrderNo = newNo()
  for (const order of ready) order.settle(settleOrderNo)
  const items = ready.map(({ orderCode, money }) => itemOf(orderCode, money))
  const total = (field: 'orderMoney' | 'channelPayMoney' | 'orderSettleMoney') =>
    sumOf(...items.map((item) => item[field]))
  const settled = {
    settleOrderNo,
    stateDesc: '已结算',
    settleTime: timeText(),
    orderNum: items.length,
    settleTotalMoney: total('orderMoney'),
    channelPayTotalMoney: total('channelPayMoney'),
    settleMoney: total('orderSettleMoney'),
    ...pick(bank, 'openBankName', 'bankAccountName', 'bankAccountNo'),
    settleBankSerialCode: newNo(),
  }
  settlements.add({ ...settled, orgCode, trade, settleProof: bankSlip(settled) })
  const readers = managersOf(orgCode).map(({ userAccountNo }) => userAccountNo)
  tellChange('settlement', settleOrderNo, readers)
}

export function settleOrders() {
  for (const trade of ['shop', 'quick'] as const) {
    const due = trades[trade].due()
    eachAlone([...new Set(due.map(({ orgCode }) => orgCode))], (orgCode) =>
      settle(
        trade,
        orgCode,
        due.filter((order) => order.orgCode === orgCode),
      ),
    )
  }
}

/** A settlement as its seller reads it. */
export const settlementView = ({ orgCode: _, trade: _trade, ...settlement }: Readonly<Settlement>) =>
  settlement

/** One settlement of a seller in one of the trades, with its orders. */
export function settlementOf(seller: Pick<Settlement, 'orgCode' | 'trade'>, settleOrderNo: string) {
  const found = settlements.get(settleOrderNo)
  if (!found || !has(found, seller)) throw refuse('结算单不存在')
  return { ...settlementView(found), settleOrderItemList: trades[found.trade].items(settleOrderNo) }
}
