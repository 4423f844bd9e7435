import type { SupplyCalls } from '@contract/storefront/supply'
import type { Handlers } from '../../call'
import { noteReader } from '../../readers'
import { categoriesOf } from '../../records/common/category'
import { serviceBetween } from '../../records/contacts/customer'
import { asEmployee, identitiesOf, personal } from '../../records/identity/identity'
import { organisations } from '../../records/organisation/organisation'
import { orgProfile } from '../../records/relation/relation-books'
import { supplyContacts, supplyGoodsDetail } from '../../records/trade/goods/supply'
import { suppliedGoods } from '../../records/trade/goods/supply-search'
import { refuse } from '../../refuse'
import { follow, purchases } from './purchases'

export const supply: Handlers<SupplyCalls> = {
  ...purchases,
  'supply/goods/getSupplyGoodsDetail'(call) {
    follow(call, [call.ask])
    return supplyGoodsDetail(call.ask.supplyGoodsCode, identitiesOf(call.caller))
  },
  'customer-service/getSupplyGoodsCustomerServiceList': ({ caller, ask }) =>
    supplyContacts(ask.supplyGoodsCode, identitiesOf(caller)),

  'supply/getMySupplyByOrg'(call) {
    const { orgCode, myIdentyType } = call.ask
    if (!organisations.get(orgCode)) throw refuse('该组织不存在')
    const mine = myIdentyType === 2 ? asEmployee(call.employee) : personal(call.caller)
    const service = serviceBetween({ orgCode }, mine)
    const supplyGoodsList = service ? suppliedGoods(service) : []
    follow(call, supplyGoodsList)
    if (service) noteReader(call.caller.userAccountNo, 'provider', service.serviceId)
    const categoryList = categoriesOf(supplyGoodsList.map(({ threeCategoryId }) => threeCategoryId))
    return { orgInfo: orgProfile(orgCode), categoryList, supplyGoodsList }
  },
}
