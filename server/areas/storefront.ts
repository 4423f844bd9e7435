import type { StorefrontCalls } from '@contract/storefront'
import { refuse, type Handlers } from '../call'
import { categoriesOf } from '../records/category'
import { asEmployee, personal } from '../records/identity'
import { organisations } from '../records/organisation'
import { orgProfile } from '../records/relation-books'
import { serviceBetween } from '../records/service'
import { suppliedGoods } from '../records/supply'

export const storefront: Handlers<StorefrontCalls> = {
  'supply/getMySupplyByOrg'(call) {
    const { orgCode, myIdentyType } = call.ask
    if (!organisations.get(orgCode)) throw refuse('该组织不存在')
    const mine = myIdentyType === 2 ? asEmployee(call.employee) : personal(call.caller)
    const service = serviceBetween({ orgCode }, mine)
    const supplyGoodsList = service ? suppliedGoods(service) : []
    const categoryList = categoriesOf(supplyGoodsList.map(({ threeCategoryId }) => threeCategoryId))
    return { orgInfo: orgProfile(orgCode), categoryList, supplyGoodsList }
  },
}
