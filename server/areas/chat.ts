import type { ChatCalls } from '@contract/chat'
import { preselectionPage, shopOrderPage } from '@rules/pages'
import type { Handlers } from '../call'
import { employees } from '../records/organisation/employee'
import { mayCall } from '../records/organisation/role'
import { isOwnOffer, offerFor } from '../records/trade/quick/preselection'
import { quickOrderLink } from '../records/trade/quick/quick-order-view'
import { orderOf, shopOrders } from '../records/trade/mall/shop-order'

export const chat: Handlers<ChatCalls> = {
  'shop/search/getShopOrderLink'({ caller, identity, ask }) {
    const code = String(ask.shopOrderCode)
    const staff = employees.get(identity.identyCode)
    const sells = staff && shopOrders.get(code)?.orgCode === staff.orgCode
    if (sells && mayCall(staff, 'emp/shop/goods/getShopOrder')) return shopOrderPage(code, staff.orgCode)
    // The buyer is a person, whoever they act for.
    return shopOrderPage(orderOf({ userAccountNo: caller.userAccountNo }, code).shopOrderCode)
  },
  'quickTrade/quickOrder/getQuickOrderLink': ({ identity, ask }) =>
    quickOrderLink(identity, String(ask.quickOrderCode)),
  'quickTrade/preselection/getQuickPreselectionLink'({ identity, ask }) {
    const code = String(ask.quickPreselectionCode)
    const sells = isOwnOffer(identity.orgCode, code)
    if (!sells) offerFor(identity, code)
    return preselectionPage(code, sells, identity.orgCode)
  },
}
