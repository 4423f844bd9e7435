import type { SearchCalls } from '@contract/storefront/search'
import { now } from '../../../clock'
import { categoryWith, findCategories } from '../../common/category'
import type { Identity } from '../../identity/identity'
import { organisations } from '../../organisation/organisation'
import type { Goods } from './goods'
import { searchIndex } from './goods-index'
import { goodsAt } from './goods-view'
import { suppliedTo, type SupplySearch } from './supply-search'
import { shopOf } from '../shop'

type HotWords = SearchCalls['search/getHotSearchTotal']['data']

const hour = 3600
let known: { words: Omit<HotWords, 'supplyHot'>; until: number } | undefined

/** Those that stand there most often and fit, up to ten. */
function mostFrequent(words: string[], fits: (word: string) => boolean = () => true) {
  const counts = new Map<string, number>()
  for (const word of words) counts.set(word, (counts.get(word) ?? 0) + 1)
  const found: string[] = []
  for (const [word] of [...counts].sort(([, one], [, other]) => other - one)) {
    if (found.length === 10) break
    if (fits(word)) found.push(word)
  }
  return found
}

type Index = (search: SupplySearch) => ReturnType<typeof searchIndex>
const inShops: Index = (search) => searchIndex({ ...search, state: 1 })
const bestOf = (index: Index) => goodsAt(index({ order: 'sales' }).read(200, 0))

/** Goods are found by their names: the name of their category is offered only where it finds some. */
const finds = (index: Index) => (keyword: string) => index({ keyword }).count(1) > 0

/** Of what kind goods are, and how their names begin. */
const kindsOf = (goods: readonly Readonly<Goods>[], index: Index) =>
  mostFrequent(
    goods.flatMap(({ categoryId, goodsName }) => [
      categoryWith(categoryId)!.categoryName,
      goodsName.split(' ', 1)[0]!,
    ]),
    finds(index),
  )

/** Of what kind the goods are that sell best, and who sells them; worked out once an hour. */
export function hotWords() {
  if (known && known.until > now()) return known.words
  const best = bestOf(inShops)
  const words = {
    goodsHot: kindsOf(best, inShops),
    shopHot: mostFrequent(best.map(({ orgCode }) => shopOf(orgCode).shopName)),
    orgInfoHot: mostFrequent(best.map(({ orgCode }) => organisations.get(orgCode)!.orgShortName)),
  }
  known = { words, until: now() + hour }
  return words
}

/** The same of what somebody is supplied with. */
export function supplyHotFor(mine: Identity) {
  const index = suppliedTo(mine)
  return kindsOf(bestOf(index), index)
}

/** Categories with the keyword, then goods. */
export function tipsFor(keyword: string) {
  const categories = findCategories(keyword)
    .map(({ categoryName }) => categoryName)
    .filter(finds(inShops))
  const found = goodsAt(inShops({ keyword, order: 'sales' }).read(10, 0))
  return [...new Set([...categories.slice(0, 5), ...found.map(({ goodsName }) => goodsName)])]
}
