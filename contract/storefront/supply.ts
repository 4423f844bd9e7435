import type { IdentityType } from '../account'
import type { CategoryName } from '../category'
import type { OrgProfile } from '../customers'
import type { GoneSupplyGoods, SupplyGoods, SupplyGoodsDetail } from '../goods'
import type { OrderCustomerService } from '../mall'

/** What an organisation supplies to whoever asks. */
export interface SupplyCatalogue {
  orgInfo: OrgProfile
  categoryList: CategoryName[]
  supplyGoodsList: SupplyGoods[]
}

interface OneSupplyGoods {
  supplyGoodsCode: string
}

export interface SupplyCalls {
  /** Gone for who is not supplied with it under any identity. */
  'supply/goods/getSupplyGoodsDetail': { ask: OneSupplyGoods; data: SupplyGoodsDetail | GoneSupplyGoods }
  'customer-service/getSupplyGoodsCustomerServiceList': { ask: OneSupplyGoods; data: OrderCustomerService[] }
  /** Asked by a person, or by an employee for the organisation in the header. */
  'supply/getMySupplyByOrg': {
    ask: { orgCode: string; myIdentyType: IdentityType }
    data: SupplyCatalogue
  }
}
