import type { IdentityType } from '../account'
import type { Flag, Nothing, PageAsk, PageData } from '../calls'
import type { QuickGoods, QuickGoodsSku } from './manage'
import type { QuickBuyer, QuickOrder, QuickOrderGoods } from './order'

/** Goods to choose from, with what a cart holds of them. */
export interface QuickGoodsChoice extends QuickGoods {
  minSellPrice: number
  maxSellPrice: number
  quickGoodsSkuList: (QuickGoodsSku & { cartNum: number })[]
}

/** A line of a cart. It can be ordered while both states are 1. */
export interface QuickCartItem extends Pick<
  QuickGoodsSku,
  'quickGoodsSkuCode' | 'skuName' | 'sellPrice' | 'minSellNum'
> {
  quickCartId: string
  quickGoodsName: string
  /** The price for this buyer; 0 while none is set. */
  setPrice: number
  cartNum: number
  goodsState: Flag
  skuState: Flag
}

/** What staff put together: `createType` 2 for the other one in a chat, 3 to be shared. */
interface SellerCart extends QuickBuyer {
  createType: 2 | 3
}

/** What somebody wants to have from an organisation, through one of its employees. */
interface BuyerCart {
  buyerType: IdentityType
  orgCode: string
  sellerEmpNo: string
}

interface ChoicePage<Cart> {
  ask: Cart & PageAsk & { quickGoodsName: string }
  data: PageData<QuickGoodsChoice>
}

/** Goods that a seller offers at a price, until somebody orders them. */
export interface QuickPreselection {
  /** Whoever has it may read the offer. */
  quickPreselectionCode: string
  createType: 2 | 3
  /** 1 open, 2 ordered. */
  state: 1 | 2
  /** 1 when its time is over. */
  expiryState: Flag
  expiryTime: string
  /** For whom it was made; empty for one that is shared. */
  buyerType: IdentityType | ''
  buyerUserLogo: string
  buyerNickName: string
  buyerEmployeeLogo: string
  buyerEmployeeShowName: string
  buyerOrgName: string
  sellerEmployeeLogo: string
  sellerEmployeeShowName: string
  sellerOrgName: string
  goodsList: QuickOrderGoods[]
  note: string
  goodsMoney: number
  postageMoney: number
  money: number
  /** The order that was made of it, for who may see that. */
  quickOrderCode: string
  createTime: string
  notice: string
}

/** What it takes to show a card in a WeChat chat. */
export interface WxShareParam {
  originalId: string
  devVerion: number
  webUrl: string
  quickPreselectionPath: string
  quickPreselectionImageUrl: string
  quickOrderPath: string
  quickOrderImageUrl: string
}

/** Somebody whom an employee can send an offer. */
export interface FriendsCustomer {
  customerType: IdentityType
  customerPersonCode: string
  customerName: string
  customerLogo: string
  customerOrgName: string
  customerImUserId: string
}

/** What a cart holds, as the person sees it: refused where another phone has changed it since. Older phones don't say. */
export interface CartAsSeen {
  goods?: Pick<QuickOrderGoods, 'quickGoodsSkuCode' | 'goodsAmount' | 'sellPrice'>[]
}

/** What two who chat put together, until it becomes an order. */
export interface OfferCalls {
  /** All at once, as older phones ask for them. */
  'mgr/quickTrade/sell/quickGoods/listQuickGoods': {
    ask: SellerCart & { quickGoodsName: string }
    data: QuickGoodsChoice[]
  }
  'mgr/quickTrade/sell/quickGoods/pageQuickGoods': ChoicePage<SellerCart>
  /** Sets how many there are; 0 takes the line out. */
  'mgr/quickTrade/quickCart/saveOrUpdateQuickCartOfSeller': {
    ask: SellerCart & { quickGoodsSkuCode: string; cartNum: number }
    data: null
  }
  'mgr/quickTrade/quickCart/listQuickCart': {
    ask: Omit<SellerCart, 'buyerOrgCode'>
    data: {
      buyerInfo: { userLogo: string; employeeLogo: string; orgName: string }
      buyerName: string
      cartList: QuickCartItem[]
    }
  }
  'mgr/quickTrade/quickCart/setPrice': {
    ask: SellerCart & { quickCartId: string; setPrice: string }
    data: null
  }
  'mgr/quickTrade/quickCart/deleteQuickCart': { ask: SellerCart & { quickCartId: string }; data: null }
  'mgr/quickTrade/quickCart/clearQuickCart': { ask: SellerCart; data: null }

  /** How long an offer can hold, in hours. */
  'quickTrade/preselection/getExpiryRange': {
    ask: Nothing
    data: { expiryRange: { key: string; value: number }[]; defulatIndex: number }
  }
  'mgr/quickTrade/preselection/saveQuickPreselection': {
    ask: SellerCart & CartAsSeen & { expiryHour: number; postageMoney: string; note: string }
    /** It goes into the chat with its buyer; one that is shared has none yet. */
    data: { quickPreselectionVO: QuickPreselection; quickPreselectionCode: string; buyerImUserId: string }
  }
  'mgr/quickTrade/preselection/getQuickPreselection': {
    ask: { quickPreselectionCode: string }
    data: QuickPreselection
  }
  'mgr/quickTrade/preselection/queryFriendsCustomer': { ask: { keyword: string }; data: FriendsCustomer[] }
  /** `quickOrderLink` is the page of the buyer's own order. */
  'quickTrade/preselection/getQuickPreselection': {
    ask: { quickPreselectionCode: string }
    data: {
      quickPreselection: QuickPreselection
      isBuyer: boolean
      /** Not every employee orders for their organisation. */
      mayOrder: boolean
      quickOrderLink: string
    }
  }
  'quickTrade/preselection/createQuickOrderOfBuyer': {
    ask: { quickPreselectionCode: string; buyerType: IdentityType; receiverAddressId: string }
    data: Pick<QuickOrder, 'quickOrderCode'>
  }
  'app/getWXShareParam': { ask: { type: number }; data: WxShareParam }

  /** All at once, as older phones ask for them. */
  'quickTrade/quickGoods/listQuickGoods': {
    ask: BuyerCart & { quickGoodsName: string }
    data: { goodsList: QuickGoodsChoice[]; cartList: QuickCartItem[] }
  }
  'quickTrade/quickGoods/pageQuickGoods': ChoicePage<BuyerCart>
  'quickTrade/quickCart/saveOrUpdateQuickCartOfBuyer': {
    ask: BuyerCart & { quickGoodsSkuCode: string; cartNum: number }
    data: null
  }
  'quickTrade/quickCart/listQuickCart': {
    ask: BuyerCart
    data: { orgInfo: { orgName: string; orgLogo: string }; cartList: QuickCartItem[] }
  }
  'quickTrade/quickCart/deleteQuickCart': { ask: BuyerCart & { quickCartId: string }; data: null }
  'quickTrade/quickCart/clearQuickCart': { ask: BuyerCart; data: null }
  'quickTrade/quickCart/createOrderOfBuyer': {
    ask: BuyerCart & CartAsSeen & { receiverAddressId: string; note: string }
    data: Pick<QuickOrder, 'quickOrderCode'>
  }
}
