import type { ShopServiceStaff, StaffCalls } from '@contract/shop/staff'
import { pick } from '@rules/pick'
import type { Handlers } from '../../call'
import { keepPicture } from '../../files'
import { regionNames } from '../../records/common/region'
import { addStaff, candidatesFor, removeStaff, staffRows } from '../../records/organisation/business-staff'
import { memberOf, membersOf } from '../../records/organisation/employee'
import { openBusiness, rightsOf, setBusinessManager } from '../../records/organisation/employee-business'
import { business, organisations } from '../../records/organisation/organisation'
import { goodsCategories } from '../../records/common/category'
import {
  addServiceStaff,
  changeShop,
  mayServe,
  removeServiceStaff,
  serviceStaffOf,
  shopOf,
  shopProfile,
} from '../../records/trade/shop'
import { refuse } from '../../refuse'
import { checkSeen, signOf } from '../../seen'
import { checkedText, parsed, requiredText } from '../../texts'

const isText = (value: unknown): value is string => typeof value === 'string'

export const staff: Handlers<StaffCalls> = {
  'mgr/shop/getShopInfo'({ employee }) {
    const profile = shopProfile(shopOf(employee.orgCode))
    return { ...profile, ...signOf(profile) }
  },
  'mgr/shop/shop-setting/updateShopInfo'({ employee, ask, files }) {
    const shop = shopOf(employee.orgCode)
    checkSeen(shopProfile(shop), ask)
    if (!regionNames(ask.areaId)) throw refuse('请选择店铺所在地区')
    // Until it has one of its own, the shop shows the logo of its organisation.
    const { orgLogo } = organisations.get(shop.orgCode)!
    const before = shop.shopLogo === orgLogo ? '' : shop.shopLogo
    changeShop(shop, {
      shopName: requiredText(ask.shopName, '店铺名称', 20),
      shopIntro: checkedText(ask.shopIntro, '店铺简介', 500),
      areaId: ask.areaId,
      address: requiredText(ask.address, '店铺地址', 200),
      shopLogo: ask.logoType === 'add' ? keepPicture(files, 'shopLogo', before) : shop.shopLogo,
    })
  },

  'mgr/shop/shop-customer-service/listCustomerService': ({ employee }) =>
    serviceStaffOf(shopOf(employee.orgCode)).map((one): ShopServiceStaff => ({
      ...pick(one, 'orgEmployeeNo', 'employeeName', 'employeeLogo'),
      serviceName: one.outsideState ? one.outsideEmployeeName : '',
    })),
  'mgr/shop/shop-customer-service/listOrgEmployeeWithServicePurview'({ employee: { orgCode } }) {
    const { serviceStaff } = shopOf(orgCode)
    return membersOf(orgCode)
      .filter(mayServe)
      .map((one) => {
        const serves = serviceStaff.includes(one.orgEmployeeNo)
        const shown = pick(one, 'orgEmployeeNo', 'employeeName', 'employeeLogo')
        return { ...shown, checked: serves, disabled: serves }
      })
  },
  'mgr/shop/shop-customer-service/addShopCustomerService'({ employee: { orgCode }, ask }) {
    const chosen = parsed(ask.employeeCodeJson)
    if (!Array.isArray(chosen) || !chosen.every(isText)) throw refuse('提交的内容有误')
    addServiceStaff(
      shopOf(orgCode),
      chosen.map((no) => memberOf(orgCode, no)),
    )
  },
  'mgr/shop/shop-customer-service/deleteShopCustomerService'({ employee, ask }) {
    removeServiceStaff(shopOf(employee.orgCode), ask.orgEmployeeNo)
  },

  'mgr/shop/shop-employee/getShopEmployeeList': ({ employee }) => staffRows(employee, business.shop),
  'mgr/shop/shop-employee/getShopEmployeeRelList': ({ employee }) => candidatesFor(employee, business.shop),
  'mgr/shop/shop-employee/addShopEmployee'({ employee, ask }) {
    openBusiness(employee, business.shop)
    addStaff(employee, business.shop, ask.orgEmployeeNos)
  },
  'mgr/shop/shop-employee/removeShopEmployee'({ employee, ask }) {
    removeStaff(employee, business.shop, ask.orgBizEmployeeId, (member) => {
      if (member.shopManager && !employee.mainManager) throw refuse('组织管理员才能移除店铺管理员!')
    })
  },
  'mgr/shop/shop-employee/getShopEmployeePermissionList': ({ employee, ask }) =>
    rightsOf(memberOf(employee.orgCode, ask.orgEmployeeNo), business.shop),
  'mgr/org/business/set/setShopManager'({ employee, ask }) {
    setBusinessManager(memberOf(employee.orgCode, ask.orgEmployeeNo), business.shop, true)
  },
  'mgr/org/business/set/cancleShopManager'({ employee, ask }) {
    setBusinessManager(memberOf(employee.orgCode, ask.orgEmployeeNo), business.shop, false)
  },
  'shopweb/org/category/listOrgCategory': () => goodsCategories,
}
