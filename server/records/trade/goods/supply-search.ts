import type { PageAsk, PageData } from '@contract/calls'
import type { SupplyGoods } from '@contract/goods'
import type { SupplyShopResult } from '@contract/storefront/supply'
import { pick } from '@rules/pick'
import { pageOf } from '../../../page'
import { allCategories } from '../../common/category'
import { customerCodeOf, services, type Service } from '../../contacts/customer'
import type { Identity } from '../../identity/identity'
import { organisations } from '../../organisation/organisation'
import { searchIndex, type GoodsSearch } from './goods-index'
import { goodsAt } from './goods-view'
import { supplyRow } from './supply'

export type SupplySearch = Pick<GoodsSearch, 'keyword' | 'order' | 'descending'>

/** Of each supplier so many goods are shown, and so many are counted; its catalogue has them all. */
const shownGoods = 31
const countedGoods = 1000
/** With their goods, a few suppliers fill a page. */
const largestPage = 5

/** Who supplies an identity. */
const suppliersOf = (mine: Identity) =>
  services.filter({ customerCode: customerCodeOf(mine), supplyState: 1 })

/** Searches among what some suppliers offer to this customer. */
function searchAt(suppliers: readonly Readonly<Service>[]) {
  const suppliedBy = suppliers.map(({ orgCode, supplySorts }) => ({
    orgCode,
    categoryIds: allCategories
      .filter(({ nlevel, pId }) => nlevel === 3 && supplySorts.includes(pId))
      .map(({ categoryId }) => categoryId),
  }))
  return (search: SupplySearch) => searchIndex({ ...search, suppliedBy })
}

/** Searches among all that an identity is supplied with. */
export const suppliedTo = (mine: Identity) => searchAt(suppliersOf(mine))

/** What the organisation supplies to its customer: the goods of the categories that its managers have opened. */
export const suppliedGoods = (service: Readonly<Service>) =>
  service.supplyState ? goodsAt(searchAt([service])({ descending: false }).read(-1, 0)).map(supplyRow) : []

/** How many goods a customer is supplied with, and of which categories of the second level. */
export function suppliedTotal(service: Readonly<Service>) {
  const { supplyState, supplySorts } = service
  const count = (sorts: number[], most: number) =>
    supplyState ? searchAt([{ ...service, supplySorts: sorts }])({}).count(most) : 0
  return {
    supplyTotal: count(supplySorts, 100_000),
    supplySorts: supplySorts.filter((sort) => count([sort], 1)),
  }
}

/** A page of the goods that an identity is supplied with. */
export function findSupplied(mine: Identity, search: SupplySearch, page: PageAsk): PageData<SupplyGoods> {
  const { count, read } = suppliedTo(mine)(search)
  return pageOf(page, count, (limit, skip) => goodsAt(read(limit, skip)).map(supplyRow))
}

/** The same by suppliers: by price, whoever has the first goods comes first. */
export function findSuppliers(
  mine: Identity,
  search: SupplySearch,
  page: PageAsk,
): PageData<SupplyShopResult> {
  const found = suppliersOf(mine).flatMap((supplier) => {
    const goods = searchAt([supplier])(search)
    const [first] = goodsAt(goods.read(1, 0))
    return first ? [{ supplier, goods, price: first.minSellPrice }] : []
  })
  const sign = search.descending ? -1 : 1
  if (search.order === 'price') found.sort((a, b) => sign * (a.price - b.price))
  return pageOf(
    { ...page, pageSize: Math.min(page.pageSize, largestPage) },
    () => found.length,
    (limit, skip) =>
      found.slice(skip, skip + limit).map(({ supplier, goods }) => {
        const organisation = organisations.get(supplier.orgCode)!
        return {
          ...pick(organisation, 'orgCode', 'orgName', 'orgLogo'),
          mergerName: organisation.mergerName.replaceAll('-', ','),
          supplyGoodsList: goodsAt(goods.read(shownGoods, 0)).map(supplyRow),
          supplyTotal: goods.count(countedGoods),
        }
      }),
  )
}
