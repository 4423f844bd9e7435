import type {
  Below,
  QuickBuyer,
  QuickBuyerCalls,
  QuickOrderFilter,
  QuickTradeCalls,
} from '@contract/quick-trade'
import type { PageAsk, Seen } from '@contract/calls'
import { withQuery } from '@rules/addresses'
import { idsIn } from '@rules/lists'
import { pick } from '@rules/pick'
import { $validate } from '@rules/validate'
import type { Call, Handlers, UploadedFile } from '../call'
import { keepPicture } from '../files'
import { typedMoney } from '../money'
import { newestPage } from '../page'
import { accounts, customerServiceNo } from '../records/account/account'
import { receiverAddressOf, receiverOf } from '../records/account/receiver-address'
import { checkedAddress, placed } from '../records/common/address'
import { findMarket, professionName, professionNames } from '../records/common/profession'
import { customerCodeOf } from '../records/contacts/customer'
import { asEmployee, identityOf, personal, type Identity } from '../records/identity/identity'
import { nameFor, profileOf } from '../records/identity/profile'
import { memberOf, membersOf, type Employee } from '../records/organisation/employee'
import { banksOf, receivingAccountOf } from '../records/organisation/org-bank'
import { addBusiness } from '../records/organisation/org-business'
import { business, changeOrganisation, organisations } from '../records/organisation/organisation'
import { mayCall } from '../records/organisation/role'
import { chatBetween } from '../records/relation/relation'
import { peopleServedBy } from '../records/relation/relation-books'
import {
  afterSales,
  agree,
  applyForQuickOrder,
  decline,
  reasonsFor,
  requestOf,
  withdraw,
} from '../records/trade/after-sales'
import { linesOf, offerCart, priceLine, wishCart } from '../records/trade/cart'
import { shippedBy } from '../records/trade/logistics'
import { stepsOf } from '../records/trade/order-log'
import { payInfoOf, payResult, quickPayChannels, startPayment } from '../records/trade/payment'
import {
  expiryRange,
  isBuyer,
  offerGoods,
  offerView,
  openOffer,
  orderFrom,
  ownOffer,
} from '../records/trade/preselection'
import {
  cartItem,
  choiceFor,
  clearQuickCart,
  dropQuickLine,
  quickGoodsDetail,
  quickGoodsOf,
  saveQuickGoods,
  setQuickLine,
  setQuickState,
  takeQuickLines,
} from '../records/trade/quick-goods'
import {
  buyerIn,
  cancelQuickOrder,
  changeQuickPostage,
  changeQuickPrice,
  changeReceiver,
  changeReceivingAccount,
  changeSellerNote,
  dealOf,
  pageQuickOrders,
  payEarly,
  placeQuickOrder,
  quickOrderOf,
  receiveQuickOrder,
  reportTransfer,
  seesPurchases,
  shipQuickOrder,
  termsOf,
  whyNotPaid,
  type StoredQuickOrder,
} from '../records/trade/quick-order'
import {
  quickBuyerView,
  quickOrderLink,
  quickRequestView,
  quickSellerView,
  serviceStaffOf,
} from '../records/trade/quick-order-view'
import {
  changeQuickSetting,
  quickContactOf,
  quickSettingOf,
  salespersonOf,
} from '../records/trade/quick-setting'
import { refuse } from '../refuse'
import { checkSeen, signOf } from '../seen'
import { checkedText } from '../texts'

/** What somebody has bought, from everybody or from one seller. */
function buyerPage(reader: Identity, ask: QuickOrderFilter, orgCode = '') {
  const parties = { buyer: customerCodeOf(reader), ...(orgCode && { orgCode }) }
  const page = pageQuickOrders(parties, ask, true)
  return { ...page, records: page.records.map((order) => quickBuyerView(order, reader)) }
}

/** What a seller has sold, to everybody or to one buyer. */
function sellerPage(employee: Readonly<Employee>, ask: QuickOrderFilter & QuickBuyer) {
  const buyer = buyerIn(ask)
  const page = pageQuickOrders({ orgCode: employee.orgCode, ...(buyer && { buyer }) }, ask, false)
  return { ...page, records: page.records.map((order) => quickSellerView(order, employee)) }
}

/** In chats 0 stands for all that is under way. */
const inChat = <Ask extends QuickOrderFilter>(ask: Ask) => ({
  ...ask,
  state: ask.state === 0 ? 500 : ask.state,
})

function requestPage(
  party: { buyer: string } | { orgCode: string },
  reader: Identity,
  ask: PageAsk & { state: number | '' },
) {
  const filter = ask.state === '' ? {} : { state: ask.state as 0 }
  const page = newestPage(afterSales, { ...party, trade: 'quick', ...filter }, ask)
  return { ...page, records: page.records.map((request) => quickRequestView(request, reader)) }
}

/** A new receiver that somebody has typed. */
function typedReceiver(form: { receiver: string; phone: string; areaId: string; receiveAddr: string }) {
  const { receiver: linkerName, phone: mobilePhone, areaId, receiveAddr: address } = form
  const checked = placed(checkedAddress({ linkerName, mobilePhone, areaId, address }))
  return receiverOf({ ...checked, truename: checked.linkerName })
}

/** The photo that goes with a note; none leaves the one from before. */
const proofIn = <Field extends string>(files: readonly UploadedFile[], field: string, name: Field) =>
  (files.some((file) => file.field === field) ? { [name]: keepPicture(files, field) } : {}) as {
    [name in Field]?: string
  }

/** An order that may be paid by a transfer: said before the money is on its way. One that was told of can be corrected. */
function transferFor(order: Readonly<StoredQuickOrder>) {
  if (!order.payOrderRecord && !quickSettingOf(order.orgCode).allowOrgPay) throw refuse('商家未开通线下支付')
  return order
}

/** An order with which somebody has done something outside the app: by what it said then. */
function asSeen(order: Readonly<StoredQuickOrder>, seen: Seen) {
  checkSeen(termsOf(order), seen)
  return order
}

/** The calls of those who buy, whom `buyerOf` tells from the call. */
const buyerCalls = (buyerOf: (call: Call<unknown>) => Identity): Handlers<QuickBuyerCalls> => {
  const partyOf = (call: Call<unknown>) => ({ buyer: customerCodeOf(buyerOf(call)) })
  const orderIn = (call: Call<{ quickOrderCode: string }>) =>
    quickOrderOf(partyOf(call), call.ask.quickOrderCode)
  return {
    'order/getQuickOrderLog': (call) => stepsOf(orderIn(call).quickOrderCode),
    'order/updateAddress'(call) {
      changeReceiver(orderIn(call), typedReceiver(call.ask), '买家')
    },
    'order/cancleQuickOrder'(call) {
      cancelQuickOrder(orderIn(call), '买家')
    },
    'order/tradeSucessQuickOrder'(call) {
      receiveQuickOrder(orderIn(call))
    },
    'order/advancePay'(call) {
      payEarly(orderIn(call))
    },

    'order-pay/getQuickOrderPayInfo'(call) {
      const codes = idsIn(call.ask.quickOrderCodes)
      const orders = codes.map((code) => quickOrderOf(partyOf(call), code))
      const info = payInfoOf(partyOf(call).buyer, codes, orders)
      const signed = signOf(orders.map(dealOf))
      return { ...info, over: whyNotPaid(orders), quickOrderCodes: codes.join(), ...signed }
    },
    'order-pay/getQuickOrderPaySign'(call) {
      const codes = idsIn(call.ask.quickOrderCodes)
      const orders = codes.map((code) => quickOrderOf(partyOf(call), code))
      checkSeen(orders.map(dealOf), call.ask)
      return startPayment('quickOrder', buyerOf(call), codes, call.ask.payChannelId)
    },
    'order-pay/checkPayResult': (call) => payResult(partyOf(call).buyer, call.ask),
    'order/pay/getQuickOrderPayInfo': (call) => quickBuyerView(transferFor(orderIn(call)), buyerOf(call)),
    'order/pay/getOrgReceivingBankInfo': (call) =>
      quickBuyerView(orderIn(call), buyerOf(call)).orgReceiveAccount,
    'order/pay/uploadPayToOrgOfflinePayInfo'(call) {
      const order = asSeen(transferFor(orderIn(call)), call.ask)
      const buyerPayNote = checkedText(call.ask.buyerPayNote, '付款备注', 200)
      const proof = proofIn(call.files, 'buyerPayProofImg', 'buyerPayProof')
      reportTransfer(order, { buyerPayNote, ...proof }, '买家已转账付款')
    },

    'after-sales/pageAfterSalesQuick': (call) => requestPage(partyOf(call), buyerOf(call), call.ask),
    'after-sales/getAfterSalesQuick': (call) => {
      const { afterSalesQuickCode = '', quickOrderCode } = call.ask
      return quickRequestView(
        requestOf({ trade: 'quick', ...partyOf(call) }, afterSalesQuickCode, quickOrderCode),
        buyerOf(call),
      )
    },
    'after-sales/getAfterSalesReason': () => reasonsFor(false),
    'after-sales/applyQuickOrderAfterSales'(call) {
      applyForQuickOrder(partyOf(call).buyer, call.ask)
    },
    'after-sales/cancleAfterSalesQuick'(call) {
      withdraw({ trade: 'quick', ...partyOf(call) }, call.ask.afterSalesQuickCode)
    },
  }
}

const below = <Start extends string, Table>(start: Start, handlers: Table) =>
  Object.fromEntries(
    Object.entries(handlers as object).map(([path, handler]) => [`${start}${path}`, handler]),
  ) as Below<Start, Table>

/** The cart in which an employee puts together an offer. */
const cartOf = ({ employee, ask }: Call<{ createType: 2 | 3; buyerCode: string }>) =>
  offerCart(employee.orgEmployeeNo, ask.createType, ask.buyerCode)

/** The cart of somebody who buys, as the person or the employee that the page is for. */
function wishesOf({ identity, ask }: Call<{ buyerType: 1 | 2; orgCode: string; sellerEmpNo: string }>) {
  if (identity.identyType !== ask.buyerType) throw refuse('请重新选择购买身份')
  salespersonOf(ask.orgCode, ask.sellerEmpNo)
  return wishCart(identity.identyCode, ask.orgCode, ask.sellerEmpNo)
}

/** An offer goes to its buyer as a message: one that could not arrive is not made. */
function checkReach(seller: Identity, buyer: Identity) {
  const { canChat, hasRefuseChat } = chatBetween(seller, buyer)
  if (!canChat || hasRefuseChat) throw refuse('您与对方不能互发消息，商品预购凭证无法送达')
}

const staffRow = (employee: Readonly<Employee>) =>
  pick(employee, 'orgEmployeeNo', 'employeeName', 'employeeLogo', 'mainManager', 'subManager')

export const quickTrade: Handlers<QuickTradeCalls> = {
  ...below(
    'quick-trade/',
    buyerCalls(({ caller }) => personal(caller)),
  ),
  ...below(
    'mgr/purchase/quick-trade/',
    buyerCalls(({ employee }) => asEmployee(employee)),
  ),

  'quick-trade/order/pagePersonalQuickOrder': ({ caller, ask }) =>
    buyerPage(personal(caller), ask, ask.orgCode),
  'quick-trade/order/getPersonalQuickOrder': ({ caller, ask }) =>
    quickBuyerView(quickOrderOf({ buyer: caller.userAccountNo }, ask.quickOrderCode), personal(caller)),
  'mgr/purchase/quick-trade/order/pagePurchaseQuickOrder': ({ employee, ask }) =>
    buyerPage(asEmployee(employee), ask, ask.sellerOrgCode),
  'mgr/purchase/quick-trade/order/getPurchaseQuickOrder': ({ employee, ask }) =>
    quickBuyerView(quickOrderOf({ buyer: employee.orgCode }, ask.quickOrderCode), asEmployee(employee)),
  'pay-channel/getQuickOrderPayChannel': () => quickPayChannels,
  'customer-service/getQuickOrderCustomerServiceList': ({ caller, ask }) =>
    serviceStaffOf(caller, ask.quickOrderCode),

  'mgr/quick-trade/order/pageQuickOrder': ({ employee, ask }) => sellerPage(employee, ask),
  'mgr/quick-trade/order/pageSellerQuickOrder': ({ employee, ask }) => sellerPage(employee, ask),
  'mgr/quick-trade/order/getQuickOrder': ({ employee, ask }) =>
    quickSellerView(quickOrderOf({ orgCode: employee.orgCode }, ask.quickOrderCode), employee),
  'mgr/quick-trade/order/getQuickOrderLog': ({ employee: { orgCode }, ask }) =>
    stepsOf(quickOrderOf({ orgCode }, ask.quickOrderCode).quickOrderCode),
  'mgr/quick-trade/order/updateAddress'({ employee: { orgCode }, ask }) {
    changeReceiver(quickOrderOf({ orgCode }, ask.quickOrderCode), typedReceiver(ask), '卖家')
  },
  'mgr/quick-trade/order/cancleQuickOrder'({ employee: { orgCode }, ask }) {
    cancelQuickOrder(quickOrderOf({ orgCode }, ask.quickOrderCode), '卖家')
  },
  'mgr/quick-trade/order/updateQuickOrderGoodsPrice'({ employee: { orgCode }, ask }) {
    const sellPrice = typedMoney(ask.sellPrice, true)
    if (!$validate.checkNumber(ask.goodsAmount) || ask.goodsAmount.length > 6)
      throw refuse('数量必须为大于0的整数')
    const order = quickOrderOf({ orgCode }, ask.quickOrderCode)
    changeQuickPrice(order, ask.quickGoodsSkuCode, { sellPrice, goodsAmount: Number(ask.goodsAmount) })
  },
  'mgr/quick-trade/order/updateQuickOrderPostage'({ employee: { orgCode }, ask }) {
    changeQuickPostage(quickOrderOf({ orgCode }, ask.quickOrderCode), typedMoney(ask.postageMoney || '0'))
  },
  'mgr/quick-trade/order/updateSellerNote'({ employee: { orgCode }, ask }) {
    const note = checkedText(ask.sellerNote, '备注', 200)
    changeSellerNote(quickOrderOf({ orgCode }, ask.quickOrderCode), note)
  },
  'mgr/quick-trade/order/updateReceiveAccount'({ employee: { orgCode }, ask }) {
    const bank = banksOf(orgCode).find(({ orgBankId }) => orgBankId === ask.orgBankId)
    if (!bank) throw refuse('收款账号不存在')
    changeReceivingAccount(quickOrderOf({ orgCode }, ask.quickOrderCode), bank.orgBankAccountInfo)
  },
  'mgr/quick-trade/order/sendQuickOrderGoods'({ employee: { orgCode }, ask, files }) {
    shipQuickOrder(asSeen(quickOrderOf({ orgCode }, ask.quickOrderCode), ask), shippedBy(ask, files))
  },
  'mgr/quick-trade/order/uploadOfflienPayInfo'({ employee: { orgCode }, ask, files }) {
    const payNote = checkedText(ask.sellerPayNote, '收款备注', 200)
    const proof = proofIn(files, 'sellerPayProofImg', 'payProof')
    const order = asSeen(quickOrderOf({ orgCode }, ask.quickOrderCode), ask)
    reportTransfer(order, { payNote, ...proof }, '卖家确认收款')
  },

  'mgr/quick-trade/after-sales/pageAfterSalesQuick': ({ employee, ask }) =>
    requestPage({ orgCode: employee.orgCode }, asEmployee(employee), ask),
  'mgr/quick-trade/after-sales/getAfterSalesQuick'({ employee, ask }) {
    const { afterSalesQuickCode = '', quickOrderCode } = ask
    const party = { trade: 'quick', orgCode: employee.orgCode } as const
    return quickRequestView(requestOf(party, afterSalesQuickCode, quickOrderCode), asEmployee(employee))
  },
  'mgr/quick-trade/after-sales/agreeAfterSalesQuick'({ employee: { orgCode }, ask }) {
    agree({ trade: 'quick', orgCode }, ask.afterSalesQuickCode)
  },
  'mgr/quick-trade/after-sales/refuseAfterSalesQuick'({ employee: { orgCode }, ask }) {
    decline({ trade: 'quick', orgCode }, ask.afterSalesQuickCode, ask.refuseReason)
  },

  'quickTrade/quickOrder/pageSellerQuickOrder': ({ employee, ask }) => sellerPage(employee, inChat(ask)),
  'quickTrade/quickOrder/pageBuyerQuickOrder': ({ identity, ask }) =>
    buyerPage(identity, inChat(ask), ask.sellerOrgCode),

  'mgr/quickTrade/sell/quickGoods/listQuickGoods': (call) =>
    choiceFor(cartOf(call), call.employee.orgCode, call.ask.quickGoodsName),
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
    const { createType, buyerType, buyerCode } = ask
    const buyer = createType === 2 ? identityOf(buyerType || 1, buyerCode) : undefined
    if (buyer) checkReach(asEmployee(employee), buyer)
    const offer = offerGoods(employee, { ...ask, postageMoney: typedMoney(ask.postageMoney || '0') })
    return {
      quickPreselectionVO: offerView(offer, asEmployee(employee), true),
      quickPreselectionCode: offer.quickPreselectionCode,
      buyerImUserId: buyer ? profileOf(buyer.identyType, buyer.identyCode).imUserId : '',
    }
  },
  'mgr/quickTrade/preselection/getQuickPreselection': ({ employee, ask }) =>
    offerView(ownOffer(employee.orgCode, ask.quickPreselectionCode), asEmployee(employee), true),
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
      goodsList: choiceFor(cart, call.ask.orgCode, call.ask.quickGoodsName),
      cartList: linesOf(cart).map(cartItem),
    }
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
    const { orgCode, sellerEmpNo, receiverAddressId, note } = call.ask
    const { quickOrderCode } = placeQuickOrder({
      orgCode,
      sellerEmpNo: salespersonOf(orgCode, sellerEmpNo),
      buyer: call.identity,
      lines: takeQuickLines(wishesOf(call), ({ sellPrice }) => sellPrice),
      receiver: receiverOf(receiverAddressOf(call.caller.userAccountNo, receiverAddressId)),
      buyerNote: checkedText(note, '留言', 200),
    })
    return { quickOrderCode }
  },

  'mgr/quickTrade/quickGoods/listQuickGoods': ({ employee, ask }) =>
    quickGoodsOf(employee.orgCode, ask.quickGoodsName, ask.state),
  'mgr/quickTrade/quickGoods/getQuickGoodsDetail': ({ employee, ask }) =>
    quickGoodsDetail(employee.orgCode, ask.quickGoodsCode),
  'mgr/quickTrade/quickGoods/saveQuickGoods'({ employee, ask }) {
    saveQuickGoods(employee.orgCode, ask)
  },
  'mgr/quickTrade/quickGoods/updateQuickGoods'({ employee, ask }) {
    saveQuickGoods(employee.orgCode, ask)
  },
  'mgr/quickTrade/quickGoods/updateQuickGoodsState'({ employee, ask }) {
    setQuickState(employee.orgCode, ask.quickGoodsCode, ask.state)
  },

  'mgr/quickTrade/quick-trade-apply/applyQuickTrade'({ employee: { orgCode }, ask }) {
    const professionId = ask.professionIds.at(-1) ?? ''
    if (!professionNames(professionId)) throw refuse('请选择行业')
    addBusiness(orgCode, business.quick)
    changeQuickSetting(orgCode, { professionId })
    changeOrganisation(orgCode, { showQuickPlan: 1 })
    return { linkUrl: withQuery('/pages/mgr/quick-trade/open-quick/open-step02', { orgCode }) }
  },
  'mgr/quickTrade/quick-trade/getQuickTrade'({ employee: { orgCode } }) {
    const { cityAreaId, mergerName, marketName } = organisations.get(orgCode)!
    const { professionId } = quickSettingOf(orgCode)
    return {
      quickTrade: {
        professionId,
        professionName: professionName(professionId),
        areaId: cityAreaId,
        marketName,
        mergerName: mergerName.replaceAll('-', ','),
      },
      customerServiceIm: accounts.get(customerServiceNo)?.imUserId ?? '',
    }
  },
  'mgr/quickTrade/quick-trade/joinPlan'({ employee: { orgCode }, ask }) {
    const market = findMarket(ask.marketId)
    if (market?.cityAreaId !== organisations.get(orgCode)!.cityAreaId) throw refuse('请选择市场')
    changeOrganisation(orgCode, { quickPopularizePlan: 1, ...pick(market, 'marketId', 'marketName') })
  },
  'mgr/quickTrade/quick-trade/getQuickCustomerService': ({ employee }) =>
    staffRow(quickContactOf(employee.orgCode)),
  'mgr/quickTrade/quick-trade/getQuickEmployeeList': ({ employee: { orgCode } }) => ({
    list: membersOf(orgCode)
      .filter(({ state }) => state === 1)
      .map(staffRow),
    customerServiceEmp: staffRow(quickContactOf(orgCode)),
  }),
  'mgr/quickTrade/quick-trade/setQuickCustomerService'({ employee: { orgCode }, ask }) {
    const { orgEmployeeNo, state } = memberOf(orgCode, ask.orgEmployeeNo)
    if (state !== 1) throw refuse('该员工已停用')
    changeQuickSetting(orgCode, { serviceEmpNo: orgEmployeeNo })
  },

  'mgr/org/org-biz-pay-set/getQuickPaySet': ({ employee: { orgCode } }) => ({
    ...pick(quickSettingOf(orgCode), 'allowOnlinePay', 'allowOrgPay'),
    desc: '<p>在线支付：货款由平台代收，买家收货后结算给商家。</p><p>线下支付：买家直接转账到商家的收款账户。</p>',
  }),
  'mgr/org/org-biz-pay-set/getOrgReceivingBankInfo': ({ employee }) => receivingAccountOf(employee.orgCode),
  'mgr/org/org-biz-pay-set/setOrgQuickOnlinePaySet'({ employee, ask }) {
    changeQuickSetting(employee.orgCode, ask)
  },
  'mgr/org/org-biz-pay-set/setOrgQuickOrgPaySet'({ employee, ask }) {
    changeQuickSetting(employee.orgCode, ask)
  },
}
