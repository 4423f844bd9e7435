import type { IdentityType } from './account'
import type { PageAsk, PageData } from './calls'
import type { OrgProfile } from './customers'
import type { CategoryName } from './category'
import type {
  GoneGoods,
  GoneSupplyGoods,
  GoodsDetail,
  GoodsListRow,
  SupplyGoods,
  SupplyGoodsDetail,
} from './goods'

/** What an organisation supplies to whoever asks. */
export interface SupplyCatalogue {
  orgInfo: OrgProfile
  categoryList: CategoryName[]
  supplyGoodsList: SupplyGoods[]
}

export interface StorefrontCalls {
  'goods/getGoodsDetail': { ask: { goodsCode: string }; data: GoodsDetail | GoneGoods }
  /** Sorted by 3 or 7 how much was sold, 5 the lowest price, 4 or 6 the highest; otherwise the newest first. */
  'goods-search/searchGoodsList': {
    ask: PageAsk & { keyword: string; orderType: number }
    data: PageData<GoodsListRow>
  }
  /** Gone for who is not supplied with it under any identity. */
  'supply/goods/getSupplyGoodsDetail': {
    ask: { supplyGoodsCode: string }
    data: SupplyGoodsDetail | GoneSupplyGoods
  }
  /** Asked by a person, or by an employee for the organisation in the header. */
  'supply/getMySupplyByOrg': {
    ask: { orgCode: string; myIdentyType: IdentityType }
    data: SupplyCatalogue
  }
}
