import type { ShopPageCalls } from '@contract/storefront/shop'
import type { Handlers } from '../../call'
import { noteReader } from '../../readers'
import { goods } from '../../records/trade/goods/goods'
import type { GoodsSearch } from '../../records/trade/goods/goods-index'
import { findGoods, goodsRow } from '../../records/trade/goods/goods-view'
import { shopProfile, shopServiceOf, shopWith } from '../../records/trade/shop'
import { sortTree } from '../../records/trade/goods/shop-sort'
import { shownIn, type WindowList } from '../../records/trade/goods/shop-window'
import { sortingOf } from './sorting'

interface OneShop {
  shopCode: string
}

const first = ({ shopCode }: OneShop, order: GoodsSearch['order']) =>
  findGoods({ orgCode: shopWith(shopCode).orgCode, state: 1, order }, { pageNo: 1, pageSize: 20 }).records

const adsIn = ({ shopCode }: OneShop, list: WindowList) =>
  shownIn(shopWith(shopCode).orgCode, list)
    .filter(({ state }) => state)
    .map(({ resourceUrl, goodsCode }) => ({
      resourceUrl,
      goodsCode: goods.get(goodsCode)?.state ? goodsCode : '',
    }))

export const shopPage: Handlers<ShopPageCalls> = {
  'shop/getShopInfo'({ caller, ask: { shopCode } }) {
    const shop = shopWith(shopCode)
    noteReader(caller.userAccountNo, 'shop', shopCode)
    return shopProfile(shop)
  },
  'shop/getRecommend': ({ ask }) => ({
    carouselList: adsIn(ask, 'carousel'),
    picList: adsIn(ask, 'pictures'),
  }),
  'shop/getShopIndexGoods': ({ ask }) => first(ask, 'sales'),
  'shop/getNaviGoods': ({ ask: { shopCode, naviType } }) =>
    shownIn(shopWith(shopCode).orgCode, naviType === 1 ? 'recommended' : 'hot')
      .flatMap(({ goodsCode }) => goods.get(goodsCode) ?? [])
      .filter(({ state }) => state)
      .map(goodsRow),
  'shop/getLastPublish': ({ ask }) => first(ask, 'time'),
  'shop/queryShopGoodsPage'({ ask: { shopCode, keywords: keyword, orderType, shopGoodsSortId, ...page } }) {
    const { orgCode } = shopWith(shopCode)
    const sort = shopGoodsSortId ? { shopGoodsSortId } : {}
    return findGoods({ orgCode, keyword, state: 1, ...sort, ...sortingOf(orderType) }, page)
  },
  'shop/getShopSort': ({ ask }) => sortTree(shopWith(ask.shopCode).orgCode),
  'customer-service/getShopCustomerServiceList': ({ ask }) => shopServiceOf(shopWith(ask.shopCode)),
}
