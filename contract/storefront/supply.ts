import type { IdentityType } from '../account'
import type { PageAsk, PageData } from '../calls'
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

/** One kind of goods that an identity means to buy. `skuState` is that of `ShoppingCartItem`. */
export interface PurchasesCartItem extends OneSupplyGoods {
  purchasesCartId: string
  supplyGoodsSkuCode: string
  supplyGoodsName: string
  /** Who supplies it. */
  orgName: string
  specValue: string
  skuImgUrl: string
  sellPrice: number
  cartNum: number
  saleNum: number
  minBuyNum: number
  skuState: number
}

/** The same by the category of the goods. */
interface PurchasesCartGroup {
  threeCategoryId: number
  threeCategoryName: string
  items: PurchasesCartItem[]
}

/** The organisation for which an employee buys; empty for the person. */
interface BuysFor {
  myOrgCode: string
}

/** Who searches: the person, or an employee for the organisation with this code. */
export interface SupplySearch extends PageAsk {
  indentityType: IdentityType
  indentityCode?: string
  keyword: string
  /** 4 the lowest price first, 5 the highest; otherwise the newest. */
  orderType: number
}

/** A supplier with what was found there: the first few, and how many there are. */
export interface SupplyShopResult extends Pick<OrgProfile, 'orgCode' | 'orgName' | 'orgLogo'> {
  /** The names of its region, with commas between. */
  mergerName: string
  supplyGoodsList: SupplyGoods[]
  supplyTotal: number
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

  'supply/goods/search/searchSupplyGoodsList': { ask: SupplySearch; data: PageData<SupplyGoods> }
  'supply/goods/search/searchSupplyGoodsByShopList': { ask: SupplySearch; data: PageData<SupplyShopResult> }
  'mgr/org/purchases/goods/searchSupplyGoodsByShopList': {
    ask: SupplySearch
    data: PageData<SupplyShopResult>
  }

  'purchasesCart/getPurchasesCartCategory': { ask: BuysFor; data: PurchasesCartGroup[] }
  /** `addType` 1 adds to the number, 2 sets it. */
  'purchasesCart/savePurchasesCart': {
    ask: BuysFor & OneSupplyGoods & { supplyGoodsSkuCode: string; cartNum: number; addType: 1 | 2 }
    data: null
  }
  'purchasesCart/deletePurchasesCart': { ask: BuysFor & { purchasescartIds: string[] }; data: null }
}
