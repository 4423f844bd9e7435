import type { ShopChatCalls } from '@contract/shop-chat'
import { pick } from '@rules/pick'
import type { Handlers } from '../call'
import { noteReader } from '../readers'
import type { Account } from '../records/account/account'
import { goods, publicGoods, type Goods } from '../records/trade/goods/goods'
import { findGoods, goodsDetail } from '../records/trade/goods/goods-view'
import { shopOf } from '../records/trade/shop'
import { soldOrder, soldPage } from '../records/trade/mall/shop-order-view'
import { refuse } from '../refuse'
import { staffSortingOf } from './shop/goods'

type GoodsAsk = ShopChatCalls['emp/shop/goods/pageShopGoods']['ask']

/** Goods of one shop; buyers find those on the shelf. Whoever looks at them learns what becomes of them. */
function goodsPage(
  { userAccountNo }: Readonly<Account>,
  orgCode: string,
  { goodsName: keyword, orderType, ...page }: GoodsAsk,
  shelf: { state: 1 } | { forVisitors: true } = { forVisitors: true },
) {
  noteReader(userAccountNo, 'shop', shopOf(orgCode).shopCode)
  return findGoods({ orgCode, keyword, ...shelf, ...staffSortingOf(orderType) }, page)
}

function kindsOf(orgCode: string, found: Readonly<Goods> | undefined) {
  const told = goodsDetail(found)
  if (!told.goodsCountState || found?.orgCode !== orgCode) throw refuse('商品不存在')
  return pick(told, 'stockGoodsSpecList', 'goodsSkus')
}

export const shopChat: Handlers<ShopChatCalls> = {
  'emp/shop/goods/pageShopGoods': ({ caller, employee, ask }) => goodsPage(caller, employee.orgCode, ask),
  'emp/shop/goods/pageShopOrder': ({ employee, ask }) =>
    soldPage(employee, ask, { userAccountNo: ask.targetIdentyCode }),
  'emp/shop/goods/getShopOrder': ({ employee, ask }) => soldOrder(employee, ask.shopOrderCode),

  'mgr/shop/shop-make-goods/pageShopGoods': ({ caller, employee, ask }) =>
    goodsPage(caller, employee.orgCode, ask),
  'mgr/shop/shop-make-goods/getGoodsSku': ({ employee, ask }) =>
    kindsOf(employee.orgCode, goods.get(ask.goodsCode)),

  'goods-search/pageShopGoods': ({ caller, ask: { orgCode, ...ask } }) =>
    goodsPage(caller, orgCode, ask, { state: 1 }),
  'goods-search/getGoodsSku': ({ ask }) => kindsOf(ask.orgCode, publicGoods(ask.goodsCode)),
}
