import type { SupplySort, SupplySetting } from '@contract/customers'
import type { GoneSupplyGoods, SupplyGoods, SupplyGoodsDetail } from '@contract/goods'
import { pick } from '@rules/pick'
import { refuse } from '../../../refuse'
import { aboveCategory, categories, categoriesOf, plainCategory } from '../../common/category'
import {
  changeService,
  providerContactsOf,
  serviceBetween,
  tellBuyers,
  type Service,
} from '../../contacts/customer'
import type { Identity } from '../../identity/identity'
import { employees } from '../../organisation/employee'
import { business, isOpen, organisations } from '../../organisation/organisation'
import { serviceContact } from '../../organisation/public-organisation'
import { goods, skus, textOf, type Goods } from './goods'
import { categoriesWith } from './goods-index'

const categoryOf = ({ categoryId }: Readonly<Goods>) => aboveCategory(categoryId)

/** Whether goods can be supplied at all: those that are on the shelf of the shop, and those that are there only for this. */
const isOffered = ({ state, supplied }: Readonly<Goods>) => state === 1 || supplied === 1

/** The categories of the second level in which an organisation has goods to supply; none until it has opened that business. */
function offeredIn(orgCode: string) {
  const found = isOpen(organisations.get(orgCode)!, business.supply)
    ? categoriesWith({ orgCode, supplied: true })
    : []
  return new Set(found.map(({ categoryId }) => aboveCategory(categoryId)))
}

const isOpenTo = ({ supplyState, supplySorts }: Readonly<Service>, one: Readonly<Goods>) =>
  supplyState !== 0 && isOffered(one) && supplySorts.includes(aboveCategory(categoryOf(one)))

export function supplyRow(one: Readonly<Goods>): SupplyGoods {
  return {
    supplyGoodsCode: one.goodsCode,
    supplyGoodsName: one.goodsName,
    threeCategoryId: categoryOf(one),
    ...pick(one, 'mainImgUrl', 'minSellPrice', 'maxSellPrice', 'saleTotal'),
    attrs: one.attrs.slice(0, 4),
    ...pick(organisations.get(one.orgCode)!, 'orgName', 'orgLogo'),
  }
}

/** Whether an identity is supplied with some goods. */
export function isSuppliedTo(mine: Identity, one: Readonly<Goods>) {
  const service = serviceBetween(one, mine)
  return !!service && isOpenTo(service, one)
}

/** Goods with the service by which one of these identities gets them; undefined for whom they are not meant. */
function suppliedTo(identities: readonly Identity[], supplyGoodsCode: string) {
  const found = goods.get(supplyGoodsCode)
  if (!found || !isOffered(found)) return
  const services = identities.flatMap((one) => serviceBetween(found, one) ?? [])
  const service = services.find((one) => isOpenTo(one, found))
  const isOwn = identities.some(({ orgCode }) => orgCode === found.orgCode)
  return service || isOwn ? { found, service } : undefined
}

/** Whom a customer may ask about supplied goods: those who serve them. */
export function supplyContacts(supplyGoodsCode: string, identities: readonly Identity[]) {
  const { service } = suppliedTo(identities, supplyGoodsCode) ?? {}
  if (!service) return []
  return providerContactsOf(service)
    .flatMap((code) => employees.get(code) ?? [])
    .filter(({ state }) => state === 1)
    .map(serviceContact)
}

export function supplyGoodsDetail(
  supplyGoodsCode: string,
  identities: readonly Identity[],
): SupplyGoodsDetail | GoneSupplyGoods {
  const { found } = suppliedTo(identities, supplyGoodsCode) ?? {}
  if (!found) return { supplyGoodsCountState: 0 }
  return {
    ...supplyRow(found),
    ...pick(found, 'orgCode', 'updateTime', 'stockGoodsSpecList', 'attrs'),
    supplyGoodsCountState: 1,
    supplyGoodsIntro: textOf(found),
    goodsSkus: skus
      .filter({ goodsCode: found.goodsCode, state: 1 })
      .map((sku) => ({ ...sku, supplyGoodsSkuCode: sku.goodsSkuCode })),
    goodsMinCarousels: found.carousels,
    goodsMaxCarousels: found.carousels,
    goodsMinDeatilImgs: found.details,
  }
}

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

/** Opens goods to a customer, or closes them; all who buy for it see that. */
export function changeSupply(
  service: Readonly<Service>,
  fields: Partial<Pick<Service, 'supplyState' | 'supplySorts'>>,
) {
  changeService(service, fields)
  tellBuyers(service)
}

export function changeSupplySorts(service: Readonly<Service>, added: number[], removed: number[]) {
  const offered = offeredIn(service.orgCode)
  if (!added.every((categoryId) => offered.has(categoryId))) throw refuse('该类目没有商品')
  const kept = service.supplySorts.filter((categoryId) => !removed.includes(categoryId))
  changeSupply(service, { supplySorts: [...new Set([...kept, ...added])] })
}
