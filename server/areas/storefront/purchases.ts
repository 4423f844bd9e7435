import type { PurchasesCartItem, SupplyCalls, SupplySearch } from '@contract/storefront/supply'
import type { Call, Handlers } from '../../call'
import { noteReader } from '../../readers'
import { aboveCategory, categoriesOf } from '../../records/common/category'
import type { Identity } from '../../records/identity/identity'
import { organisations } from '../../records/organisation/organisation'
import {
  dropLines,
  goodsInLine,
  linesOf,
  linesWith,
  priceLine,
  putInCart,
  supplyCart,
  type CartLine,
} from '../../records/trade/mall/cart'
import { goods, skus, skuStateOf } from '../../records/trade/goods/goods'
import { isSuppliedTo } from '../../records/trade/goods/supply'
import { findSupplied, findSuppliers } from '../../records/trade/goods/supply-search'
import { refuse } from '../../refuse'

const stateFor = (mine: Identity, skuCode: string) =>
  skuStateOf(skus.get(skuCode), (one) => isSuppliedTo(mine, one))

const goodsOf = ({ skuCode }: Readonly<CartLine>) => goods.get(skus.get(skuCode)!.goodsCode)!

function item(mine: Identity, line: Readonly<CartLine>): PurchasesCartItem {
  const { goodsCode, goodsSkuCode, goodsName, ...told } = goodsInLine(line)
  return {
    ...told,
    // Who is no longer supplied sees the old price, and not how much there is.
    ...(!isSuppliedTo(mine, goodsOf(line)) && { sellPrice: line.setPrice, saleNum: 0 }),
    purchasesCartId: line.cartLineId,
    supplyGoodsCode: goodsCode,
    supplyGoodsSkuCode: goodsSkuCode,
    supplyGoodsName: goodsName,
    orgName: organisations.get(goodsOf(line).orgCode)!.orgName,
    skuState: stateFor(mine, line.skuCode),
  }
}

/** What is searched for, and in which order. */
const searchIn = ({ keyword, orderType }: SupplySearch) => ({
  keyword,
  ...([4, 5].includes(orderType) && { order: 'price' as const, descending: orderType === 5 }),
})

/** Lets the caller learn of changes to these goods. */
export const follow = ({ caller }: Call<unknown>, rows: readonly { supplyGoodsCode: string }[]) =>
  noteReader(caller.userAccountNo, 'goods', ...rows.map(({ supplyGoodsCode }) => supplyGoodsCode))

function bySupplier(call: Call<SupplySearch>) {
  const found = findSuppliers(call.identity, searchIn(call.ask), call.ask)
  follow(
    call,
    found.records.flatMap(({ supplyGoodsList }) => supplyGoodsList),
  )
  return found
}

type Purchases = Pick<
  SupplyCalls,
  Extract<keyof SupplyCalls, `purchasesCart/${string}` | `${string}/search${string}`>
>

/** What an identity buys from its suppliers: the search among their goods, and the list of what it means to buy. */
export const purchases: Handlers<Purchases> = {
  'supply/goods/search/searchSupplyGoodsList'(call) {
    const found = findSupplied(call.identity, searchIn(call.ask), call.ask)
    follow(call, found.records)
    return found
  },
  'supply/goods/search/searchSupplyGoodsByShopList': bySupplier,
  'mgr/org/purchases/goods/searchSupplyGoodsByShopList': bySupplier,

  'purchasesCart/getPurchasesCartCategory'(call) {
    const { identity } = call
    const lines = linesOf(supplyCart(identity.identyCode)).map((line) => {
      const { goodsCode: supplyGoodsCode, categoryId } = goodsOf(line)
      return { supplyGoodsCode, sort: aboveCategory(categoryId), shown: item(identity, line) }
    })
    follow(call, lines)
    return categoriesOf(lines.map(({ sort }) => sort)).map(({ categoryId, categoryName }) => ({
      threeCategoryId: categoryId,
      threeCategoryName: categoryName,
      items: lines.filter(({ sort }) => sort === categoryId).map(({ shown }) => shown),
    }))
  },
  'purchasesCart/savePurchasesCart'({ identity, ask }) {
    const { supplyGoodsSkuCode, cartNum, addType } = ask
    if (stateFor(identity, supplyGoodsSkuCode) !== 1) throw refuse('该商品已下架或售罄')
    const cart = supplyCart(identity.identyCode)
    const { cartLineId } = putInCart(cart, supplyGoodsSkuCode, cartNum, { adds: addType === 1 })
    priceLine(cart, cartLineId, skus.get(supplyGoodsSkuCode)!.sellPrice)
  },
  'purchasesCart/deletePurchasesCart'({ identity, ask }) {
    dropLines(linesWith(supplyCart(identity.identyCode), ask.purchasescartIds))
  },
}
