import type { WindowCalls } from '@contract/shop/window'
import { passes } from '@rules/search'
import type { Handlers } from '../../call'
import { discard, keepPicture } from '../../files'
import { goodsRow, findGoods, goodsAt } from '../../records/trade/goods/goods-view'
import { searchIndex } from '../../records/trade/goods/goods-index'
import { addSort, removeSort, renameSort, sortOf, sortsBelow } from '../../records/trade/goods/shop-sort'
import {
  adOf,
  changeShown,
  linkTo,
  move,
  naviOf,
  pin,
  show,
  shownIn,
  shownOf,
  unshow,
} from '../../records/trade/goods/shop-window'

const adLists = { 1: 'carousel', 2: 'pictures' } as const
const naviLists = { 1: 'recommended', 2: 'hot' } as const

const adWith = (orgCode: string, { shopGoodsResourceId: id }: { shopGoodsResourceId: number }) =>
  shownOf(orgCode, id, 'carousel', 'pictures')
const naviWith = (orgCode: string, { shopGoodsNaviId: id }: { shopGoodsNaviId: number }) =>
  shownOf(orgCode, id, 'recommended', 'hot')

/** So many goods of a category are listed at once. */
const mostInSort = 500

export const window: Handlers<WindowCalls> = {
  'mgr/shop/shopGoodsSort/listShopGoodsSort': ({ employee, ask }) => sortsBelow(employee.orgCode, ask.pid),
  'mgr/shop/shopGoodsSort/addGoodsSort'({ employee, ask }) {
    addSort(employee.orgCode, ask.pid, ask.sortName)
  },
  'mgr/shop/shopGoodsSort/updateGoodsSortName'({ employee, ask }) {
    renameSort(sortOf(employee.orgCode, ask.goodsSortId), ask.sortName)
  },
  'mgr/shop/shopGoodsSort/deleteGoodsSort'({ employee, ask }) {
    removeSort(sortOf(employee.orgCode, ask.goodsSortId))
  },
  'mgr/shop/shopGoodsSort/listGoodsOfShopGoodsSort'({ employee: { orgCode }, ask }) {
    const { shopGoodsSortId } = sortOf(orgCode, ask.goodsSortId)
    const found = searchIndex({ orgCode, shopGoodsSortId, keyword: ask.keywords })
    return goodsAt(found.read(mostInSort, 0)).map(goodsRow)
  },

  'mgr/shop/shopGoodsResource/listShopGoodsResource': ({ employee, ask }) =>
    shownIn(employee.orgCode, adLists[ask.resourceType]).map(adOf),
  'mgr/shop/shopGoodsResource/getShopGoodsResource': ({ employee, ask }) =>
    adOf(adWith(employee.orgCode, ask)),
  'mgr/shop/shopGoodsResource/pageGoods': ({ employee: { orgCode }, ask }) =>
    findGoods({ orgCode, state: 1, keyword: ask.keywords }, ask),
  'mgr/shop/shopGoodsResource/addResource'({ employee, ask, files }) {
    show(employee.orgCode, adLists[ask.resourceType], ask.goodsCode, keepPicture(files, 'file'))
  },
  'mgr/shop/shopGoodsResource/updateResource'({ employee, ask, files }) {
    const ad = adWith(employee.orgCode, ask)
    linkTo(ad, ask.goodsCode)
    changeShown(ad, { resourceUrl: keepPicture(files, 'file') })
    discard(ad.resourceUrl)
  },
  'mgr/shop/shopGoodsResource/updateConnectGoods'({ employee, ask }) {
    linkTo(adWith(employee.orgCode, ask), ask.goodsCode)
  },
  'mgr/shop/shopGoodsResource/updateRank'({ employee, ask }) {
    move(adWith(employee.orgCode, ask), ask.increment)
  },
  'mgr/shop/shopGoodsResource/updateState'({ employee, ask }) {
    changeShown(adWith(employee.orgCode, ask), { state: ask.state })
  },
  'mgr/shop/shopGoodsResource/updateTopState'({ employee, ask }) {
    pin(adWith(employee.orgCode, ask), ask.topState)
  },
  'mgr/shop/shopGoodsResource/deleteShopGoodsResource'({ employee, ask }) {
    unshow(adWith(employee.orgCode, ask))
  },

  'mgr/shop/shopGoodsNavi/listNaviGoods': ({ employee, ask }) =>
    shownIn(employee.orgCode, naviLists[ask.naviType])
      .map(naviOf)
      .filter(({ goodsName }) => passes(goodsName, ask.keywords)),
  'mgr/shop/shopGoodsNavi/pageGoodsOutOfNavi'({ employee: { orgCode }, ask }) {
    const except = shownIn(orgCode, naviLists[ask.naviType]).map(({ goodsCode }) => goodsCode)
    return findGoods({ orgCode, state: 1, keyword: ask.keywords, except }, ask)
  },
  'mgr/shop/shopGoodsNavi/addGoodsToNavi'({ employee, ask }) {
    for (const goodsCode of ask.goodsCodeArr) show(employee.orgCode, naviLists[ask.naviType], goodsCode)
  },
  'mgr/shop/shopGoodsNavi/updateRank'({ employee, ask }) {
    move(naviWith(employee.orgCode, ask), ask.increment)
  },
  'mgr/shop/shopGoodsNavi/updateTopState'({ employee, ask }) {
    pin(naviWith(employee.orgCode, ask), ask.topState)
  },
  'mgr/shop/shopGoodsNavi/deleteShopGoodsNavi'({ employee, ask }) {
    unshow(naviWith(employee.orgCode, ask))
  },
}
