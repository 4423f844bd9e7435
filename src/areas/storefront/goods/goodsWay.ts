import type { GoodsDetail, GoodsListRow } from '@contract/goods'
import { goodsPage } from '@rules/pages'
import { onMounted } from 'vue'
import { usePage } from '@/components/page/usePage'
import { whenIdle } from '@/platform/idle'
import { fetchAhead } from '@/platform/pages/stack'

/** What every list knows of goods. */
type KnownGoods = Pick<GoodsListRow, 'goodsCode' | 'goodsName' | 'mainImgUrl' | 'minSellPrice'> &
  Partial<GoodsListRow>

/** Gives a way to the page of goods, which shows at once what the list knows of them. */
export function useGoodsWay() {
  const { navigateTo } = usePage()
  onMounted(() => whenIdle(() => fetchAhead(goodsPage(''))))
  return (goods: KnownGoods) => navigateTo(goodsPage(goods.goodsCode), goods)
}

/** Goods that a list has handed over, until the server tells the rest: in no state yet. */
export function knownGoods(given: unknown): GoodsDetail | undefined {
  if (!given) return
  const { goodsCode, goodsName, mainImgUrl, minSellPrice, ...row } = given as KnownGoods
  return {
    goodsCode,
    goodsName,
    mainImgUrl,
    minSellPrice,
    maxSellPrice: row.maxSellPrice ?? minSellPrice,
    minMarketPrice: row.minMarketPrice ?? 0,
    shopCode: row.shopCode ?? '',
    shopName: row.shopName ?? '',
    goodsMinCarousels: [mainImgUrl],
    goodsMaxCarousels: [mainImgUrl],
    goodsMinDeatilImgs: [],
    goodsCountState: 1,
    state: 0,
    postageTemplate: null,
    stockGoodsSpecList: [],
    goodsSkus: [],
    goodsServices: [],
    goodsSku: [],
    attrs: [],
    goodsIntro: '',
    goodsSortName: '',
    stockGoodsCode: '',
    createTime: '',
    stockTotal: 0,
    saleTotal: 0,
  }
}
