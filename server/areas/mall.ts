import { ShopOrderState, type MallCalls, type ShoppingCartGroup, type ShoppingCartItem } from '@contract/mall'
import { paysInApp } from '@contract/pay'
import { idsIn } from '@rules/lists'
import { costOf, sumOf } from '@rules/money'
import { pick } from '@rules/pick'
import type { Handlers } from '../call'
import { keepPictures } from '../files'
import { typedMoney } from '../money'
import { mapPage, newestPage } from '../page'
import { noteReader } from '../readers'
import {
  addReceiverAddress,
  changeReceiverAddress,
  defaultAddressOf,
  receiverAddressesOf,
  receiverAddressOf,
  removeReceiverAddress,
  setDefaultAddress,
} from '../records/account/receiver-address'
import { asEmployee, personal } from '../records/identity/identity'
import { noteAddress } from '../records/organisation/org-address'
import { pageRequests, reasonsFor, requestOf } from '../records/trade/after-sales'
import { agree, applyForRefund, decline, withdraw } from '../records/trade/after-sales-changes'
import {
  buyNowCart,
  dropLines,
  goodsInLine,
  linesOf,
  linesWith,
  mallCart,
  putInCart,
  type CartLine,
} from '../records/trade/mall/cart'
import { postageOf } from '../records/trade/goods/freight'
import { goods, publicGoods, skus, skuStateOf } from '../records/trade/goods/goods'
import { logisticsCompanies, shippedBy } from '../records/trade/mall/logistics'
import { payInfoOf } from '../records/trade/money/payment'
import { payResult, startPayment } from '../records/trade/money/payment-changes'
import { payChannels } from '../records/trade/money/pay-channel'
import { refundsFor } from '../records/trade/money/refund'
import { shopOf, shopServiceOf } from '../records/trade/shop'
import { allowed, shopOrders } from '../records/trade/mall/shop-order'
import {
  cancelShopOrder,
  changeMoney,
  hideShopOrder,
  placeShopOrder,
  receiveShopOrder,
  shipShopOrder,
  shopOrderOf,
} from '../records/trade/mall/shop-order-changes'
import {
  buyerView,
  shopRequestView,
  soldOrder,
  soldPage,
  stateFilter,
} from '../records/trade/mall/shop-order-view'
import { endsWhen } from '../once'
import { refuse } from '../refuse'
import { checkedText, parsed } from '../texts'

const sellerOf = ({ skuCode }: Readonly<CartLine>) => {
  const sku = skus.get(skuCode)
  return (sku && goods.get(sku.goodsCode)?.orgCode) ?? ''
}

const cartItem = (line: Readonly<CartLine>): ShoppingCartItem => ({
  ...goodsInLine(line),
  shoppingCartId: line.cartLineId,
  skuState: skuStateOf(skus.get(line.skuCode)),
})

/** Lines of a cart by the organisations that sell them. */
function bySeller(lines: readonly CartLine[]) {
  const groups = new Map<string, CartLine[]>()
  for (const line of lines) {
    const orgCode = sellerOf(line)
    groups.set(orgCode, [...(groups.get(orgCode) ?? []), line])
  }
  return [...groups]
}

const cartGroups = (lines: readonly CartLine[]): ShoppingCartGroup[] =>
  bySeller(lines).map(([orgCode, sold]) => {
    const items = sold.map(cartItem)
    const goodsMoney = sumOf(...items.map(({ sellPrice, cartNum }) => costOf(sellPrice, cartNum)))
    const postagePrice = postageOf(items.map(({ goodsCode }) => goods.get(goodsCode)!))(goodsMoney)
    const shop = pick(shopOf(orgCode), 'orgCode', 'shopCode', 'shopName', 'shopLogo')
    return { ...shop, items, money: sumOf(goodsMoney, postagePrice), postagePrice }
  })

/** What the buyer has told each shop, by its organisation. */
function notesIn(text: string) {
  const notes = parsed(text)
  const entries = (Array.isArray(notes) ? notes : []).map((entry) => ({ orgCode: '', note: '', ...entry }))
  return new Map(entries.map(({ orgCode, note }) => [String(orgCode), checkedText(String(note), '留言', 30)]))
}

/** Whoever has cancelled an order, or paid it, knows of it. */
endsWhen('shop-order/saveShopOrder', ({ orderCodes }) =>
  orderCodes.some((code) => shopOrders.get(code)!.state !== ShopOrderState.toPay),
)

export const mall: Handlers<MallCalls> = {
  'receiver-address/listReceiverAddress': ({ caller }) => receiverAddressesOf(caller.userAccountNo),
  'receiver-address/getReceiverAddress': ({ caller, ask }) =>
    receiverAddressOf(caller.userAccountNo, ask.receiverAddressId),
  'receiver-address/getReceiverAddressDefault': ({ caller }) => defaultAddressOf(caller.userAccountNo),
  'receiver-address/saveReceiverAddress'({ caller, ask }) {
    addReceiverAddress(caller.userAccountNo, ask)
  },
  'receiver-address/updateReceiverAddress'({ caller, ask }) {
    changeReceiverAddress(caller.userAccountNo, ask.receiverAddressId, ask)
  },
  'receiver-address/deleteReceiverAddress'({ caller, ask }) {
    removeReceiverAddress(caller.userAccountNo, ask.receiverAddressId)
  },
  'receiver-address/setDefaultAdress'({ caller, ask }) {
    setDefaultAddress(caller.userAccountNo, ask.receiverAddressId)
  },

  'shoppingcart/getShoppingcart'({ caller, ask }) {
    const cart = (ask.buyType ? buyNowCart : mallCart)(caller.userAccountNo)
    const lines = ask.shoppingcartIds ? linesWith(cart, ask.shoppingcartIds) : linesOf(cart)
    noteReader(caller.userAccountNo, 'goods', ...lines.map(({ skuCode }) => skus.get(skuCode)!.goodsCode))
    return cartGroups(lines)
  },
  'shoppingcart/saveShoppingcart'({ caller, ask: { goodsSkuCode, cartNum, addType, buyType } }) {
    const sku = skus.get(goodsSkuCode)
    const skuState = sku && publicGoods(sku.goodsCode) ? skuStateOf(sku) : 3
    if (skuState > 2) throw refuse('该商品已售罄或不存在')
    // In the cart it may wait until it is sold again.
    if (skuState === 2 && addType !== 2) throw refuse('商品已下架')
    const cart = (buyType ? buyNowCart : mallCart)(caller.userAccountNo)
    const line = putInCart(cart, goodsSkuCode, cartNum, { adds: addType !== 2 && !buyType })
    return { shoppingCartId: line.cartLineId }
  },
  'shoppingcart/deleteShoppingcart'({ caller: { userAccountNo }, ask }) {
    const carts = [mallCart(userAccountNo), buyNowCart(userAccountNo)]
    dropLines(carts.flatMap((cart) => linesWith(cart, ask.shoppingcartIds)))
  },

  'shop-order/saveShopOrder'({ caller, ask }) {
    const { userAccountNo } = caller
    const { shoppingcartIds: ids, cartNums } = ask
    const cart = (ask.buyType ? buyNowCart : mallCart)(userAccountNo)
    const lines = linesWith(cart, ids)
    if (!lines.length || lines.length < ids.length) throw refuse('商品已下单或已从购物车移除')
    if (cartNums && lines.some(({ cartLineId, cartNum }) => cartNum !== cartNums[ids.indexOf(cartLineId)]))
      throw refuse('商品数量已变化，请核对后重新提交')
    const address = receiverAddressOf(userAccountNo, ask.receiverAddressId)
    const notes = notesIn(ask.orderNote)
    const orders = bySeller(lines).map(([orgCode, sold]) =>
      placeShopOrder({
        userAccountNo,
        orgCode,
        address,
        buyerNote: notes.get(orgCode) ?? '',
        lines: sold,
      }),
    )
    if (ask.money !== undefined && sumOf(...orders.map(({ money }) => money)) !== ask.money)
      throw refuse('商品价格或邮费已变化，请核对后重新提交')
    const { truename: linkerName, mobilePhone, areaId, address: street } = address
    const kept = { linkerName, mobilePhone, areaId, address: street }
    for (const { orgCode } of orders)
      noteAddress(orgCode, { ...kept, identyType: 1, identyCode: userAccountNo })
    dropLines(lines)
    const orderCodes = orders.map(({ shopOrderCode }) => shopOrderCode)
    const payChannelId = Number(ask.payChannelId)
    if (!paysInApp(payChannelId)) return { orderCodes }
    return { orderCodes, payAppSign: startPayment('shopOrder', personal(caller), orderCodes, payChannelId) }
  },
  'shop-order/pagePersonalShopOrder'({ caller: { userAccountNo }, ask }) {
    const seller = ask.orgCode ? { orgCode: ask.orgCode } : {}
    const page = newestPage(shopOrders, { userAccountNo, hidden: false, ...seller, ...stateFilter(ask) }, ask)
    return mapPage(page, buyerView)
  },
  'shop-order/getPersonalShopOrder'({ caller: { userAccountNo }, ask: { shopOrderCode } }) {
    const order = shopOrderOf({ userAccountNo }, shopOrderCode)
    return { ...buyerView(order), refundList: refundsFor(order.shopOrderCode) }
  },
  'shop-order/cancleShopOrder'({ caller: { userAccountNo }, ask }) {
    cancelShopOrder(shopOrderOf({ userAccountNo }, ask.shopOrderCode))
  },
  'shop-order/deleteShopOrder'({ caller: { userAccountNo }, ask }) {
    hideShopOrder(shopOrderOf({ userAccountNo }, ask.shopOrderCode))
  },
  'shop-order/deliveryShopOrder'({ caller: { userAccountNo }, ask }) {
    receiveShopOrder(shopOrderOf({ userAccountNo }, ask.shopOrderCode))
  },

  'customer-service/getShopOrderCustomerServiceList': ({ ask }) => shopServiceOf(shopOf(ask.orgCode)),

  'pay-channel/getShopOrderPayChannel': () => payChannels,
  'shop-order/getShopOrderPayInfo'({ caller, ask }) {
    const { userAccountNo } = caller
    const asked = idsIn(ask.shopOrderCodes).map((code) => shopOrderOf({ userAccountNo }, code))
    const payable = asked.filter((order) => allowed(order).pay)
    const over = asked.length && !payable.length ? '订单已支付或已取消' : undefined
    const orders = over ? asked : payable
    const codes = orders.map(({ shopOrderCode }) => shopOrderCode)
    return { ...payInfoOf(userAccountNo, codes, orders), over, shopOrderCodes: codes.join() }
  },
  'shop-order/getShopOrderPaySign'({ caller, ask }) {
    const codes = idsIn(ask.shopOrderCodes)
    const orders = codes.map((code) => shopOrderOf({ userAccountNo: caller.userAccountNo }, code))
    if (ask.money !== undefined && sumOf(...orders.map(({ money }) => money)) !== ask.money)
      throw refuse('订单金额已变化，请核对后重新支付')
    return startPayment('shopOrder', personal(caller), codes, ask.payChannelId)
  },
  'shop-order/checkPayResult': ({ caller, ask }) => payResult(caller.userAccountNo, ask),

  'shop-order/after-sales/getAfterSalesReason': ({ ask }) => reasonsFor(ask.afterSalesType === 1),
  'shop-order/after-sales/applyShopOrderRefund'({ caller, ask }) {
    applyForRefund(caller.userAccountNo, ask)
  },
  'shop-order/after-sales/applyShopOrderGoodsRefund'({ caller, ask, files }) {
    const { goodsSkuCode, goodsState, applyDesc } = ask
    applyForRefund(caller.userAccountNo, ask, {
      goodsSkuCode,
      refundMoney: typedMoney(ask.refundMoney, true),
      received: goodsState === 1,
      applyDesc,
      photos: keepPictures(files),
    })
  },
  'shop-order/after-sales/pageMyAfterSalesShop': ({ caller, ask }) =>
    mapPage(pageRequests({ trade: 'shop', buyer: caller.userAccountNo }, ask), (request) =>
      shopRequestView(request, personal(caller)),
    ),
  'shop-order/after-sales/getAfterSalesShop'({ caller, ask }) {
    const party = { trade: 'shop', buyer: caller.userAccountNo } as const
    return shopRequestView(requestOf(party, ask.afterSalesShopCode), personal(caller))
  },
  'shop-order/after-sales/cancleAfterSalesShop'({ caller, ask }) {
    withdraw({ trade: 'shop', buyer: caller.userAccountNo }, ask.afterSalesShopCode)
  },

  'mgr/shop/shop-order/pageShopOrder': ({ employee, ask }) => soldPage(employee, ask),
  'mgr/shop/shop-order/getShopOrder': ({ employee, ask }) => soldOrder(employee, ask.shopOrderCode),
  'mgr/org/org-customer/pageCustomerShopOrder': ({ employee, ask }) =>
    soldPage(employee, ask, { userAccountNo: ask.customerCode }),
  'mgr/org/org-customer/getCustomerShopOrder': ({ employee, ask }) => soldOrder(employee, ask.shopOrderCode),
  'mgr/shop/shop-order/updateShopOrderGoodsPrice'({ employee: { orgCode }, ask }) {
    const sellPrice = typedMoney(ask.sellPrice, true)
    changeMoney(
      shopOrderOf({ orgCode }, ask.shopOrderCode),
      { goodsSkuCode: ask.goodsSkuCode, sellPrice },
      ask,
    )
  },
  'mgr/shop/shop-order/updateShopOrderPostage'({ employee: { orgCode }, ask }) {
    const postageMoney = typedMoney(ask.postageMoney)
    changeMoney(shopOrderOf({ orgCode }, ask.shopOrderCode), { postageMoney }, ask)
  },
  'mgr/shop/shop-order/sendShopOrderGoods'({ employee: { orgCode }, ask, files }) {
    shipShopOrder(shopOrderOf({ orgCode }, ask.shopOrderCode), shippedBy(ask, files))
  },
  'logistics/logistics-company/getLogisticsCompanyList': () => logisticsCompanies,
  'mgr/shop/after-sales-shop/pageAfterSalesShop': ({ employee, ask }) =>
    mapPage(pageRequests({ trade: 'shop', orgCode: employee.orgCode }, ask), (request) =>
      shopRequestView(request, asEmployee(employee)),
    ),
  'mgr/shop/after-sales-shop/getAfterSalesShop'({ employee, ask }) {
    const party = { trade: 'shop', orgCode: employee.orgCode } as const
    return shopRequestView(requestOf(party, ask.afterSalesShopCode), asEmployee(employee))
  },
  'mgr/shop/after-sales-shop/agreeAfterSalesShop'({ employee, ask }) {
    agree({ trade: 'shop', orgCode: employee.orgCode }, ask.afterSalesShopCode)
  },
  'mgr/shop/after-sales-shop/refuseAfterSalesShop'({ employee, ask }) {
    decline({ trade: 'shop', orgCode: employee.orgCode }, ask.afterSalesShopCode, ask.refuseReason)
  },
}
