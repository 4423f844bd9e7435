import type { OrderCustomerService, ShopOrder } from '@contract/mall'
import type { QuickOrderLog } from '@contract/quick-trade/order'
import type { Contact } from '@/components/dialog/ContactSheet.vue'
import type { Fact } from '@/components/text/FactList.vue'

/**
 * What cards and pages show of an order, or of what a buyer asks back. Each kind of record has a function that reads it for
 * one side, so that everything below draws all of them alike.
 */
export interface OrderButton {
  label: string
  /** The way on. Only one of an order's buttons has it, the last one. */
  main?: boolean
  run: () => unknown
}

/** A shop, an organisation or a person that an order names. */
export interface OrderParty {
  /** With the word for what it is, where the other side could be meant too: "买家：王芳". */
  name: string
  logo: string
  /** As `defaultDirType` of `ImgCache` has it. */
  kind: 1 | 2 | 3
  /** Who acts for it. */
  people?: string
  open?: () => unknown
}

export interface OrderLine {
  /** Tells the line from the others of its order. */
  key: string
  name: string
  spec: string
  price: number
  amount: number
  /** Missing where the kind of order has no pictures. */
  picture?: string
  open?: () => unknown
  buttons?: OrderButton[]
}

/** Whose turn it is: the viewer's, somebody else's, or nobody's any more. */
export type Turn = 'mine' | 'theirs' | 'over'

/** An order in a list. */
export interface OrderSummary {
  /** Missing where nobody would ask for it: buyers know an order by its shop. */
  number?: string
  party?: OrderParty
  state?: string
  turn: Turn
  /** The goods have come: all of the card steps back. */
  done?: boolean
  lines: OrderLine[]
  /** Only the first three lines are shown, and how many there are. */
  folds?: boolean
  /** What a card says that is not about goods. */
  facts?: Fact[]
  time: string
  /** "实付：" or "金额：", with the amount and what of it the way costs; `open` while a price is still to be named. */
  total?: { label: string; money: number; open?: boolean; postage?: string }
  /** What else is said below: a last day, who bought or sold. */
  notes: string[]
  buttons: OrderButton[]
  open?: () => unknown
}

/** To whom the viewer can write about an order: one person at once, several after a choice. */
export interface OrderContact {
  label: string
  /** As `defaultDirType` of `ImgCache` has it. */
  kind: 1 | 6
  people: Contact[]
  /** The viewer, in chats. */
  myUserId: string | undefined
  /** The goods that they are asked about. */
  goodsCode?: string
  /** What is said where there is nobody. */
  nobody: string
}

/** An order on a page of its own. */
export interface OrderDetail {
  state: string
  /** It has ended, as was wanted or not. */
  ended?: 'done' | 'closed'
  notes: string[]
  /** What happened last; each leads to the whole story. */
  news: { icon: string; text: string; time: string; open: () => unknown }[]
  receiver?: { text: string; address: string; buttons: OrderButton[] }
  /** The goods, headed by who has sold or bought them, perhaps both, and below what was said and perhaps what it all costs. */
  goods?: { title?: string; parties: OrderParty[]; lines: OrderLine[]; sums: Fact[] }
  facts: { title: string; facts: Fact[] }[]
  photos?: { title: string; photos: string[] }
  /** All that has happened, the newest first, where no page of its own tells it. */
  steps?: QuickOrderLog[]
  contact?: OrderContact
  buttons: OrderButton[]
}

/** What sending an order and following its parcel take, whatever was ordered. */
export interface SentOrder extends Pick<
  ShopOrder,
  'money' | 'createTime' | 'receiver' | 'phone' | 'receiveAddr' | 'logisticsBill'
> {
  /** A price is still to be named, which the sum is without. */
  open?: boolean
}

/**
 * For a page about one deed: why an order can't have it, as it is by now. Nothing while it can. In the state that the deed is
 * `meantFor` only the right to it can be missing.
 */
export function whyNot(
  may: boolean | undefined,
  { state, orderStateDesc }: { state: number; orderStateDesc: string },
  deed: string,
  meantFor?: number,
) {
  if (may) return
  return state === meantFor ? '您没有该操作权限' : `订单${orderStateDesc}，现在不能${deed}`
}

/** The people of a seller who answer its buyers. */
export const serviceContact = (
  staff: readonly OrderCustomerService[],
  myUserId: string | undefined,
): OrderContact => ({
  label: '客服',
  kind: 6,
  myUserId,
  nobody: '没有客服人员',
  people: staff.map((person) => ({
    imUserId: person.imUserId,
    picture: person.employeeLogo,
    job: person.outsideJobName,
    name: person.outsideState === 1 ? person.outsideEmployeeName : person.employeeName,
  })),
})
