import type { Flag } from '@contract/calls'
import { isFoundBy } from '@rules/search'
import { sql } from '../../../database'
import { wordIndex, type Marks } from '../../../words'
import { aboveCategory, goodsCategories } from '../../common/category'
import type { Goods } from './goods'

const most = 2 ** 31 - 1

/** In what order goods can be listed, and the number that each order goes by. */
const orders = {
  time: { index: wordIndex('goodsByAge'), rank: () => 0 },
  price: {
    index: wordIndex('goodsByPrice'),
    rank: ({ minSellPrice }: Readonly<Goods>) => Math.min(Math.round(minSellPrice * 100), most),
  },
  stock: {
    index: wordIndex('goodsByStock'),
    rank: ({ saleTotal }: Readonly<Goods>) => Math.min(Math.max(0, saleTotal), most),
  },
  // In steps of about five percent: not every sale moves the goods.
  sales: {
    index: wordIndex('goodsBySales'),
    rank: ({ soldTotal }: Readonly<Goods>) => Math.floor(Math.log1p(soldTotal) * 20),
  },
}

/** By what goods are found besides their names. */
const marks = {
  seller: (orgCode: string) => `of${orgCode}`,
  state: (state: Flag) => `shelf${state}`,
  category: (categoryId: number) => `in${categoryId}`,
  sort: (shopGoodsSortId: number) => `sort${shopGoodsSortId}`,
  supplied: 'supplied',
  onlySupplied: 'onlySupplied',
  /** For nobody, neither in the shop nor supplied. */
  withheld: 'withheld',
  /** Nothing is left to be ordered; nothing is left at all. */
  soldOut: 'soldOut',
  gone: 'gone',
}

/** Whether goods were never meant for the shop. */
export const isOnlySupplied = ({ state, withdrawn }: Readonly<Goods>) => !state && !withdrawn

const marksOf = (goods: Readonly<Goods>) => [
  marks.seller(goods.orgCode),
  marks.state(goods.state),
  marks.category(aboveCategory(goods.categoryId)),
  marks.sort(goods.shopGoodsSortId),
  ...(goods.supplied ? [marks.supplied] : []),
  ...(isOnlySupplied(goods) ? [marks.onlySupplied] : []),
  ...(goods.supplied || goods.state ? [] : [marks.withheld]),
  ...(goods.saleTotal > 0 ? [] : [marks.soldOut]),
  ...(goods.stockTotal > 0 ? [] : [marks.gone]),
]

/** Keeps goods in all orders. */
export function indexGoods(before: Readonly<Goods> | undefined, goods: Readonly<Goods>) {
  const { seq } = sql<{ seq: number }>('SELECT seq FROM goods WHERE id = ?', goods.goodsCode)[0]!
  for (const { index, rank } of Object.values(orders)) {
    const placed = (one: Readonly<Goods>) => ({ rank: rank(one), text: one.goodsName, marks: marksOf(one) })
    index.set(seq, before && placed(before), placed(goods))
  }
}

interface GoodsFilter {
  /** Words of their names, or of those of their categories. */
  keyword?: string
  /** Only those of one organisation. */
  orgCode?: string
  /** Only those on the shelf, or off it. */
  state?: Flag
  shopGoodsSortId?: number
  /** Only those of some categories of the third level. */
  categoryIds?: readonly number[]
  /** Only those that can be supplied: what is on the shelf, and what is there only for this; or only those that cannot. */
  supplied?: boolean
  /** Only those that were never meant for the shop. */
  onlySupplied?: boolean
  /** All but what is on sale for customers alone. */
  forVisitors?: boolean
  /** Only those that some organisations supply, of these categories of the third level. */
  suppliedBy?: readonly { orgCode: string; categoryIds: readonly number[] }[]
  soldOut?: boolean
  gone?: boolean
}

export interface GoodsSearch extends GoodsFilter {
  order?: keyof typeof orders
  descending?: boolean
  /** Without these, by their codes. */
  except?: readonly string[]
}

/** No goods are in category 0: without any other, nothing is found. */
const inOneOf = (categoryIds: readonly number[]) => [0, ...categoryIds].map(marks.category)

const offered = [marks.supplied, marks.state(1)]

const wanted = (filter: GoodsFilter): Marks => [
  ...(filter.orgCode ? [marks.seller(filter.orgCode)] : []),
  ...(filter.state === undefined ? [] : [marks.state(filter.state)]),
  ...(filter.shopGoodsSortId ? [marks.sort(filter.shopGoodsSortId)] : []),
  ...(filter.categoryIds ? [inOneOf(filter.categoryIds)] : []),
  ...(filter.suppliedBy
    ? [
        offered,
        [
          ...inOneOf([]),
          ...filter.suppliedBy.map(({ orgCode, categoryIds }) => [
            marks.seller(orgCode),
            inOneOf(categoryIds),
          ]),
        ],
      ]
    : []),
  ...(filter.supplied === undefined ? [] : [filter.supplied ? offered : marks.withheld]),
  ...(filter.forVisitors ? [[marks.state(1), marks.withheld]] : []),
  ...(['onlySupplied', 'soldOut', 'gone'] as const).flatMap((name) => (filter[name] ? [marks[name]] : [])),
]

/** How many goods there are, up to a number, and the `seq` of some; the newest first when no order is named. */
export function searchIndex({ order = 'time', descending = true, except = [], ...filter }: GoodsSearch) {
  const { index } = orders[order]
  const sought = {
    keyword: filter.keyword ?? '',
    marks: wanted(filter),
    // Who looks for cups wants all that are sold as such, whatever their names.
    instead: (word: string) =>
      goodsCategories
        .filter(({ categoryName }) => isFoundBy(categoryName, word))
        .map(({ categoryId }) => marks.category(categoryId)),
  }
  const left = except.map((code) => sql<{ seq: number }>('SELECT seq FROM goods WHERE id = ?', code)[0]!.seq)
  return {
    count: (most: number) => index.count(sought, most, left),
    read: (limit: number, skip: number) => index.find(sought, descending, limit, skip, left),
  }
}

/** So many of the goods that are found tell who offers them. */
const mostFound = 1000

/** Who offers goods that are found by a keyword. */
export const sellersOf = (keyword: string) =>
  sql<{ orgCode: string }>(
    "SELECT DISTINCT body ->> 'orgCode' AS orgCode FROM goods WHERE seq IN (SELECT value FROM json_each(?))",
    JSON.stringify(searchIndex({ keyword, supplied: true }).read(mostFound, 0)),
  ).map(({ orgCode }) => orgCode)

/** The categories of the third level that have such goods. */
export const categoriesWith = (filter: GoodsFilter) =>
  goodsCategories.filter(({ categoryId }) => searchIndex({ ...filter, categoryIds: [categoryId] }).count(1))
