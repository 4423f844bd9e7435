import { final, type Flag, type PageAsk } from '@contract/calls'
import type { GoodsListRow } from '@contract/goods'
import type { GoodsCalls, PictureForm, SkuChange } from '@contract/shop/goods'
import type { UploadedFile } from '../../../call'
import { keepPicture } from '../../../files'
import { typedMoney } from '../../../money'
import { refuse } from '../../../refuse'
import { checkedText, listIn } from '../../../texts'
import { aboveCategory } from '../../common/category'
import type { Employee } from '../../organisation/employee'
import { categoriesFor, mayIn } from '../../organisation/employee-business'
import { business, isOpen, organisations } from '../../organisation/organisation'
import { editGoods, editSkus, goods, onSale, skus, type Goods } from './goods'
import { isOnlySupplied, type GoodsSearch } from './goods-index'
import { findGoods } from './goods-view'
import { shopOf } from '../shop'
import { checkedBase, typedCount } from './publishing'

/** Where somebody manages goods; undefined for everywhere. */
const scopeOf = (employee: Readonly<Employee>) => categoriesFor(employee, 'goods')

/** Refuses who manages goods in other categories only. */
export function checkScope(employee: Readonly<Employee>, categoryId: number) {
  if (scopeOf(employee)?.includes(aboveCategory(categoryId)) === false) throw refuse('您没有该类目商品的权限')
}

/** The shop in which an employee sells, empty for who only supplies; refuses where neither can be done. */
export function sellingAt(employee: Readonly<Employee>) {
  const organisation = organisations.get(employee.orgCode)!
  const { shopCode } = isOpen(organisation, business.supply) ? organisation : shopOf(employee.orgCode)
  return mayIn(employee, business.shop, 'goods') ? shopCode : ''
}

/** Goods as their seller has them on sale: without a shop, `state` says whether they are supplied. */
export const asSoldAt = <Row extends GoodsListRow>(shopCode: string, row: Row): Row =>
  shopCode ? row : { ...row, state: row.supplied ?? row.state, shopCode }

/** Goods that an employee manages; refuses those of others. */
export function ownGoods(employee: Readonly<Employee>, goodsCode: string) {
  const found = goods.get(goodsCode)
  if (found?.orgCode !== employee.orgCode) throw refuse('商品不存在')
  if (!sellingAt(employee) && !isOnlySupplied(found)) throw refuse('该商品已归店铺管理', final)
  checkScope(employee, found.categoryId)
  return found
}

/** A page of the goods that an employee manages, on sale or not. */
export function findOwnGoods(employee: Readonly<Employee>, { state, ...search }: GoodsSearch, page: PageAsk) {
  const { orgCode } = employee
  const categoryIds = scopeOf(employee)
  const shopCode = sellingAt(employee)
  const supplied = state === undefined ? {} : { supplied: state === 1 }
  const shelf = shopCode ? { state } : { onlySupplied: true, ...supplied }
  const found = findGoods({ ...search, ...shelf, orgCode, ...(categoryIds && { categoryIds }) }, page)
  return { ...found, records: found.records.map((row) => asSoldAt(shopCode, row)) }
}

/** Puts goods on sale, or takes them off the shelf for everybody. */
export function shelve(employee: Readonly<Employee>, one: Readonly<Goods>, state: Flag) {
  if (state && !skus.find({ goodsCode: one.goodsCode, state: 1 }))
    throw refuse('所有规格都已下架，请先上架规格')
  editGoods(one, { ...onSale(sellingAt(employee), state), emptied: '' })
}

type BaseForm = GoodsCalls['mgr/shop/goods/updateGoodsBaseInfo']['ask']

/** The pictures of a form in their order: those that stay, and new ones; last what a colleague has added meanwhile. */
function picturesIn(json: string, before: readonly string[], files: readonly UploadedFile[]) {
  const given = listIn<PictureForm>(json)
  const known = new Set(given.map(({ resourceId }) => resourceId))
  const chosen = given.flatMap(({ type, name = '', resourceId = '' }) => {
    if (type === 'add') return keepPicture(files, name)
    return type === 'normal' && before.includes(resourceId) ? resourceId : []
  })
  return [...chosen, ...before.filter((picture) => !known.has(picture))]
}

/** Pictures that are taken out are kept all the same: orders and chats may show them. */
export function changeBaseInfo(one: Readonly<Goods>, form: BaseForm, files: readonly UploadedFile[]) {
  const carousels = picturesIn(form.goodsCarouselImg, one.carousels, files)
  const details = picturesIn(form.goodsDetailImg, one.details, files)
  if (!carousels.length) throw refuse('商品轮播图至少上传一张')
  if (carousels.length > 10 || details.length > 20) throw refuse('图片数量过多')
  editGoods(one, {
    carousels,
    details,
    mainImgUrl: carousels[0]!,
    ...checkedBase(one.orgCode, form),
    goodsIntro: checkedText(form.goodsIntro, '商品文字介绍', 5300),
    goodsDesc: '',
  })
}

export function changeSkus(one: Readonly<Goods>, json: string, files: readonly UploadedFile[]) {
  const changes = listIn<SkuChange>(json).map((form): Parameters<typeof editSkus>[1][number] => {
    const sku = skus.get(String(form.goodsSkuCode))
    if (sku?.goodsCode !== one.goodsCode) throw refuse('商品规格不存在')
    const sellPrice = typedMoney(String(form.sellPrice), true)
    const marketPrice = typedMoney(String(form.marketPrice), true)
    if (sellPrice > marketPrice) throw refuse(`规格:${sku.specValue},销售价必须小于市场价`)
    const pictures = { 0: sku.skuImgUrl, 1: '', 2: '' }
    const skuImgUrl =
      form.imgState === 1 ? keepPicture(files, String(form.skuImgFileName)) : pictures[form.imgState ?? 0]
    return [
      sku.goodsSkuCode,
      {
        sellPrice,
        marketPrice,
        skuImgUrl,
        minBuyNum: typedCount(form.minBuyNum ?? '', 1, '最低购买量必须是大于0整数格式'),
        state: form.state ? 1 : 0,
      },
    ]
  })
  editSkus(one, changes)
}
