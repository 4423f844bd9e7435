import type { ChatCalls } from '@contract/chat'
import { preselectionPage, shopOrderPage } from '@rules/pages'
import type { Handlers } from '../call'
import { employees } from '../records/organisation/employee'
import { checkCall, mayCall } from '../records/organisation/role'
import { isOwnOffer, offerFor } from '../records/trade/quick/preselection'
import { quickOrderLink } from '../records/trade/quick/quick-order-view'
import { shopOrders } from '../records/trade/mall/shop-order'
import { shopOrderOf } from '../records/trade/mall/shop-order-changes'
import { noRight } from '../refuse'

export const chat: Handlers<ChatCalls> = {
  'shop/search/getShopOrderLink'({ caller: { userAccountNo }, identity, ask }) {
    const code = String(ask.shopOrderCode)
    const [staff, order] = [employees.get(identity.identyCode), shopOrders.get(code)]
    if (staff && order?.orgCode === staff.orgCode) {
      if (mayCall(staff, 'emp/shop/goods/getShopOrder')) return shopOrderPage(code, staff.orgCode)
      if (order.userAccountNo !== userAccountNo) throw noRight()
    }
    // The buyer is a person, whoever they act for.
    return shopOrderPage(shopOrderOf({ userAccountNo }, code).shopOrderCode)
  },
  'quickTrade/quickOrder/getQuickOrderLink': ({ identity, ask }) =>
    quickOrderLink(identity, String(ask.quickOrderCode)),
  'quickTrade/preselection/getQuickPreselectionLink'({ identity, ask }) {
    const code = String(ask.quickPreselectionCode)
    const sells = isOwnOffer(identity.orgCode, code)
    if (sells)
      checkCall(employees.get(identity.identyCode), 'mgr/quickTrade/preselection/getQuickPreselection')
    else offerFor(identity, code)
    return preselectionPage(code, sells, identity.orgCode)
  },
}
