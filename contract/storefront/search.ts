import type { Nothing, PageAsk, PageData } from '../calls'
import type { GoodsListRow } from '../goods'
import type { PublicOrganisation } from '../members'

/** A shop that was found, with what sells best there. */
interface ShopSearchRow {
  shopCode: string
  shopName: string
  shopLogo: string
  /** Where it is, with blanks between the names. */
  areaShowName: string
  goodsList: GoodsListRow[]
}

type OrgSearchRow = Pick<PublicOrganisation, 'orgCode' | 'orgName' | 'orgLogo' | 'orgDesc'>

interface Words {
  keyword: string
}
export interface SearchAsk extends Words, PageAsk {
  orderType: number
}

/** What people type to find something; without words all is found. Tips are what somebody may be about to type. */
export interface SearchCalls {
  /** What many look for, by what is searched. */
  'search/getHotSearchTotal': {
    ask: Nothing
    data: { goodsHot: string[]; shopHot: string[]; supplyHot: string[]; orgInfoHot: string[] }
  }
  /** Sorted by 3 or 7 how much was sold, 5 the lowest price, 4 or 6 the highest; otherwise the newest first. */
  'goods-search/searchGoodsList': { ask: SearchAsk; data: PageData<GoodsListRow> }
  'goods-search/getGoodsSearchTip': { ask: Words; data: string[] }
  /** What many look for among goods. */
  'goods-search/getGoodsHotSearch': { ask: Nothing; data: string[] }
  /** Sorted by 1 how much was sold; otherwise the newest first. */
  'shop/search/searchShopList': { ask: SearchAsk; data: PageData<ShopSearchRow> }
  'shop/search/getShopSearchTip': { ask: Words; data: string[] }
  'orginfo/search/searchOrgList': { ask: SearchAsk; data: PageData<OrgSearchRow> }
  'orginfo/search/getOrgSearchTip': { ask: Words; data: string[] }
}
