import type { IdentityType } from '@contract/account'
import type { CartAsSeen, QuickCartItem, QuickPreselection } from '@contract/quick-trade/offer'
import type { QuickOrderGoods } from '@contract/quick-trade/order'
import { now, timeText } from '../../../clock'
import { collection } from '../../../database'
import { moneysOf } from '../../../money'
import { secret } from '../../../random'
import { tellChange } from '../../../reach'
import { refuse } from '../../../refuse'
import { checkedText } from '../../../texts'
import { customerCodeOf } from '../../contacts/customer'
import { identityOf, type Identity } from '../../identity/identity'
import { nameFor, profileOf } from '../../identity/profile'
import type { Employee } from '../../organisation/employee'
import { staffWith } from '../../organisation/employee-business'
import { business, organisations } from '../../organisation/organisation'
import { offerCart } from '../mall/cart'
import { takeQuickLines } from './quick-goods'
import type { StoredQuickOrder } from './quick-order'
import { placeQuickOrder } from './quick-order-changes'
import { checkSells, salespersonOf } from './quick-setting'

/** Goods that somebody is offered at a price. Whoever orders them first becomes the buyer of what was shared. */
interface Preselection extends Pick<
  QuickPreselection,
  'quickPreselectionCode' | 'createType' | 'state' | 'note' | 'quickOrderCode' | 'createTime'
> {
  orgCode: string
  sellerEmpNo: string
  /** For whom it was made, or who has ordered it; empty for nobody yet. */
  buyerType: IdentityType | ''
  buyerCode: string
  goodsList: QuickOrderGoods[]
  goodsMoney: number
  postageMoney: number
  money: number
  /** In Unix seconds. */
  expiresAt: number
  /** How many cards with it its seller has sent into chats, and not taken back; missing before the first. */
  cards?: number
  /** The accounts that have opened it: all of them see when somebody orders it. */
  readers: string[]
}

const preselections = collection<Preselection>('preselection', 'quickPreselectionCode', { readers: [] })

const minute = 60
const mostReaders = 200

/** How long an offer can hold, in hours. */
export const expiryRange = [
  { key: '1小时', value: 1 },
  { key: '12小时', value: 12 },
  { key: '1天', value: 24 },
  { key: '3天', value: 72 },
  { key: '7天', value: 168 },
]

interface Offered {
  createType: 2 | 3
  buyerType: IdentityType | ''
  buyerCode: string
}

/** For whom an offer is; undefined for one that is shared. */
export const offeredTo = ({ createType, buyerType, buyerCode }: Offered) =>
  createType === 2 ? identityOf(buyerType || 1, buyerCode) : undefined

interface Offer extends Offered, CartAsSeen {
  expiryHour: number
  postageMoney: number
  note: string
}

/** Makes an offer of what an employee has put together. Each line has a price for this buyer. */
export function offerGoods({ orgCode, orgEmployeeNo }: Readonly<Employee>, offer: Offer) {
  const { createType, expiryHour, postageMoney } = offer
  checkSells(orgCode)
  if (!expiryRange.some(({ value }) => value === expiryHour)) throw refuse('请选择有效期')
  const buyer = offeredTo(offer)
  const priceOf = ({ quickGoodsName, skuName, setPrice }: QuickCartItem) => {
    if (!setPrice) throw refuse(`${quickGoodsName}/${skuName} 未设置价格`)
    return setPrice
  }
  const goodsList = takeQuickLines(offerCart(orgEmployeeNo, buyer), priceOf, offer.goods)
  return preselections.add({
    quickPreselectionCode: secret(16),
    orgCode,
    sellerEmpNo: orgEmployeeNo,
    createType,
    state: 1,
    buyerType: buyer?.identyType ?? '',
    buyerCode: buyer?.identyCode ?? '',
    goodsList,
    ...moneysOf(goodsList, postageMoney),
    note: checkedText(offer.note, '留言', 200),
    quickOrderCode: '',
    createTime: timeText(),
    // A whole minute, as people read it.
    expiresAt: Math.floor(now() / minute + expiryHour * 60) * minute,
    readers: [],
  })
}

/** An organisation buys as one: a colleague of the one who was asked may order, too. */
export const isBuyer = ({ buyerType, buyerCode }: Readonly<Preselection>, reader: Identity) =>
  buyerType !== '' && customerCodeOf(identityOf(buyerType, buyerCode)) === customerCodeOf(reader)

/** An offer as somebody may read it who knows its code; what was made for one buyer is for no other. */
export function offerFor(reader: Identity, quickPreselectionCode: string) {
  const offer = preselections.get(quickPreselectionCode)
  if (!offer || (offer.createType === 2 && !isBuyer(offer, reader))) throw refuse('商品预购凭证不存在')
  return offer
}

/** Opens an offer on a phone, which then hears of changes. Of an offer that is shared widely only the first phones do. */
export function openOffer(reader: Identity, userAccountNo: string, quickPreselectionCode: string) {
  const offer = offerFor(reader, quickPreselectionCode)
  const { readers, state } = offer
  if (state === 1 && !readers.includes(userAccountNo) && readers.length < mostReaders)
    preselections.change(quickPreselectionCode, { readers: [...readers, userAccountNo] })
  return offer
}

export const isOwnOffer = (orgCode: string, quickPreselectionCode: string) =>
  preselections.get(quickPreselectionCode)?.orgCode === orgCode

/** An offer of the organisation itself. */
export function ownOffer(orgCode: string, quickPreselectionCode: string) {
  const offer = preselections.get(quickPreselectionCode)
  if (offer?.orgCode !== orgCode) throw refuse('商品预购凭证不存在')
  return offer
}

/** Lets everybody who has opened an offer, and its seller, read it anew. */
const tellOffer = ({ quickPreselectionCode, orgCode, readers }: Readonly<Preselection>) =>
  tellChange('offer', quickPreselectionCode, [...readers, ...staffWith(orgCode, business.quick, 'offers')])

/** An offer ends with its time, and when its seller takes back the last card with it. */
const isOver = ({ expiresAt, cards = 1 }: Readonly<Preselection>) => expiresAt <= now() || cards < 1

/** Counts a card that somebody sends into a chat, or takes back, where it is their own offer. */
export function countCard(sender: Identity, quickPreselectionCode: string, more: 1 | -1) {
  // Most messages bring none.
  const offer = quickPreselectionCode ? preselections.get(quickPreselectionCode) : undefined
  if (offer?.sellerEmpNo !== sender.identyCode) return
  preselections.change(quickPreselectionCode, { cards: (offer.cards ?? 0) + more })
  tellOffer(offer)
}

/** Orders what was offered, once, on the terms of the offer. */
export function orderFrom(
  quickPreselectionCode: string,
  buyer: Identity,
  receiver: Pick<StoredQuickOrder, 'receiver' | 'phone' | 'receiveAddr'>,
) {
  const offer = offerFor(buyer, quickPreselectionCode)
  const { state, orgCode, sellerEmpNo } = offer
  if (state !== 1) throw refuse('该商品预购凭证已下单')
  if (isOver(offer)) throw refuse('购物单已失效,请联系商家重新制单')
  const { goodsList: lines, postageMoney, note: offerNote } = offer
  const { quickOrderCode } = placeQuickOrder({
    orgCode,
    sellerEmpNo: salespersonOf(orgCode, sellerEmpNo),
    buyer,
    lines,
    receiver,
    postageMoney,
    offerNote,
  })
  const { identyType: buyerType, identyCode: buyerCode } = buyer
  preselections.change(quickPreselectionCode, { state: 2, buyerType, buyerCode, quickOrderCode })
  tellOffer(offer)
  return quickOrderCode
}

/** An offer as somebody sees it. Only its seller and its buyer learn who the buyer is. */
export function offerView(
  offer: Readonly<Preselection>,
  viewer: Identity,
  sells: boolean,
): QuickPreselection {
  const { orgCode, sellerEmpNo, buyerCode, expiresAt, readers: _, cards: __, ...shown } = offer
  const known = sells || isBuyer(offer, viewer)
  const buyerType = known ? shown.buyerType : ''
  const [seller, buyer] = [profileOf(2, sellerEmpNo), profileOf(buyerType || 1, buyerCode)]
  return {
    ...shown,
    buyerType,
    quickOrderCode: known ? shown.quickOrderCode : '',
    expiryState: isOver(offer) ? 1 : 0,
    expiryTime: timeText(expiresAt),
    notice: `有效期至${timeText(expiresAt)}`,
    buyerUserLogo: buyerType === 1 ? buyer.logo : '',
    buyerNickName: buyerType === 1 ? buyer.name : '',
    buyerEmployeeLogo: buyerType === 2 ? buyer.logo : '',
    buyerEmployeeShowName: buyerType === 2 ? nameFor(viewer, buyer) : '',
    buyerOrgName: buyerType === 2 ? buyer.orgName : '',
    sellerEmployeeLogo: seller.logo,
    sellerEmployeeShowName: nameFor(viewer, seller),
    sellerOrgName: organisations.get(orgCode)!.orgName,
  }
}
