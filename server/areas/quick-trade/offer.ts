import type { OfferCalls } from '@contract/quick-trade/offer'
import { pick } from '@rules/pick'
import type { Call, Handlers } from '../../call'
import { typedMoney } from '../../money'
import { endsWhen } from '../../once'
import { mapPage } from '../../page'
import { noteReader } from '../../readers'
import { receiverAddressOf, receiverOf } from '../../records/account/receiver-address'
import { asEmployee, type Identity } from '../../records/identity/identity'
import { nameFor, profileOf } from '../../records/identity/profile'
import { organisations } from '../../records/organisation/organisation'
import { mayCall } from '../../records/organisation/role'
import { chatBetween } from '../../records/relation/relation'
import { peopleServedBy } from '../../records/relation/relation-books'
import { linesOf, offerCart, priceLine, wishCart } from '../../records/trade/mall/cart'
import {
  expiryRange,
  isBuyer,
  offeredTo,
  offerGoods,
  offerView,
  openOffer,
  orderFrom,
  ownOffer,
} from '../../records/trade/quick/preselection'
import {
  cartItem,
  choiceFor,
  clearQuickCart,
  dropQuickLine,
  pageQuickGoods,
  quickGoodsOf,
  setQuickLine,
  takeQuickLines,
} from '../../records/trade/quick/quick-goods'
import { quickOrders } from '../../records/trade/quick/quick-order'
import { placeQuickOrder } from '../../records/trade/quick/quick-order-changes'
import { seesPurchases } from '../../records/trade/quick/quick-order-news'
import { quickOrderLink } from '../../records/trade/quick/quick-order-view'
import { salespersonOf } from '../../records/trade/quick/quick-setting'
import { refuse } from '../../refuse'
import { checkedText } from '../../texts'

/** The cart in which an employee puts together an offer. */
const cartOf = ({ employee, ask }: Call<Parameters<typeof offeredTo>[0]>) =>
  offerCart(employee.orgEmployeeNo, offeredTo(ask))

/** The cart of somebody who buys, as the person or the employee that the page is for. */
function wishesOf(call: Call<{ buyerType: 1 | 2; orgCode: string; sellerEmpNo: string }>) {
  const { identity, caller, ask } = call
  if (identity.identyType !== ask.buyerType) throw refuse('请重新选择购买身份')
  salespersonOf(ask.orgCode, ask.sellerEmpNo)
  noteReader(caller.userAccountNo, 'quickGoods', ask.orgCode)
  return wishCart(identity.identyCode, ask.orgCode)
}

/** An offer goes to its buyer as a message: one that could not arrive is not made. */
function checkReach(seller: Identity, buyer: Identity) {
  const { canChat, hasRefuseChat } = chatBetween(seller, buyer)
  if (!canChat || hasRefuseChat) throw refuse('您与对方不能互发消息，商品预购凭证无法送达')
}

endsWhen(
  'quickTrade/quickCart/createOrderOfBuyer',
  ({ quickOrderCode }) => quickOrders.get(quickOrderCode)!.state < 0,
)

export const offers: Handlers<OfferCalls> = {
  'mgr/quickTrade/sell/quickGoods/listQuickGoods': (call) =>
    quickGoodsOf(call.employee.orgCode, call.ask.quickGoodsName, 1).map(choiceFor(cartOf(call))),
  'mgr/quickTrade/sell/quickGoods/pageQuickGoods': (call) =>
    mapPage(pageQuickGoods(call.employee.orgCode, { ...call.ask, state: 1 }), choiceFor(cartOf(call))),
  'mgr/quickTrade/quickCart/saveOrUpdateQuickCartOfSeller'(call) {
    const { quickGoodsSkuCode, cartNum } = call.ask
    setQuickLine(cartOf(call), call.employee.orgCode, quickGoodsSkuCode, cartNum)
  },
  'mgr/quickTrade/quickCart/listQuickCart'(call) {
    const { buyerType, buyerCode } = call.ask
    const buyer = profileOf(buyerType || 1, buyerCode)
    const [userLogo, employeeLogo] = buyerType === 2 ? ['', buyer.logo] : [buyer.logo, '']
    return {
      buyerInfo: { userLogo, employeeLogo, orgName: buyer.orgName },
      buyerName: nameFor(call.employee, buyer),
      cartList: linesOf(cartOf(call)).map(cartItem),
    }
  },
  'mgr/quickTrade/quickCart/setPrice'(call) {
    priceLine(cartOf(call), call.ask.quickCartId, typedMoney(call.ask.setPrice, true))
  },
  'mgr/quickTrade/quickCart/deleteQuickCart'(call) {
    dropQuickLine(cartOf(call), call.ask.quickCartId)
  },
  'mgr/quickTrade/quickCart/clearQuickCart'(call) {
    clearQuickCart(cartOf(call))
  },

  'quickTrade/preselection/getExpiryRange': () => ({ expiryRange, defulatIndex: 2 }),
  'mgr/quickTrade/preselection/saveQuickPreselection'({ employee, ask }) {
    const buyer = offeredTo(ask)
    if (buyer) checkReach(asEmployee(employee), buyer)
    const offer = offerGoods(employee, { ...ask, postageMoney: typedMoney(ask.postageMoney || '0') })
    return {
      quickPreselectionVO: offerView(offer, asEmployee(employee), true),
      quickPreselectionCode: offer.quickPreselectionCode,
      buyerImUserId: buyer ? profileOf(buyer.identyType, buyer.identyCode).imUserId : '',
    }
  },
  'mgr/quickTrade/preselection/getQuickPreselection'({ employee, ask }) {
    const offer = ownOffer(employee.orgCode, ask.quickPreselectionCode)
    // Not all who make offers may see the orders.
    const opens = mayCall(employee, 'mgr/quick-trade/order/getQuickOrder')
    return {
      ...offerView(offer, asEmployee(employee), true),
      quickOrderCode: opens ? offer.quickOrderCode : '',
    }
  },
  'mgr/quickTrade/preselection/queryFriendsCustomer': ({ employee, ask }) =>
    peopleServedBy(asEmployee(employee), ask.keyword),
  'quickTrade/preselection/getQuickPreselection'(call) {
    const { identity, caller, ask } = call
    const offer = openOffer(identity, caller.userAccountNo, ask.quickPreselectionCode)
    const buys = isBuyer(offer, identity)
    // Not every colleague of the buyer may see the orders.
    const opens = buys && offer.quickOrderCode && (!identity.orgCode || seesPurchases(call.employee))
    return {
      quickPreselection: offerView(offer, identity, false),
      isBuyer: buys,
      mayOrder: mayCall(
        identity.orgCode ? call.employee : undefined,
        'quickTrade/preselection/createQuickOrderOfBuyer',
      ),
      quickOrderLink: opens ? quickOrderLink(identity, offer.quickOrderCode) : '',
    }
  },
  'quickTrade/preselection/createQuickOrderOfBuyer'({ identity, caller, ask }) {
    const address = receiverAddressOf(caller.userAccountNo, ask.receiverAddressId)
    return { quickOrderCode: orderFrom(ask.quickPreselectionCode, identity, receiverOf(address)) }
  },
  'app/getWXShareParam': ({ origin }) => ({
    originalId: 'vemo',
    devVerion: 0,
    webUrl: origin,
    quickPreselectionPath: 'pages/preselection',
    quickPreselectionImageUrl: '/icon-192.png',
    quickOrderPath: 'pages/order',
    quickOrderImageUrl: '/icon-192.png',
  }),

  'quickTrade/quickGoods/listQuickGoods'(call) {
    const cart = wishesOf(call)
    return {
      goodsList: quickGoodsOf(call.ask.orgCode, call.ask.quickGoodsName, 1).map(choiceFor(cart)),
      cartList: linesOf(cart).map(cartItem),
    }
  },
  'quickTrade/quickGoods/pageQuickGoods'(call) {
    const cart = wishesOf(call)
    return mapPage(pageQuickGoods(call.ask.orgCode, { ...call.ask, state: 1 }), choiceFor(cart))
  },
  'quickTrade/quickCart/saveOrUpdateQuickCartOfBuyer'(call) {
    setQuickLine(wishesOf(call), call.ask.orgCode, call.ask.quickGoodsSkuCode, call.ask.cartNum)
  },
  'quickTrade/quickCart/listQuickCart': (call) => ({
    cartList: linesOf(wishesOf(call)).map(cartItem),
    orgInfo: pick(organisations.get(call.ask.orgCode)!, 'orgName', 'orgLogo'),
  }),
  'quickTrade/quickCart/deleteQuickCart'(call) {
    dropQuickLine(wishesOf(call), call.ask.quickCartId)
  },
  'quickTrade/quickCart/clearQuickCart'(call) {
    clearQuickCart(wishesOf(call))
  },
  'quickTrade/quickCart/createOrderOfBuyer'(call) {
    const { orgCode, sellerEmpNo, receiverAddressId, note, goods } = call.ask
    const { quickOrderCode } = placeQuickOrder({
      orgCode,
      sellerEmpNo: salespersonOf(orgCode, sellerEmpNo),
      buyer: call.identity,
      lines: takeQuickLines(wishesOf(call), ({ sellPrice }) => sellPrice, goods),
      receiver: receiverOf(receiverAddressOf(call.caller.userAccountNo, receiverAddressId)),
      buyerNote: checkedText(note, '留言', 200),
    })
    return { quickOrderCode }
  },
}
