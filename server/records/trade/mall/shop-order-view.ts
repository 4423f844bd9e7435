import type { PageAsk } from '@contract/calls'
import type { Path } from '@contract/index'
import { AfterSalesState, ShopOrderState, type AfterSalesShop, type ShopOrder } from '@contract/mall'
import { pick } from '@rules/pick'
import { timeText } from '../../../clock'
import { mapPage, newestPage } from '../../../page'
import { signOf } from '../../../seen'
import { accounts } from '../../account/account'
import type { Identity } from '../../identity/identity'
import { employees, type Employee } from '../../organisation/employee'
import { mayCall } from '../../organisation/role'
import { detailOf, reasons, requestStates, type AfterSales } from '../after-sales'
import { stepsOf } from '../order-log'
import { refundRecordOf, refundsFor } from '../money/refund'
import { shopOf } from '../shop'
import { allowed, dealOf, isDisputed, residueOf, shopOrders, type StoredShopOrder } from './shop-order'
import { shopOrderOf } from './shop-order-changes'

const stateNames = {
  [ShopOrderState.toPay]: '待付款',
  [ShopOrderState.toShip]: '待发货',
  [ShopOrderState.sent]: '待收货',
  [ShopOrderState.received]: '已收货',
  [ShopOrderState.refunded]: '已退款',
  [ShopOrderState.cancelled]: '已取消',
}

/** What both sides see of an order. */
function shown(order: Readonly<StoredShopOrder>): ShopOrder {
  const { nickName, userLogo, imUserId } = accounts.get(order.userAccountNo)!
  const { state, dueAt } = order
  return {
    ...pick(order, 'shopOrderCode', 'orgCode', 'state', 'createTime', 'sendTime', 'receiver', 'phone'),
    ...pick(order, 'receiveAddr', 'buyerNote', 'goodsMoney', 'postageMoney', 'money', 'payOrderRecord'),
    ...signOf(dealOf(order)),
    logisticsBill: order.logisticsBill,
    payMoney: order.money,
    orderStateDesc: stateNames[state],
    payEndTime: state === ShopOrderState.toPay ? timeText(dueAt!) : '',
    deliveryEndTime: state === ShopOrderState.sent ? timeText(dueAt!) : '',
    ...pick(shopOf(order.orgCode), 'shopCode', 'shopName', 'shopLogo'),
    userName: nickName,
    userLogo,
    buyerImUserId: imUserId,
    shopOrderGoodsList: order.shopOrderGoodsList.map((line) => {
      const { kept, claimed, disputed, ...told } = line
      const { money, postage } = residueOf(order, line)
      return { ...told, canRefundApply: !disputed, refundResidueMoney: money, postageResidueMoney: postage }
    }),
  }
}

export function buyerView(order: Readonly<StoredShopOrder>): ShopOrder {
  const may = allowed(order)
  return {
    ...shown(order),
    showPayButton: may.pay,
    showCancleButton: may.cancel,
    showDeleteButton: may.hide,
    showLogisticsButton: order.logisticsBill !== undefined,
    showRefundButton: may.refund,
    showDeliveryButton: may.receive,
    showRefundDealButton: order.hasAfterSales,
    showGoodsAfterSalesApplyButton: may.refundLine,
  }
}

/** As an employee of the seller sees it: without the buttons to which they have no right. */
function sellerView(order: Readonly<StoredShopOrder>, reader: Readonly<Employee>): ShopOrder {
  const may = allowed(order)
  const can = (path: Path) => mayCall(reader, path)
  return {
    ...shown(order),
    showPayButton: may.pay,
    showSendGoodsButton: may.ship && can('mgr/shop/shop-order/sendShopOrderGoods'),
    showPostageButton: may.changeMoney && can('mgr/shop/shop-order/updateShopOrderPostage'),
    showLogisticsButton: order.logisticsBill !== undefined,
    showRefundDealButton: order.hasAfterSales && can('mgr/shop/after-sales-shop/pageAfterSalesShop'),
    mayAnswerRefund: isDisputed(order) && can('mgr/shop/after-sales-shop/agreeAfterSalesShop'),
  }
}

/** One order of a shop, as who works there reads it. */
export function soldOrder(reader: Readonly<Employee>, shopOrderCode: string) {
  const order = shopOrderOf({ orgCode: reader.orgCode }, shopOrderCode)
  const { payOrderRecord: taken } = order
  return { ...sellerView(order, reader), refundList: taken ? refundsFor(shopOrderCode, taken) : [] }
}

interface InState extends PageAsk {
  state?: number | ''
}

/** Without a state, every one is asked for. */
export const stateFilter = ({ state }: InState) =>
  typeof state === 'number' ? { state: state as StoredShopOrder['state'] } : {}

/** What a shop has sold, to everybody or to one buyer. */
export function soldPage(reader: Readonly<Employee>, ask: InState, buyer?: { userAccountNo: string }) {
  const page = newestPage(shopOrders, { orgCode: reader.orgCode, ...buyer, ...stateFilter(ask) }, ask)
  return mapPage(page, (order) => sellerView(order, reader))
}

/** A request as its buyer sees it, or somebody who works for the seller. */
export function shopRequestView(request: Readonly<AfterSales>, reader: Identity): AfterSalesShop {
  const { afterSalesCode, orderCode, type, state } = request
  const { nickName, userLogo } = accounts.get(request.buyer)!
  const { shopOrderGoodsList } = shopOrders.get(orderCode)!
  const line = shopOrderGoodsList.find(({ goodsSkuCode }) => goodsSkuCode === request.goodsSkuCode)
  const buys = reader.identyCode === request.buyer
  const answers = mayCall(employees.get(reader.identyCode), 'mgr/shop/after-sales-shop/agreeAfterSalesShop')
  return {
    ...pick(request, 'state', 'createTime', 'refundTotalMoney', 'applyDesc'),
    afterSalesShopCode: afterSalesCode,
    shopOrderCode: orderCode,
    afterSalesType: type,
    afterSalesTypeDesc: type === 1 ? '订单退款' : '商品退款',
    stateDesc: requestStates[state],
    stateDetailDesc: detailOf(request, !buys, answers),
    applyReasonDesc: reasons[request.applyReason]!,
    applyImg: request.photos,
    agreeEndTime: state === AfterSalesState.waiting ? timeText(request.dueAt!) : '',
    consultList: stepsOf(afterSalesCode),
    refundBankRecord: refundRecordOf(request.refundNo),
    ...pick(shopOf(request.orgCode), 'shopCode', 'shopName', 'shopLogo'),
    userLogo,
    userShowName: nickName,
    skuImgUrl: line?.skuImgUrl ?? '',
    goodsName: line?.goodsName ?? '',
    skuSpec: line?.skuSpec ?? '',
    sellPrice: line?.sellPrice ?? 0,
    goodsAmount: line?.goodsAmount ?? 0,
    agreeButton: state === AfterSalesState.waiting && (buys || answers),
    refuseButton: state === AfterSalesState.waiting && !buys && answers,
  }
}
