import type { Favourite } from '@contract/storefront/favourite'
import { timeText } from '../../../clock'
import { collection } from '../../../database'
import { tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import { publicGoods } from './goods'
import { shopOf, shopWith } from '../shop'

interface Kept extends Favourite {
  /** The person, the kind and the code: nothing is kept twice. */
  id: string
  userAccountNo: string
  createTime: string
}

export const favourites = collection<Kept>('favourite', 'id')

const idOf = (userAccountNo: string, { collectType, targetCode }: Favourite) =>
  `${userAccountNo} ${collectType} ${targetCode}`

export const isFavourite = (userAccountNo: string, one: Favourite) =>
  !!favourites.get(idOf(userAccountNo, one))

function goodsOf(goodsCode: string) {
  const found = publicGoods(goodsCode)
  if (!found) throw refuse('商品不存在')
  return found
}

export function addFavourite(userAccountNo: string, { collectType, targetCode }: Favourite) {
  const one = { collectType, targetCode }
  if (isFavourite(userAccountNo, one)) return
  if (collectType === 2) shopWith(targetCode)
  else shopOf(goodsOf(targetCode).orgCode)
  favourites.add({ id: idOf(userAccountNo, one), userAccountNo, ...one, createTime: timeText() })
  tellChange('favourite', targetCode, [userAccountNo])
}

export function removeFavourite(userAccountNo: string, one: Favourite) {
  favourites.remove(idOf(userAccountNo, one))
  tellChange('favourite', one.targetCode, [userAccountNo])
}
