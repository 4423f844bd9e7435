import { AfterSalesState, type OrderCustomerService } from '@contract/mall'
import type { QuickTradeCalls } from '@contract/quick-trade'
import {
  QuickOrderState,
  type AfterSalesQuick,
  type QuickBuyerCalls,
  type QuickOrder,
} from '@contract/quick-trade/order'
import { quickOrderPage } from '@rules/pages'
import { pick } from '@rules/pick'
import { timeText } from '../../../clock'
import { refuse } from '../../../refuse'
import { signOf } from '../../../seen'
import type { Account } from '../../account/account'
import type { Identity } from '../../identity/identity'
import { profileOf } from '../../identity/profile'
import { employees, findEmployee, type Employee } from '../../organisation/employee'
import { settleBankOf } from '../../organisation/org-bank'
import { organisations } from '../../organisation/organisation'
import { serviceContact } from '../../organisation/public-organisation'
import { checkCall, mayCall } from '../../organisation/role'
import { detailOf, isByTransfer, reasons, requestStates, type AfterSales } from '../after-sales'
import { stepsOf } from '../order-log'
import { refundRecordOf } from '../money/refund'
import {
  accountFor,
  allowed,
  isClaimed,
  quickOrders,
  termsOf,
  transferTermsOf,
  waysToPay,
  type StoredQuickOrder,
} from './quick-order'
import { quickOrderOf } from './quick-order-changes'
import { buyerOf } from './quick-order-news'
import { activeStaff, quickContactOf } from './quick-setting'

const stateNames = {
  [QuickOrderState.toShip]: '待发货',
  [QuickOrderState.sent]: '已发货',
  [QuickOrderState.disputed]: '售后中',
  [QuickOrderState.received]: '已收货',
  [QuickOrderState.refunded]: '已退款',
  [QuickOrderState.cancelled]: '已取消',
}

/** Whether a transfer has gone back, the platform can't know. */
const stateNameOf = ({ state, payOrderRecord }: Readonly<StoredQuickOrder>) =>
  state === QuickOrderState.refunded && payOrderRecord?.payType === 2 ? '已同意退款' : stateNames[state]

/** Whether a transfer has come. While that is open, only the seller reads so. */
function arrivalOf({ state, payOrderRecord }: Readonly<StoredQuickOrder>, sells: boolean) {
  if (payOrderRecord?.unconfirmed) return state < 0 ? '未确认到帐' : sells && '买家称已转账，待确认'
  return sells && payOrderRecord?.unconfirmed === false && '已确认到帐'
}

/** Both sides of an order, as each other sees them. */
export function partiesOf(order: Readonly<StoredQuickOrder>) {
  const { orgCode, sellerEmpNo, buyerType, buyer, buyerEmpNo } = order
  const contact = buyerOf(order)
  const [seller, sold, bought] = [
    organisations.get(orgCode)!,
    profileOf(2, sellerEmpNo),
    profileOf(2, buyerEmpNo),
  ]
  const { orgName = '', orgLogo = '' } = (buyerType === 2 && organisations.get(buyer)) || {}
  const person = profileOf(1, buyer)
  return {
    sellerOrgName: seller.orgName,
    sellerOrgLogo: seller.orgLogo,
    sellerEmployeeName: sold.outsideName || sold.name,
    sellerEmployeeOutsideName: sold.outsideName,
    buyerName: orgName || person.name,
    buyerLogo: orgLogo || person.logo,
    buyerOrgName: orgName,
    buyerOrgLogo: orgLogo,
    buyerEmployeeName: bought.outsideName || bought.name,
    buyerEmployeeOutsideName: bought.outsideName,
    buyerUserImUserId: profileOf(contact.identyType, contact.identyCode).imUserId,
  }
}

/** What both sides see of an order. */
function shown(order: Readonly<StoredQuickOrder>, sells: boolean): QuickOrder {
  const { quickOrderCode, payOrderRecord: paid } = order
  const arrival = arrivalOf(order, sells)
  return {
    ...pick(order, 'quickOrderCode', 'orgCode', 'state', 'createTime', 'receiver', 'phone', 'receiveAddr'),
    ...pick(order, 'buyerNote', 'offerNote', 'quickOrderGoodsList', 'goodsMoney', 'postageMoney', 'money'),
    open: order.open,
    logisticsBill: order.logisticsBill,
    payOrderRecord: paid && arrival ? { ...paid, channelName: `${paid.channelName}(${arrival})` } : paid,
    ...partiesOf(order),
    ...signOf(termsOf(order)),
    sellerNote: '',
    payMoney: order.money,
    orderStateDesc: stateNameOf(order),
    payStateDesc: (isClaimed(order) && arrival) || (paid ? '已付款' : '未付款'),
    orgReceiveAccount: accountFor(order),
    orderLogList: stepsOf(quickOrderCode, 1),
    buyerCancleTips: '取消后不可恢复，如仍需要商品请重新下单',
    buyerAdvancePayTips: settleBankOf(order.orgCode)
      ? '确认后平台会立即把货款结算给商家，之后不能再申请退款'
      : '商家还没有结算账户，设置后平台会把货款结算给商家，之后不能再申请退款',
    buyerDeliveryTip: paid ? '请确认已收到全部商品' : '订单还未付款，请确认已收到全部商品',
  }
}

/** Whether a buyer may make a call: a person, or an employee of the organisation that buys. */
const buyerCan =
  ({ identyCode, orgCode }: Identity) =>
  (call: keyof QuickBuyerCalls) =>
    mayCall(employees.get(identyCode), `${orgCode && 'mgr/purchase/'}quick-trade/${call}`)

/** As its buyer sees it, without the buttons to which an employee of the buyer has no right. */
export function quickBuyerView(order: Readonly<StoredQuickOrder>, reader: Identity): QuickOrder {
  const may = allowed(order)
  const can = buyerCan(reader)
  return {
    ...shown(order, false),
    ...signOf(transferTermsOf(order)),
    showBuyerCancleButton: may.cancel && can('order/cancleQuickOrder'),
    showBuyerApplyCancleButton: may.askToCancel && can('after-sales/applyQuickOrderAfterSales'),
    showBuyerApplyRefundButton: may.askForRefund && can('after-sales/applyQuickOrderAfterSales'),
    buyerAfterSalesSeeButton: order.hasAfterSales && can('after-sales/getAfterSalesQuick'),
    buyerAdvancePayButton: may.payEarly && can('order/advancePay'),
    showPayButton: may.pay && can('order-pay/getQuickOrderPaySign'),
    showBuyerDeliveryButton: may.receive && can('order/tradeSucessQuickOrder'),
    buyerUpdateAddress: may.changeAddress && can('order/updateAddress'),
    buyerUpdateTransfer: may.correctTransfer && can('order/pay/uploadPayToOrgOfflinePayInfo'),
  }
}

/** The same for an employee of the seller. */
export function quickSellerView(order: Readonly<StoredQuickOrder>, reader: Readonly<Employee>): QuickOrder {
  const may = allowed(order)
  const can = (path: keyof QuickTradeCalls) => mayCall(reader, path)
  const answers =
    order.state === QuickOrderState.disputed && can('mgr/quick-trade/after-sales/agreeAfterSalesQuick')
  return {
    ...shown(order, true),
    toldSeen: signOf(order.payOrderRecord ?? {}).seen,
    sellerNote: order.sellerNote,
    showSellerCancleButton: may.cancelAsSeller && can('mgr/quick-trade/order/cancleQuickOrder'),
    sellerSendGoodsButton: may.ship && can('mgr/quick-trade/order/sendQuickOrderGoods'),
    sellerConfirmTransferButton:
      isClaimed(order) && may.correctTransfer && can('mgr/quick-trade/order/uploadOfflienPayInfo'),
    sellerAfterSalesSeeButton: order.hasAfterSales && answers,
    sellerAfterSalesReadButton:
      order.hasAfterSales && !answers && can('mgr/quick-trade/after-sales/getAfterSalesQuick'),
    sellerUpdateAddress: may.changeAddress && can('mgr/quick-trade/order/updateAddress'),
    sellerUpdateAccount:
      may.changeMoney && waysToPay([order]).transfer && can('mgr/quick-trade/order/updateReceiveAccount'),
    showPostageButton: may.changeMoney && can('mgr/quick-trade/order/updateQuickOrderPostage'),
    showGoodsPriceButton: may.changeMoney && can('mgr/quick-trade/order/updateQuickOrderGoodsPrice'),
    showSellerNoteButton: can('mgr/quick-trade/order/updateSellerNote'),
  }
}

/** A request as its buyer sees it, or somebody who works for the seller. */
export function quickRequestView(request: Readonly<AfterSales>, reader: Identity): AfterSalesQuick {
  const { afterSalesCode, type, state } = request
  const order = quickOrders.get(request.orderCode)!
  const byTransfer = isByTransfer(request)
  const parties = partiesOf(order)
  const sells = reader.orgCode === request.orgCode
  const mayAnswer =
    sells && mayCall(employees.get(reader.identyCode), 'mgr/quick-trade/after-sales/agreeAfterSalesQuick')
  const answers = state === AfterSalesState.waiting && mayAnswer
  return {
    ...pick(request, 'applyDesc', 'refundTotalMoney', 'state', 'createTime'),
    afterSalesQuickCode: afterSalesCode,
    quickOrderCode: request.orderCode,
    afterSalesType: type,
    afterSalesTypeDesc: type === 1 ? '申请取消' : '申请退款',
    applyReasonDesc: reasons[request.applyReason]!,
    byTransfer,
    unconfirmed: isClaimed(order),
    stateDesc: state === AfterSalesState.agreed && byTransfer ? '已同意退款' : requestStates[state],
    stateDetailDesc: detailOf(request, sells, mayAnswer),
    agreeEndTime: request.dueAt ? timeText(request.dueAt) : '',
    sellerName: parties.sellerOrgName,
    sellerLogo: parties.sellerOrgLogo,
    sellerUserImUserId: activeStaff(order.orgCode, order.sellerEmpNo).imUserId,
    ...pick(parties, 'buyerName', 'buyerLogo', 'buyerUserImUserId'),
    consultList: stepsOf(afterSalesCode),
    refundBankRecord: refundRecordOf(request.refundNo),
    agreeButton: answers,
    refuseButton: answers,
    cancleButton:
      state === AfterSalesState.waiting && !sells && buyerCan(reader)('after-sales/cancleAfterSalesQuick'),
  }
}

/** The seller's people for an order, for its buyer or the buyer's colleagues. */
export function quickStaffOf(
  { userAccountNo }: Readonly<Account>,
  quickOrderCode: string,
): OrderCustomerService[] {
  const order = quickOrders.get(quickOrderCode)
  const buys =
    order &&
    (order.buyerType === 1 ? order.buyer === userAccountNo : findEmployee(userAccountNo, order.buyer))
  if (!buys) throw refuse('订单不存在')
  const { orgCode, sellerEmpNo } = order
  const staff = [activeStaff(orgCode, sellerEmpNo), quickContactOf(orgCode)]
  const codes = new Set(staff.map(({ orgEmployeeNo }) => orgEmployeeNo))
  return [...codes].map((code) => serviceContact(employees.get(code)!))
}

/** The page on which somebody sees an order as their own: its seller's, or its buyer's. */
export function quickOrderLink(viewer: Identity, quickOrderCode: string) {
  const { orgCode, identyCode } = viewer
  const employee = employees.get(identyCode)
  if (employee && quickOrders.get(quickOrderCode)?.orgCode === orgCode) {
    checkCall(employee, 'mgr/quick-trade/order/getQuickOrder')
    return quickOrderPage(quickOrderCode, 'seller', orgCode)
  }
  const order = quickOrderOf({ buyer: orgCode || identyCode }, quickOrderCode)
  if (employee) checkCall(employee, 'mgr/purchase/quick-trade/order/getPurchaseQuickOrder')
  return quickOrderPage(order.quickOrderCode, employee ? 'purchaser' : 'person', orgCode)
}
