import type { ShopCalls } from '@contract/shop'
import type { Handlers } from '../call'
import { changeGoods, findOwnGoods, ownGoods } from '../records/trade/goods'
import { shopOf } from '../records/trade/shop'
import { refuse } from '../refuse'

export const shop: Handlers<ShopCalls> = {
  'shop/mgr/shop/goods/queryShopGoodsPage'({ employee: { orgCode }, ask }) {
    if (shopOf(orgCode).shopCode !== ask.shopCode) throw refuse('店铺不存在')
    const { keyword, state, stockZero } = ask
    return findOwnGoods(orgCode, { keyword, soldOut: stockZero, ...(state !== '' && { state }) }, ask)
  },
  'mgr/shop/goods/updateState'({ employee: { orgCode }, ask: { goodsCode, state } }) {
    changeGoods(ownGoods(orgCode, goodsCode).goodsCode, { state })
  },
}
