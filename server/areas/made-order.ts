import type { MadeOrderCalls } from '@contract/made-order'
import { costOf, sumOf } from '@rules/money'
import { shopOrderPage } from '@rules/pages'
import { pick } from '@rules/pick'
import type { Handlers } from '../call'
import { typedMoney } from '../money'
import { noteReader } from '../readers'
import { accounts } from '../records/account/account'
import { placed } from '../records/common/address'
import { asEmployee, personal } from '../records/identity/identity'
import { notify } from '../records/identity/notice'
import { noteAddress, ownAddress, relationAddresses } from '../records/organisation/org-address'
import { chatBetween } from '../records/relation/relation'
import {
  dropLines,
  goodsInLine,
  linesOf,
  linesWith,
  madeCart,
  madeCartOf,
  priceLine,
  putInCart,
  type CartLine,
} from '../records/trade/mall/cart'
import { postageOf } from '../records/trade/goods/freight'
import { goods, skus, skuStateOf } from '../records/trade/goods/goods'
import { shopOf } from '../records/trade/shop'
import { placeShopOrder, waits } from '../records/trade/mall/shop-order-changes'
import { refuse } from '../refuse'
import { checkSeen, signOf } from '../seen'

function buyerWith(userAccountNo: string) {
  const buyer = accounts.get(userAccountNo)
  if (!buyer) throw refuse('买家不存在')
  return buyer
}

function shownLine(line: Readonly<CartLine>) {
  const goods = goodsInLine(line)
  return {
    ...goods,
    shopMakeCartId: line.cartLineId,
    setPrice: line.setPrice || goods.sellPrice,
    skuState: skuStateOf(skus.get(line.skuCode)),
  }
}

/** What a clerk agrees to with an order. */
const termsOf = (lines: readonly CartLine[]) =>
  lines.map(shownLine).map(({ goodsSkuCode, cartNum, setPrice }) => [goodsSkuCode, cartNum, setPrice])

export const madeOrder: Handlers<MadeOrderCalls> = {
  'mgr/shop/shop-make-cart/getShopMakeCart'({ employee, ask: { userAccountNo } }) {
    const lines = linesOf(madeCart(employee.orgCode, userAccountNo))
    const items = lines.map(shownLine)
    noteReader(employee.userAccountNo, 'goods', ...items.map(({ goodsCode }) => goodsCode))
    const goodsMoney = sumOf(...items.map(({ setPrice, cartNum }) => costOf(setPrice, cartNum)))
    return {
      ...pick(buyerWith(userAccountNo), 'nickName', 'userName', 'userLogo'),
      postagePrice: postageOf(items.map(({ goodsCode }) => goods.get(goodsCode)!))(goodsMoney),
      items,
      ...signOf(termsOf(lines)),
    }
  },
  'mgr/shop/shop-make-cart/getShopMakeCartCount': ({ employee, ask }) =>
    linesOf(madeCart(employee.orgCode, ask.userAccountNo)).length,
  'mgr/shop/shop-make-cart/saveShopMakeCart'({ employee: { orgCode }, ask }) {
    const { userAccountNo, goodsSkuCode, cartNum, addType } = ask
    const sku = skus.get(goodsSkuCode)
    if (!sku || goods.get(sku.goodsCode)?.orgCode !== orgCode) throw refuse('商品不存在')
    if (skuStateOf(sku) !== 1) throw refuse('该商品已下架或售罄')
    putInCart(madeCart(orgCode, buyerWith(userAccountNo).userAccountNo), goodsSkuCode, cartNum, {
      adds: addType === 1,
    })
  },
  'mgr/shop/shop-make-cart/updateShopMakeCartPrice'({ employee, ask: { shopMakeCartId, setPrice } }) {
    priceLine(madeCartOf(employee.orgCode, shopMakeCartId), shopMakeCartId, typedMoney(setPrice, true))
  },
  'mgr/shop/shop-make-cart/deleteShopMakeCart'({ employee, ask }) {
    dropLines(linesWith(madeCart(employee.orgCode, ask.userAccountNo), [ask.shopMakeCartId]))
  },
  'mgr/shop/shop-make-cart/emptyShopMakeCart'({ employee, ask }) {
    dropLines(linesOf(madeCart(employee.orgCode, ask.userAccountNo)))
  },
  'mgr/shop/shop-make-cart/saveShopOrderMakeCart'({ employee, ask }) {
    const { orgCode } = employee
    const buyer = personal(buyerWith(ask.userAccountNo))
    const { canChat, hasRefuseChat } = chatBetween(asEmployee(employee), buyer)
    if (!canChat || hasRefuseChat) throw refuse('您与对方不能互发消息，不能为其下单')
    const lines = linesOf(madeCart(orgCode, ask.userAccountNo))
    if (!lines.length) throw refuse('购物单是空的，可能已由同事下单')
    checkSeen(termsOf(lines), ask)
    const kept = ownAddress(relationAddresses, orgCode, ask.orgRelationAddressId)
    if (kept.identyCode !== ask.userAccountNo) throw refuse('请选择收货地址')
    const { shopOrderCode, money } = placeShopOrder({
      userAccountNo: ask.userAccountNo,
      orgCode,
      lines,
      address: { ...placed(kept), truename: kept.linkerName },
      buyerNote: '',
      postageMoney: typedMoney(ask.postagePrice),
    })
    noteAddress(orgCode, kept)
    dropLines(lines)
    notify(buyer, {
      title: '商家已为您下单',
      content: `${shopOf(orgCode).shopName}为您创建了订单，金额¥${money}，请在下单后${waits.payment / 60}分钟内付款，超时订单自动取消。`,
      page: shopOrderPage(shopOrderCode),
    })
    return { shopOrderCode, money }
  },
}
