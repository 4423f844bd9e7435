import type { ShopGoodsSortNode } from '@contract/shop/publish'
import { collection } from '../../../database'
import { newId } from '../../../random'
import { tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import { requiredText } from '../../../texts'
import { staffWith } from '../../organisation/employee-business'
import { business } from '../../organisation/organisation'
import { goods } from './goods'
import { tellShop } from '../shop'

/** A category by which a shop sorts its goods, apart from those of the platform. */
interface ShopSort {
  shopGoodsSortId: number
  orgCode: string
  /** The one above; -1 on top. Goods belong to those below one. */
  pid: number
  goodsSortName: string
}

const shopSorts = collection<ShopSort>('shopSort', 'shopGoodsSortId')

const most = 100

/** One of the organisation's; refuses every other. */
export function sortOf(orgCode: string, shopGoodsSortId: number) {
  const sort = shopSorts.get(String(shopGoodsSortId))
  if (sort?.orgCode !== orgCode) throw refuse('分类不存在')
  return sort
}

/** One that can hold goods, or 0 for none. */
export function checkedSort(orgCode: string, shopGoodsSortId: number | '') {
  if (!shopGoodsSortId) return 0
  const sort = shopSorts.get(String(shopGoodsSortId))
  if (sort?.orgCode !== orgCode) throw refuse('店铺分类已被删除，请重新选择')
  if (sort.pid < 0) throw refuse('请选择二级分类')
  return shopGoodsSortId
}

export const sortName = (shopGoodsSortId: number) =>
  (shopGoodsSortId && shopSorts.get(String(shopGoodsSortId))?.goodsSortName) || ''

function checkedName(orgCode: string, pid: number, name: string, shopGoodsSortId = 0) {
  const goodsSortName = requiredText(name, '分类名称', 20)
  const other = shopSorts.find({ orgCode, pid, goodsSortName })
  if (other && other.shopGoodsSortId !== shopGoodsSortId) throw refuse('该分类已存在')
  return goodsSortName
}

export function addSort(orgCode: string, pid: number, name: string) {
  if (pid !== -1 && sortOf(orgCode, pid).pid !== -1) throw refuse('店铺分类最多两级')
  if (shopSorts.count({ orgCode, pid }, most) >= most) throw refuse(`同级分类最多${most}个`)
  const goodsSortName = checkedName(orgCode, pid, name)
  tellShop(orgCode)
  return shopSorts.add({ shopGoodsSortId: newId(), orgCode, pid, goodsSortName })
}

export function renameSort({ shopGoodsSortId, orgCode, pid }: Readonly<ShopSort>, name: string) {
  const goodsSortName = checkedName(orgCode, pid, name, shopGoodsSortId)
  shopSorts.change(String(shopGoodsSortId), { goodsSortName })
  tellShop(orgCode)
  // Their category stands beside the goods.
  tellChange('goods', undefined, staffWith(orgCode, business.shop, 'goods'))
}

const countIn = ({ orgCode, shopGoodsSortId }: Readonly<ShopSort>) =>
  goods.count({ orgCode, shopGoodsSortId })

export function removeSort(sort: Readonly<ShopSort>) {
  const { orgCode, shopGoodsSortId } = sort
  if (shopSorts.find({ orgCode, pid: shopGoodsSortId })) throw refuse('该分类下存在子类，不能删除')
  if (countIn(sort)) throw refuse('该分类下存在商品，不能删除')
  shopSorts.remove(String(shopGoodsSortId))
  tellShop(orgCode)
}

export const sortsBelow = (orgCode: string, pid = -1): ShopGoodsSortNode[] =>
  shopSorts.filter({ orgCode, pid }).map((sort) => ({
    shopGoodsSortId: sort.shopGoodsSortId,
    goodsSortName: sort.goodsSortName,
    goodsCnt: pid === -1 ? 0 : countIn(sort),
  }))

/** Both levels. */
export const sortTree = (orgCode: string) =>
  sortsBelow(orgCode).map((sort) => ({ ...sort, children: sortsBelow(orgCode, sort.shopGoodsSortId) }))
