import type { SearchCalls } from '@contract/storefront/search'
import { now } from '../../../clock'
import { categoryWith, findCategories } from '../../common/category'
import { organisations } from '../../organisation/organisation'
import { searchIndex } from './goods-index'
import { goodsAt } from './goods-view'
import { shopOf } from '../shop'

type HotWords = SearchCalls['search/getHotSearchTotal']['data']

const hour = 3600
let known: { words: HotWords; until: number } | undefined

/** Goods are found by their names: the name of their category is offered only where it finds some. */
const findsGoods = (keyword: string) => searchIndex({ keyword, state: 1 }).count(1) > 0

/** Those that stand there most often, up to ten. */
function mostFrequent(words: string[], fits: (word: string) => boolean = () => true) {
  const counts = new Map<string, number>()
  for (const word of words) counts.set(word, (counts.get(word) ?? 0) + 1)
  return [...counts]
    .sort(([, one], [, other]) => other - one)
    .map(([word]) => word)
    .filter(fits)
    .slice(0, 10)
}

/** Of what kind the goods are that sell best, and who sells them; worked out once an hour. */
export function hotWords(): HotWords {
  if (known && known.until > now()) return known.words
  const best = goodsAt(searchIndex({ state: 1, order: 'sales' }).read(200, 0))
  const goodsHot = mostFrequent(
    best.flatMap(({ categoryId }) => categoryWith(categoryId)?.categoryName ?? []),
    findsGoods,
  )
  const words = {
    goodsHot,
    supplyHot: goodsHot,
    shopHot: mostFrequent(best.map(({ orgCode }) => shopOf(orgCode).shopName)),
    orgInfoHot: mostFrequent(best.map(({ orgCode }) => organisations.get(orgCode)!.orgShortName)),
  }
  known = { words, until: now() + hour }
  return words
}

/** Categories with the keyword, then goods. */
export function tipsFor(keyword: string) {
  const categories = findCategories(keyword)
    .map(({ categoryName }) => categoryName)
    .filter(findsGoods)
  const found = goodsAt(searchIndex({ keyword, state: 1, order: 'sales' }).read(10, 0))
  return [...new Set([...categories.slice(0, 5), ...found.map(({ goodsName }) => goodsName)])]
}
