import type { AsSeen, Flag, PageAsk } from '@contract/calls'
import type { QuickGoods, QuickGoodsSku } from '@contract/quick-trade/manage'
import type { CartAsSeen, QuickCartItem, QuickGoodsChoice } from '@contract/quick-trade/offer'
import type { QuickOrderGoods } from '@contract/quick-trade/order'
import { pick } from '@rules/pick'
import { passes } from '@rules/search'
import { $validate } from '@rules/validate'
import { collection } from '../../../database'
import { mapPage, pageOf } from '../../../page'
import { newNo } from '../../../random'
import { tellChange } from '../../../reach'
import { readersOf } from '../../../readers'
import { refuse } from '../../../refuse'
import { checkSeen, signOf } from '../../../seen'
import { listIn, requiredText } from '../../../texts'
import { staffWith } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import { dropLines, linesOf, linesWith, setLine, type CartLine } from '../mall/cart'

interface StoredGoods extends Omit<QuickGoods, 'quickGoodsSkuList'> {
  orgCode: string
}
interface StoredSku extends QuickGoodsSku {
  quickGoodsCode: string
}

/** What organisations sell in chats: there is no stock of it. Each kind is a record of its own. */
const quickGoods = collection<StoredGoods>('quickGoods', 'quickGoodsCode')
const quickSkus = collection<StoredSku>('quickGoodsSku', 'quickGoodsSkuCode')

const most = 999_999

const shown = ({ orgCode: _, ...goods }: Readonly<StoredGoods>): QuickGoods => ({
  ...goods,
  quickGoodsSkuList: quickSkus
    .filter({ quickGoodsCode: goods.quickGoodsCode })
    .map(({ quickGoodsCode: _, ...sku }) => sku),
})

const fieldsOf = (orgCode: string, state: Flag | null) => (state === null ? { orgCode } : { orgCode, state })

const named = (orgCode: string, words: string, state: Flag | null) =>
  quickGoods
    .filter(fieldsOf(orgCode, state))
    .filter(({ quickGoodsName }) => passes(quickGoodsName, words))
    .reverse()

/** An organisation's goods whose names hold the words, the newest first. */
export const quickGoodsOf = (orgCode: string, words = '', state: Flag | null = null) =>
  named(orgCode, words, state).map(shown)

/** A page of the same. The list is headed by their number, so all are counted. */
export function pageQuickGoods(
  orgCode: string,
  { quickGoodsName: words, state, ...page }: PageAsk & { quickGoodsName: string; state: Flag | null },
) {
  const fields = fieldsOf(orgCode, state)
  const found = words.trim() ? named(orgCode, words, state) : undefined
  const goods = pageOf(
    page,
    () => found?.length ?? quickGoods.count(fields),
    (limit, skip) => found?.slice(skip, skip + limit) ?? quickGoods.newest(fields, limit, skip),
  )
  return mapPage(goods, shown)
}

/** Goods of the organisation itself; refuses those of others. */
function ownQuickGoods(orgCode: string, quickGoodsCode: string) {
  const goods = quickGoods.get(quickGoodsCode)
  if (goods?.orgCode !== orgCode) throw refuse('商品不存在')
  return goods
}

/** What a page changes, and sends back. */
const formOf = (goods: QuickGoods) => pick(goods, 'quickGoodsName', 'quickGoodsSkuList')

export function quickGoodsDetail(orgCode: string, quickGoodsCode: string) {
  const goods = shown(ownQuickGoods(orgCode, quickGoodsCode))
  return { ...goods, ...signOf(formOf(goods)) }
}

/** A new kind may come with such a code, by which its phone knows it again. */
const madeByPhone = /^[0-9a-f]{32}$/

/** A kind of goods as phones send it: untouched ones have no type. */
interface SentSku {
  type?: 'add' | 'update'
  quickGoodsSkuCode?: string
  skuName: string
  minSellNum: number | string
  state?: Flag
}

function sentSkus(text: string) {
  const rows = listIn<SentSku>(text)
  if (!rows.length) throw refuse('请添加商品规格')
  return rows
}

/** What of a kind can be changed. Prices are not: they are named for each order. */
function checkedSku({ skuName, minSellNum, state }: Partial<SentSku>) {
  if (!$validate.checkNumber(minSellNum) || Number(minSellNum) > most) throw refuse('起售量必须为大于0的整数')
  return {
    skuName: requiredText(String(skuName ?? ''), '规格名称', 50),
    minSellNum: Number(minSellNum),
    state: state === 0 ? 0 : 1,
  } as const
}

/** Who manages the goods, sells them, or chooses among those of the organisation, sees each change. */
const tellGoods = (orgCode: string, quickGoodsCode: string) =>
  tellChange('quickGoods', quickGoodsCode, [
    ...staffWith(orgCode, business.quick, 'offers', 'goods'),
    ...readersOf('quickGoods', orgCode),
  ])

interface GoodsForm {
  quickGoodsCode?: string
  quickGoodsName: string
  quickGoodsSkuJson: string
}

/** Adds goods with their kinds, or changes them. */
export function saveQuickGoods(orgCode: string, { quickGoodsCode, ...form }: GoodsForm) {
  const quickGoodsName = requiredText(form.quickGoodsName, '商品名称', 50)
  const goods = quickGoodsCode
    ? quickGoods.change(ownQuickGoods(orgCode, quickGoodsCode).quickGoodsCode, { quickGoodsName })
    : quickGoods.add({ quickGoodsCode: newNo(), orgCode, quickGoodsName, state: 1 })
  for (const row of sentSkus(form.quickGoodsSkuJson)) {
    if (row?.type !== 'add' && row?.type !== 'update') continue
    const code = String(row.quickGoodsSkuCode ?? '')
    const sku = quickSkus.get(code)
    if (!sku && row.type === 'add')
      quickSkus.add({
        quickGoodsSkuCode: madeByPhone.test(code) ? code : newNo(),
        quickGoodsCode: goods.quickGoodsCode,
        sellPrice: 0,
        ...checkedSku(row),
      })
    else if (sku?.quickGoodsCode !== goods.quickGoodsCode) throw refuse('商品规格不存在')
    else quickSkus.change(code, checkedSku(row))
  }
  tellGoods(orgCode, goods.quickGoodsCode)
  return goods.quickGoodsCode
}

/** Changes goods as somebody has found them; refuses what would undo a colleague's change. */
export function changeQuickGoods(orgCode: string, form: Required<GoodsForm> & AsSeen) {
  checkSeen(formOf(quickGoodsDetail(orgCode, form.quickGoodsCode)), form)
  saveQuickGoods(orgCode, form)
}

/** Sets the price that a kind has for everybody. No page does: it is for sample data. */
export const setStandardPrice = (quickGoodsSkuCode: string, sellPrice: number) =>
  quickSkus.change(quickGoodsSkuCode, { sellPrice })

export function setQuickState(orgCode: string, quickGoodsCode: string, state: Flag) {
  quickGoods.change(ownQuickGoods(orgCode, quickGoodsCode).quickGoodsCode, { state })
  tellGoods(orgCode, quickGoodsCode)
}

/** Gives a function that adds to goods how many of them a cart holds. */
export function choiceFor(cart: string) {
  const held = new Map(linesOf(cart).map(({ skuCode, cartNum }) => [skuCode, cartNum]))
  return ({ quickGoodsSkuList, ...goods }: QuickGoods): QuickGoodsChoice => {
    const prices = quickGoodsSkuList.flatMap(({ sellPrice }) => sellPrice || [])
    return {
      ...goods,
      minSellPrice: prices.length ? Math.min(...prices) : 0,
      maxSellPrice: Math.max(0, ...prices),
      quickGoodsSkuList: quickGoodsSkuList.map((sku) => ({
        ...sku,
        cartNum: held.get(sku.quickGoodsSkuCode) ?? 0,
      })),
    }
  }
}

export function cartItem({ cartLineId, skuCode, cartNum, setPrice }: Readonly<CartLine>): QuickCartItem {
  const { quickGoodsCode, state, ...sku } = quickSkus.get(skuCode)!
  const { quickGoodsName, state: goodsState } = quickGoods.get(quickGoodsCode)!
  return { ...sku, quickCartId: cartLineId, quickGoodsName, setPrice, cartNum, goodsState, skuState: state }
}

/** Sets how much of an organisation's goods a cart holds; 0 takes them out. */
export function setQuickLine(cart: string, orgCode: string, skuCode: string, cartNum: number) {
  const sku = quickSkus.get(skuCode)
  if (!sku || quickGoods.get(sku.quickGoodsCode)!.orgCode !== orgCode) throw refuse('商品不存在')
  if (!cartNum) return dropLines(linesOf(cart).filter((line) => line.skuCode === skuCode))
  if (!Number.isInteger(cartNum) || cartNum < 0 || cartNum > most) throw refuse('购买数量有误')
  if (cartNum < sku.minSellNum) throw refuse(`该商品${sku.minSellNum}份起购`)
  setLine(cart, skuCode, cartNum)
}

export const dropQuickLine = (cart: string, cartLineId: string) => dropLines(linesWith(cart, [cartLineId]))
export const clearQuickCart = (cart: string) => dropLines(linesOf(cart))

const asText = (lines: CartAsSeen['goods'] = []) =>
  lines.map((line) => [line.quickGoodsSkuCode, line.goodsAmount, line.sellPrice]).join()

/**
 * Takes all out of a cart for an offer, or an order. Refuses what is not sold, or not in such numbers, and a cart that holds
 * something else than the person sees.
 */
export function takeQuickLines(
  cart: string,
  priceOf: (item: QuickCartItem) => number,
  seen?: CartAsSeen['goods'],
): QuickOrderGoods[] {
  const items = linesOf(cart).map(cartItem)
  if (!items.length) throw refuse('您还未选择任何商品')
  clearQuickCart(cart)
  const lines = items.map((item) => {
    const { quickGoodsSkuCode, quickGoodsName, skuName, cartNum, minSellNum } = item
    if (!item.goodsState || !item.skuState) throw refuse(`${quickGoodsName}/${skuName} 已下架`)
    if (cartNum < minSellNum) throw refuse(`${quickGoodsName}/${skuName} ${minSellNum}份起购`)
    return { quickGoodsSkuCode, quickGoodsName, skuName, sellPrice: priceOf(item), goodsAmount: cartNum }
  })
  if (seen && asText(seen) !== asText(lines)) throw refuse('已选商品刚刚有变动，请核对后再提交')
  return lines
}
