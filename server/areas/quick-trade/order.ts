import type { AsSeen } from '@contract/calls'
import { payChannel } from '@contract/pay'
import {
  QuickOrderState,
  type Below,
  type QuickOrder,
  type QuickBuyer,
  type QuickBuyerCalls,
  type QuickOrderCalls,
  type QuickOrderFilter,
} from '@contract/quick-trade/order'
import { idsIn } from '@rules/lists'
import { $validate } from '@rules/validate'
import type { Call, Handlers, UploadedFile } from '../../call'
import { keepPicture } from '../../files'
import { typedMoney } from '../../money'
import { mapPage } from '../../page'
import { receiverOf } from '../../records/account/receiver-address'
import { checkedAddress, placed } from '../../records/common/address'
import { customerCodeOf } from '../../records/contacts/customer'
import { asEmployee, personal, type Identity } from '../../records/identity/identity'
import type { Employee } from '../../records/organisation/employee'
import { banksOf } from '../../records/organisation/org-bank'
import { pageRequests, reasonsFor, requestOf } from '../../records/trade/after-sales'
import { agree, applyForQuickOrder, decline, withdraw } from '../../records/trade/after-sales-changes'
import { shippedBy } from '../../records/trade/mall/logistics'
import { stepsOf } from '../../records/trade/order-log'
import { payInfoOf } from '../../records/trade/money/payment'
import { payResult, startPayment } from '../../records/trade/money/payment-changes'
import { quickPayChannels } from '../../records/trade/money/pay-channel'
import {
  allowed,
  dealOf,
  isClaimed,
  termsOf,
  transferTermsOf,
  waysToPay,
  whyNotPaid,
  type StoredQuickOrder,
} from '../../records/trade/quick/quick-order'
import {
  cancelQuickOrder,
  changeQuickPostage,
  changeQuickPrice,
  changeReceiver,
  changeReceivingAccount,
  changeSellerNote,
  payEarly,
  quickOrderOf,
  receiveQuickOrder,
  reportTransfer,
  shipQuickOrder,
} from '../../records/trade/quick/quick-order-changes'
import { buyerIn, pageQuickOrders } from '../../records/trade/quick/quick-order-list'
import {
  quickBuyerView,
  quickRequestView,
  quickSellerView,
  quickStaffOf,
} from '../../records/trade/quick/quick-order-view'
import { refuse } from '../../refuse'
import { checkSeen, signOf } from '../../seen'
import { checkedText } from '../../texts'

/** What somebody has bought, from everybody or from one seller. */
function buyerPage(reader: Identity, ask: QuickOrderFilter, orgCode = '') {
  const parties = { buyer: customerCodeOf(reader), ...(orgCode && { orgCode }) }
  return mapPage(pageQuickOrders(parties, ask, true), (order) => quickBuyerView(order, reader))
}

/** What a seller has sold, to everybody or to one buyer. */
function sellerPage(employee: Readonly<Employee>, ask: QuickOrderFilter & QuickBuyer) {
  const parties = { orgCode: employee.orgCode, ...buyerIn(ask) }
  return mapPage(pageQuickOrders(parties, ask, false), (order) => quickSellerView(order, employee))
}

/** In chats 0 stands for all that is under way. */
const inChat = <Ask extends QuickOrderFilter>(ask: Ask) => ({
  ...ask,
  state: ask.state === 0 ? 500 : ask.state,
})

/** A new receiver that somebody has typed. */
function typedReceiver(form: { receiver: string; phone: string; areaId: string; receiveAddr: string }) {
  const { receiver: linkerName, phone: mobilePhone, areaId, receiveAddr: address } = form
  const checked = placed(checkedAddress({ linkerName, mobilePhone, areaId, address }))
  return receiverOf({ ...checked, truename: checked.linkerName })
}

/** The photo that goes with a note, in place of the one before; without a new one, that stays. */
const proofIn = (files: readonly UploadedFile[], field: string, before = '') =>
  files.some((file) => file.field === field) ? keepPicture(files, field, before) : before

/** An order as somebody has found it: by what it said then. */
function asSeen(order: Readonly<StoredQuickOrder>, seen: AsSeen) {
  checkSeen(termsOf(order), seen)
  return order
}

/** The same by what was told of its money: the buyer may just have transferred it, or a colleague have confirmed that. */
function asTold(order: Readonly<StoredQuickOrder>, { toldSeen: seen }: Pick<QuickOrder, 'toldSeen'>) {
  checkSeen(order.payOrderRecord ?? {}, { seen })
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
      const order = orderIn(call)
      checkSeen(transferTermsOf(order), call.ask)
      changeReceiver(order, typedReceiver(call.ask), 'buyer')
    },
    'order/cancleQuickOrder'(call) {
      cancelQuickOrder(orderIn(call), 'buyer')
    },
    'order/tradeSucessQuickOrder'(call) {
      receiveQuickOrder(orderIn(call))
    },
    'order/advancePay'(call) {
      payEarly(orderIn(call))
    },

    'order-pay/getQuickOrderPayInfo'(call) {
      const asked = idsIn(call.ask.quickOrderCodes).map((code) => quickOrderOf(partyOf(call), code))
      // A colleague may have cancelled one of them, or paid it.
      const payable = asked.filter((order) => allowed(order).pay)
      const orders = payable.length ? payable : asked
      const codes = orders.map(({ quickOrderCode }) => quickOrderCode)
      const info = payInfoOf(partyOf(call).buyer, codes, orders)
      const ways = waysToPay(orders)
      return {
        ...info,
        ...signOf(orders.map(dealOf)),
        quickOrderCodes: codes.join(),
        over: whyNotPaid(orders),
        open: orders.some(({ open }) => open),
        payChannelIds: quickPayChannels
          .map(({ payChannelId }) => payChannelId)
          .filter((id) => (id === payChannel.seller ? ways.transfer : ways.online)),
      }
    },
    'order-pay/getQuickOrderPaySign'(call) {
      const codes = idsIn(call.ask.quickOrderCodes)
      const orders = codes.map((code) => quickOrderOf(partyOf(call), code))
      checkSeen(orders.map(dealOf), call.ask)
      return startPayment('quickOrder', buyerOf(call), codes, call.ask.payChannelId)
    },
    'order-pay/checkPayResult': (call) => payResult(partyOf(call).buyer, call.ask),
    'order/pay/getQuickOrderPayInfo': (call) => quickBuyerView(orderIn(call), buyerOf(call)),
    'order/pay/getOrgReceivingBankInfo': (call) =>
      quickBuyerView(orderIn(call), buyerOf(call)).orgReceiveAccount,
    'order/pay/uploadPayToOrgOfflinePayInfo'(call) {
      // Also where the seller takes no more transfers by now: this one is on its way.
      const order = orderIn(call)
      checkSeen(transferTermsOf(order), call.ask)
      const buyerPayNote = checkedText(call.ask.buyerPayNote, '付款备注', 200)
      const buyerPayProof = proofIn(call.files, 'buyerPayProofImg', order.payOrderRecord?.buyerPayProof)
      reportTransfer(order, { buyerPayNote, buyerPayProof }, 'buyer')
    },

    'after-sales/pageAfterSalesQuick': (call) =>
      mapPage(pageRequests({ trade: 'quick', ...partyOf(call) }, call.ask), (request) =>
        quickRequestView(request, buyerOf(call)),
      ),
    'after-sales/getAfterSalesQuick': (call) => {
      const { afterSalesQuickCode = '', quickOrderCode } = call.ask
      return quickRequestView(
        requestOf({ trade: 'quick', ...partyOf(call) }, afterSalesQuickCode, quickOrderCode),
        buyerOf(call),
      )
    },
    'after-sales/getAfterSalesReason': (call) => reasonsFor(orderIn(call).state === QuickOrderState.toShip),
    'after-sales/applyQuickOrderAfterSales'(call) {
      const { identyCode, orgCode } = buyerOf(call)
      applyForQuickOrder(partyOf(call).buyer, call.ask, orgCode && identyCode)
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

export const orders: Handlers<QuickOrderCalls> = {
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
    quickStaffOf(caller, ask.quickOrderCode),

  'mgr/quick-trade/order/pageQuickOrder': ({ employee, ask }) => sellerPage(employee, ask),
  'mgr/quick-trade/order/pageSellerQuickOrder': ({ employee, ask }) => sellerPage(employee, ask),
  'mgr/quick-trade/order/getQuickOrder': ({ employee, ask }) =>
    quickSellerView(quickOrderOf({ orgCode: employee.orgCode }, ask.quickOrderCode), employee),
  'mgr/quick-trade/order/getQuickOrderLog': ({ employee: { orgCode }, ask }) =>
    stepsOf(quickOrderOf({ orgCode }, ask.quickOrderCode).quickOrderCode),
  'mgr/quick-trade/order/updateAddress'({ employee: { orgCode }, ask }) {
    const order = asSeen(quickOrderOf({ orgCode }, ask.quickOrderCode), ask)
    changeReceiver(order, typedReceiver(ask), 'seller')
  },
  'mgr/quick-trade/order/cancleQuickOrder'({ employee: { orgCode }, ask }) {
    const order = asTold(quickOrderOf({ orgCode }, ask.quickOrderCode), ask)
    // Older phones ask as if nothing was told of any money.
    if (isClaimed(order) && !ask.toldSeen) throw refuse('买家称已转账，请先确认是否到帐')
    cancelQuickOrder(order, 'seller')
  },
  'mgr/quick-trade/order/updateQuickOrderGoodsPrice'({ employee: { orgCode }, ask }) {
    const { sellPrice, goodsAmount } = ask
    if (goodsAmount !== undefined && (!$validate.checkNumber(goodsAmount) || goodsAmount.length > 6))
      throw refuse('数量必须为大于0的整数')
    changeQuickPrice(asSeen(quickOrderOf({ orgCode }, ask.quickOrderCode), ask), ask.quickGoodsSkuCode, {
      ...(sellPrice !== undefined && { sellPrice: typedMoney(sellPrice, true) }),
      ...(goodsAmount !== undefined && { goodsAmount: Number(goodsAmount) }),
    })
  },
  'mgr/quick-trade/order/updateQuickOrderPostage'({ employee: { orgCode }, ask }) {
    const order = asSeen(quickOrderOf({ orgCode }, ask.quickOrderCode), ask)
    changeQuickPostage(order, typedMoney(ask.postageMoney || '0'))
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
    const order = asTold(asSeen(quickOrderOf({ orgCode }, ask.quickOrderCode), ask), ask)
    const payProof = proofIn(files, 'sellerPayProofImg', order.payOrderRecord?.payProof)
    reportTransfer(order, { payNote, payProof }, 'seller')
  },

  'mgr/quick-trade/after-sales/pageAfterSalesQuick': ({ employee, ask }) =>
    mapPage(pageRequests({ trade: 'quick', orgCode: employee.orgCode }, ask), (request) =>
      quickRequestView(request, asEmployee(employee)),
    ),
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
}
