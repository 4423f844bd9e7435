import type { SearchCalls } from '@contract/storefront/search'
import { pick } from '@rules/pick'
import type { Handlers } from '../../call'
import { mapPage } from '../../page'
import { noteReader } from '../../readers'
import { regionNames } from '../../records/common/region'
import { personal } from '../../records/identity/identity'
import { orgSearch } from '../../records/organisation/organisation'
import { findGoods } from '../../records/trade/goods/goods-view'
import { hotWords, supplyHotFor, tipsFor } from '../../records/trade/goods/hot-words'
import { shopSearch } from '../../records/trade/shop'
import { sortingOf } from './sorting'

/** So many goods stand below a shop that was found, and so many names below what is typed. */
const beside = { pageNo: 1, pageSize: 9 }
const tips = { pageNo: 1, pageSize: 10 }
const once = (names: string[]) => [...new Set(names)]

export const search: Handlers<SearchCalls> = {
  'search/getHotSearchTotal': ({ caller }) => ({ ...hotWords(), supplyHot: supplyHotFor(personal(caller)) }),

  'goods-search/searchGoodsList'({ caller, ask: { keyword, orderType, ...page } }) {
    const found = findGoods({ keyword, state: 1, ...sortingOf(orderType) }, page)
    noteReader(caller.userAccountNo, 'goods', ...found.records.map(({ goodsCode }) => goodsCode))
    return found
  },
  'goods-search/getGoodsSearchTip': ({ ask }) => tipsFor(ask.keyword),
  'goods-search/getGoodsHotSearch': () => hotWords().goodsHot,

  'shop/search/searchShopList': ({ ask: { keyword, orderType, ...page } }) =>
    mapPage(shopSearch.find(keyword, orderType === 1 ? 'sales' : 'age', page), (shop) => ({
      ...pick(shop, 'shopCode', 'shopName', 'shopLogo'),
      areaShowName: regionNames(shop.areaId)?.join(' ') ?? '',
      goodsList: findGoods({ orgCode: shop.orgCode, state: 1, order: 'sales' }, beside).records,
    })),
  'shop/search/getShopSearchTip': ({ ask }) =>
    once(shopSearch.find(ask.keyword, 'sales', tips).records.map(({ shopName }) => shopName)),

  'orginfo/search/searchOrgList': ({ ask: { keyword, ...page } }) =>
    mapPage(orgSearch.find(keyword, 'age', page), (one) =>
      pick(one, 'orgCode', 'orgName', 'orgLogo', 'orgDesc'),
    ),
  'orginfo/search/getOrgSearchTip': ({ ask }) =>
    once(orgSearch.find(ask.keyword, 'age', tips).records.map(({ orgName }) => orgName)),
}
