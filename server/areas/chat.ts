import type { ChatCalls } from '@contract/chat'
import { preselectionPage } from '@rules/pages'
import type { Handlers } from '../call'
import { isOwnOffer, offerFor } from '../records/trade/preselection'
import { quickOrderLink } from '../records/trade/quick-order-view'
import { refuse } from '../refuse'

export const chat: Handlers<ChatCalls> = {
  /** Nobody sends orders of the mall yet. */
  'shop/search/getShopOrderLink'() {
    throw refuse('订单不存在')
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
