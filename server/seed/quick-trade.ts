import { payChannel } from '@contract/pay'
import { ago } from '../clock'
import { addReceiverAddress, defaultAddressOf, receiverOf } from '../records/account/receiver-address'
import { asEmployee, ownerOf, personal, type Identity } from '../records/identity/identity'
import { membersOf, type Employee } from '../records/organisation/employee'
import { organisations } from '../records/organisation/organisation'
import { requestOf } from '../records/trade/after-sales'
import { agree, applyForQuickOrder } from '../records/trade/after-sales-changes'
import { wishCart } from '../records/trade/mall/cart'
import { shippedBy } from '../records/trade/mall/logistics'
import { payAtOnce } from '../records/trade/money/payment-changes'
import {
  quickGoodsOf,
  saveQuickGoods,
  setQuickLine,
  setQuickState,
  setStandardPrice,
  takeQuickLines,
} from '../records/trade/quick/quick-goods'
import type { StoredQuickOrder } from '../records/trade/quick/quick-order'
import {
  cancelQuickOrder,
  placeQuickOrder,
  quickOrderOf,
  receiveQuickOrder,
  reportTransfer,
  shipQuickOrder,
} from '../records/trade/quick/quick-order-changes'
import type { Organisations } from './organisations'
import { picture, type People } from './people'

type Goods = [name: string, ...kinds: [name: string, minSellNum: number, sellPrice: number][]]

const teas: Goods[] = [
  ['茶园直发龙井', ['明前特级', 1, 398], ['雨前一级', 1, 256], ['口粮茶', 2, 880.5]],
  ['冷泡茶包 30包', ['茉莉', 5, 45.9], ['乌龙', 5, 45.9]],
  ['伴手礼定制 印公司名', ['双罐礼盒', 50, 0]],
  ['去年秋茶', ['500克', 1, 60]],
]
const pots: Goods[] = [
  ['紫砂壶 200毫升', ['西施壶', 1, 460], ['石瓢壶', 1, 520]],
  ['旅行茶具', ['一壶两杯', 10, 68]],
]

/** Puts goods on sale in chats; gives the codes of their kinds by name. */
export function sellInChats(orgCode: string, goods: Goods[]) {
  const codes: Record<string, string> = {}
  for (const [quickGoodsName, ...kinds] of goods) {
    const rows = kinds.map(([skuName, minSellNum]) => ({ type: 'add', skuName, minSellNum }))
    saveQuickGoods(orgCode, { quickGoodsName, quickGoodsSkuJson: JSON.stringify(rows) })
    for (const { skuName, quickGoodsSkuCode } of quickGoodsOf(orgCode)[0]!.quickGoodsSkuList) {
      codes[skuName] = quickGoodsSkuCode
      setStandardPrice(quickGoodsSkuCode, kinds.find(([name]) => name === skuName)![2])
    }
  }
  return codes
}

const day = 24 * 3600
const parcel = {
  sendType: 1 as const,
  logisticsCompanyId: 1,
  logisticsCompanyName: '',
  logisticsCode: 'SF1390000001',
  sendNote: '易碎，轻放',
}
const complaint = { applyReason: 2, applyDesc: '有两罐漏气，茶叶受潮了' }

/** What becomes of an order, step by step. */
const steps = {
  pay: ({ quickOrderCode }, buyer) => payAtOnce('quickOrder', buyer, [quickOrderCode], payChannel.wechat),
  transfer: (order) =>
    reportTransfer(order, { buyerPayNote: '对公转账，请查收', buyerPayProof: picture('goods-06') }, 'buyer'),
  ship: (order) => shipQuickOrder(order, shippedBy(parcel, [])),
  receive: receiveQuickOrder,
  cancel: (order) => cancelQuickOrder(order, 'buyer'),
  complain: ({ buyer, quickOrderCode }) =>
    applyForQuickOrder(buyer, { quickOrderCode, afterSalesType: 2, ...complaint }),
  agree({ orgCode, quickOrderCode }) {
    const seller = { trade: 'quick' as const, orgCode }
    agree(seller, requestOf(seller, '', quickOrderCode).afterSalesCode)
  },
} satisfies Record<string, (order: Readonly<StoredQuickOrder>, buyer: Identity) => unknown>

export interface Ordered {
  seller: Readonly<Employee>
  codes: Record<string, string>
  buyer: Identity
  /** How many of each kind, by its name. */
  wanted: Record<string, number>
  /** So many days ago; each step takes half a day. */
  days: number
  happened?: (keyof typeof steps)[]
  buyerNote?: string
}

export function orderInChat({ seller, codes, buyer, wanted, days, happened = [], buyerNote = '' }: Ordered) {
  const { orgCode, orgEmployeeNo: sellerEmpNo } = seller
  const cart = wishCart(buyer.identyCode, orgCode)
  for (const [name, num] of Object.entries(wanted)) setQuickLine(cart, orgCode, codes[name]!, num)
  const { quickOrderCode } = ago(days * day, () =>
    placeQuickOrder({
      orgCode,
      sellerEmpNo,
      buyer,
      buyerNote,
      postageMoney: 12,
      lines: takeQuickLines(cart, ({ sellPrice }) => sellPrice),
      receiver: receiverOf(defaultAddressOf(ownerOf(buyer))!),
    }),
  )
  for (const [place, step] of happened.entries())
    ago(Math.max(days - (place + 1) / 2, 0) * day, () =>
      steps[step](quickOrderOf({ orgCode }, quickOrderCode), buyer),
    )
  return quickOrderCode
}

/** Orders of people and organisations in every state. */
export function seedQuickTrade(people: People, { tea, zhaoAtTea, wuAtTrade }: Organisations) {
  for (const [{ userAccountNo }, truename, mobilePhone, address] of [
    [people.wu, '吴海川', '13800000007', '龙井路20号海川办事处'],
    [people.zhao, '赵敏', '13800000006', '龙井路88号茶叶仓库'],
  ] as const)
    addReceiverAddress(userAccountNo, { truename, mobilePhone, areaId: '330106008', address })

  const fromTea = { seller: zhaoAtTea, codes: sellInChats(tea.orgCode, teas) }
  setQuickState(tea.orgCode, quickGoodsOf(tea.orgCode)[0]!.quickGoodsCode, 0)
  const toPerson = { ...fromTea, buyer: personal(people.zhou) }
  const toTrade = { ...fromTea, buyer: asEmployee(wuAtTrade) }
  const { orgCode } = organisations.find({ orgShortName: '陶然茶器' })!
  const fromPotter = {
    seller: membersOf(orgCode)[0]!,
    codes: sellInChats(orgCode, pots),
    buyer: asEmployee(zhaoAtTea),
  }

  const [best, good, daily, jasmine, oolong] = ['明前特级', '雨前一级', '口粮茶', '茉莉', '乌龙']
  const orders: Ordered[] = [
    { ...toTrade, days: 30, wanted: { [best]: 2 }, happened: ['pay', 'complain', 'agree'] },
    { ...toPerson, days: 20, wanted: { [good]: 2 }, happened: ['pay', 'ship', 'receive'] },
    { ...toPerson, days: 9, wanted: { [good]: 1 }, happened: ['cancel'] },
    { ...toTrade, days: 8, wanted: { [daily]: 4 }, happened: ['ship', 'receive'] },
    { ...fromPotter, days: 7, wanted: { 西施壶: 2 }, happened: ['transfer', 'ship', 'receive'] },
    { ...toPerson, days: 6, wanted: { [best]: 1 }, happened: ['pay', 'ship', 'receive'] },
    { ...toPerson, days: 5, wanted: { [jasmine]: 5 }, happened: ['pay', 'ship', 'complain'] },
    { ...toTrade, days: 4, wanted: { [best]: 3, [good]: 5, [daily]: 2 }, happened: ['transfer', 'ship'] },
    { ...fromPotter, days: 3, wanted: { 西施壶: 1, 石瓢壶: 1, 一壶两杯: 10 }, happened: ['pay', 'ship'] },
    {
      ...fromPotter,
      buyer: personal(people.lin),
      days: 2.5,
      wanted: { 西施壶: 1 },
      happened: ['pay', 'ship', 'complain'],
    },
    { ...toPerson, days: 2, wanted: { [best]: 1, [good]: 1, [jasmine]: 5, [oolong]: 5 }, happened: ['ship'] },
    { ...toPerson, days: 1, wanted: { [good]: 2 }, happened: ['pay'], buyerNote: '请用礼品袋包装' },
    { ...toTrade, days: 0.5, wanted: { 双罐礼盒: 200 }, buyerNote: '印“海川贸易十周年”，请报价' },
    { ...toPerson, days: 0, wanted: { [best]: 2, [good]: 1, [daily]: 2, [jasmine]: 5, [oolong]: 5 } },
  ]
  orders.forEach(orderInChat)
}
