import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'

const change = changeOf('member')

/** Who works in a shop, and what they may do there. */
export const shopEmployeeApi = {
  getShopEmployeeList: (orgCode: string) =>
    read('mgr/shop/shop-employee/getShopEmployeeList', {}, { orgCode }),
  getShopEmployeeRelList: (orgCode: string) =>
    read('mgr/shop/shop-employee/getShopEmployeeRelList', {}, { orgCode }),
  addShopEmployee: (orgCode: string, orgEmployeeNos: string) =>
    change('mgr/shop/shop-employee/addShopEmployee', { orgEmployeeNos }, { orgCode }),
  removeShopEmployee: (orgCode: string, orgBizEmployeeId: string) =>
    change('mgr/shop/shop-employee/removeShopEmployee', { orgBizEmployeeId }, { orgCode }),
  setShopManager: (orgCode: string, orgEmployeeNo: string) =>
    change('mgr/org/business/set/setShopManager', { orgEmployeeNo }, { orgCode }),
  cancleShopManager: (orgCode: string, orgEmployeeNo: string) =>
    change('mgr/org/business/set/cancleShopManager', { orgEmployeeNo }, { orgCode }),
  getShopEmployeePermissionList: (orgCode: string, orgEmployeeNo: string) =>
    read('mgr/shop/shop-employee/getShopEmployeePermissionList', { orgEmployeeNo }, { orgCode }),
  listOrgCategory: (orgCode: string) => read('shopweb/org/category/listOrgCategory', {}, { orgCode }),
}
