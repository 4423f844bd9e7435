import type { PathFor } from '@contract/index'
import { withQuery } from '@rules/addresses'

export type SearchType = 'goods' | 'shop' | 'org' | 'supply'

/** What can be searched: one line a kind, and a page that draws what was found. */
interface SearchKind {
  name: string
  /** Gives what the person may be about to type. */
  tips: PathFor<{ keyword: string }, string[]>
  results: string
}

export const searchKinds: Record<SearchType, SearchKind> = {
  goods: {
    name: '商品',
    tips: 'goods-search/getGoodsSearchTip',
    results: '/pages/open/shop/goods/search/search_goods',
  },
  shop: {
    name: '店铺',
    tips: 'shop/search/getShopSearchTip',
    results: '/pages/open/shop/search/search_shop',
  },
  org: { name: '企业', tips: 'orginfo/search/getOrgSearchTip', results: '/pages/open/org/search/search_org' },
  supply: {
    name: '供应商品',
    tips: 'goods-search/getGoodsSearchTip',
    results: '/pages/open/supply/goods/search_supply_goods',
  },
}

/** A kind from an address; goods where it names none. */
export const searchTypeOf = (text = ''): SearchType =>
  Object.hasOwn(searchKinds, text) ? (text as SearchType) : 'goods'

export const resultsPage = (type: SearchType, keyword: string) =>
  withQuery(searchKinds[type].results, { keyword })
export const wordsPage = (searchType: SearchType, keyword: string) =>
  withQuery('/pages/open/search/search-select', { searchType, keyword })
