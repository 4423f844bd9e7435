import type { IdentityType } from './account'

/** Business cards in chats lead to the page that shows the order to the one who asks: a route with its query. */
export interface ChatCalls {
  'shop/search/getShopOrderLink': {
    ask: { shopOrderCode: string | number; myIdentyType: IdentityType }
    data: string
  }
  'quickTrade/quickOrder/getQuickOrderLink': {
    ask: { quickOrderCode: string | number; myIdentyType: IdentityType }
    data: string
  }
  'quickTrade/preselection/getQuickPreselectionLink': {
    ask: { quickPreselectionCode: string | number; myIdentyType: IdentityType }
    data: string
  }
}
