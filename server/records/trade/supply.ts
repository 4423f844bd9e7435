import type { SupplySort, SupplySetting } from '@contract/customers'
import type { SupplyGoods } from '@contract/storefront'
import { collection } from '../../database'
import { refuse } from '../../refuse'
import { aboveCategory, categories, categoriesOf, plainCategory } from '../common/category'
import { services, type Service } from '../contacts/customer'

/** Goods that an organisation offers to those whom it serves. */
interface OfferedGoods extends SupplyGoods {
  orgCode: string
}

export const supplyGoods = collection<OfferedGoods>('supplyGoods', 'supplyGoodsCode')

/** The categories of the second level in which an organisation has goods. */
const offeredIn = (orgCode: string) =>
  new Set(supplyGoods.filter({ orgCode }).map(({ threeCategoryId }) => aboveCategory(threeCategoryId)))

/** What the organisation supplies to its customer: the goods of the categories that its managers have opened. */
export const suppliedGoods = ({ orgCode, supplyState, supplySorts }: Readonly<Service>): SupplyGoods[] =>
  supplyState === 0
    ? []
    : supplyGoods
        .filter({ orgCode })
        .filter(({ threeCategoryId }) => supplySorts.includes(aboveCategory(threeCategoryId)))

export const supplySetting = ({ supplyState, supplySorts }: Readonly<Service>): SupplySetting => ({
  supplyState,
  supplyList: categoriesOf(supplySorts),
})

/** All that could be supplied to a customer, with a mark at what is. */
export function supplySorts({ orgCode, supplySorts }: Readonly<Service>): SupplySort[] {
  const offered = offeredIn(orgCode)
  return categories
    .map((category) => ({
      ...plainCategory(category),
      children: category.children
        .filter(({ categoryId }) => offered.has(categoryId))
        .map((child) => ({ ...plainCategory(child), isSupply: supplySorts.includes(child.categoryId) })),
    }))
    .filter(({ children }) => children.length > 0)
}

export function changeSupplySorts(service: Readonly<Service>, added: number[], removed: number[]) {
  const offered = offeredIn(service.orgCode)
  if (!added.every((categoryId) => offered.has(categoryId))) throw refuse('该类目没有商品')
  const kept = service.supplySorts.filter((categoryId) => !removed.includes(categoryId))
  services.change(service.serviceId, { supplySorts: [...new Set([...kept, ...added])] })
}
