import { QuickOrderState } from '@contract/quick-trade/order'
import { schema, sql } from '../../../database'
import { command } from '../../../reach'
import { tellStaffCount } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import { stageOf, underWay, type StoredQuickOrder } from './quick-order'

function inStates(states: QuickOrderState[]) {
  const stages = states.flatMap((state) => [stageOf(state, true), stageOf(state, false)])
  return `body ->> 'stage' IN (${stages.map((stage) => `'${stage}'`)})`
}

/** What somebody has to do with: a seller not with what is sent. */
const deals = {
  orgCode: inStates([QuickOrderState.toShip, QuickOrderState.disputed]),
  buyer: inStates(underWay),
}
for (const [side, condition] of Object.entries(deals))
  schema(
    `CREATE INDEX IF NOT EXISTS quickOrderDeals_${side} ON quickOrder (body ->> '${side}') WHERE ${condition}`,
  )
// Those of older versions, where a seller's also held what is sent.
schema('DROP INDEX IF EXISTS quickOrderDealsOforgCode; DROP INDEX IF EXISTS quickOrderDealsOfbuyer')

/**
 * How many orders of a buyer have not come to an end, or for how many a seller has something to do. Badges show a thousand at
 * most. Every start of a phone asks for it, so it has an index of its own.
 */
export function countQuickDeals(side: keyof typeof deals, code: string) {
  const found = `SELECT 1 FROM quickOrder WHERE body ->> '${side}' = ? AND ${deals[side]} LIMIT 1000`
  return sql<{ count: number }>(`SELECT count(*) AS count FROM (${found})`, code)[0]!.count
}

/** Puts these numbers on the badges of both sides. */
export function tellQuickDeals({ orgCode, buyerType, buyer }: Readonly<StoredQuickOrder>) {
  tellStaffCount('orgQuickOrderDeal', countQuickDeals('orgCode', orgCode), orgCode, business.quick, 'orders')
  const num = countQuickDeals('buyer', buyer)
  if (buyerType === 2) tellStaffCount('orgPurchaseQuickOrderDeal', num, buyer, business.purchase, 'orders')
  else
    command(buyer, 'updateUserBusinessCount', {
      userBusinessCountList: [{ type: 'userQuickOrderDeal', num }],
    })
}
