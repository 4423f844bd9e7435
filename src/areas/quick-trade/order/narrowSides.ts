import { QuickOrderState } from '@contract/quick-trade/order'
import { read } from '@/shell/http'
import { person, purchaser } from './buyingSides'
import { tabsFor, tabsInChat } from './filter'
import type { OrderSide, Viewer } from './orderSides'
import { buyerIn, seller } from './sellingSide'

/** The same viewer, at what one provider has sold to them or one customer has bought. */
function ofOne(side: OrderSide, folder: string, page: OrderSide['page'] = side.page): OrderSide {
  const title = '商品交易订单'
  return {
    ...side,
    titles: { ...side.titles, orders: title, order: title },
    page,
    pages: { ...side.pages, order: `${folder}/quick-trade/order/quick-order-detail` },
    tabs: tabsFor(side.role, true),
    counter: undefined,
    ofOne: true,
    tellsPay: side.role === 'seller' ? [QuickOrderState.toShip, QuickOrderState.received] : undefined,
  }
}

export const personAtOne: Viewer = (query) =>
  ofOne(person(), '/pages/mgr/personal/service-provider/service-provider-biz', (asked) =>
    read('quick-trade/order/pagePersonalQuickOrder', { ...asked, orgCode: query.sellerOrgCode }),
  )

export const purchaserAtOne: Viewer = (query) =>
  ofOne(purchaser(query), '/pages/mgr/org/service-manage/service-provider-biz')

export const sellerToOne: Viewer = (query) =>
  ofOne(seller(query), '/pages/mgr/org/customer-manage/customer-biz', (asked) =>
    read(
      'mgr/quick-trade/order/pageSellerQuickOrder',
      { ...asked, ...buyerIn(query) },
      { orgCode: query.orgCode },
    ),
  )

/** Somebody who chooses an order for the chat on the page below. */
const inChat = (side: OrderSide, page: OrderSide['page']): OrderSide => ({
  ...side,
  titles: { ...side.titles, orders: '发送订单' },
  page,
  tabs: tabsInChat,
  counter: undefined,
  ofOne: true,
  tellsPay: [QuickOrderState.toShip, QuickOrderState.received],
  chooses: true,
  deeds: [{ label: '发送', flag: 'quickOrderCode', handTo: 'sendQuickOrderCustomMessage' }],
})

export const sellerInChat: Viewer = (query) =>
  inChat(seller(query), (asked) =>
    read(
      'quickTrade/quickOrder/pageSellerQuickOrder',
      { ...asked, ...buyerIn(query) },
      { orgCode: query.orgCode },
    ),
  )

export const buyerInChat: Viewer = (query) => {
  const { orgCode: sellerOrgCode = '', buyerOrgCode } = query
  const buyer = buyerOrgCode ? purchaser({ orgCode: buyerOrgCode }) : person()
  return inChat(buyer, (asked) =>
    read(
      'quickTrade/quickOrder/pageBuyerQuickOrder',
      { ...asked, buyerType: buyerOrgCode ? 2 : 1, sellerOrgCode },
      { orgCode: buyerOrgCode },
    ),
  )
}
