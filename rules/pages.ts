import type { IdentityType } from '@contract/account'
import { withQuery } from './addresses'

interface Chat {
  /** The two identities, by their ids in chats. */
  myUserId: string | undefined
  targetUserId: string | undefined
  targetIdentyType?: IdentityType
  targetIdentyCode?: string
  /** The chat opens at this message. */
  messageId?: string
  /** The goods of a shop about which the person asks. */
  goodsCode?: string
}

export const chatPage = (chat: Chat) => withQuery('/pages/chat/chat-jia', { ...chat })

/** Where the person chooses who gets copies of messages from the chat of two. */
export const forwardPage = (forwardMyUserId: string, forwardTargetUserId: string, ids: string[]) =>
  withQuery('/pages/chat/chat-forward', {
    forwardType: 0,
    forwardMyUserId,
    forwardTargetUserId,
    messageIds: ids.join(),
  })

interface UserCard {
  /** Where it is opened from: 1 a code or number, 2 the phone book, 3 a chat or search, 4 a list of applications or staff, 5 the contacts. */
  source: 1 | 2 | 3 | 4 | 5
  targetIdentyType: IdentityType | undefined
  targetIdentyCode: string | undefined
  /** The identity that looks. */
  myIdentyType: IdentityType | undefined
  myOrgCode: string
}

/** The page of a customer: one for an organisation's managers, one for those who serve it. */
export function customerPage(
  customer: { orgCustomerId: string; customerType: 1 | 2 },
  orgCode: string,
  isManager: boolean,
) {
  const folder = isManager ? 'customer-manage' : 'emp/emp-customer'
  const page = customer.customerType === 1 ? 'personal/customer-personal-info' : 'org/customer-org-info'
  const { orgCustomerId } = customer
  return withQuery(`/pages/mgr/org/${folder}/customer-info/${page}`, { orgCustomerId, orgCode })
}

/** The page of a service provider: one for people, one for an organisation's managers, one for its other employees. */
export function providerPage(orgServiceId: string, orgCode: string, isManager: boolean) {
  if (!orgCode)
    return withQuery('/pages/mgr/personal/service-provider/service-provider-detail', { orgServiceId })
  const folder = isManager ? 'service-manage' : 'emp/emp-service'
  return withQuery(`/pages/mgr/org/${folder}/service-info/service-info`, { orgServiceId, orgCode })
}

/** The page of a service provider as the supplier of an organisation. */
export const supplierPage = (orgServiceId: string, orgCode: string) =>
  withQuery('/pages/mgr/org/supplier-manage/supplier-detail/supplier-detail', { orgServiceId, orgCode })

/** The page on which managers give a member a position, businesses and rights. */
export const memberPage = (orgEmployeeNo: string, orgCode: string) =>
  withQuery('/pages/mgr/org/org-structure/employee-manage/employee-info', { orgCode, orgEmployeeNo })

/** The card of a person or an employee. */
export const userCardPage = (card: UserCard) => withQuery('/pages/open/info/user-relation-info', { ...card })

interface ApplyNote extends Omit<UserCard, 'source'> {
  /** The source of the card that leads there. */
  applySource: string | number | undefined
}

/** The words with which an identity asks somebody to be friends. */
export const applyNotePage = (apply: ApplyNote) =>
  withQuery('/pages/contacts/new-apply/apply/apply-note', { ...apply })

interface QuickBuy {
  /** The organisation that sells, and its employee. */
  orgCode: string | undefined
  /** As whom the person buys. */
  buyerType: IdentityType
  buyerOrgCode: string
  sellerEmpNo: string
}

/** Goods of a service provider: whoever the person acts for, they buy for themselves. */
export const providerBuyPage = (orgCode: string, sellerEmpNo: string) =>
  quickBuyPage({ orgCode, buyerType: 1, buyerOrgCode: '', sellerEmpNo })

/** Goods to be bought without a shop. */
export const quickBuyPage = (buy: QuickBuy) =>
  withQuery('/pages/mgr/quick-trade/buy/quick-goods-buy', { ...buy })

const quickOrderPages = {
  seller: '/pages/mgr/quick-trade/order/quick-order-detail',
  purchaser: '/pages/mgr/purchase/quick-purchase/quick-order-org-purchase-detail',
  person: '/pages/mgr/personal/quick-trade/quick-order-personal-detail',
}

/** A quick order, as one of its sides sees it. */
export const quickOrderPage = (quickOrderCode: string, side: keyof typeof quickOrderPages, orgCode: string) =>
  withQuery(quickOrderPages[side], { quickOrderCode, ...(orgCode && { orgCode }) })

/** Where quick orders are paid, several by codes with commas between; the purchaser pays for an organisation. */
export const quickPayPage = (quickOrderCodes: string, comeType: string | undefined, orgCode: string) =>
  withQuery(
    orgCode
      ? '/pages/mgr/purchase/quick-purchase/pay/quick-order-org-purchase-pay'
      : '/pages/mgr/personal/quick-trade/pay/quick-order-pay',
    { quickOrderCodes, comeType, ...(orgCode && { orgCode }) },
  )

/** An offer, for the organisation that has made it or for who may order. */
export const preselectionPage = (quickPreselectionCode: string, sells: boolean, orgCode: string) =>
  withQuery(`/pages/mgr/quick-trade/${sells ? 'sell' : 'buy'}/quick-preselection-detail`, {
    orgCode,
    quickPreselectionCode,
  })

/** Goods of a shop, for all who may buy them. */
export const goodsPage = (goodsCode: string | number) =>
  withQuery('/pages/open/shop/goods/goods-show', { goodsCode })

/** Goods that somebody is supplied with, and all that a supplier has for them; `myOrgCode` is empty for the person. */
export const supplyGoodsPage = (supplyGoodsCode: string, myOrgCode: string) =>
  withQuery('/pages/open/supply/goods/supply_goods_detail', { orgCode: myOrgCode, supplyGoodsCode })
export const supplyPage = (orgCode: string, myOrgCode: string) =>
  withQuery('/pages/open/supply/supply_index', { myOrgCode, orgCode })

/** A shop, as everybody sees it. */
export const shopPage = (shopCode: string) => withQuery('/pages/open/shop/shop-index', { shopCode })

/** An order of a shop, as its buyer sees it, or in a chat the staff of the organisation that sold. */
export const shopOrderPage = (shopOrderCode: string, sellerCode = '') =>
  withQuery(
    sellerCode
      ? '/pages/chat/application/org/shop/shop-order-detail'
      : '/pages/mgr/personal/shoporder/shop-order-personal-detail',
    { shopOrderCode, ...(sellerCode && { orgCode: sellerCode }) },
  )

/** The same for the staff who deal with it. */
export const soldOrderPage = (shopOrderCode: string, orgCode: string) =>
  withQuery('/pages/mgr/shop/order/shop-order-detail', { shopOrderCode, orgCode })

/** What a buyer asks back of an order of a shop, for the buyer or for the staff of the organisation that sold. */
export const shopRequestPage = (afterSalesShopCode: string, sellerCode = '') =>
  withQuery(
    sellerCode
      ? '/pages/mgr/shop/order/after-sales/shop-order-after-sales-detail'
      : '/pages/mgr/personal/shoporder/after-sales/shop-order-after-sales-personal-apply-detail',
    { afterSalesShopCode, ...(sellerCode && { orgCode: sellerCode }) },
  )

/** Where a payment is made that the server has signed. */
export const paymentPage = '/pages/components/payment'
