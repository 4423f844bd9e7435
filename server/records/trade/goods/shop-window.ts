import type { Flag } from '@contract/calls'
import type { FeaturedAd, NaviGoods } from '@contract/shop/window'
import { collection } from '../../../database'
import { discard } from '../../../files'
import { newId } from '../../../random'
import { refuse } from '../../../refuse'
import { goods, type Goods } from './goods'
import { tellShop } from '../shop'

/** Something that stands on the first page of a shop: goods in a list, or a picture that may lead to some. */
interface Shown {
  id: number
  orgCode: string
  list: WindowList
  /** Empty for a picture that leads nowhere. */
  goodsCode: string
  resourceUrl: string
  topState: Flag
  /** 0 while it is put aside. */
  state: Flag
  /** The lower ones come first. */
  rank: number
}
export type WindowList = 'recommended' | 'hot' | 'carousel' | 'pictures'

const shopWindow = collection<Shown>('shopWindow', 'id')

const most = 100

/** What stands in a list, in its order: what is pinned comes first. */
export const shownIn = (orgCode: string, list: WindowList) =>
  shopWindow
    .filter({ orgCode, list })
    .sort((one, other) => other.topState - one.topState || one.rank - other.rank)

/** An entry of the organisation in one of these lists; refuses every other. */
export function shownOf(orgCode: string, id: number, ...lists: WindowList[]) {
  const entry = shopWindow.get(String(id))
  if (entry?.orgCode !== orgCode || !lists.includes(entry.list)) throw refuse('内容不存在，请刷新后再试')
  return entry
}

export function changeShown({ id, orgCode }: Readonly<Shown>, fields: Partial<Shown>) {
  shopWindow.change(String(id), fields)
  tellShop(orgCode)
}

/** Only a picture may lead nowhere. */
function checkGoods({
  orgCode,
  goodsCode,
  resourceUrl,
}: Pick<Shown, 'orgCode' | 'goodsCode' | 'resourceUrl'>) {
  if (!goodsCode && resourceUrl) return
  if (goods.get(goodsCode)?.orgCode !== orgCode) throw refuse('商品不存在')
}

/** Puts something at the end of a list. Goods stand there once. */
export function show(orgCode: string, list: WindowList, goodsCode: string, resourceUrl = '') {
  checkGoods({ orgCode, goodsCode, resourceUrl })
  if (!resourceUrl && shopWindow.find({ orgCode, list, goodsCode })) return
  if (shopWindow.count({ orgCode, list }, most) >= most) throw refuse(`最多展示${most}个`)
  const id = newId()
  shopWindow.add({ id, orgCode, list, goodsCode, resourceUrl, topState: 0, state: 1, rank: id })
  tellShop(orgCode)
}

export function linkTo(entry: Readonly<Shown>, goodsCode: string) {
  checkGoods({ ...entry, goodsCode })
  changeShown(entry, { goodsCode })
}

/** Changes places with the next one above (1) or below (-1), if that is pinned as well, or neither is. */
export function move(entry: Readonly<Shown>, increment: 1 | -1) {
  const entries = shownIn(entry.orgCode, entry.list).filter(({ topState }) => topState === entry.topState)
  const other = entries[entries.findIndex(({ id }) => id === entry.id) - increment]
  if (!other) throw refuse('不能再移动了')
  changeShown(entry, { rank: other.rank })
  changeShown(other, { rank: entry.rank })
}

export const pin = (entry: Readonly<Shown>, topState: Flag) => changeShown(entry, { topState })

export function unshow({ id, orgCode, resourceUrl }: Readonly<Shown>) {
  shopWindow.remove(String(id))
  tellShop(orgCode)
  discard(resourceUrl)
}

const shownGoods = ({
  goodsName = '',
  mainImgUrl = '',
  minSellPrice = 0,
  maxSellPrice = 0,
}: Partial<Goods>) => ({
  goodsName,
  mainImgUrl,
  minSellPrice,
  maxSellPrice,
})

export const adOf = ({ id, list, resourceUrl, goodsCode, topState, state }: Readonly<Shown>): FeaturedAd => ({
  shopGoodsResourceId: id,
  resourceType: list === 'carousel' ? 1 : 2,
  resourceUrl,
  goodsCode: goodsCode || null,
  topState,
  state,
  ...shownGoods(goods.get(goodsCode) ?? {}),
})

export function naviOf({ id, goodsCode, topState }: Readonly<Shown>): NaviGoods {
  const shown = goods.get(goodsCode)!
  return { shopGoodsNaviId: id, goodsCode, topState, state: shown.state, ...shownGoods(shown) }
}
