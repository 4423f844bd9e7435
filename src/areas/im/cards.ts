import { $util } from '@rules/util'
import type {
  CustomMessageCard,
  GoodsCard,
  GoodsPreselectionCard,
  OrderCard,
  QuickOrderCard,
} from '@/store/chatRecords'

type Source = Record<string, unknown>
type Kind = CustomMessageCard['customerMsgType']

/** The fields of each card, empty. */
const blank = {
  goods: (): GoodsCard => ({
    customerMsgType: 'goods',
    goodsCode: '',
    mainImgUrl: '',
    goodsName: '',
    goodsIntro: '',
    minSellPrice: '',
    maxSellPrice: '',
    cachePath: '',
  }),
  order: (): OrderCard => ({
    customerMsgType: 'order',
    shopOrderCode: '',
    skuImgUrl: '',
    skuSpec: '',
    goodsName: '',
    sellPrice: '',
    goodsAmount: '',
    createTime: '',
    money: '',
    postageMoney: '',
    goodsCnt: 0,
    cachePath: '',
    notice: '',
  }),
  quickOrder: (): QuickOrderCard => ({
    customerMsgType: 'quickOrder',
    quickOrderCode: '',
    goodsName: '',
    skuName: '',
    sellPrice: '',
    goodsAmount: '',
    moneyAmount: '',
    postageMoney: '',
    goodsCnt: 0,
    createTime: '',
    notice: '',
  }),
  goodsPreselection: (): GoodsPreselectionCard => ({
    customerMsgType: 'goodsPreselection',
    quickPreselectionCode: '',
    goodsName: '',
    skuName: '',
    goodsAmount: '',
    goodsCnt: 0,
    createTime: '',
    notice: '',
  }),
} satisfies Record<Kind, () => CustomMessageCard>

/** Where each record lists its goods. */
const rowsOf: Partial<Record<Kind, string>> = {
  order: 'shopOrderGoodsList',
  quickOrder: 'quickOrderGoodsList',
  goodsPreselection: 'goodsList',
}

/** The card of a goods or an order, which shows the first of several goods and their number. */
export function fillCard(kind: Kind, record: object): CustomMessageCard {
  const { money, [rowsOf[kind] ?? '']: rows } = record as Source
  const card = $util.copyObj(blank[kind](), record)
  if (kind === 'quickOrder') Object.assign(card, { moneyAmount: money ?? '' })
  const [first] = (rows ?? []) as Source[]
  if (first) {
    $util.copyObj(card, first)
    if (kind !== 'order') Object.assign(card, { goodsName: first.quickGoodsName ?? card.goodsName })
    Object.assign(card, { goodsCnt: (rows as Source[]).length })
  }
  return Object.assign(card, { customerMsgType: kind }) as CustomMessageCard
}

/** The same card, whose picture is kept at another place. Cards of quick trade have none. */
export function withPicture(
  card: CustomMessageCard,
  placeOf: (address: string) => string,
): CustomMessageCard {
  if (card.customerMsgType === 'goods') return { ...card, cachePath: placeOf(card.mainImgUrl) }
  return card.customerMsgType === 'order' ? { ...card, cachePath: placeOf(card.skuImgUrl) } : card
}
