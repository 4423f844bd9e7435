import type { Flag, PageAsk, PageData } from '../calls'
import type { GoodsListRow } from '../goods'
import type { ShopGoodsSortNode } from './publish'

type ShownGoods = Pick<GoodsListRow, 'goodsName' | 'mainImgUrl' | 'minSellPrice' | 'maxSellPrice'>

/** A picture on the shop's first page, which may lead to goods. */
export interface FeaturedAd extends ShownGoods {
  shopGoodsResourceId: number
  /** 1 in the carousel, 2 below it. */
  resourceType: 1 | 2
  resourceUrl: string
  goodsCode: string | null
  /** 1 stands on top. */
  topState: Flag
  /** 1 is shown. */
  state: Flag
}

/** Goods in one of the lists on the shop's first page. */
export interface NaviGoods extends ShownGoods {
  shopGoodsNaviId: number
  goodsCode: string
  topState: Flag
  /** 0 while the goods are off the shelf, where buyers don't see them. */
  state: Flag
}

type OneAd = Pick<FeaturedAd, 'shopGoodsResourceId'>
type OneNavi = Pick<NaviGoods, 'shopGoodsNaviId'>
/** 1 recommended, 2 hot. */
interface InNavi {
  naviType: 1 | 2
  keywords: string
}
/** 1 up, -1 down, past those that stand on top as well, or don't either. */
interface Step {
  increment: 1 | -1
}
interface OneSort {
  goodsSortId: number
}
/** `pid` is -1 on the first level. */
interface SortLevel {
  level: 1 | 2
  pid: number
}

/** How a shop arranges what buyers see. */
export interface WindowCalls {
  'mgr/shop/shopGoodsSort/listShopGoodsSort': { ask: SortLevel; data: ShopGoodsSortNode[] }
  'mgr/shop/shopGoodsSort/addGoodsSort': { ask: SortLevel & { sortName: string }; data: null }
  'mgr/shop/shopGoodsSort/updateGoodsSortName': { ask: OneSort & { sortName: string }; data: null }
  'mgr/shop/shopGoodsSort/deleteGoodsSort': { ask: OneSort; data: null }
  'mgr/shop/shopGoodsSort/listGoodsOfShopGoodsSort': {
    ask: OneSort & { keywords: string }
    data: GoodsListRow[]
  }

  'mgr/shop/shopGoodsResource/listShopGoodsResource': {
    ask: Pick<FeaturedAd, 'resourceType'>
    data: FeaturedAd[]
  }
  'mgr/shop/shopGoodsResource/getShopGoodsResource': { ask: OneAd; data: FeaturedAd }
  /** Goods to which a picture can lead. */
  'mgr/shop/shopGoodsResource/pageGoods': {
    ask: PageAsk & { keywords: string }
    data: PageData<GoodsListRow>
  }
  /** With the picture in the field "file". An empty `goodsCode` leads nowhere. */
  'mgr/shop/shopGoodsResource/addResource': {
    ask: Pick<FeaturedAd, 'resourceType'> & { goodsCode: string }
    data: null
  }
  'mgr/shop/shopGoodsResource/updateResource': {
    ask: OneAd & Pick<FeaturedAd, 'resourceType'> & { goodsCode: string }
    data: null
  }
  'mgr/shop/shopGoodsResource/updateConnectGoods': { ask: OneAd & { goodsCode: string }; data: null }
  'mgr/shop/shopGoodsResource/updateRank': { ask: OneAd & Step; data: null }
  'mgr/shop/shopGoodsResource/updateState': { ask: OneAd & { state: Flag }; data: null }
  'mgr/shop/shopGoodsResource/updateTopState': { ask: OneAd & { topState: Flag }; data: null }
  'mgr/shop/shopGoodsResource/deleteShopGoodsResource': { ask: OneAd; data: null }

  'mgr/shop/shopGoodsNavi/listNaviGoods': { ask: InNavi; data: NaviGoods[] }
  /** Goods on the shelf that are not in the list yet. */
  'mgr/shop/shopGoodsNavi/pageGoodsOutOfNavi': { ask: InNavi & PageAsk; data: PageData<GoodsListRow> }
  'mgr/shop/shopGoodsNavi/addGoodsToNavi': {
    ask: Pick<InNavi, 'naviType'> & { goodsCodeArr: string[] }
    data: null
  }
  'mgr/shop/shopGoodsNavi/updateRank': { ask: OneNavi & Step; data: null }
  'mgr/shop/shopGoodsNavi/updateTopState': { ask: OneNavi & { topState: Flag }; data: null }
  'mgr/shop/shopGoodsNavi/deleteShopGoodsNavi': { ask: OneNavi; data: null }
}
