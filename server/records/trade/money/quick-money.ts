import type { PageAsk } from '@contract/calls'
import { schema, sql } from '../../../database'
import { pageOf } from '../../../page'
import { countOf, ledger, sumIndex, sumOfField, type Sum } from './ledger'
import { quickOrders } from '../quick/quick-order'
import { settlements } from './settlement'

/**
 * Cancelled and refunded orders don't count: money that was paid for them has gone back. Of a transfer the two see to that
 * themselves, and nobody tells the platform when.
 */
const holds = "body ->> 'state' >= 0"
/** Nobody owes anything before the price is named. */
const unpaid = `${holds} AND body -> 'payOrderRecord' IS NULL AND NOT body ->> 'open'`
const orders = { kind: 'quickOrder', records: quickOrders, field: 'money', time: '$.payOrderRecord.payTime' }

/** What buyers have paid, through the platform or by a transfer. */
export const spent = ledger('quickOrderSpent', {
  ...orders,
  owner: 'buyer',
  condition: `${holds} AND body -> 'payOrderRecord' IS NOT NULL`,
})

/** What the platform has of it for sellers, and has not settled yet. */
export const held = ledger('quickOrderHeld', {
  ...orders,
  owner: 'orgCode',
  condition: `${holds} AND body ->> '$.payOrderRecord.payType' = 1 AND body ->> 'settleOrderNo' = ''`,
})

/** What sellers have been paid out of that. */
export const settled = ledger('settlementQuick', {
  kind: 'settlement',
  records: settlements,
  owner: 'orgCode',
  field: 'settleMoney',
  time: 'settleTime',
  condition: "body ->> 'trade' = 'quick'",
})

/** Who looks at what is owed: the seller who gets it, or the buyer. */
type Side = 'orgCode' | 'buyer'
const own = { orgCode: "body ->> 'orgCode'", buyer: "body ->> 'buyer'" }
const others = { orgCode: own.buyer, buyer: own.orgCode }
for (const side of ['orgCode', 'buyer'] as const) {
  sumIndex(`quickOrderUnpaid_${side}`, 'quickOrder', [own[side], others[side]], 'money', unpaid)
  // Those of older versions, which knew by other signs what has no price yet.
  schema(`DROP INDEX IF EXISTS quickOrderOwed_${side}; DROP INDEX IF EXISTS quickOrderDebts_${side}`)
}

const sum = sumOfField('money')
const owedBy = (side: Side) => `WHERE ${unpaid} AND ${own[side]} = ?`
const table = 'FROM quickOrder'

/** All that a seller still gets, or that a buyer has to pay. */
export const owedSum = (side: Side, code: string) =>
  sql<Sum>(`SELECT ${sum} ${table} ${owedBy(side)}`, code)[0]!

/** The same for each of those on the other side, with the newest order; who has ordered last is first. */
export function owedByEach(side: Side, code: string, ask: PageAsk) {
  const each = `${table} ${owedBy(side)} GROUP BY ${others[side]}`
  return pageOf(
    ask,
    (most) => countOf(each, most, code),
    (limit, skip) =>
      sql<Sum & { newest: number }>(
        `SELECT ${sum}, max(seq) AS newest ${each} ORDER BY newest DESC LIMIT ? OFFSET ?`,
        code,
        limit,
        skip,
      ).map(({ newest, ...owed }) => ({ ...owed, order: quickOrders.select('WHERE seq = ?', newest)[0]! })),
  )
}

/** What one buyer owes to one seller, and the orders for it, the newest first. */
export function owedBetween(orgCode: string, buyer: string, ask: PageAsk) {
  const between = `${owedBy('orgCode')} AND ${own.buyer} = ?`
  const { num, money } = sql<Sum>(`SELECT ${sum} ${table} ${between}`, orgCode, buyer)[0]!
  const page = pageOf(
    ask,
    () => num,
    (limit, skip) => {
      const newest = `SELECT seq ${table} ${between} ORDER BY seq DESC LIMIT ? OFFSET ?`
      return quickOrders.select(`WHERE seq IN (${newest}) ORDER BY seq DESC`, orgCode, buyer, limit, skip)
    },
  )
  return { ...page, orderCnt: num, totalPayMoney: money }
}
