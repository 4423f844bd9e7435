import type { OrderCustomerService } from '@contract/mall'
import type { ShopProfile } from '@contract/shop/staff'
import { pick } from '@rules/pick'
import { timeText } from '../../clock'
import { collection } from '../../database'
import { findable } from '../../findable'
import { freeDigits } from '../../random'
import { readersOf } from '../../readers'
import { tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { categoryWith } from '../common/category'
import { regionNames } from '../common/region'
import { employees, managersOf, type Employee } from '../organisation/employee'
import { categoriesFor, mayIn, staffWith } from '../organisation/employee-business'
import { addBusiness } from '../organisation/org-business'
import { business, changeOrganisation, organisations } from '../organisation/organisation'
import { serviceContact } from '../organisation/public-organisation'
import { seedFreights } from './goods/freight'
import { seedServices } from './goods/shop-service'

/** The shop of an organisation. */
export interface Shop {
  shopCode: string
  orgCode: string
  shopName: string
  shopLogo: string
  shopIntro: string
  /** What it mainly sells: a category of the first level, or 0. */
  categoryId: number
  /** The district, or only the city until the shop tells more. */
  areaId: string
  address: string
  createTime: string
  /** The employees who answer its buyers, by their numbers. */
  serviceStaff: string[]
  /** The code that it was invited with: that of another shop. */
  invitedBy: string
  /** How many pieces were paid here. */
  soldTotal: number
}

const blank = { invitedBy: '', soldTotal: 0 }
export const shops = collection<Shop, typeof blank>('shop', 'shopCode', blank)

/** All shops, by their names. */
export const shopSearch = findable('shop', shops, ({ shopName }) => shopName, {
  age: () => 0,
  // In steps of about five percent: not every sale moves the shop.
  sales: ({ soldTotal }) => Math.floor(Math.log1p(soldTotal) * 20),
})

function found(shop: Readonly<Shop> | undefined) {
  if (!shop) throw refuse('店铺不存在')
  return shop
}

/** The shop of an organisation; refuses one that has none. */
export const shopOf = (orgCode: string) => found(shops.find({ orgCode }))
export const shopWith = (shopCode: string) => found(shops.get(shopCode))

/** From now on the organisation sells to everybody. What is not told is taken from the organisation. */
export function openShop(orgCode: string, fields: Partial<Shop> = {}) {
  const { orgShortName, orgLogo, orgDesc, orgAddress, cityAreaId } = organisations.get(orgCode)!
  const shop = shops.add({
    shopCode: freeDigits(8, shops.get),
    orgCode,
    shopName: orgShortName,
    shopLogo: orgLogo,
    shopIntro: orgDesc,
    categoryId: 0,
    areaId: cityAreaId,
    address: orgAddress,
    createTime: timeText(),
    serviceStaff: [],
    ...fields,
  })
  shopSearch.keep(shop.shopCode, undefined, shop)
  seedFreights(orgCode, shop.areaId)
  seedServices(orgCode)
  addBusiness(orgCode, business.shop)
  changeOrganisation(orgCode, { shopCode: shop.shopCode })
  return shop
}

/** What a shop tells everybody about itself. */
export const shopProfile = ({ orgCode, categoryId, ...shop }: Readonly<Shop>): ShopProfile => ({
  ...pick(shop, 'shopCode', 'shopName', 'shopLogo', 'shopIntro', 'areaId', 'address'),
  mergerName: regionNames(shop.areaId)?.join() ?? '',
  orgName: organisations.get(orgCode)!.orgName,
  categoryName: categoryWith(categoryId)?.categoryName ?? '',
  createTime: shop.createTime.slice(0, 10),
})

/** The staff who arrange the shop follow a change of it, its categories or its first page, and so do its visitors. */
export function tellShop(orgCode: string) {
  const shop = shops.find({ orgCode })
  if (!shop) return
  const staff = staffWith(orgCode, business.shop, 'categories', 'featured', 'promotions')
  tellChange('shop', shop.shopCode, [...staff, ...readersOf('shop', shop.shopCode)])
}

const keepShop = (shop: Readonly<Shop>, fields: Partial<Shop>) =>
  shopSearch.keep(shop.shopCode, shop, shops.change(shop.shopCode, fields))

export function changeShop(shop: Readonly<Shop>, fields: Partial<Shop>) {
  keepShop(shop, fields)
  tellShop(shop.orgCode)
}

export function countSoldBy(orgCode: string, count: number) {
  const shop = shopOf(orgCode)
  keepShop(shop, { soldTotal: shop.soldTotal + count })
}

/** Whether an employee has the right to answer the buyers of the shop. */
export const mayServe = (employee: Readonly<Employee>) =>
  employee.state === 1 &&
  mayIn(employee, business.shop, 'service') &&
  categoriesFor(employee, 'service')?.length !== 0

/** More employees of the shop's organisation answer its buyers. */
export function addServiceStaff(shop: Readonly<Shop>, staff: readonly Readonly<Employee>[]) {
  if (!staff.every(mayServe)) throw refuse('该员工没有客服权限')
  const numbers = staff.map(({ orgEmployeeNo }) => orgEmployeeNo)
  changeShop(shop, { serviceStaff: [...new Set([...shop.serviceStaff, ...numbers])] })
}

/** Somebody stops answering the buyers. They keep the right to. */
export const removeServiceStaff = (shop: Readonly<Shop>, orgEmployeeNo: string) =>
  changeShop(shop, { serviceStaff: shop.serviceStaff.filter((one) => one !== orgEmployeeNo) })

/** Who answers the buyers of a shop: those who were chosen and still may. */
export const serviceStaffOf = ({ serviceStaff }: Readonly<Shop>) =>
  serviceStaff.flatMap((orgEmployeeNo) => employees.get(orgEmployeeNo) ?? []).filter(mayServe)

export function isShopContact(employee: Readonly<Employee>) {
  const shop = shops.find({ orgCode: employee.orgCode })
  return !!shop && shop.serviceStaff.includes(employee.orgEmployeeNo) && mayServe(employee)
}

/**
 * The same as buyers see them, for goods of one category of the third level or for all. Where nobody was chosen, they ask
 * who runs the organisation.
 */
export function shopServiceOf(shop: Readonly<Shop>, categoryId = 0): OrderCustomerService[] {
  const chosen = serviceStaffOf(shop).filter(
    (employee) => !categoryId || categoriesFor(employee, 'service')?.includes(categoryId) !== false,
  )
  return (chosen.length ? chosen : managersOf(shop.orgCode).slice(0, 1)).map(serviceContact)
}
