import type { IdentityType } from './account'
import type { OrgProfile } from './customers'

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
  /** Asked by a person, or by an employee for the organisation in the header. */
  'supply/getMySupplyByOrg': {
    ask: { orgCode: string; myIdentyType: IdentityType }
    data: SupplyCatalogue
  }
}
