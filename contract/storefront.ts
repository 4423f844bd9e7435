import type { IdentityType } from './account'
import type { PageAsk, PageData } from './calls'
import type { OrgProfile } from './customers'
import type { GoodsDetail, GoodsListRow } from './goods'

/** Goods that an organisation supplies, as lists show them. */
export interface SupplyGoods {
  supplyGoodsCode: string
  supplyGoodsName: string
  mainImgUrl: string
  /** What its cheapest and its dearest kind cost, in yuan. */
  minSellPrice: number
  maxSellPrice: number
  /** How many pieces there are. */
  saleTotal: number
  /** The category that it belongs to, one of the third level. */
  threeCategoryId: number
}

export interface GoodsCategory {
  categoryId: number
  categoryName: string
}

/** What an organisation supplies to whoever asks. */
export interface SupplyCatalogue {
  orgInfo: OrgProfile
  categoryList: GoodsCategory[]
  supplyGoodsList: SupplyGoods[]
}

export interface StorefrontCalls {
  'goods/getGoodsDetail': { ask: { goodsCode: string }; data: GoodsDetail }
  /** Sorted by 3 or 7 how much was sold, 5 the lowest price, 4 or 6 the highest; otherwise the newest first. */
  'goods-search/searchGoodsList': {
    ask: PageAsk & { keyword: string; orderType: number }
    data: PageData<GoodsListRow>
  }
  /** Asked by a person, or by an employee for the organisation in the header. */
  'supply/getMySupplyByOrg': {
    ask: { orgCode: string; myIdentyType: IdentityType }
    data: SupplyCatalogue
  }
}
