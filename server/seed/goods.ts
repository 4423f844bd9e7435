import { $util } from '@rules/util'
import { ago } from '../clock'
import { allCategories } from '../records/common/category'
import { freightsOf } from '../records/trade/goods/freight'
import { publish, skus, specList, type Goods, type NewSku } from '../records/trade/goods/goods'
import { servicesOf } from '../records/trade/goods/shop-service'
import { addSort, sortsBelow } from '../records/trade/goods/shop-sort'
import { picture } from './people'
import { care, factors, kinds } from './shelves'

/** Publishes goods in every combination of what their specs offer. */
function publishKinds(
  fields: Parameters<typeof publish>[0],
  specs: Record<string, string[]>,
  kindOf: (skuAttrs: string[]) => Omit<NewSku, 'skuAttrs'>,
) {
  const combined = $util.calcDescartes(Object.values(specs)).map((values) => [values].flat())
  return publish(
    { ...fields, stockGoodsSpecList: specList(specs) },
    combined.map((skuAttrs) => ({ skuAttrs, ...kindOf(skuAttrs) })),
  )
}

const categoryNamed = (name: string, level: 3 | 4) =>
  allCategories.find(({ categoryName, nlevel }) => nlevel === level && categoryName === name)!.categoryId

/** The number of a shop's category by its name, below another one; a new one where there is none. */
function sortNamed(orgCode: string, above: string, name: string) {
  const named = (pid: number, name: string) =>
    sortsBelow(orgCode, pid).find(({ goodsSortName }) => goodsSortName === name) ??
    addSort(orgCode, pid, name)
  return named(named(-1, above).shopGoodsSortId, name).shopGoodsSortId
}

const day = 24 * 3600

/** Publishes what a line of `shelves` tells. */
function addSample(orgCode: string, line: string, index: number, given: Partial<Goods>) {
  const [goodsName = '', category = '', sort = '', files = '', ...more] = line.split(' | ')
  const [asked, pieces, sold, intro = '', facts = '', kind = 'one'] = more
  const [above = '', below = ''] = sort.split('/')
  const [price, stock] = [Number(asked), Number(pieces)]
  const pictures = files.split(' ').map((file) => picture(`goods-${file}`))
  const freights = freightsOf(orgCode)
  const freight = freights[price > 200 && above === '家具' ? 2 : index % 2]
  const fields = {
    orgCode,
    goodsName,
    categoryId: categoryNamed(category, 4),
    shopGoodsSortId: sortNamed(orgCode, above, below),
    postageTemplateId: freight?.postageTemplateId ?? '',
    serviceIds: servicesOf(orgCode)
      .slice(0, 1 + (index % 3))
      .map(({ shopServiceId }) => shopServiceId),
    goodsIntro: intro,
    goodsDesc: `${intro}\n${care[below] ?? care[above]}`,
    attrs: (facts.match(/\S+:\S+/g) ?? []).map((fact) => {
      const [attrName = '', attrValue = ''] = fact.split(':')
      return { attrName, attrValue: attrValue.replaceAll('->', ' ') }
    }),
    mainImgUrl: pictures[0]!,
    carousels: pictures,
    details: pictures,
    soldTotal: Number(sold),
    state: kind === 'off' ? 0 : 1,
    withdrawn: kind === 'off' ? 1 : 0,
    ...given,
  } as const
  return publishKinds(fields, kinds[kind] ?? kinds.one!, (values) => {
    const dearer = values.reduce((product, value) => product * (factors[value] ?? 1), 1)
    const sellPrice = Number((price * dearer).toFixed(1))
    return {
      sellPrice,
      marketPrice: Math.ceil(sellPrice * 1.2),
      // The dearest kind of nine has run out.
      stockNum: values.join() === '特级,250克' ? 0 : stock,
      minBuyNum: price < 10 ? 5 : 1,
    }
  })
}

/** The goods of a sample shop, or some of them, published one a day until yesterday. */
export function addSamples(orgCode: string, table: string, given: Partial<Goods> = {}) {
  const lines = table.trim().split('\n')
  return lines.map((line, index) =>
    ago((lines.length - index) * day, () => addSample(orgCode, line, index, given)),
  )
}

/** Goods in short: what the plain kind and the dearest cost, and how many pieces there are of each. */
export type Offer = [
  name: string,
  /** Of the third level. */
  category: string,
  drawing: string,
  minSellPrice: number,
  maxSellPrice: number,
  saleTotal: number,
]

/** New goods of an organisation: as they are, and where some cost more, in a gift box too. */
export const addGoods = (orgCode: string, goods: readonly Offer[], fields: Partial<Goods>) =>
  goods.map(([goodsName, category, drawing, price, dearest, stockNum]) =>
    publishKinds(
      {
        ...fields,
        orgCode,
        goodsName,
        categoryId: categoryNamed(category, 3) * 100 + 1,
        mainImgUrl: picture(drawing),
      },
      { 包装: dearest > price ? ['标准装', '礼盒装'] : ['标准装'] },
      ([packing]) => ({ sellPrice: packing === '礼盒装' ? dearest : price, stockNum }),
    ),
  )

/** Goods on the shelf of a shop; goods that an organisation supplies, and does not sell in a shop. */
export const sell = (orgCode: string, goods: readonly Offer[]) => addGoods(orgCode, goods, {})
export const offer = (orgCode: string, goods: readonly Offer[]) =>
  addGoods(orgCode, goods, { state: 0, supplied: 1 })

/** The code by which goods are bought as they are. */
export const plainSku = ({ goodsCode }: Readonly<Goods>) => skus.find({ goodsCode })!.goodsSkuCode
