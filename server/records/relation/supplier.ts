import type { Buyer, ProviderShop, SuppliedSorts, Supplier, SupplierInfo } from '@contract/providers'
import { pick } from '@rules/pick'
import { refuse } from '../../refuse'
import { categories } from '../common/category'
import { providerContactsOf, services, type Service } from '../contacts/customer'
import { groupsOf } from '../contacts/group'
import { contactsFor } from '../contacts/relation-staff'
import { identityOf, type Identity } from '../identity/identity'
import { userInfoOf } from '../identity/user-info'
import { employees } from '../organisation/employee'
import { teamsOfEmployee } from '../organisation/team'
import { categoriesWith } from '../trade/goods/goods-index'
import { shops } from '../trade/shop'
import { suppliedGoods, suppliedTotal } from '../trade/goods/supply-search'
import { orgProfile, providerRow } from './relation-books'

/** Those of the customer who deal with the supplier deal with all of its contacts. */
const buyersFrom = ({ buyers }: Readonly<Service>): Buyer[] =>
  buyers.map((orgEmployeeNo) => {
    const { employeeName, employeeLogo, jobName } = employees.get(orgEmployeeNo)!
    const department = teamsOfEmployee(orgEmployeeNo).map(({ teamName }) => teamName)
    return { orgEmployeeNo, employeeName, employeeLogo, job: jobName, department: department.join('、') }
  })

const supplierRow = (service: Readonly<Service>): Supplier => ({
  ...providerRow(service, service.customerCode),
  contactsId: service.serviceId,
  buyerList: buyersFrom(service),
  ...suppliedTotal(service),
})

/** All who supply an organisation, with what its managers sort them by. */
export function supplierBook(orgCode: string) {
  const supplierList = services.filter({ customerCode: orgCode }).map(supplierRow)
  const countIn = (id: number) => supplierList.filter(({ supplySorts }) => supplySorts.includes(id)).length
  const sortShowList: SuppliedSorts[] = categories
    .map(({ categoryName: letter, children }) => ({
      letter,
      sortList: children
        .map(({ categoryId: id, categoryName: name }) => ({ id, name, number: countIn(id) }))
        .filter(({ number }) => number > 0),
    }))
    .filter(({ sortList }) => sortList.length > 0)
  return { supplierList, group: groupsOf(orgCode, 5), sortShowList }
}

/** A service provider as its customer's supplier. */
export function supplierInfo(mine: Identity, service: Readonly<Service>): SupplierInfo {
  const orgInfo = orgProfile(service.orgCode)
  const buyerList = buyersFrom(service)
  return {
    orgInfo: { ...orgInfo, fullAreaName: orgInfo.mergerName },
    supplierContacts: contactsFor(mine, service).map((contact) => ({ ...contact, buyerList })),
    supplyList: suppliedGoods(service),
  }
}

export function supplierPerson(service: Readonly<Service>, orgEmployeeNo: string) {
  if (!providerContactsOf(service).includes(orgEmployeeNo)) throw refuse('该联系人不存在')
  return { employeeInfo: userInfoOf(identityOf(2, orgEmployeeNo)), buyerList: buyersFrom(service) }
}

export function providerShop(code: string): ProviderShop {
  const shop = shops.find({ orgCode: code })
  if (!shop) throw refuse('该服务商还没有开通店铺')
  const sells = categoriesWith({ orgCode: code, state: 1 }).map(({ categoryName }) => categoryName)
  const shown = pick(shop, 'orgCode', 'shopCode', 'shopName', 'shopLogo')
  return { ...shown, categoryName: sells.join('、') }
}
