import { QuickOrderState, type QuickBuyer, type QuickOrderFilter } from '@contract/quick-trade/order'
import { newestPage } from '../../../page'
import { quickOrders, stageOf, underWay } from './quick-order'

/** States that lists show together. */
const groups: Record<number, QuickOrderState[]> = {
  500: underWay,
  600: [QuickOrderState.refunded, QuickOrderState.cancelled],
  900: [QuickOrderState.received],
  1000: [QuickOrderState.received],
}
const everyState = Object.values(QuickOrderState).filter((state) => typeof state === 'number')

/** The stages that a filter lets through. For buyers 900 is paid, for sellers it is not. */
function stagesIn({ state, payState }: QuickOrderFilter, buys: boolean) {
  const states = state === '' ? everyState : (groups[state] ?? [state])
  const asked = state === 900 ? buys : state === 1000 ? !buys : payState === '' ? undefined : payState === 1
  return states.flatMap((one) =>
    (asked === undefined ? [true, false] : [asked]).map((paid) => stageOf(one, paid)),
  )
}

/** A page of what somebody has sold or bought, or of what two have with each other. */
export function pageQuickOrders(
  parties: { orgCode?: string; buyer?: string; buyerEmpNo?: string },
  filter: QuickOrderFilter,
  buys: boolean,
) {
  const all = filter.state === '' && filter.payState === ''
  const fields = all ? parties : stagesIn(filter, buys).map((stage) => ({ ...parties, stage }))
  return newestPage(quickOrders, fields, filter)
}

/** The buyer to whom a list is narrowed: a person, an organisation, or one of its employees; nobody for all. */
export function buyerIn({ buyerType, buyerCode, buyerOrgCode }: QuickBuyer) {
  if (buyerType === 2 && buyerCode) return { buyerEmpNo: buyerCode }
  const buyer = buyerType === 2 ? buyerOrgCode : buyerCode
  return buyer ? { buyer } : {}
}
