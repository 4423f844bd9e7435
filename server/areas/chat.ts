import type { ChatCalls } from '@contract/chat'
import { refuse, type Handlers } from '../call'

/** Nobody has orders here yet. */
const noOrder = () => {
  throw refuse('订单不存在')
}

export const chat: Handlers<ChatCalls> = {
  'shop/search/getShopOrderLink': noOrder,
  'quickTrade/quickOrder/getQuickOrderLink': noOrder,
  'quickTrade/preselection/getQuickPreselectionLink': noOrder,
}
