import { readdirSync } from 'node:fs'
import { outdated } from '@contract/calls'
import type { Ask, Path } from '@contract/index'
import type { QuickGoods } from '@contract/quick-trade/manage'
import type { QuickOrder } from '@contract/quick-trade/order'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { now, timeText } from '../clock'
import { kept } from '../files'
import { digits } from '../random'
import { revoke, send } from '../im/messages'
import { channels } from '../reach'
import { accounts, findByPhone, register } from '../records/account/account'
import { addReceiverAddress, defaultAddressOf } from '../records/account/receiver-address'
import { befriend } from '../records/contacts/friend'
import { setRefusal } from '../records/contacts/refusal'
import { asEmployee, identityOf } from '../records/identity/identity'
import { notices } from '../records/identity/notice'
import { changeEmployee } from '../records/organisation/employee'
import { addBank } from '../records/organisation/org-bank'
import { changeOrganisation } from '../records/organisation/organisation'
import { chatBetween } from '../records/relation/relation'
import { agreeToOldRequests } from '../records/trade/after-sales-changes'
import { takePayments } from '../records/trade/money/payment-changes'
import { refunds } from '../records/trade/money/refund'
import { quickGoodsOf, saveQuickGoods, setStandardPrice } from '../records/trade/quick/quick-goods'
import { quickOrders } from '../records/trade/quick/quick-order'
import { receiveQuickOrders } from '../records/trade/quick/quick-order-changes'
import { changeQuickSetting } from '../records/trade/quick/quick-setting'
import { settleOrders, settlements } from '../records/trade/money/settlement'
import { newOrganisation } from './test-organisation'
import { startServer, stopClock } from './testing'

let server: Awaited<ReturnType<typeof startServer>>
const pass = stopClock()
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

const day = 24 * 3600
const oneBuyer = { buyerType: '', buyerCode: '', buyerOrgCode: '' } as const
const street = { areaId: '330106008', address: '龙井路1号' }

/** Somebody who acts for an organisation, or as a person, with the badges that their phone is told of. */
function phoneOf({ phone, orgCode = '' }: { phone: string; orgCode?: string }) {
  const { userAccountNo } = findByPhone(phone)!
  const badges: Record<string, number> = {}
  /** The records that it was told to read anew. */
  const heard: string[] = []
  // It ends after some days.
  const token = server.signIn(phone)
  channels.add(userAccountNo, {
    token: '',
    close() {},
    send(frame) {
      const {
        kind,
        id,
        orgBusinessCountList = [],
        userBusinessCountList = [],
      } = JSON.parse(frame).bizParam ?? {}
      if (kind) heard.push(`${kind} ${id}`)
      for (const { type, num } of [...orgBusinessCountList, ...userBusinessCountList]) badges[type] = num
    },
  })
  const call = <P extends Path>(
    path: P,
    ask: Ask<P>,
    options: { id?: string; files?: Record<string, string> } = {},
  ) => server.call(path, ask, { token: options.id ? token : server.signIn(phone), orgCode, ...options })
  return { userAccountNo, badges, heard, call }
}

/** A person who buys, or somebody who buys for an organisation; each has an address. */
function newBuyer(kind: 'person' | 'purchaser' = 'person') {
  const org = kind === 'purchaser' ? newOrganisation() : undefined
  const phone = org?.purchaseManager.phone ?? register({ phone: `16${digits(9)}` }).phone
  const buyer = phoneOf({ phone, orgCode: org?.orgCode ?? '' })
  const { userAccountNo } = buyer
  addReceiverAddress(userAccountNo, { truename: '何佳怡', mobilePhone: '13800000009', ...street })
  const start = org ? ('mgr/purchase/quick-trade' as const) : ('quick-trade' as const)
  const see = async (quickOrderCode: string): Promise<QuickOrder> =>
    org
      ? (await buyer.call('mgr/purchase/quick-trade/order/getPurchaseQuickOrder', { quickOrderCode })).data
      : (await buyer.call('quick-trade/order/getPersonalQuickOrder', { quickOrderCode })).data
  const signAs = async ({ call }: Pick<typeof buyer, 'call'>, quickOrderCodes: string, payChannelId = 10) => {
    const { seen } = (await call(`${start}/order-pay/getQuickOrderPayInfo`, { quickOrderCodes })).data
    return call(`${start}/order-pay/getQuickOrderPaySign`, { quickOrderCodes, payChannelId, seen })
  }
  const sign = async (quickOrderCodes: string) => (await signAs(buyer, quickOrderCodes)).data
  return {
    ...buyer,
    org,
    start,
    see,
    sign,
    signAs,
    buyerType: org ? (2 as const) : (1 as const),
    buyerCode: org?.purchaseManager.orgEmployeeNo ?? userAccountNo,
    receiverAddressId: defaultAddressOf(userAccountNo)!.receiverAddressId,
    pay: async (code: string) => arrive((await sign(code)).orderPaySign),
  }
}
type Buyer = ReturnType<typeof newBuyer>

/** The provider tells of a payment, and its money comes. */
async function arrive(orderPaySign: string) {
  await server.call('pay/report', { orderPaySign }, { token: server.signIn('13800000001') })
  pass(5)
  takePayments()
}

const parcel = {
  sendType: 1 as const,
  logisticsCompanyId: 1,
  logisticsCompanyName: '',
  logisticsCode: 'SF1',
  sendNote: '',
}

/** An organisation that sells tea at 10 yuan, five at least, and cake without a price. */
function newSeller() {
  const org = newOrganisation()
  const { orgCode, orgName: bankAccountName } = org
  const bank = { openBankName: '兴业银行', subbranchName: '', bankAccountName }
  const receiveOn = (bankAccountNo: string, defaultReceive: 0 | 1 = 1) =>
    addBank(orgCode, { ...bank, bankAccountNo, defaultReceive })
  receiveOn('6229', 0)
  const skus = ['250克', '357克'].map((skuName) => ({ type: 'add', skuName, minSellNum: '5' }))
  saveQuickGoods(orgCode, { quickGoodsName: '茶饼', quickGoodsSkuJson: JSON.stringify(skus) })
  const [goods] = quickGoodsOf(orgCode)
  const [tea, cake] = goods!.quickGoodsSkuList.map(({ quickGoodsSkuCode }) => quickGoodsSkuCode) as [
    string,
    string,
  ]
  setStandardPrice(tea, 10)
  const seller = phoneOf({ phone: org.quickManager.phone, orgCode })
  const { call } = seller

  /** Offers five pieces of tea at a price, to a buyer or to whoever has the code. */
  async function offer(setPrice: string, buyer?: Buyer, meanwhile = () => {}) {
    if (buyer) befriend(asEmployee(org.quickManager), identityOf(buyer.buyerType, buyer.buyerCode))
    const cart = buyer
      ? ({ createType: 2, buyerType: buyer.buyerType, buyerCode: buyer.buyerCode, buyerOrgCode: '' } as const)
      : ({ createType: 3, ...oneBuyer } as const)
    await call('mgr/quickTrade/quickCart/saveOrUpdateQuickCartOfSeller', {
      ...cart,
      quickGoodsSkuCode: tea,
      cartNum: 5,
    })
    const { cartList } = (await call('mgr/quickTrade/quickCart/listQuickCart', cart)).data
    await call('mgr/quickTrade/quickCart/setPrice', {
      ...cart,
      quickCartId: cartList[0]!.quickCartId,
      setPrice,
    })
    meanwhile()
    const ask = { ...cart, expiryHour: 24, postageMoney: '6', note: '老客户价' }
    return (await call('mgr/quickTrade/preselection/saveQuickPreselection', ask)).data.quickPreselectionCode
  }
  const see = async (quickOrderCode: string): Promise<QuickOrder> =>
    (await call('mgr/quick-trade/order/getQuickOrder', { quickOrderCode })).data
  const ship = async (quickOrderCode: string, seen?: string) => {
    seen ??= (await see(quickOrderCode))?.seen ?? ''
    return call('mgr/quick-trade/order/sendQuickOrderGoods', { quickOrderCode, ...parcel, seen })
  }
  return {
    ...seller,
    org,
    orgCode,
    sellerEmpNo: org.quickManager.orgEmployeeNo,
    receiveOn,
    tea,
    cake,
    offer,
    see,
    ship,
  }
}
type Seller = ReturnType<typeof newSeller>

/** Orders tea, or what has no price yet, from the seller's goods page; gives no code when it is refused. */
async function order(buyer: Buyer, { orgCode, sellerEmpNo }: Seller, quickGoodsSkuCode: string) {
  const cart = { buyerType: buyer.buyerType, orgCode, sellerEmpNo }
  const line = { ...cart, quickGoodsSkuCode, cartNum: 5 }
  await buyer.call('quickTrade/quickCart/saveOrUpdateQuickCartOfBuyer', line)
  const ask = { ...cart, receiverAddressId: buyer.receiverAddressId, note: '' }
  return (await buyer.call('quickTrade/quickCart/createOrderOfBuyer', ask)).data?.quickOrderCode ?? ''
}

const orderFrom = (buyer: Buyer, quickPreselectionCode: string, id?: string) =>
  buyer.call(
    'quickTrade/preselection/createQuickOrderOfBuyer',
    { quickPreselectionCode, buyerType: buyer.buyerType, receiverAddressId: buyer.receiverAddressId },
    id ? { id } : {},
  )

/** What the buttons say that each side sees. */
const buttons: [flag: keyof QuickOrder, name: string][] = [
  ['showBuyerCancleButton', '取消'],
  ['showBuyerApplyCancleButton', '申请取消'],
  ['showBuyerApplyRefundButton', '申请退款'],
  ['buyerAfterSalesSeeButton', '查看售后'],
  ['buyerAdvancePayButton', '提前到帐'],
  ['showPayButton', '付款'],
  ['showBuyerDeliveryButton', '收货'],
  ['buyerUpdateAddress', '改地址'],
  ['showSellerCancleButton', '取消'],
  ['sellerConfirmTransferButton', '确认收款'],
  ['sellerSendGoodsButton', '发货'],
  ['sellerAfterSalesSeeButton', '处理售后'],
  ['sellerAfterSalesReadButton', '查看售后'],
  ['sellerUpdateAddress', '改地址'],
  ['showPostageButton', '改运费'],
  ['showGoodsPriceButton', '改价'],
  ['showSellerNoteButton', '改备注'],
]
const buttonsOf = (order: QuickOrder) =>
  buttons.flatMap(([flag, name]) => (order[flag] ? name : [])).join(' ')

/** What has happened to an order, with its state and the buttons of both sides. */
const cases: [steps: string, state: string, buyer: string, seller: string][] = [
  ['', '待发货(未付款)', '取消 付款 改地址', '取消 发货 改地址 改运费 改价 改备注'],
  ['unpriced', '待发货(未付款)', '取消 改地址', '取消 发货 改地址 改运费 改价 改备注'],
  ['pay', '待发货(已付款)', '申请退款 改地址', '发货 改地址 改备注'],
  ['ship', '已发货(未付款)', '申请取消 付款 收货', '改运费 改价 改备注'],
  ['ship pay', '已发货(已付款)', '申请退款 提前到帐 收货', '改备注'],
  ['transfer', '待发货(买家称已转账，待确认)', '申请退款 改地址', '取消 确认收款 发货 改地址 改备注'],
  ['transfer confirm', '待发货(已付款)', '申请退款 改地址', '发货 改地址 改备注'],
  ['transfer drop', '已取消(未确认到帐)', '', '改备注'],
  ['ship transfer', '已发货(买家称已转账，待确认)', '申请退款 收货', '确认收款 改备注'],
  ['ship receive transfer', '已收货(买家称已转账，待确认)', '申请退款', '确认收款 改备注'],
  ['ship receive', '已收货(未付款)', '申请取消 付款', '改运费 改价 改备注'],
  ['ship receive pay', '已收货(已付款)', '申请退款 提前到帐', '改备注'],
  ['pay ship early', '已发货(已付款)', '申请退款 收货', '改备注'],
  ['pay ship early settle', '已发货(已付款)', '收货', '改备注'],
  ['pay ship receive wait settle', '已收货(已付款)', '', '改备注'],
  ['ship ask', '售后中(未付款)', '查看售后', '处理售后 改备注'],
  ['ship ask agree', '已取消(未付款)', '查看售后', '查看售后 改备注'],
  ['ship ask refuse', '已发货(未付款)', '申请取消 查看售后 付款 收货', '查看售后 改运费 改价 改备注'],
  ['pay ask withdraw', '待发货(已付款)', '申请退款 查看售后 改地址', '发货 查看售后 改地址 改备注'],
  ['pay ask agree', '已退款(已付款)', '查看售后', '查看售后 改备注'],
  ['cancel', '已取消(未付款)', '', '改备注'],
]

test.each(['person', 'purchaser'] as const)(
  'in every state each side can do what it may, with a %s',
  async (kind) => {
    const [seller, buyer] = [newSeller(), newBuyer(kind)]
    const { start } = buyer
    const newest = async () => {
      const ask = { pageNo: 1, pageSize: 1, state: '' } as const
      return (await buyer.call(`${start}/after-sales/pageAfterSalesQuick`, ask)).data.records[0]!
    }
    const steps: Record<string, (quickOrderCode: string) => unknown> = {
      pay: buyer.pay,
      ship: seller.ship,
      receive: (quickOrderCode) => buyer.call(`${start}/order/tradeSucessQuickOrder`, { quickOrderCode }),
      cancel: (quickOrderCode) => buyer.call(`${start}/order/cancleQuickOrder`, { quickOrderCode }),
      early: (quickOrderCode) => buyer.call(`${start}/order/advancePay`, { quickOrderCode }),
      async transfer(quickOrderCode) {
        const { seen } = await buyer.see(quickOrderCode)
        const told = { quickOrderCode, seen, buyerPayNote: '' }
        await buyer.call(`${start}/order/pay/uploadPayToOrgOfflinePayInfo`, told)
      },
      async confirm(quickOrderCode) {
        const { seen } = await seller.see(quickOrderCode)
        const told = { quickOrderCode, seen, sellerPayNote: '' }
        await seller.call('mgr/quick-trade/order/uploadOfflienPayInfo', told)
      },
      drop: async (quickOrderCode) =>
        seller.call('mgr/quick-trade/order/cancleQuickOrder', await seller.see(quickOrderCode)),
      async ask(quickOrderCode) {
        const afterSalesType = (await buyer.see(quickOrderCode)).payOrderRecord ? 2 : 1
        const ask = { quickOrderCode, afterSalesType, applyReason: 1, applyDesc: '' } as const
        await buyer.call(`${start}/after-sales/applyQuickOrderAfterSales`, ask)
      },
      withdraw: async () => buyer.call(`${start}/after-sales/cancleAfterSalesQuick`, await newest()),
      agree: async () => seller.call('mgr/quick-trade/after-sales/agreeAfterSalesQuick', await newest()),
      refuse: async () =>
        seller.call('mgr/quick-trade/after-sales/refuseAfterSalesQuick', {
          ...(await newest()),
          refuseReason: '已发出',
        }),
      wait: () => pass(7 * day),
      settle: settleOrders,
    }
    /** What a phone sends for a button, also when it is an old one that should be gone. */
    const tries = (quickOrderCode: string) => {
      const one = { quickOrderCode }
      const to = { ...one, receiver: '秦月', phone: '13800000010', areaId: street.areaId, receiveAddr: '3号' }
      const request = (afterSalesType: 1 | 2) => () =>
        buyer.call(`${start}/after-sales/applyQuickOrderAfterSales`, {
          quickOrderCode,
          afterSalesType,
          applyReason: 0,
          applyDesc: '',
        })
      const line = { ...one, quickGoodsSkuCode: seller.tea, sellPrice: '9', goodsAmount: '5' }
      return {
        showBuyerCancleButton: () => buyer.call(`${start}/order/cancleQuickOrder`, one),
        showBuyerApplyCancleButton: request(1),
        showBuyerApplyRefundButton: request(2),
        async buyerAfterSalesSeeButton() {
          const bought = await buyer.call(`${start}/after-sales/getAfterSalesQuick`, one)
          return bought.code ? bought : seller.call('mgr/quick-trade/after-sales/getAfterSalesQuick', one)
        },
        buyerAdvancePayButton: () => buyer.call(`${start}/order/advancePay`, one),
        showPayButton: () => buyer.signAs(buyer, quickOrderCode),
        showBuyerDeliveryButton: () => buyer.call(`${start}/order/tradeSucessQuickOrder`, one),
        buyerUpdateAddress: () => buyer.call(`${start}/order/updateAddress`, to),
        showSellerCancleButton: () => seller.call('mgr/quick-trade/order/cancleQuickOrder', one),
        sellerSendGoodsButton: () => seller.ship(quickOrderCode),
        async sellerAfterSalesSeeButton() {
          const request = (await newest()) ?? { afterSalesQuickCode: '' }
          return seller.call('mgr/quick-trade/after-sales/agreeAfterSalesQuick', request)
        },
        sellerUpdateAddress: () => seller.call('mgr/quick-trade/order/updateAddress', to),
        showPostageButton: () =>
          seller.call('mgr/quick-trade/order/updateQuickOrderPostage', { ...one, postageMoney: '1' }),
        showGoodsPriceButton: () => seller.call('mgr/quick-trade/order/updateQuickOrderGoodsPrice', line),
      }
    }
    for (const [happened, state, forBuyer, forSeller] of cases) {
      const [first, ...more] = happened.split(' ')
      const code = await order(buyer, seller, first === 'unpriced' ? seller.cake : seller.tea)
      for (const step of first === 'unpriced' ? more : [first!, ...more]) await steps[step]?.(code)
      const [bought, sold] = [await buyer.see(code), await seller.see(code)]
      const seen = [`${sold.orderStateDesc}(${sold.payStateDesc})`, buttonsOf(bought), buttonsOf(sold)]
      expect([happened, ...seen]).toEqual([happened, state, forBuyer, forSeller])

      for (const [flag, send] of Object.entries(tries(code)))
        if (!bought[flag as keyof QuickOrder] && !sold[flag as keyof QuickOrder])
          expect([happened, flag, (await send()).code]).toEqual([happened, flag, 0])
      expect([await buyer.see(code), await seller.see(code)]).toEqual([bought, sold])
    }
  },
)

test('lists find orders by their state and payment, which buyers split the other way round', async () => {
  const [seller, buyer, other] = [newSeller(), newBuyer(), newBuyer()]
  const receive = (quickOrderCode: string) =>
    buyer.call('quick-trade/order/tradeSucessQuickOrder', { quickOrderCode })
  const made: Record<string, string> = {}
  for (const name of ['new', 'sent', 'received', 'paid', 'cancelled'])
    made[await order(buyer, seller, seller.tea)] = name
  const [, sent, received, paid, cancelled] = Object.keys(made) as [string, string, string, string, string]
  await buyer.call('quick-trade/order/cancleQuickOrder', { quickOrderCode: cancelled })
  for (const code of [sent, received, paid]) await seller.ship(code)
  for (const code of [received, paid]) await receive(code)
  await buyer.pay(paid)
  made[await order(other, seller, seller.tea)] = 'other'

  const filters: [state: number | '', payState: 0 | 1 | '', buyer: string, seller: string][] = [
    ['', '', 'cancelled paid received sent new', 'other cancelled paid received sent new'],
    [500, '', 'sent new', 'other sent new'],
    [0, 0, 'new', 'other new'],
    [50, '', 'paid received', 'paid received'],
    [900, '', 'paid', 'received'],
    [1000, '', 'received', 'paid'],
    [600, '', 'cancelled', 'cancelled'],
    ['', 1, 'paid', 'paid'],
    [10, 1, '', ''],
  ]
  for (const [state, payState, forBuyer, forSeller] of filters) {
    const filter = { pageNo: 1, pageSize: 10, state, payState }
    const bought = await buyer.call('quick-trade/order/pagePersonalQuickOrder', filter)
    const sold = await seller.call('mgr/quick-trade/order/pageQuickOrder', { ...filter, ...oneBuyer })
    const seen = [bought, sold].map(({ data }) =>
      data.records.map(({ quickOrderCode }) => made[quickOrderCode]).join(' '),
    )
    expect([state, payState, ...seen]).toEqual([state, payState, forBuyer, forSeller])
  }
  const one = { buyerType: 1, buyerCode: other.buyerCode, buyerOrgCode: '' } as const
  const all = { pageNo: 1, pageSize: 10, state: '', payState: '' } as const
  expect((await seller.call('mgr/quick-trade/order/pageQuickOrder', { ...all, ...one })).data.total).toBe(1)
  const elsewhere = { ...all, orgCode: newSeller().orgCode }
  expect((await buyer.call('quick-trade/order/pagePersonalQuickOrder', elsewhere)).data.total).toBe(0)

  const company = newBuyer('purchaser')
  await order(company, seller, seller.tea)
  const { orgCode: buyerOrgCode, employee } = company.org!
  const colleague = { buyerType: 2, buyerCode: employee.orgEmployeeNo, buyerOrgCode } as const
  const found = ['', company.buyerCode, colleague.buyerCode].map(async (buyerCode) => {
    const ask = { ...all, ...colleague, buyerCode }
    return (await seller.call('mgr/quick-trade/order/pageSellerQuickOrder', ask)).data.total
  })
  expect(await Promise.all(found)).toEqual([1, 1, 0])
})

test('what was offered is ordered on its terms, agreed anew, paid, sent, received and settled', async () => {
  const [seller, buyer] = [newSeller(), newBuyer('purchaser')]
  const quickPreselectionCode = await seller.offer('9.9', buyer)
  const read = async () =>
    (await buyer.call('quickTrade/preselection/getQuickPreselection', { quickPreselectionCode })).data
  expect(await read()).toMatchObject({ isBuyer: true, quickPreselection: { state: 1, money: 55.5 } })
  const sides = [asEmployee(buyer.org!.purchaseManager), asEmployee(seller.org.employee)] as const
  expect(chatBetween(...sides).canChat).toBe(false)
  const { quickOrderCode } = (await orderFrom(buyer, quickPreselectionCode)).data
  expect(chatBetween(...sides).canChat).toBe(true)
  const page = `/pages/mgr/purchase/quick-purchase/quick-order-org-purchase-detail`
  expect((await read()).quickOrderLink).toBe(
    `${page}?quickOrderCode=${quickOrderCode}&orgCode=${buyer.org!.orgCode}`,
  )
  expect([seller.badges.orgQuickOrderDeal, buyer.badges.orgPurchaseQuickOrderDeal]).toEqual([1, 1])

  const one = { quickOrderCode }
  const price = { ...one, quickGoodsSkuCode: seller.tea, sellPrice: '0.1', goodsAmount: '30' }
  await seller.call('mgr/quick-trade/order/updateQuickOrderGoodsPrice', price)
  await seller.call('mgr/quick-trade/order/updateQuickOrderPostage', { ...one, postageMoney: '' })
  const receiver = {
    ...one,
    receiver: '秦月',
    phone: '13800000010',
    areaId: street.areaId,
    receiveAddr: '3号',
  }
  await buyer.call('mgr/purchase/quick-trade/order/updateAddress', receiver)
  await seller.call('mgr/quick-trade/order/updateSellerNote', { ...one, sellerNote: '熟客' })
  // What was promised in the offer stays where both read it.
  const shared = { money: 3, postageMoney: 0, offerNote: '老客户价' }
  expect(await buyer.see(quickOrderCode)).toMatchObject({ ...shared, sellerNote: '' })
  expect(await seller.see(quickOrderCode)).toMatchObject({ ...shared, sellerNote: '熟客' })

  await buyer.pay(quickOrderCode)
  await seller.ship(quickOrderCode)
  pass(11 * day)
  receiveQuickOrders()
  expect([seller.badges.orgQuickOrderDeal, buyer.badges.orgPurchaseQuickOrderDeal]).toEqual([0, 0])
  settleOrders()
  expect(settlements.filter({ orgCode: seller.orgCode })).toEqual([])
  pass(7 * day)
  settleOrders()
  settleOrders()
  expect(settlements.filter({ orgCode: seller.orgCode })).toMatchObject([
    { settleTotalMoney: 3, settleMoney: 2.98 },
  ])
  const log = (await buyer.call('mgr/purchase/quick-trade/order/getQuickOrderLog', one)).data
  expect(log.map(({ title }) => title)).toEqual([
    ...['平台已结算', '系统自动确认收货', '卖家已发货', '买家已付款', '买家修改收货地址'],
    ...['卖家修改运费', '卖家修改商品价格', '买家已下单'],
  ])
})

test('when both sides act at once, only one of them has', async () => {
  const [seller, buyer, rival] = [newSeller(), newBuyer(), newBuyer('purchaser')]
  const codes = (replies: { code: number }[]) => replies.map(({ code }) => code)

  // The price falls while the money is on its way.
  const cheaper = await order(buyer, seller, seller.tea)
  const { orderPaySign } = await buyer.sign(cheaper)
  const price = { quickOrderCode: cheaper, quickGoodsSkuCode: seller.tea, sellPrice: '9', goodsAmount: '5' }
  await seller.call('mgr/quick-trade/order/updateQuickOrderGoodsPrice', price)
  await arrive(orderPaySign)
  expect((await buyer.see(cheaper)).payStateDesc).toBe('未付款')
  expect(refunds.filter({ orderCode: cheaper })).toMatchObject([{ money: 50 }])
  await buyer.pay(cheaper)
  expect((await seller.call('mgr/quick-trade/order/updateQuickOrderGoodsPrice', price)).code).not.toBe(1)

  // The buyer cancels while it is sent, and asks for the money while it is paid out.
  const gone = await order(buyer, seller, seller.tea)
  const cancel = () => buyer.call('quick-trade/order/cancleQuickOrder', { quickOrderCode: gone })
  expect(codes(await Promise.all([cancel(), seller.ship(gone), cancel()]))).toEqual([1, 0, 0])
  await seller.ship(cheaper)
  await buyer.call('quick-trade/order/advancePay', { quickOrderCode: cheaper })
  settleOrders()
  const back = { quickOrderCode: cheaper, afterSalesType: 2, applyReason: 0, applyDesc: '' } as const
  expect((await buyer.call('quick-trade/after-sales/applyQuickOrderAfterSales', back)).code).not.toBe(1)

  // Two order the same offer, the first of them twice, and once more for want of an answer.
  const offer = await seller.offer('8')
  const replies = await Promise.all([
    ...[orderFrom(buyer, offer, 'same'), orderFrom(rival, offer)],
    ...[orderFrom(buyer, offer, 'same'), orderFrom(buyer, offer)],
  ])
  expect(codes(replies)).toEqual([1, 0, 1, 0])
  expect(replies[2]).toEqual(replies[0])
  const ask = { quickPreselectionCode: offer }
  const seen = (await rival.call('quickTrade/preselection/getQuickPreselection', ask)).data
  expect(seen).toMatchObject({
    isBuyer: false,
    quickPreselection: { state: 2, quickOrderCode: '', buyerNickName: '' },
  })

  // Who has made the offer is suspended; one that is too old is worth nothing.
  const [last, old] = [await seller.offer('7'), await seller.offer('6')]
  changeEmployee(seller.sellerEmpNo, { state: -2 })
  const { quickOrderCode } = (await orderFrom(rival, last)).data
  const staff = { orgCode: seller.orgCode, quickOrderCode }
  const { data } = await rival.call('customer-service/getQuickOrderCustomerServiceList', staff)
  const { employeeName } = seller.org.mainManager
  expect(data).toMatchObject([{ employeeName }])
  expect((await rival.see(quickOrderCode)).sellerEmployeeName).toBe(employeeName)
  pass(day + 60)
  expect((await orderFrom(rival, old)).code).not.toBe(1)
})

test('an order that two colleagues pay at once is paid once, by whichever way', async () => {
  const [seller, buyer] = [newSeller(), newBuyer('purchaser')]
  const { orgCode, mainManager } = buyer.org!
  const boss = phoneOf({ phone: mainManager.phone, orgCode })
  const quickOrderCode = await order(buyer, seller, seller.tea)
  const calls = 'mgr/purchase/quick-trade/order-pay'
  const first = await buyer.sign(quickOrderCode)
  const transfer = (await buyer.signAs(boss, quickOrderCode, 70)).data
  const fromBank = { ...transfer, queryFromBank: true }
  const results = await Promise.all([
    boss.call(`${calls}/checkPayResult`, fromBank),
    boss.call(`${calls}/checkPayResult`, fromBank),
  ])
  expect(results.map(({ data }) => data.state)).toEqual([1, 1])
  await arrive(first.orderPaySign)
  expect((await buyer.call(`${calls}/checkPayResult`, first)).data.state).toBe(3)
  const { money, payOrderRecord } = await buyer.see(quickOrderCode)
  expect(payOrderRecord!.payOrderSerialCode).toBe(transfer.paySerialCode)
  expect(refunds.filter({ orderCode: quickOrderCode })).toMatchObject([
    { money, paySerialCode: first.paySerialCode },
  ])
})

test('an offer ends when its seller takes the last message with it back, also for who has it open', async () => {
  const [seller, buyer, other] = [newSeller(), newBuyer(), newBuyer()]
  befriend(asEmployee(seller.org.quickManager), identityOf(1, buyer.userAccountNo))
  befriend(asEmployee(seller.org.quickManager), identityOf(1, other.userAccountNo))
  const quickPreselectionCode = await seller.offer('0.8')
  const read = 'quickTrade/preselection/getQuickPreselection'
  const isOver = async () =>
    (await buyer.call(read, { quickPreselectionCode })).data.quickPreselection.expiryState === 1
  const clerk = seller.org.quickManager.imUserId
  const [first, second] = [buyer, other].map(({ userAccountNo }) => accounts.get(userAccountNo)!.imUserId)
  const cloudCustomData = JSON.stringify({ quickPreselectionCode })
  const give = (ID: string, from = clerk, to = first!) =>
    send(from, { ID, to, type: 'text', payload: { text: '' }, cloudCustomData })
  const steps: [step: () => unknown, over: boolean][] = [
    [() => give('card-one'), false],
    [() => give('card-two'), false],
    // The phone has had no answer.
    [() => give('card-two'), false],
    [() => give('card-three', clerk, second), false],
    [() => revoke(clerk, 'card-one'), false],
    [() => revoke(clerk, 'card-one'), false],
    [() => revoke(clerk, 'card-three'), false],
    // Nobody ends the offers of others.
    [() => give('card-back', first, clerk), false],
    [() => revoke(first!, 'card-back'), false],
    [() => revoke(clerk, 'card-two'), true],
    // It had gone to the wrong person.
    [() => give('card-four'), false],
    [() => revoke(clerk, 'card-four'), true],
  ]
  for (const [index, [step, over]] of steps.entries()) {
    await step()
    expect([index, await isOver()]).toEqual([index, over])
  }
  expect(buyer.heard).toContain(`offer ${quickPreselectionCode}`)
  expect((await orderFrom(buyer, quickPreselectionCode)).msg).toMatch('已失效')
})

test('strangers, other organisations and colleagues without the right get nothing', async () => {
  const [seller, otherSeller] = [newSeller(), newSeller()]
  const [buyer, other, stranger] = [newBuyer('purchaser'), newBuyer('purchaser'), newBuyer()]
  const { orgCode } = buyer.org!
  const quickOrderCode = await order(buyer, seller, seller.tea)
  const quickPreselectionCode = await seller.offer('9', buyer)
  const sign = await buyer.sign(quickOrderCode)
  const one = { quickOrderCode }
  const colleague = phoneOf({ phone: buyer.org!.employee.phone, orgCode })
  const clerk = phoneOf({ phone: seller.org.employee.phone, orgCode: seller.orgCode })
  const seen = 'mgr/purchase/quick-trade/order/getPurchaseQuickOrder'
  const address = { ...one, receiver: '何', phone: '13800000009', areaId: street.areaId, receiveAddr: '1号' }
  const wish = {
    buyerType: 2,
    orgCode: seller.orgCode,
    sellerEmpNo: seller.sellerEmpNo,
    quickGoodsName: '',
  } as const
  // Whoever answers requests in the shop has no say in these.
  const shopManager = phoneOf({ phone: seller.org.shopManager.phone, orgCode: seller.orgCode })
  const disputed = await order(buyer, seller, seller.tea)
  await buyer.pay(disputed)
  const complaint = { quickOrderCode: disputed, afterSalesType: 2, applyReason: 0, applyDesc: '' } as const
  await buyer.call('mgr/purchase/quick-trade/after-sales/applyQuickOrderAfterSales', complaint)
  const request = { quickOrderCode: disputed }
  const { afterSalesQuickCode } = (
    await buyer.call('mgr/purchase/quick-trade/after-sales/getAfterSalesQuick', request)
  ).data
  const tries = [
    shopManager.call('mgr/shop/after-sales-shop/agreeAfterSalesShop', {
      afterSalesShopCode: afterSalesQuickCode,
    }),
    other.call('mgr/purchase/quick-trade/after-sales/getAfterSalesQuick', request),
    stranger.call('quick-trade/order/getPersonalQuickOrder', one),
    // The same employee as a person.
    server.call('quick-trade/order/getPersonalQuickOrder', one, {
      token: server.signIn(buyer.org!.purchaseManager.phone),
      orgCode,
    }),
    other.call(seen, one),
    other.call('mgr/purchase/quick-trade/order/updateAddress', address),
    other.call('mgr/purchase/quick-trade/order-pay/checkPayResult', sign),
    other.call('quickTrade/quickOrder/getQuickOrderLink', { ...one, myIdentyType: 2 }),
    other.call('customer-service/getQuickOrderCustomerServiceList', { ...one, orgCode: seller.orgCode }),
    other.call('quickTrade/preselection/getQuickPreselection', { quickPreselectionCode }),
    orderFrom(other, quickPreselectionCode),
    otherSeller.call('mgr/quick-trade/order/getQuickOrder', one),
    otherSeller.ship(quickOrderCode),
    otherSeller.call('mgr/quickTrade/preselection/getQuickPreselection', { quickPreselectionCode }),
    colleague.call(seen, one),
    colleague.call('quickTrade/quickGoods/listQuickGoods', wish),
    colleague.call('quickTrade/quickOrder/getQuickOrderLink', { ...one, myIdentyType: 2 }),
    clerk.call('mgr/quick-trade/order/getQuickOrder', one),
    clerk.call('quickTrade/preselection/getQuickPreselectionLink', {
      quickPreselectionCode,
      myIdentyType: 2,
    }),
    clerk.call('quickTrade/quickOrder/pageSellerQuickOrder', {
      ...oneBuyer,
      pageNo: 1,
      pageSize: 10,
      state: '',
      payState: '',
    }),
  ]
  expect((await Promise.all(tries)).map(({ code }) => code)).not.toContain(1)

  // Who has the orders may change them; who answers requests only reads them.
  for (const [bought, sold, may] of [
    ['302', '702', true],
    ['303', '703', false],
  ] as const) {
    changeEmployee(buyer.org!.employee.orgEmployeeNo, { permissionIdList: [bought] })
    changeEmployee(seller.org.employee.orgEmployeeNo, { permissionIdList: [sold] })
    const ours = (await colleague.call(seen, one)).data
    const theirs = (await clerk.call('mgr/quick-trade/order/getQuickOrder', one)).data
    expect([ours.showPayButton, ours.showBuyerCancleButton]).toEqual([may, may])
    expect([theirs.sellerSendGoodsButton, theirs.showSellerNoteButton]).toEqual([may, may])
    // Among these is chosen where the buyer of an order transfers the money.
    expect((await clerk.call('mgr/public/info/getOrgBankReceiveList', {})).code === 1).toBe(may)
  }
})

test('an offer that could not arrive is not made, and a shared one that is ordered goes from all phones', async () => {
  const [seller, buyer, other] = [newSeller(), newBuyer(), newBuyer()]
  await seller.offer('9', buyer)
  setRefusal(identityOf(1, buyer.buyerCode), asEmployee(seller.org.quickManager), true)
  await expect(seller.offer('9', buyer)).rejects.toThrow()
  const cart = { createType: 2, buyerType: 1, buyerCode: buyer.buyerCode } as const
  const { cartList } = (await seller.call('mgr/quickTrade/quickCart/listQuickCart', cart)).data
  expect(cartList).toMatchObject([{ cartNum: 5, setPrice: 9 }])

  const quickPreselectionCode = await seller.offer('9')
  const read = async (reader: Buyer) =>
    (await reader.call('quickTrade/preselection/getQuickPreselection', { quickPreselectionCode })).data
  await read(other)
  await read(buyer)
  expect((await orderFrom(buyer, quickPreselectionCode)).code).toBe(1)
  for (const phone of [seller, buyer, other]) expect(phone.heard).toContain(`offer ${quickPreselectionCode}`)
  expect(await read(other)).toMatchObject({
    isBuyer: false,
    quickPreselection: { state: 2, buyerNickName: '' },
  })
})

test('carts and offers hold only what the seller sells, in the numbers it is sold in', async () => {
  const [seller, other, buyer] = [newSeller(), newSeller(), newBuyer()]
  const { orgCode, sellerEmpNo, call } = seller
  const cart = { buyerType: 1, orgCode, sellerEmpNo } as const
  const put = async (quickGoodsSkuCode: string, cartNum: number) => {
    const line = { ...cart, quickGoodsSkuCode, cartNum }
    const { code } = await buyer.call('quickTrade/quickCart/saveOrUpdateQuickCartOfBuyer', line)
    const { cartList } = (await buyer.call('quickTrade/quickCart/listQuickCart', cart)).data
    return [code, cartList.map((one) => one.cartNum)]
  }
  expect(await put(seller.tea, 4)).toEqual([0, []])
  expect(await put(seller.tea, 5.5)).toEqual([0, []])
  expect(await put(other.tea, 5)).toEqual([0, []])
  expect(await put(seller.tea, 7)).toEqual([1, [7]])
  expect(await put(seller.tea, 0)).toEqual([1, []])

  // The seller needs a price of its own for each line, and sells no more of what was taken off the shelf.
  const mine = { createType: 3, ...oneBuyer } as const
  const line = { ...mine, quickGoodsSkuCode: seller.tea, cartNum: 5 }
  await call('mgr/quickTrade/quickCart/saveOrUpdateQuickCartOfSeller', line)
  const offer = { ...mine, expiryHour: 24, postageMoney: '0', note: '' }
  const { msg } = await call('mgr/quickTrade/preselection/saveQuickPreselection', offer)
  expect(msg).toBe('茶饼/250克 未设置价格')
  expect(await put(seller.tea, 5)).toEqual([1, [5]])

  const [{ quickGoodsCode, quickGoodsSkuList }] = quickGoodsOf(orgCode) as [QuickGoods]
  const { seen } = (await call('mgr/quickTrade/quickGoods/getQuickGoodsDetail', { quickGoodsCode })).data
  const change = async (form: { quickGoodsName: string; rows: unknown }) => {
    const { rows, ...names } = form
    const ask = { quickGoodsCode, seen, ...names, quickGoodsSkuJson: JSON.stringify(rows) }
    return (await call('mgr/quickTrade/quickGoods/updateQuickGoods', ask)).code
  }
  const [tea, cake] = quickGoodsSkuList
  const off = { ...tea, type: 'update', sellPrice: 0.01, state: 0 }
  const wrong: unknown[] = [
    ...[null, [], 'text', [{ type: 'add', skuName: '', minSellNum: 1 }]],
    ...[[{ type: 'add', skuName: '新', minSellNum: '0' }], [{ ...off, quickGoodsSkuCode: other.tea }]],
  ]
  for (const rows of wrong) expect([rows, await change({ quickGoodsName: '茶饼', rows })]).toEqual([rows, 0])
  expect(await change({ quickGoodsName: '老茶饼', rows: [off, cake] })).toBe(1)
  expect(buyer.heard).toContain(`quickGoods ${quickGoodsCode}`)
  // A colleague who has opened the page before.
  expect(await change({ quickGoodsName: '茶饼', rows: [tea, cake] })).toBe(outdated)
  expect(quickGoodsOf(orgCode)).toMatchObject([
    { quickGoodsName: '老茶饼', quickGoodsSkuList: [{ state: 0, sellPrice: 10 }, cake] },
  ])
  const ask = { ...cart, receiverAddressId: buyer.receiverAddressId, note: '' }
  expect((await buyer.call('quickTrade/quickCart/createOrderOfBuyer', ask)).msg).toBe('老茶饼/250克 已下架')
})

test('an order is made of what the buyer sees in the cart, and not of what their other phone has added', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const cart = { buyerType: 1, orgCode: seller.orgCode, sellerEmpNo: seller.sellerEmpNo } as const
  const put = (quickGoodsSkuCode: string) =>
    buyer.call('quickTrade/quickCart/saveOrUpdateQuickCartOfBuyer', {
      ...cart,
      quickGoodsSkuCode,
      cartNum: 5,
    })
  const see = async () =>
    (await buyer.call('quickTrade/quickCart/listQuickCart', cart)).data.cartList.map((line) => ({
      ...line,
      goodsAmount: line.cartNum,
    }))
  const { receiverAddressId } = buyer
  const order = (goods?: Awaited<ReturnType<typeof see>>) =>
    buyer.call('quickTrade/quickCart/createOrderOfBuyer', { ...cart, receiverAddressId, note: '', goods })
  await put(seller.tea)
  const seen = await see()
  await put(seller.cake)
  expect((await order(seen)).msg).toContain('刚刚有变动')
  expect(await see()).toHaveLength(2)
  expect((await order(await see())).code).toBe(1)
  await put(seller.tea)
  // A phone of before doesn't say what it shows.
  expect((await order()).code).toBe(1)
})

test('goods come page by page in the order in which older phones get all of them', async () => {
  const { orgCode, sellerEmpNo, call } = newSeller()
  const quickGoodsSkuJson = JSON.stringify([{ type: 'add', skuName: '罐装', minSellNum: 1 }])
  for (let n = 1; n <= 24; n++) saveQuickGoods(orgCode, { quickGoodsName: `龙井 ${n}号`, quickGoodsSkuJson })
  const [newest] = quickGoodsOf(orgCode)
  await call('mgr/quickTrade/quickGoods/updateQuickGoodsState', { ...newest!, state: 0 })
  const wishes = { buyerType: 1, orgCode, sellerEmpNo } as const
  for (const quickGoodsName of ['', '龙井1', '茶饼', '普洱']) {
    const all = (await newBuyer().call('quickTrade/quickGoods/listQuickGoods', { ...wishes, quickGoodsName }))
      .data
    for (const pageNo of [1, 2, 3]) {
      const ask = { ...wishes, quickGoodsName, pageNo, pageSize: 10 }
      const { data } = await newBuyer().call('quickTrade/quickGoods/pageQuickGoods', ask)
      expect(data.records).toEqual(all.goodsList.slice((pageNo - 1) * 10, pageNo * 10))
      expect(data.total).toBe({ '': 24, 龙井1: 11, 茶饼: 1, 普洱: 0 }[quickGoodsName])
    }
  }
  const off = { quickGoodsName: '', state: 0, pageNo: 1, pageSize: 10 } as const
  const { data } = await call('mgr/quickTrade/quickGoods/pageQuickGoods', off)
  expect(data.records.map(({ quickGoodsName }) => quickGoodsName)).toEqual(['龙井 24号'])
})

test('of a transfer both sides tell, and the platform pays nothing back', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const quickOrderCode = await order(buyer, seller, seller.tea)
  const { orderPaySign } = await buyer.sign(quickOrderCode)
  const told = { quickOrderCode, buyerPayNote: '已转', seen: (await buyer.see(quickOrderCode)).seen }
  const upload = 'quick-trade/order/pay/uploadPayToOrgOfflinePayInfo'
  // The seller takes no more transfers; this one is on its way, and can be told of, confirmed and corrected.
  await seller.call('mgr/org/org-biz-pay-set/setOrgQuickOrgPaySet', { allowOrgPay: 0 })
  // The price has changed since the buyer looked.
  const price = { quickOrderCode, quickGoodsSkuCode: seller.tea, goodsAmount: '5' }
  await seller.call('mgr/quick-trade/order/updateQuickOrderGoodsPrice', { ...price, sellPrice: '11' })
  expect((await buyer.call(upload, told)).msg).toMatch('有变动')
  await seller.call('mgr/quick-trade/order/updateQuickOrderGoodsPrice', { ...price, sellPrice: '10' })
  await buyer.call(upload, told, { files: { buyerPayProofImg: 'proof.png' } })
  const confirm = 'mgr/quick-trade/order/uploadOfflienPayInfo'
  const received = { ...(await seller.see(quickOrderCode)), sellerPayNote: '已到' }
  await seller.call(confirm, received)
  // A colleague who looked at the same time learns of it before their note takes the place of this one.
  expect((await seller.call(confirm, { ...received, sellerPayNote: '没看到' })).msg).toMatch('有变动')
  // A colleague who has not heard of the transfer does not send it again; whoever has may correct what was told.
  expect((await buyer.call(upload, told)).msg).toMatch('有变动')
  const first = await buyer.see(quickOrderCode)
  const photo = { files: { buyerPayProofImg: 'sharper.png' } }
  expect((await buyer.call(upload, { ...told, ...first }, photo)).code).toBe(1)
  expect((await buyer.call(upload, { ...told, ...(await buyer.see(quickOrderCode)) })).code).toBe(1)
  // Both go on reading where the money went, whatever account the seller has by now.
  seller.receiveOn('7777')
  const { payOrderRecord, orgReceiveAccount } = await buyer.see(quickOrderCode)
  expect(orgReceiveAccount).toMatch('6229')
  expect(payOrderRecord).toMatchObject({ payType: 2, buyerPayNote: '已转', payNote: '已到', payProof: '' })
  const photos = readdirSync(kept).map((file) => `/files/${file}`)
  expect(photos).toContain(payOrderRecord!.buyerPayProof)
  expect(photos).not.toContain(first.payOrderRecord!.buyerPayProof)

  // What was paid through the platform besides goes back.
  await arrive(orderPaySign)
  expect(refunds.filter({ orderCode: quickOrderCode })).toMatchObject([{ money: 50 }])
  const ask = { quickOrderCode, afterSalesType: 2, applyReason: 0, applyDesc: '' } as const
  await buyer.call('quick-trade/after-sales/applyQuickOrderAfterSales', ask)
  const request = async () =>
    (await buyer.call('quick-trade/after-sales/getAfterSalesQuick', { quickOrderCode })).data
  await seller.call('mgr/quick-trade/after-sales/agreeAfterSalesQuick', await request())
  expect(await request()).toMatchObject({ state: 5, stateDetailDesc: '商家已同意，请与商家确认退款转账' })
  expect(refunds.count({ orderCode: quickOrderCode })).toBe(1)
  expect((await buyer.see(quickOrderCode)).orderStateDesc).toBe('已同意退款')
})

test('neither side keeps the money from the other by silence, or by asking again', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const calls = 'quick-trade/after-sales'
  const ask = async (quickOrderCode: string) => {
    const why = { quickOrderCode, afterSalesType: 2, applyReason: 0, applyDesc: '' } as const
    return (await buyer.call(`${calls}/applyQuickOrderAfterSales`, why)).code
  }
  const request = async (quickOrderCode: string) =>
    (await buyer.call(`${calls}/getAfterSalesQuick`, { quickOrderCode })).data
  const receive = async (quickOrderCode: string) => {
    await seller.ship(quickOrderCode)
    await buyer.call('quick-trade/order/tradeSucessQuickOrder', { quickOrderCode })
  }

  const silent = await order(buyer, seller, seller.tea)
  await buyer.pay(silent)
  for (let time = 0; time < 10; time++) {
    expect(await ask(silent)).toBe(1)
    await buyer.call(`${calls}/cancleAfterSalesQuick`, await request(silent))
  }
  expect(await ask(silent)).toBe(0)
  pass(day + 60)
  await ask(silent)
  expect((await request(silent)).agreeEndTime).toBe(timeText(now() + 3 * day))
  pass(3 * day)
  agreeToOldRequests()
  expect(refunds.filter({ orderCode: silent })).toMatchObject([{ money: 50 }])

  const [online, transferred] = [
    await order(buyer, seller, seller.tea),
    await order(buyer, seller, seller.tea),
  ]
  await buyer.pay(online)
  const told = { quickOrderCode: transferred, buyerPayNote: '', seen: (await buyer.see(transferred)).seen }
  await buyer.call('quick-trade/order/pay/uploadPayToOrgOfflinePayInfo', told)
  for (const code of [online, transferred]) await receive(code)
  for (const days of [4, 3]) {
    pass(days * day - 60)
    for (const code of [online, transferred]) {
      expect(await ask(code)).toBe(1)
      const refusal = { ...(await request(code)), refuseReason: '已签收' }
      await seller.call('mgr/quick-trade/after-sales/refuseAfterSalesQuick', refusal)
    }
  }
  pass(180)
  settleOrders()
  expect(settlements.filter({ orgCode: seller.orgCode })).toMatchObject([{ settleTotalMoney: 50 }])
  expect([await ask(online), await ask(transferred)]).toEqual([0, 0])
})

test('nobody pays, sends or cancels what has become something else since they looked', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const quickOrderCode = await order(buyer, seller, seller.tea)
  const one = { quickOrderCode }
  const fewer = { ...one, quickGoodsSkuCode: seller.tea, sellPrice: '50', goodsAmount: '1' }
  const { seen } = (
    await buyer.call('quick-trade/order-pay/getQuickOrderPayInfo', { quickOrderCodes: quickOrderCode })
  ).data
  const { orderPaySign } = await buyer.sign(quickOrderCode)
  await seller.call('mgr/quick-trade/order/updateQuickOrderGoodsPrice', fewer)
  const ask = { quickOrderCodes: quickOrderCode, payChannelId: 10, seen }
  expect((await buyer.call('quick-trade/order-pay/getQuickOrderPaySign', ask)).msg).toMatch('有变动')
  await arrive(orderPaySign)
  expect((await buyer.see(quickOrderCode)).payStateDesc).toBe('未付款')
  expect(refunds.filter({ orderCode: quickOrderCode })).toMatchObject([{ money: 50 }])

  const packed = await seller.see(quickOrderCode)
  const to = { receiver: '秦月', phone: '13800000010', areaId: street.areaId, receiveAddr: '3号' }
  await buyer.call('quick-trade/order/updateAddress', { ...one, ...to })
  expect((await seller.ship(quickOrderCode, packed.seen)).msg).toMatch('有变动')

  const cancel = (order: typeof one | QuickOrder) =>
    seller.call('mgr/quick-trade/order/cancleQuickOrder', order)
  const tell = (quickOrderCode: string) =>
    buyer.call('quick-trade/order/pay/uploadPayToOrgOfflinePayInfo', { quickOrderCode, buyerPayNote: '' })
  const unpaid = await seller.see(quickOrderCode)
  await tell(quickOrderCode)
  expect((await cancel(unpaid)).msg).toMatch('有变动')
  // An older phone doesn't say what it has seen.
  expect((await cancel(one)).msg).toMatch('买家称已转账')
  expect((await seller.ship(quickOrderCode)).code).toBe(1)

  const paying = await order(buyer, seller, seller.tea)
  await server.call('pay/report', await buyer.sign(paying), { token: server.signIn('13800000001') })
  expect((await cancel(await seller.see(paying))).msg).toMatch('正在到帐')
  expect((await tell(paying)).msg).toMatch('在途中')
})

test('a transfer that was told of before sellers confirmed any is not confirmed by its correction', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const quickOrderCode = await order(buyer, seller, seller.tea)
  const tell = () =>
    buyer.call('quick-trade/order/pay/uploadPayToOrgOfflinePayInfo', { quickOrderCode, buyerPayNote: '' })
  await tell()
  const { unconfirmed, ...payOrderRecord } = quickOrders.get(quickOrderCode)!.payOrderRecord!
  quickOrders.change(quickOrderCode, { payOrderRecord })
  await tell()
  expect((await seller.see(quickOrderCode)).payOrderRecord!.channelName).toBe('转账给商家')
})

test('what has no price yet says so before anybody tries to pay it', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const quickOrderCode = await order(buyer, seller, seller.cake)
  const why = async () =>
    (await buyer.call('quick-trade/order-pay/getQuickOrderPayInfo', { quickOrderCodes: quickOrderCode })).data
      .over
  expect(await why()).toMatch('还没有定价')
  const price = { quickOrderCode, quickGoodsSkuCode: seller.cake, sellPrice: '8', goodsAmount: '5' }
  await seller.call('mgr/quick-trade/order/updateQuickOrderGoodsPrice', price)
  expect(await why()).toBeUndefined()
  await buyer.pay(quickOrderCode)
  expect(await why()).toMatch('已支付')
})

test('a buyer is offered the ways to pay that all sellers take, or reads that there is none', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const one = await order(buyer, seller, seller.tea)
  const two = `${one},${await order(buyer, seller, seller.tea)}`
  const online = [10, 20, 50, 60, 70]
  for (const [allowOnlinePay, allowOrgPay, quickOrderCodes, ways, why] of [
    [1, 1, one, [...online, 40], ''],
    [1, 1, two, online, ''],
    [1, 0, one, online, ''],
    [0, 1, one, [40], ''],
    [0, 1, two, [], '请逐个订单付款'],
    [0, 0, one, [], '请联系商家'],
  ] as const) {
    changeQuickSetting(seller.orgCode, { allowOnlinePay, allowOrgPay })
    const { data } = await buyer.call('quick-trade/order-pay/getQuickOrderPayInfo', { quickOrderCodes })
    expect([data.payChannelIds, data.over ?? '']).toEqual([ways, expect.stringContaining(why)])
    expect(!data.over).toBe(!why)
  }
  // Of two, one is cancelled: the other is left to be paid.
  await seller.call('mgr/quick-trade/order/cancleQuickOrder', { quickOrderCode: one })
  const ask = { quickOrderCodes: two }
  const { data } = await buyer.call('quick-trade/order-pay/getQuickOrderPayInfo', ask)
  expect(data).toMatchObject({ orderNum: 1, quickOrderCodes: two.split(',')[1] })
})

test('who did not cancel an order learns that it is cancelled', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const newest = (identyCode: string) => notices.filter({ identyCode }).at(-1)?.title
  const cancel = { quickOrderCode: await order(buyer, seller, seller.tea) }
  await buyer.call('quick-trade/order/cancleQuickOrder', cancel)
  expect([newest(seller.sellerEmpNo), newest(buyer.userAccountNo)]).toEqual(['买家取消订单', undefined])
  const other = { quickOrderCode: await order(buyer, seller, seller.tea) }
  await seller.call('mgr/quick-trade/order/cancleQuickOrder', other)
  expect(newest(buyer.userAccountNo)).toBe('卖家取消订单')
})

test('one notice tells of several orders, and each transfer has its own', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const codes = [await order(buyer, seller, seller.tea), await order(buyer, seller, seller.tea)]
  // Who has looked in vain for the money hears that the buyer corrects what they told of it.
  codes.push(codes[0]!)
  for (const quickOrderCode of codes)
    await buyer.call('quick-trade/order/pay/uploadPayToOrgOfflinePayInfo', {
      quickOrderCode,
      buyerPayNote: '',
    })
  for (const code of [await order(buyer, seller, seller.tea), await order(buyer, seller, seller.tea)])
    await buyer.call('quick-trade/order/cancleQuickOrder', { quickOrderCode: code })
  const paid = await order(buyer, seller, seller.tea)
  await buyer.pay(paid)
  for (const quickOrderCode of [paid, ...codes.slice(1)]) {
    const back = { quickOrderCode, afterSalesType: 2, applyReason: 1, applyDesc: '' } as const
    await buyer.call('quick-trade/after-sales/applyQuickOrderAfterSales', back)
  }
  const told = notices.filter({ identyCode: seller.sellerEmpNo })
  // All who can do so hear of it.
  const others = notices.filter({ identyCode: seller.org.mainManager.orgEmployeeNo })
  expect(others.map(({ title }) => title)).toEqual(codes.map(() => '买家告知已转账'))
  const contentOf = (name: string) => told.filter(({ title }) => title === name).map(({ content }) => content)
  expect(contentOf('买家已下单')).toEqual(['5个订单的买家已下单，请尽快处理。'])
  // A transfer is never given back by the system.
  expect(contentOf('买家申请退款')).toEqual([
    expect.stringMatching(`${paid}.*3天内`),
    '2个订单的买家申请退款，未处理的请尽快处理。',
  ])
  expect(contentOf('买家取消订单')).toEqual(['2个订单的买家取消订单，请不要发货。'])
  const pages = told
    .filter(({ title }) => title === '买家告知已转账')
    .map(({ actionEvent }) => actionEvent.actionContent)
  expect(pages).toEqual(codes.map((code) => expect.stringMatching(`receiver-pay-offline.*${code}`)))
})

test('what concerns somebody who is gone, or has no right, reaches who can do something about it', async () => {
  const [seller, buyer] = [newSeller(), newBuyer('purchaser')]
  const { employee, mainManager } = buyer.org!
  const titles = ({ orgEmployeeNo: identyCode }: { orgEmployeeNo: string }) =>
    notices.filter({ identyCode }).map(({ title }) => title)

  // A colleague who may not see the orders still reads that the offer was taken.
  const quickPreselectionCode = await seller.offer('9', buyer)
  const colleague = phoneOf({ phone: employee.phone, orgCode: employee.orgCode })
  await orderFrom(buyer, quickPreselectionCode)
  const offer = await colleague.call('quickTrade/preselection/getQuickPreselection', {
    quickPreselectionCode,
  })
  expect(offer.data).toMatchObject({ mayOrder: false, quickOrderLink: '', quickPreselection: { state: 2 } })

  // Who may only make offers cannot confirm a transfer.
  const clerk = seller.org.employee
  changeEmployee(clerk.orgEmployeeNo, { permissionIdList: ['704'] })
  for (const [{ phone }, opens] of [
    [clerk, false],
    [seller.org.quickManager, true],
  ] as const) {
    const { call } = phoneOf({ phone, orgCode: seller.orgCode })
    const own = await call('mgr/quickTrade/preselection/getQuickPreselection', { quickPreselectionCode })
    expect([own.data.state, own.data.quickOrderCode !== '']).toEqual([2, opens])
  }
  const sold = await order(buyer, { ...seller, sellerEmpNo: clerk.orgEmployeeNo }, seller.tea)
  const told = { quickOrderCode: sold, buyerPayNote: '', seen: (await buyer.see(sold)).seen }
  await buyer.call(`${buyer.start}/order/pay/uploadPayToOrgOfflinePayInfo`, told)
  const ordered = ['买家已下单', '买家告知已转账']
  expect([titles(clerk), titles(seller.org.quickManager)]).toEqual([[], ordered])
  changeEmployee(employee.orgEmployeeNo, { permissionIdList: ['303'] })
  const paid = 'mgr/purchase/quick-trade/order/getPurchaseQuickOrder'
  for (const [reader, may] of [
    [buyer, true],
    [colleague, false],
  ] as const)
    expect((await reader.call(paid, { quickOrderCode: sold })).data.buyerUpdateTransfer).toBe(may)

  // Who has the orders does not answer what buyers ask.
  changeEmployee(clerk.orgEmployeeNo, { permissionIdList: ['702'] })
  const back = { quickOrderCode: sold, afterSalesType: 2, applyReason: 0, applyDesc: '' } as const
  await buyer.call(`${buyer.start}/after-sales/applyQuickOrderAfterSales`, back)
  expect([titles(clerk), titles(seller.org.quickManager)]).toEqual([[], [...ordered, '买家申请退款']])
  const request = await seller.call('mgr/quick-trade/after-sales/getAfterSalesQuick', {
    quickOrderCode: sold,
  })
  const refusal = { ...request.data, refuseReason: '已发出' }
  await seller.call('mgr/quick-trade/after-sales/refuseAfterSalesQuick', refusal)
  expect(titles(buyer.org!.purchaseManager)).toEqual(['卖家拒绝售后申请'])
  // So does a colleague who has asked, and nobody in their place.
  await colleague.call('mgr/purchase/quick-trade/after-sales/applyQuickOrderAfterSales', back)
  const again = await seller.call('mgr/quick-trade/after-sales/getAfterSalesQuick', { quickOrderCode: sold })
  const second = { ...again.data, refuseReason: '已发出' }
  await seller.call('mgr/quick-trade/after-sales/refuseAfterSalesQuick', second)
  expect(titles(employee)).toEqual(['卖家拒绝售后申请'])
  expect(titles(buyer.org!.purchaseManager)).toEqual(['卖家拒绝售后申请'])

  // Who only answers requests hears of each, whoever has sold the order.
  changeEmployee(clerk.orgEmployeeNo, { permissionIdList: ['703'] })
  const answerer = phoneOf({ phone: clerk.phone, orgCode: clerk.orgCode })
  const other = await order(buyer, seller, seller.tea)
  await buyer.pay(other)
  const ask = { ...back, quickOrderCode: other }
  await buyer.call(`${buyer.start}/after-sales/applyQuickOrderAfterSales`, ask)
  expect([titles(clerk), answerer.badges]).toEqual([['买家申请退款'], { orgQuickRefundDeal: 1 }])
  const asked = (await answerer.call('mgr/quick-trade/after-sales/getAfterSalesQuick', ask)).data
  await answerer.call('mgr/quick-trade/after-sales/agreeAfterSalesQuick', asked)
  expect(answerer.badges).toEqual({ orgQuickRefundDeal: 0 })

  const cheaper = await order(buyer, seller, seller.tea)
  const { orderPaySign } = await buyer.sign(cheaper)
  await seller.call('mgr/quick-trade/order/updateQuickOrderPostage', {
    quickOrderCode: cheaper,
    postageMoney: '3',
  })
  const suspend = () => void changeEmployee(buyer.buyerCode, { state: -2 })
  await expect(seller.offer('9', buyer, suspend)).rejects.toThrow()
  await arrive(orderPaySign)
  expect(titles(mainManager)).toEqual(['付款已退回'])
  // Whoever answers the organisation's own buyers knows nothing of what it buys.
  changeQuickSetting(mainManager.orgCode, { serviceEmpNo: buyer.org!.quickManager.orgEmployeeNo })
  const { data } = await seller.call('mgr/quick-trade/order/getQuickOrder', { quickOrderCode: cheaper })
  expect(data.buyerUserImUserId).toBe(mainManager.imUserId)
})

test('who opens quick trade can sell, in the ways of paying and through the contact of their choice', async () => {
  const [seller, buyer] = [newSeller(), newBuyer()]
  const { org, orgCode, call } = seller
  const main = phoneOf({ phone: org.mainManager.phone, orgCode })
  changeOrganisation(orgCode, { openBusinesses: [], cityAreaId: '330100' })
  expect(await order(buyer, seller, seller.tea)).toBe('')
  const join = async (market: { areaId: string; marketId: string }) =>
    (await main.call('mgr/quickTrade/quick-trade/joinPlan', market)).code
  const here = { areaId: '330100', marketId: '1' }
  const elsewhere = { areaId: '330200', marketId: '3' }
  expect(await join(here)).toBe(0)
  const apply = 'mgr/quickTrade/quick-trade-apply/applyQuickTrade'
  expect((await call(apply, { professionIds: ['00', '0102'] })).code).not.toBe(1)
  expect((await main.call(apply, { professionIds: ['00'] })).code).not.toBe(1)
  const { linkUrl } = (await main.call(apply, { professionIds: ['00', '0102'] })).data
  expect(linkUrl).toMatch(/open-step02\?orgCode=\d+$/)
  // A colleague who opens it once more leaves the branch as it is.
  expect((await main.call(apply, { professionIds: ['00', '0101'] })).msg).toBe('商品交易已开通')
  const quickOrderCode = await order(buyer, seller, seller.tea)

  await call('mgr/org/org-biz-pay-set/setOrgQuickOnlinePaySet', { allowOnlinePay: 0 })
  await call('mgr/org/org-biz-pay-set/setOrgQuickOrgPaySet', { allowOrgPay: 0 })
  expect(await buyer.sign(quickOrderCode)).toBeNull()
  await call('mgr/org/org-biz-pay-set/setOrgQuickOnlinePaySet', { allowOnlinePay: 1 })
  await buyer.pay(quickOrderCode)
  expect((await buyer.see(quickOrderCode)).payStateDesc).toBe('已付款')

  const { orgEmployeeNo, employeeName } = org.employee
  await call('mgr/quickTrade/quick-trade/setQuickCustomerService', { orgEmployeeNo })
  const staff = { orgCode, quickOrderCode }
  const { data } = await buyer.call('customer-service/getQuickOrderCustomerServiceList', staff)
  expect(data.map((one) => one.employeeName)).toEqual([org.quickManager.employeeName, employeeName])

  expect([await join(elsewhere), await join(here), await join(here)]).toEqual([0, 1, 0])
  const { quickTrade } = (await main.call('mgr/quickTrade/quick-trade/getQuickTrade', {})).data
  expect(quickTrade).toMatchObject({ professionName: '茶叶酒水', marketName: '城西茶叶市场' })
})
