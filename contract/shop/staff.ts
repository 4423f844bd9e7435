import type { AsSeen, Nothing, Seen } from '../calls'
import type { CategoryName } from '../category'
import type { BizCandidate, OrgBizEmployee, PermissionNode } from '../rights'

/** What a shop tells about itself. */
export interface ShopProfile {
  shopCode: string
  shopName: string
  shopLogo: string
  shopIntro: string
  areaId: string
  /** The names from the province down, joined with ",". */
  mergerName: string
  address: string
  orgName: string
  /** What it mainly sells. */
  categoryName: string
  /** When it opened. */
  createTime: string
}

/** Who answers the buyers. `serviceName` is the name for them, if it is another one. */
export interface ShopServiceStaff {
  orgEmployeeNo: string
  employeeName: string
  employeeLogo: string
  serviceName: string
}

interface OneEmployee {
  orgEmployeeNo: string
}

/** Who a shop is, and who works in it. */
export interface StaffCalls {
  'mgr/shop/getShopInfo': { ask: Nothing; data: ShopProfile & Seen }
  /** With the logo in the field "shopLogo" where `logoType` is "add"; "normal" keeps the one that is there. */
  'mgr/shop/shop-setting/updateShopInfo': {
    ask: Pick<ShopProfile, 'shopName' | 'shopIntro' | 'areaId' | 'address'> &
      AsSeen & {
        logoType: 'normal' | 'add'
        logoPath?: string
      }
    data: null
  }

  'mgr/shop/shop-customer-service/listCustomerService': {
    ask: { serviceType: number }
    data: ShopServiceStaff[]
  }
  /** Who has the right to answer buyers; those who do so already cannot be chosen again. */
  'mgr/shop/shop-customer-service/listOrgEmployeeWithServicePurview': {
    ask: Nothing
    data: (Omit<ShopServiceStaff, 'serviceName'> & { checked: boolean; disabled: boolean })[]
  }
  /** A JSON list of numbers. */
  'mgr/shop/shop-customer-service/addShopCustomerService': { ask: { employeeCodeJson: string }; data: null }
  'mgr/shop/shop-customer-service/deleteShopCustomerService': { ask: OneEmployee; data: null }

  'mgr/shop/shop-employee/getShopEmployeeList': { ask: Nothing; data: OrgBizEmployee[] }
  'mgr/shop/shop-employee/getShopEmployeeRelList': { ask: Nothing; data: BizCandidate[] }
  /** Several numbers are joined with ",". */
  'mgr/shop/shop-employee/addShopEmployee': { ask: { orgEmployeeNos: string }; data: null }
  'mgr/shop/shop-employee/removeShopEmployee': { ask: { orgBizEmployeeId: string }; data: null }
  'mgr/shop/shop-employee/getShopEmployeePermissionList': { ask: OneEmployee; data: PermissionNode[] }
  'mgr/org/business/set/setShopManager': { ask: OneEmployee; data: null }
  'mgr/org/business/set/cancleShopManager': { ask: OneEmployee; data: null }
  /** Where the organisation has goods, on the shelf or not. */
  'shopweb/org/category/listOrgCategory': { ask: Nothing; data: CategoryName[] }
}
