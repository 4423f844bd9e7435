import type { PageAsk } from '@contract/calls'
import type { Favourite, FavouriteCalls } from '@contract/storefront/favourite'
import { pick } from '@rules/pick'
import type { Handlers } from '../../call'
import { mapPage, newestPage } from '../../page'
import { noteReader } from '../../readers'
import { addFavourite, favourites, isFavourite, removeFavourite } from '../../records/trade/goods/favourite'
import { goods } from '../../records/trade/goods/goods'
import { goodsRow } from '../../records/trade/goods/goods-view'
import { shopWith } from '../../records/trade/shop'

/** A page of what a person keeps of one kind, each as `row` tells it. */
function pageWith<Row>(
  userAccountNo: string,
  collectType: Favourite['collectType'],
  page: PageAsk,
  row: (targetCode: string) => Row,
) {
  const found = newestPage(favourites, { userAccountNo, collectType }, page)
  return mapPage(found, ({ targetCode }) => ({ targetCode, ...row(targetCode) }))
}

export const favourite: Handlers<FavouriteCalls> = {
  'user-collect/getUserCollectState': ({ caller, ask }) => ({
    collectState: isFavourite(caller.userAccountNo, ask) ? 1 : 0,
  }),
  'user-collect/saveUserCollect'({ caller, ask }) {
    addFavourite(caller.userAccountNo, ask)
  },
  'user-collect/deleteUserCollect'({ caller, ask }) {
    removeFavourite(caller.userAccountNo, ask)
  },
  'user-collect/pageUserGoodsCollect': ({ caller: { userAccountNo }, ask }) =>
    pageWith(userAccountNo, 1, ask, (goodsCode) => {
      noteReader(userAccountNo, 'goods', goodsCode)
      const row = goodsRow(goods.get(goodsCode)!)
      return {
        ...pick(row, 'goodsName', 'mainImgUrl', 'minSellPrice', 'state', 'saleTotal'),
        ...pick(row, 'shopCode', 'shopName'),
      }
    }),
  'user-collect/pageUserShopCollect': ({ caller: { userAccountNo }, ask }) =>
    pageWith(userAccountNo, 2, ask, (shopCode) => {
      noteReader(userAccountNo, 'shop', shopCode)
      return pick(shopWith(shopCode), 'shopCode', 'shopName', 'shopLogo', 'shopIntro')
    }),
}
