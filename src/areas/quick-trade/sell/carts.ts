import type { IdentityType } from '@contract/account'
import type { PageData } from '@contract/calls'
import type { QuickCartItem, QuickGoodsChoice } from '@contract/quick-trade/offer'
import { $validate } from '@rules/validate'
import { withoutAnswer } from '@/components/form/useSend'
import { change, read } from '@/shell/http'
import type { GoodsAsked } from './useGoodsSearch'

type Query = Record<string, string | undefined>
/** Parameters may hold the text "null", which stands for nothing. */
const given = (text = '') => ($validate.isEmpty(text) ? '' : text)
const buyerTypeIn = ({ buyerType }: Query): IdentityType => (given(buyerType) === '2' ? 2 : 1)

/** Whoever steps through numbers waits for each: the phone gives up sooner than elsewhere. */
const changeCart: typeof change = (path, ask, options) =>
  change(path, ask, { timeout: 10_000, ...options }).catch(withoutAnswer('操作异常'))

/** A cart as somebody fills it, and the goods that can be put into it. */
export interface QuickCart<Listing extends { cartList: QuickCartItem[] }> {
  /** What carts of the kind are for, by which the server tells of their changes. */
  kind: 'sell' | 'buy'
  read: () => Promise<Listing>
  goods: (asked: GoodsAsked) => Promise<PageData<QuickGoodsChoice>>
  /** Sets how many there are of a kind; 0 takes it out. */
  setCount: (quickGoodsSkuCode: string, cartNum: number) => Promise<unknown>
  drop: (line: QuickCartItem) => Promise<unknown>
  clear: () => Promise<unknown>
}

/** A line of a cart as the person sees it when they order, or offer, what it holds. */
export const seenLine = ({ quickGoodsSkuCode, cartNum: goodsAmount }: QuickCartItem, sellPrice: number) => ({
  quickGoodsSkuCode,
  goodsAmount,
  sellPrice,
})

/** What an employee offers to the buyer whom the page names, or (3) to whoever gets the offer. */
export function sellerCart(query: Query) {
  const orgCode = query.orgCode ?? ''
  const key = {
    createType: given(query.createType) === '3' ? 3 : 2,
    buyerType: given(query.buyerType) && buyerTypeIn(query),
    buyerCode: given(query.buyerCode),
    buyerOrgCode: given(query.buyerOrgCode),
  } as const
  const as = { orgCode }
  const calls = 'mgr/quickTrade/quickCart'
  return {
    kind: 'sell' as const,
    orgCode,
    key,
    goods: (asked: GoodsAsked) =>
      read('mgr/quickTrade/sell/quickGoods/pageQuickGoods', { ...key, ...asked }, as),
    read: () => read(`${calls}/listQuickCart`, key, as),
    setCount: (quickGoodsSkuCode: string, cartNum: number) =>
      changeCart(`${calls}/saveOrUpdateQuickCartOfSeller`, { ...key, quickGoodsSkuCode, cartNum }, as),
    drop: ({ quickCartId }: QuickCartItem) =>
      changeCart(`${calls}/deleteQuickCart`, { ...key, quickCartId }, as),
    clear: () => changeCart(`${calls}/clearQuickCart`, key, as),
    /** Names what a line costs this buyer. */
    setPrice: ({ quickCartId }: QuickCartItem, setPrice: string) =>
      changeCart(`${calls}/setPrice`, { ...key, quickCartId, setPrice }, as),
  }
}

export type SellerCart = ReturnType<typeof sellerCart>

/** What a person, or an organisation through an employee, would like to have from one salesperson. */
export function buyerCart(query: Query) {
  const buyer = { buyerType: buyerTypeIn(query), buyerOrgCode: given(query.buyerOrgCode) }
  const key = {
    buyerType: buyer.buyerType,
    orgCode: query.orgCode ?? '',
    sellerEmpNo: query.sellerEmpNo ?? '',
  }
  const as = { orgCode: buyer.buyerOrgCode }
  const calls = 'quickTrade/quickCart'
  return {
    kind: 'buy' as const,
    buyer,
    goods: (asked: GoodsAsked) => read('quickTrade/quickGoods/pageQuickGoods', { ...key, ...asked }, as),
    read: () => read(`${calls}/listQuickCart`, key, as),
    setCount: (quickGoodsSkuCode: string, cartNum: number) =>
      changeCart(`${calls}/saveOrUpdateQuickCartOfBuyer`, { ...key, quickGoodsSkuCode, cartNum }, as),
    drop: ({ quickCartId }: QuickCartItem) =>
      changeCart(`${calls}/deleteQuickCart`, { ...key, quickCartId }, as),
    clear: () => changeCart(`${calls}/clearQuickCart`, key, as),
    order: (lines: readonly QuickCartItem[], receiverAddressId: string, note: string) => {
      const goods = lines.map((line) => seenLine(line, line.sellPrice))
      return change(`${calls}/createOrderOfBuyer`, { ...key, receiverAddressId, note, goods }, as)
    },
  }
}

export type BuyerCart = ReturnType<typeof buyerCart>
