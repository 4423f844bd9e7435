import type { AsSeen } from '@contract/calls'
import type { GoodsCalls } from '@contract/shop/goods'
import type { Handlers } from '../../call'
import type { Employee } from '../../records/organisation/employee'
import { checkedFreight, freightsOf } from '../../records/trade/goods/freight'
import { editGoods } from '../../records/trade/goods/goods'
import type { GoodsSearch } from '../../records/trade/goods/goods-index'
import { formOf, ownGoodsDetail } from '../../records/trade/goods/goods-view'
import {
  asSoldAt,
  changeBaseInfo,
  changeSkus,
  findOwnGoods,
  ownGoods,
  sellingAt,
  shelve,
} from '../../records/trade/goods/own-goods'
import { shopOf } from '../../records/trade/shop'
import { servicesOf } from '../../records/trade/goods/shop-service'
import { sortTree } from '../../records/trade/goods/shop-sort'
import { refuse } from '../../refuse'
import { checkSeen } from '../../seen'

const sortings: Record<number, Pick<GoodsSearch, 'order' | 'descending'>> = {
  1: { order: 'time', descending: true },
  2: { order: 'time', descending: false },
  3: { order: 'stock', descending: true },
  4: { order: 'stock', descending: false },
  5: { order: 'price', descending: true },
  6: { order: 'price', descending: false },
}

/** What the code of an order means to the seller's staff; without one the newest come first. */
export const staffSortingOf = (code?: number | '') => sortings[Number(code)] ?? {}

/** Goods as somebody has found them, who changes them now. */
function asSeen(employee: Readonly<Employee>, ask: { goodsCode: string } & AsSeen) {
  const found = ownGoods(employee, ask.goodsCode)
  checkSeen(formOf(found), ask)
  return found
}

const stateIn = ({ state }: { state: 0 | 1 | '' }) => (state === '' ? {} : { state })

export const goods: Handlers<GoodsCalls> = {
  'shop/mgr/shop/goods/queryShopGoodsPage'({ employee, ask }) {
    if (shopOf(employee.orgCode).shopCode !== ask.shopCode) throw refuse('店铺不存在')
    const { keyword, stockZero: gone, shopGoodsSortId, orderType } = ask
    const sort = shopGoodsSortId ? { shopGoodsSortId } : {}
    return findOwnGoods(
      employee,
      { keyword, gone, ...sort, ...stateIn(ask), ...staffSortingOf(orderType) },
      ask,
    )
  },
  'mgr/shop/goods/pageShopGoods'({ employee, ask }) {
    const { goodsName: keyword, salesOver, orderType } = ask
    const search = { keyword, soldOut: salesOver === 1, ...stateIn(ask), ...staffSortingOf(orderType) }
    return findOwnGoods(employee, search, ask)
  },
  'mgr/shop/goods/getGoodsDetail': ({ employee, ask }) =>
    asSoldAt(sellingAt(employee), ownGoodsDetail(ownGoods(employee, ask.goodsCode))),
  'mgr/shop/goods/updateState'({ employee, ask: { goodsCode, state } }) {
    shelve(employee, ownGoods(employee, goodsCode), state)
  },
  'mgr/shop/goods/updateGoodsBaseInfo'({ employee, ask, files }) {
    changeBaseInfo(asSeen(employee, ask), ask, files)
  },
  'mgr/shop/goods/updateGoodsSkuApp'({ employee, ask, files }) {
    changeSkus(asSeen(employee, ask), ask.goodsSkus, files)
  },
  'mgr/shop/goods/updateGoodsPostage'({ employee, ask }) {
    const postageTemplateId = checkedFreight(employee.orgCode, ask.postageTemplateId)
    editGoods(asSeen(employee, ask), { postageTemplateId })
  },
  'mgr/shop/open/getShopGoodsSortNode': ({ employee }) => sortTree(employee.orgCode),
  'mgr/shop/open/getShopAftersalesServiceList': ({ employee }) => servicesOf(employee.orgCode),
  'mgr/shop/open/getShopPostageList': ({ employee }) => freightsOf(employee.orgCode),
}
