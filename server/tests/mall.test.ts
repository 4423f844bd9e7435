import { outdated } from '@contract/calls'
import type { Ask, Path } from '@contract/index'
import type { SystemNotice } from '@contract/message'
import type { PaySign } from '@contract/pay'
import { chinaTime } from '@rules/dates'
import { sumOf } from '@rules/money'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { digits } from '../random'
import { accounts, register } from '../records/account/account'
import {
  addReceiverAddress,
  defaultAddressOf,
  receiverAddressesOf,
} from '../records/account/receiver-address'
import { notices } from '../records/identity/notice'
import { changeEmployee } from '../records/organisation/employee'
import { addBank } from '../records/organisation/org-bank'
import { agreeToOldRequests } from '../records/trade/after-sales-changes'
import { changeGoods, goods, publish, skus } from '../records/trade/goods/goods'
import { takePayments } from '../records/trade/money/payment-changes'
import { refunds } from '../records/trade/money/refund'
import { settleOrders } from '../records/trade/money/settlement'
import { endOverdueOrders } from '../records/trade/mall/shop-order-changes'
import { newOrganisation } from './test-organisation'
import { startServer, stopClock } from './testing'

let server: Awaited<ReturnType<typeof startServer>>
const pass = stopClock()
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

const hour = 3600
const day = 24 * hour

/** A person with an address, who can call the server, and buy. */
function newBuyer() {
  const phone = `16${digits(9)}`
  const { userAccountNo } = register({ phone })
  const street = { areaId: '330106008', address: '龙井路1号' }
  addReceiverAddress(userAccountNo, { truename: '何佳怡', mobilePhone: '13800000009', ...street })
  const { receiverAddressId } = defaultAddressOf(userAccountNo)!
  const token = server.signIn(phone)
  // After some days the first token has ended.
  const call = <P extends Path>(path: P, ask: Ask<P>, id?: string, files?: Record<string, string>) =>
    server.call(path, ask, { token: id ? token : server.signIn(phone), id, files })

  const put = async (goodsSkuCode: string, cartNum: number) =>
    (await call('shoppingcart/saveShoppingcart', { goodsSkuCode, cartNum })).data?.shoppingCartId ?? ''
  const submit = (shoppingcartIds: string[], id?: string) =>
    call(
      'shop-order/saveShopOrder',
      { shoppingcartIds, receiverAddressId, buyType: 0, payChannelId: 10, orderNote: '' },
      id,
    )
  /** Gives the code of the first order; empty when there is none. */
  const order = async (...lines: [skuCode: string, num: number][]) => {
    const ids = []
    for (const line of lines) ids.push(await put(...line))
    return (await submit(ids)).data?.orderCodes[0] ?? ''
  }
  const sign = async (shopOrderCodes: string, payChannelId = 10) =>
    (await call('shop-order/getShopOrderPaySign', { shopOrderCodes, payChannelId })).data
  const stateOf = async (shopOrderCode: string) =>
    (await call('shop-order/getPersonalShopOrder', { shopOrderCode })).data.state
  const pay = async (code: string) => arrive((await sign(code)).orderPaySign)
  return { userAccountNo, call, put, submit, order, sign, stateOf, pay }
}

/** The provider tells of a payment, and its money comes. */
async function arrive(orderPaySign: string) {
  await server.call('pay/report', { orderPaySign }, { token: server.signIn('13800000001') })
  pass(5)
  takePayments()
}

/** A shop that sells one kind of goods at each of these prices. */
function newShop(stockNum: number, ...prices: number[]) {
  const shop = newOrganisation()
  const made = publish(
    { orgCode: shop.orgCode, goodsName: `明前龙井 ${digits(6)}`, categoryId: 10101 },
    prices.map((sellPrice, index) => ({ skuAttrs: [`${index + 1}号`], sellPrice, stockNum })),
  )
  const codes = skus.filter({ goodsCode: made.goodsCode }).map(({ goodsSkuCode }) => goodsSkuCode)
  const call = <P extends Path>(path: P, ask: Ask<P>) =>
    server.call(path, ask, { token: server.signIn(shop.shopManager.phone), orgCode: shop.orgCode })
  const ship = (shopOrderCode: string) =>
    call('mgr/shop/shop-order/sendShopOrderGoods', {
      shopOrderCode,
      sendType: 1,
      logisticsCompanyId: 1,
      logisticsCompanyName: '',
      logisticsCode: 'SF1',
      sendNote: '',
    })
  return { ...shop, goodsCode: made.goodsCode, codes: codes as [string, ...string[]], call, ship }
}

const saleNum = (skuCode: string) => skus.get(skuCode)!.saleNum

test('fifty people who buy at once get what there is, and what some give back is sold again', async () => {
  const { codes, goodsCode } = newShop(20, 50)
  const buyers = Array.from({ length: 50 }, newBuyer)
  const carts = await Promise.all(buyers.map((buyer) => buyer.put(codes[0], 3)))
  const orders = await Promise.all(buyers.map((buyer, n) => buyer.submit([carts[n]!])))
  const placed = orders.flatMap(({ data }) => data?.orderCodes ?? [])
  expect([placed.length, saleNum(codes[0]), goods.get(goodsCode)!.saleTotal]).toEqual([6, 2, 2])

  // Three cancel, and try it twice; one pays; the others let the time pass.
  const winners = buyers.filter((_, n) => orders[n]!.code === 1)
  for (const [n, buyer] of winners.slice(0, 3).entries())
    for (const code of [1, 0])
      expect(await buyer.call('shop-order/cancleShopOrder', { shopOrderCode: placed[n]! })).toMatchObject({
        code,
      })
  expect(saleNum(codes[0])).toBe(11)
  await winners[3]!.pay(placed[3]!)
  pass(hour)
  endOverdueOrders()
  expect([saleNum(codes[0]), goods.get(goodsCode)!.saleTotal]).toEqual([17, 17])
  expect([await winners[3]!.stateOf(placed[3]!), await winners[4]!.stateOf(placed[4]!)]).toEqual([10, -20])
})

test('a checkout at a price or of a number that has changed since is refused, and keeps its goods in the cart', async () => {
  const { codes } = newShop(20, 50)
  const buyer = newBuyer()
  const shoppingcartIds = [await buyer.put(codes[0], 2)]
  const { receiverAddressId } = defaultAddressOf(buyer.userAccountNo)!
  const checkout = async (money: number, cartNum = 2) => {
    const wishes = { buyType: 0, payChannelId: 10, orderNote: '' } as const
    const ask = { shoppingcartIds, cartNums: [cartNum], receiverAddressId, ...wishes, money }
    return (await buyer.call('shop-order/saveShopOrder', ask)).code
  }
  skus.change(codes[0], { sellPrice: 51 })
  expect([await checkout(100), await checkout(102, 1), saleNum(codes[0])]).toEqual([0, 0, 20])
  expect(await checkout(102)).toBe(1)
})

test('a checkout that is sent again orders nothing more', async () => {
  const { codes } = newShop(20, 50, 0.1)
  const buyer = newBuyer()
  const ids = [await buyer.put(codes[0], 2), await buyer.put(codes[1]!, 3)]
  const [first, again] = await Promise.all([buyer.submit(ids, 'same'), buyer.submit(ids, 'same')])
  expect(again).toEqual(first)
  expect((await buyer.submit(ids)).code).not.toBe(1)
  const { data } = await buyer.call('shop-order/pagePersonalShopOrder', { pageNo: 1, pageSize: 10 })
  expect(data.records).toMatchObject([{ goodsMoney: 100.3, postageMoney: 0, money: 100.3 }])
  expect([data.total, saleNum(codes[0]), saleNum(codes[1]!)]).toEqual([1, 18, 17])
})

test('what was refused is not done by a copy of it that comes late', async () => {
  const { codes } = newShop(20, 50)
  const buyer = newBuyer()
  const ids = [await buyer.put(codes[0], 2)]
  skus.change(codes[0], { minBuyNum: 3 })
  const refused = await buyer.submit(ids, 'late')
  expect(refused.code).toBe(0)
  skus.change(codes[0], { minBuyNum: 1 })
  expect(await buyer.submit(ids, 'late')).toEqual(refused)
  expect((await buyer.submit(ids)).code).toBe(1)
})

test('a checkout without an answer, begun again, is a new one only once its order was cancelled', async () => {
  const { codes } = newShop(20, 50)
  const buyer = newBuyer()
  const token = server.signIn(accounts.get(buyer.userAccountNo)!.phone)
  const { receiverAddressId } = defaultAddressOf(buyer.userAccountNo)!
  /** Each time the goods are put into the cart again. */
  const checkout = async () => {
    const wishes = { receiverAddressId, buyType: 0, payChannelId: 10, orderNote: '' } as const
    const ask = { ...wishes, shoppingcartIds: [await buyer.put(codes[0], 2)] }
    const { data } = await server.call('shop-order/saveShopOrder', ask, { token, id: 'lost', again: true })
    return data.orderCodes[0]!
  }
  const first = await checkout()
  expect(await checkout()).toBe(first)
  await buyer.call('shop-order/cancleShopOrder', { shopOrderCode: first })
  const second = await checkout()
  expect([await buyer.stateOf(first), await buyer.stateOf(second)]).toEqual([-20, 0])
  expect(await checkout()).toBe(second)
})

test('money that no order waits for goes back', async () => {
  const shop = newShop(9, 50, 60)
  const buyer = newBuyer()
  const returned = () =>
    refunds.all().flatMap(({ orderCode, money }) => (codes.includes(orderCode) ? [money] : []))
  const codes = [
    await buyer.order([shop.codes[0], 1]),
    await buyer.order([shop.codes[1]!, 1]),
    await buyer.order([shop.codes[0], 2]),
  ] as const
  const [late, other, cheaper] = codes

  // For three together, while one is cancelled and another one becomes cheaper.
  const all = await buyer.sign(codes.join())
  await buyer.call('shop-order/cancleShopOrder', { shopOrderCode: late })
  const price = { shopOrderCode: cheaper, goodsSkuCode: shop.codes[0], sellPrice: '49.5' }
  expect((await shop.call('mgr/shop/shop-order/updateShopOrderGoodsPrice', price)).code).toBe(1)
  const [second, third] = [await buyer.sign(other), await buyer.sign(other)]
  await arrive(all.orderPaySign)
  expect([await buyer.stateOf(late), await buyer.stateOf(other), await buyer.stateOf(cheaper)]).toEqual([
    -20, 10, 0,
  ])
  expect(returned()).toEqual([58, 100])
  expect((await buyer.call('shop-order/checkPayResult', all)).data).toMatchObject({
    state: 1,
    payMoney: 68,
    unwanted: [
      { orderCode: late, money: 58, why: '已取消' },
      { orderCode: cheaper, money: 100, why: '金额已变化' },
    ],
  })

  // Told once more, and paid once more.
  await arrive(all.orderPaySign)
  await arrive(second.orderPaySign)
  expect(returned()).toEqual([58, 100, 68])
  const result = await buyer.call('shop-order/checkPayResult', second)
  expect(result.data).toMatchObject({ state: 3, payMoney: 68 })
  expect(await buyer.stateOf(other)).toBe(10)
  expect(saleNum(shop.codes[0])).toBe(7)

  await buyer.call('shop-order/after-sales/applyShopOrderRefund', { shopOrderCode: other, applyReason: 0 })
  const asked = { pageNo: 1, pageSize: 1, state: 0 }
  const { records } = (await shop.call('mgr/shop/after-sales-shop/pageAfterSalesShop', asked)).data
  await shop.call('mgr/shop/after-sales-shop/agreeAfterSalesShop', records[0]!)
  await arrive(third.orderPaySign)
  expect((await buyer.call('shop-order/checkPayResult', third)).data.unwanted).toMatchObject([
    { orderCode: other, why: '已同意退款' },
  ])
})

test('a bank transfer comes while the buyer asks for it, or too late and goes back', async () => {
  const shop = newShop(9, 50)
  const buyer = newBuyer()
  const ask = async (sign: PaySign) => (await buyer.call('shop-order/checkPayResult', sign)).data.state
  const order = () => buyer.order([shop.codes[0], 1])
  const [inTime, late, unasked] = [await order(), await order(), await order()]
  const [first, second] = [await buyer.sign(inTime, 70), await buyer.sign(late, 70)]
  await buyer.sign(unasked, 70)
  expect(first.offlinePayConf).toMatchObject({ expireDate: chinaTime(new Date('2026-05-04T10:30')) })

  expect(await ask(first)).toBe(2)
  // Another price would send the money back.
  const postage = { shopOrderCode: inTime, postageMoney: '1' }
  expect((await shop.call('mgr/shop/shop-order/updateShopOrderPostage', postage)).msg).toMatch('正在到帐')
  pass(10)
  takePayments()
  expect([await ask(first), await buyer.stateOf(inTime)]).toEqual([1, 10])

  // In time, though the server is down when it comes, and for long.
  const waiting = await order()
  await server.call('pay/report', await buyer.sign(waiting), { token: server.signIn('13800000001') })
  pass(hour)
  takePayments()
  expect(await buyer.stateOf(waiting)).toBe(10)
  expect(await ask(second)).toBe(2)
  pass(10)
  takePayments()
  expect([await ask(second), await buyer.stateOf(late), await buyer.stateOf(unasked)]).toEqual([3, -20, -20])
  expect(refunds.filter({ orderCode: late })).toMatchObject([{ money: 58 }])
  expect(refunds.find({ orderCode: unasked })).toBeUndefined()
})

test('what was paid in the last moment is kept until its money comes', async () => {
  const { codes } = newShop(9, 50)
  const buyer = newBuyer()
  const code = await buyer.order([codes[0], 1])
  const { orderPaySign } = await buyer.sign(code)
  pass(hour / 2 - 1)
  await buyer.call('pay/report', { orderPaySign })
  pass(5)
  endOverdueOrders()
  takePayments()
  expect(await buyer.stateOf(code)).toBe(10)
})

test('of fifty buyers at the last ten pieces ten get one, and each reads what is the case', async () => {
  const shop = newShop(10, 50)
  const [code] = shop.codes
  const { goodsName } = goods.get(shop.goodsCode)!
  const buyers = Array.from({ length: 50 }, newBuyer)
  const carts = await Promise.all(buyers.map((buyer) => buyer.put(code, 1)))
  const answers = await Promise.all(buyers.map((buyer, n) => buyer.submit([carts[n]!])))
  const losers = buyers.filter((_, n) => answers[n]!.code !== 1)
  expect([losers.length, saleNum(code)]).toEqual([40, 0])
  expect(new Set(answers.slice(10).map(({ msg }) => msg))).toEqual(
    new Set([`${goodsName}已售罄，请重新选择`]),
  )
  expect((await losers[0]!.call('shoppingcart/getShoppingcart', {})).data[0]!.items).toMatchObject([
    { skuState: 4, cartNum: 1 },
  ])

  // Where pieces are kept only for what is paid, all may order.
  const other = newShop(10, 50)
  changeGoods(other.goodsCode, { stockReduce: 2 })
  const signs = await Promise.all(
    buyers.map(async (buyer) => buyer.sign(await buyer.order([other.codes[0], 1]))),
  )
  for (const { orderPaySign } of signs) await arrive(orderPaySign)
  const results = await Promise.all(
    buyers.map(async (buyer, n) => (await buyer.call('shop-order/checkPayResult', signs[n]!)).data),
  )
  expect(results.filter(({ state }) => state === 1)).toHaveLength(10)
  expect(saleNum(other.codes[0])).toBe(0)
  for (const [n, { state, orderCodes, unwanted }] of results.entries()) {
    expect(await buyers[n]!.stateOf(orderCodes)).toBe(state === 1 ? 10 : -20)
    const back = [{ orderCode: orderCodes, money: 58, why: '的商品已售罄' }]
    expect(unwanted).toEqual(state === 1 ? [] : back)
    expect(refunds.filter({ orderCode: orderCodes }).map(({ money }) => money)).toEqual(
      state === 1 ? [] : [58],
    )
  }
})

test('from shipment to settlement, no more goes back than was paid', async () => {
  const shop = newShop(9, 10.5, 20)
  addBank(shop.orgCode, {
    openBankName: '兴业银行',
    subbranchName: '',
    bankAccountName: shop.orgName,
    bankAccountNo: '6229',
  })
  const buyer = newBuyer()
  const shopOrderCode = await buyer.order([shop.codes[0], 2], [shop.codes[1]!, 1])
  await buyer.pay(shopOrderCode)
  const see = async () => (await buyer.call('shop-order/getPersonalShopOrder', { shopOrderCode })).data
  const ask = async (goodsSkuCode: string, refundMoney: string) => {
    const line = { shopOrderCode, goodsSkuCode, goodsState: 1, refundMoney } as const
    const wish = { ...line, applyReason: 2, applyDesc: '壶盖有裂纹' }
    const photos = { afterSalesShop_0: 'lid.png', afterSalesShop_1: 'box.png' }
    const path = 'shop-order/after-sales/applyShopOrderGoodsRefund'
    return (await buyer.call(path, wish, undefined, photos)).code === 1
  }
  const start = 'mgr/shop/after-sales-shop'
  const newest = async () =>
    (await shop.call(`${start}/pageAfterSalesShop`, { pageNo: 1, pageSize: 9, state: 0 })).data.records[0]!

  // While the buyer wants all back, nothing is sent.
  const whole = { shopOrderCode, applyReason: 0 }
  expect((await buyer.call('shop-order/after-sales/applyShopOrderRefund', whole)).code).toBe(1)
  expect((await shop.ship(shopOrderCode)).code).not.toBe(1)
  const { afterSalesShopCode, refundTotalMoney } = await newest()
  expect(refundTotalMoney).toBe(49)
  const inProcess = async () =>
    (await shop.call(`${start}/pageAfterSalesShop`, { pageNo: 1, pageSize: 9, state: 100 })).data.total
  expect(await inProcess()).toBe(1)
  const reason = { afterSalesShopCode, refuseReason: '已打包' }
  expect((await shop.call(`${start}/refuseAfterSalesShop`, reason)).code).toBe(1)
  expect(await inProcess()).toBe(0)
  expect((await shop.ship(shopOrderCode)).code).toBe(1)
  expect((await shop.ship(shopOrderCode)).code).not.toBe(1)

  // The postage of 8 goes back once, with whichever line asks first.
  const [one, two] = shop.codes as [string, string]
  expect((await see()).shopOrderGoodsList.map((line) => line.refundResidueMoney)).toEqual([29, 28])
  expect([await ask(one, '29.01'), await ask(one, '25'), await ask(one, '1'), await ask(two, '25')]).toEqual([
    false,
    true,
    false,
    false,
  ])
  expect(await ask(two, '24')).toBe(true)
  const requests = await buyer.call('shop-order/after-sales/pageMyAfterSalesShop', { pageNo: 1, pageSize: 9 })
  const [forTwo, forOne] = requests.data.records
  const photo: unknown = expect.stringMatching(/png$/)
  const told = { applyDesc: '壶盖有裂纹', consultList: [{ content: '质量问题，已收货，壶盖有裂纹' }] }
  expect(await newest()).toMatchObject({ ...told, applyImg: [photo, photo] })
  expect((await buyer.call('shop-order/after-sales/cancleAfterSalesShop', forTwo!)).code).toBe(1)
  for (const code of [1, 0])
    expect((await shop.call(`${start}/agreeAfterSalesShop`, forOne!)).code).toBe(code)
  expect(await see()).toMatchObject({
    shopOrderGoodsList: [{ refundResidueMoney: 4 }, { refundResidueMoney: 24 }],
    refundList: [{ refundMoney: 25, channelName: '微信支付' }],
  })

  // Nobody confirms the receipt, nor answers the last request.
  pass(11 * day)
  endOverdueOrders()
  expect(await buyer.stateOf(shopOrderCode)).toBe(50)
  expect(await ask(two, '4')).toBe(true)
  pass(4 * day)
  agreeToOldRequests()
  pass(4 * day)
  settleOrders()
  const back = refunds.filter({ orderCode: shopOrderCode }).map(({ money }) => money)
  expect(back).toEqual([25, 4])
  const main = { token: server.signIn(shop.mainManager.phone), orgCode: shop.orgCode }
  const settled = await server.call('mgr/finance/shop/pageShopSettle', { pageNo: 1, pageSize: 9 }, main)
  expect(settled.data.records).toMatchObject([{ orderNum: 1, settleTotalMoney: sumOf(49, -25, -4) }])
  const { settleOrderNo } = settled.data.records[0]!
  const { data } = await server.call('mgr/finance/shop/getShopSettle', { settleOrderNo }, main)
  const ofOrder = { orderMoney: 20, channelPayMoney: 0.12, orderSettleMoney: 19.88 }
  expect(data).toMatchObject({ settleMoney: 19.88, settleOrderItemList: [ofOrder] })
  const slip = (await server.app.inject(data.settleProof)).body
  for (const words of ['人民币 19.88 元', data.settleBankSerialCode, shop.orgName])
    expect(slip).toContain(words)
  expect(await ask(two, '1')).toBe(false)
})

test('an order of which one kind is given back and another refused is still paid out', async () => {
  const shop = newShop(9, 10, 20)
  const buyer = newBuyer()
  const shopOrderCode = await buyer.order([shop.codes[0], 1], [shop.codes[1]!, 1])
  await buyer.pay(shopOrderCode)
  await shop.ship(shopOrderCode)
  const line = { shopOrderCode, goodsState: 1, applyReason: 2, applyDesc: '' } as const
  for (const [n, refundMoney] of ['18', '20'].entries()) {
    const ask = { ...line, goodsSkuCode: shop.codes[n]!, refundMoney }
    const path = 'shop-order/after-sales/applyShopOrderGoodsRefund'
    expect((await buyer.call(path, ask, undefined, {})).code).toBe(1)
  }
  const start = 'mgr/shop/after-sales-shop'
  const { records } = (await shop.call(`${start}/pageAfterSalesShop`, { pageNo: 1, pageSize: 9 })).data
  expect((await shop.call(`${start}/agreeAfterSalesShop`, records[1]!)).code).toBe(1)
  const { afterSalesShopCode } = records[0]!
  const refusal = { afterSalesShopCode, refuseReason: '已签收' }
  expect((await shop.call(`${start}/refuseAfterSalesShop`, refusal)).code).toBe(1)
  expect(await buyer.stateOf(shopOrderCode)).toBe(30)
  // The seller reads what went back, and not what the buyer has paid by mistake.
  const seen = await shop.call('mgr/shop/shop-order/getShopOrder', { shopOrderCode })
  expect(seen.data.refundList).toMatchObject([{ refundMoney: 18 }])
})

test('staff put together an order for a buyer, who gets it once and at the price that was set', async () => {
  const [shop, otherShop] = [newShop(9, 12.5, 3), newShop(9, 10)]
  const [buyer, stranger] = [newBuyer(), newBuyer()]
  const { userAccountNo } = buyer
  await buyer.order([shop.codes[0], 1])
  const calls = 'mgr/shop/shop-make-cart'
  const put = async (goodsSkuCode: string, cartNum: number, of = shop, to = userAccountNo) => {
    const line = { userAccountNo: to, goodsCode: of.goodsCode, goodsSkuCode, cartNum, addType: 1 } as const
    return (await shop.call(`${calls}/saveShopMakeCart`, line)).code
  }
  expect([await put(shop.codes[0], 2), await put(shop.codes[1]!, 1)]).toEqual([1, 1])
  expect([await put(otherShop.codes[0], 1, otherShop), await put(shop.codes[1]!, 99)]).toEqual([0, 0])
  const { items, postagePrice } = (await shop.call(`${calls}/getShopMakeCart`, { userAccountNo })).data
  expect([items.length, items[0]!.setPrice, postagePrice]).toEqual([2, 12.5, 8])
  const price = { shopMakeCartId: items[0]!.shopMakeCartId, setPrice: '10.05' }
  expect((await otherShop.call(`${calls}/updateShopMakeCartPrice`, price)).code).toBe(0)
  expect((await shop.call(`${calls}/updateShopMakeCartPrice`, price)).code).toBe(1)

  const addresses = 'mgr/org/address/org-relation-address'
  const addressFor = async (identyCode: string) => {
    const form = { linkerName: '何佳怡', mobilePhone: '13800000009', areaId: '330106008', address: '1号' }
    await shop.call(`${addresses}/addOrgRelationAddress`, { ...form, identyType: 1, identyCode })
    const ask = { userAccountNo: identyCode, orgRelationAddressId: '' }
    return (await shop.call(`${addresses}/getOrgRelationAddressUserDefault`, ask)).data!.orgRelationAddressId
  }
  const look = async (of = userAccountNo) =>
    (await shop.call(`${calls}/getShopMakeCart`, { userAccountNo: of })).data.seen
  const place = async (orgRelationAddressId: string, to = userAccountNo, seen?: string) =>
    shop.call(`${calls}/saveShopOrderMakeCart`, {
      userAccountNo: to,
      postagePrice: '5.5',
      orgRelationAddressId,
      seen: seen ?? (await look(to)),
    })
  const [own, foreign] = [await addressFor(userAccountNo), await addressFor(stranger.userAccountNo)]
  await put(shop.codes[0], 1, shop, stranger.userAccountNo)
  expect([(await place(foreign)).code, (await place(foreign, stranger.userAccountNo)).code]).toEqual([0, 0])
  // A colleague changes the prices after the clerk has looked, though not what they come to.
  const seen = await look()
  const reprice = async (...prices: string[]) => {
    for (const [place, setPrice] of prices.entries())
      await shop.call(`${calls}/updateShopMakeCartPrice`, {
        shopMakeCartId: items[place]!.shopMakeCartId,
        setPrice,
      })
  }
  await reprice('10', '3.1')
  expect((await place(own, userAccountNo, seen)).code).toBe(outdated)
  await reprice('10.05', '3')
  // Two of the staff tap at once.
  const made = await Promise.all([place(own, userAccountNo, seen), place(own, userAccountNo, seen)])
  expect(made.map(({ code }) => code)).toEqual([1, 0])
  const { shopOrderCode, money } = made[0]!.data
  expect(money).toBe(28.6)
  await buyer.pay(shopOrderCode)
  expect(await buyer.stateOf(shopOrderCode)).toBe(10)
  expect((await shop.call(`${calls}/getShopMakeCartCount`, { userAccountNo })).data).toBe(0)
})

test('staff who order for somebody find the address of the last order', async () => {
  const shop = newShop(9, 10)
  const { userAccountNo, call, put } = newBuyer()
  addReceiverAddress(userAccountNo, { ...defaultAddressOf(userAccountNo)!, truename: '妈妈' })
  const [home, mother] = receiverAddressesOf(userAccountNo)
  for (const { receiverAddressId } of [mother!, home!, mother!, home!]) {
    const wishes = { receiverAddressId, buyType: 0, payChannelId: 10, orderNote: '' } as const
    await call('shop-order/saveShopOrder', { shoppingcartIds: [await put(shop.codes[0], 1)], ...wishes })
  }
  const path = 'mgr/org/address/org-relation-address/getOrgRelationAddressUserDefault'
  const { data } = await shop.call(path, { userAccountNo, orgRelationAddressId: '' })
  expect(data!.linkerName).toBe(home!.truename)
})

test('nobody reads or changes the orders of others', async () => {
  const [shop, otherShop] = [newShop(9, 10), newShop(9, 10)]
  const [buyer, other] = [newBuyer(), newBuyer()]
  const shopOrderCode = await buyer.order([shop.codes[0], 1])
  const cartId = await buyer.put(shop.codes[0], 1)
  const sign = await buyer.sign(shopOrderCode)
  const asEmployee = { token: server.signIn(shop.employee.phone), orgCode: shop.orgCode }
  const tries = [
    other.call('shop-order/getPersonalShopOrder', { shopOrderCode }),
    other.call('shop-order/cancleShopOrder', { shopOrderCode }),
    other.call('shop-order/getShopOrderPaySign', { shopOrderCodes: shopOrderCode, payChannelId: 10 }),
    other.call('shop-order/checkPayResult', sign),
    other.submit([cartId]),
    otherShop.call('mgr/shop/shop-order/getShopOrder', { shopOrderCode }),
    otherShop.ship(shopOrderCode),
    server.call('mgr/shop/shop-order/getShopOrder', { shopOrderCode }, asEmployee),
  ]
  expect((await Promise.all(tries)).map(({ code }) => code)).not.toContain(1)
  expect(await buyer.stateOf(shopOrderCode)).toBe(0)

  changeEmployee(shop.employee.orgEmployeeNo, { permissionIdList: ['112'] })
  const seen = await server.call('mgr/shop/shop-order/getShopOrder', { shopOrderCode }, asEmployee)
  expect(seen.data.showPostageButton).toBe(true)
})

test('staff see the buttons to which they have the right, and lose it at once', async () => {
  const shop = newShop(9, 10)
  const buyer = newBuyer()
  const shopOrderCode = await buyer.order([shop.codes[0], 1])
  await buyer.pay(shopOrderCode)
  const { orgEmployeeNo, phone } = shop.employee
  const give = (...permissionIdList: string[]) => changeEmployee(orgEmployeeNo, { permissionIdList })
  const call = <P extends Path>(path: P, ask: Ask<P>) =>
    server.call(path, ask, { token: server.signIn(phone), orgCode: shop.orgCode })
  const sees = async () => (await call('mgr/shop/shop-order/getShopOrder', { shopOrderCode })).data
  const requests = async () =>
    (await call('mgr/shop/after-sales-shop/pageAfterSalesShop', { pageNo: 1, pageSize: 9 })).data.records

  give('113')
  expect((await sees()).showSendGoodsButton).toBe(false)
  give('112')
  expect((await sees()).showSendGoodsButton).toBe(true)

  await buyer.call('shop-order/after-sales/applyShopOrderRefund', { shopOrderCode, applyReason: 0 })
  expect(await requests()).toMatchObject([{ agreeButton: false, refuseButton: false }])
  give('113')
  const [request] = await requests()
  expect(request).toMatchObject({ agreeButton: true, refuseButton: true })
  // Between the two taps the right is taken away, and given again.
  give('112')
  expect((await call('mgr/shop/after-sales-shop/agreeAfterSalesShop', request!)).code).not.toBe(1)
  expect([await buyer.stateOf(shopOrderCode), refunds.find({ orderCode: shopOrderCode })]).toEqual([
    10,
    undefined,
  ])
  give('113')
  expect((await call('mgr/shop/after-sales-shop/agreeAfterSalesShop', request!)).code).toBe(1)
  expect(await buyer.stateOf(shopOrderCode)).toBe(-10)
})

test('who has cancelled one of two orders pays the other, and reads when nothing is left', async () => {
  const shop = newShop(9, 10)
  const buyer = newBuyer()
  const codes = [await buyer.order([shop.codes[0], 1]), await buyer.order([shop.codes[0], 2])]
  const info = async () =>
    (await buyer.call('shop-order/getShopOrderPayInfo', { shopOrderCodes: codes.join() })).data
  expect(await info()).toMatchObject({ orderNum: 2, payMoney: 46, shopOrderCodes: codes.join() })
  await buyer.call('shop-order/cancleShopOrder', { shopOrderCode: codes[0]! })
  const left = await info()
  expect(left).toMatchObject({ orderNum: 1, payMoney: 28, shopOrderCodes: codes[1] })
  expect(left.over).toBeUndefined()
  await buyer.pay(left.shopOrderCodes)
  expect(await info()).toMatchObject({ orderNum: 2, over: '订单已支付或已取消' })
})

test('goods go to another address once the usual one is deleted', async () => {
  const { call } = newBuyer()
  const house = (address: string) => ({
    truename: '何欣',
    mobilePhone: '13800000009',
    areaId: '330106008',
    address,
  })
  await call('receiver-address/saveReceiverAddress', house('2号'))
  await call('receiver-address/saveReceiverAddress', house('3号'))
  const usual = async () => (await call('receiver-address/getReceiverAddressDefault', {})).data
  await call('receiver-address/deleteReceiverAddress', (await usual())!)
  expect(await usual()).toMatchObject({ address: '3号' })
})

test('who answers the buyers of a shop is told of a request, and the buyer of what became of it', async () => {
  const shop = newShop(9, 10)
  const buyer = newBuyer()
  const { shopManager, mainManager, employee } = shop
  const news = (identyCode: string) => notices.newest({ identyCode }, 9).map(({ title }) => title)
  const ask = async () => {
    const shopOrderCode = await buyer.order([shop.codes[0], 1])
    await buyer.pay(shopOrderCode)
    await buyer.call('shop-order/after-sales/applyShopOrderRefund', { shopOrderCode, applyReason: 0 })
  }
  const staff = () =>
    [shopManager, mainManager, employee].map(({ orgEmployeeNo }) => news(orgEmployeeNo).length)

  await ask()
  expect(news(shopManager.orgEmployeeNo)).toEqual(['买家申请退款', '买家已付款'])
  expect(staff()).toEqual([2, 0, 0])
  const [notice] = notices.newest({ identyCode: shopManager.orgEmployeeNo }, 1)
  const afterSalesShopCode = /afterSalesShopCode=(\d+)/.exec(notice!.actionEvent.actionContent)![1]!
  const refusal = { afterSalesShopCode, refuseReason: '已打包' }
  expect((await shop.call('mgr/shop/after-sales-shop/refuseAfterSalesShop', refusal)).code).toBe(1)
  expect(news(buyer.userAccountNo)).toEqual(['卖家拒绝售后申请'])

  changeEmployee(shopManager.orgEmployeeNo, { state: -2 })
  await ask()
  expect(staff()).toEqual([2, 2, 0])
  pass(4 * day)
  agreeToOldRequests()
  expect(news(buyer.userAccountNo)).toEqual(['卖家超时未处理，系统自动同意', '卖家拒绝售后申请'])
})

test('what is sold before a clerk looks stands in one notice, which leads to all of it', async () => {
  const shop = newShop(9, 10)
  const buyer = newBuyer()
  const buy = async () => {
    const shopOrderCode = await buyer.order([shop.codes[0], 1])
    await buyer.pay(shopOrderCode)
    return shopOrderCode
  }
  const ask = (shopOrderCode: string) =>
    buyer.call('shop-order/after-sales/applyShopOrderRefund', { shopOrderCode, applyReason: 0 })
  const withdraw = async () => {
    const asked = { pageNo: 1, pageSize: 1, state: '' } as const
    const { records } = (await buyer.call('shop-order/after-sales/pageMyAfterSalesShop', asked)).data
    await buyer.call('shop-order/after-sales/cancleAfterSalesShop', records[0]!)
  }
  const told = async () => {
    const { unreadNum, messageInfoPage } = (await shop.call('emp/message/queryEmpMessage', {})).data
    const read = ({ content, actionEvent }: SystemNotice) =>
      [/^\d+个|希望退款|$/.exec(content)![0], /[^/]+(?=\?)/.exec(actionEvent.actionContent)![0]].join(' ')
    return [unreadNum, ...messageInfoPage.records.map(read)]
  }
  const [first] = [await buy(), await buy()]
  const all = ' shop-order-list'
  expect(await told()).toEqual([1, `2个${all}`])
  // It is the newest again once another one has come, and what was asked and taken back counts once.
  for (const action of [ask, withdraw, ask]) await action(first)
  expect(await told()).toEqual([2, '希望退款 shop-order-after-sales-detail', `2个${all}`])
  await buy()
  expect((await told())[1]).toBe(`3个${all}`)
  await shop.call('emp/message/readOrgMessage', {})
  await buy()
  expect((await told()).slice(0, 3)).toEqual([1, ' shop-order-detail', `3个${all}`])
})

test('a request for money is answered once, whoever is the first', async () => {
  const shop = newShop(9, 10)
  const buyer = newBuyer()
  const withdraw = (request: { afterSalesShopCode: string }) =>
    buyer.call('shop-order/after-sales/cancleAfterSalesShop', request)
  const agree = ({ phone }: { phone: string }, request: { afterSalesShopCode: string }) =>
    server.call('mgr/shop/after-sales-shop/agreeAfterSalesShop', request, {
      token: server.signIn(phone),
      orgCode: shop.orgCode,
    })
  const { shopManager: clerk, mainManager: other } = shop
  for (const [answers, state, refunded] of [
    [[withdraw, (request) => agree(clerk, request)], 10, []],
    [[(request) => agree(clerk, request), (request) => agree(other, request)], -10, [18]],
    [[(request) => agree(clerk, request), withdraw], -10, [18]],
  ] satisfies [
    ((request: { afterSalesShopCode: string }) => Promise<{ code: number }>)[],
    number,
    number[],
  ][]) {
    const shopOrderCode = await buyer.order([shop.codes[0], 1])
    await buyer.pay(shopOrderCode)
    await buyer.call('shop-order/after-sales/applyShopOrderRefund', { shopOrderCode, applyReason: 0 })
    const asked = { pageNo: 1, pageSize: 1 }
    const { records } = (await buyer.call('shop-order/after-sales/pageMyAfterSalesShop', asked)).data
    const codes = await Promise.all(answers.map(async (answer) => (await answer(records[0]!)).code))
    expect(codes).toEqual([1, 0])
    expect(await buyer.stateOf(shopOrderCode)).toBe(state)
    expect(refunds.filter({ orderCode: shopOrderCode }).map(({ money }) => money)).toEqual(refunded)
    // What was withdrawn is sent after all.
    expect((await shop.ship(shopOrderCode)).code).toBe(state === 10 ? 1 : 0)
  }
})

test('the card of an order leads its buyer and the staff of its shop to pages of their own', async () => {
  const shop = newShop(9, 10)
  const [buyer, stranger] = [newBuyer(), newBuyer()]
  const shopOrderCode = await buyer.order([shop.codes[0], 1])
  const path = 'shop/search/getShopOrderLink'
  const asStaff = async ({ phone }: { phone: string }) => {
    const as = { token: server.signIn(phone), orgCode: shop.orgCode }
    const { data, msg } = await server.call(path, { shopOrderCode, myIdentyType: 2 }, as)
    return data ?? msg
  }
  const asPerson = async ({ call }: typeof buyer) =>
    (await call(path, { shopOrderCode, myIdentyType: 1 })).data
  expect(await asPerson(buyer)).toMatch(/^\/pages\/mgr\/personal\/shoporder\/shop-order-personal-detail\?/)
  expect(await asPerson(stranger)).toBeNull()
  expect(await asStaff(shop.employee)).toBe('您没有该操作权限')
  changeEmployee(shop.employee.orgEmployeeNo, { permissionIdList: ['122'] })
  expect(await asStaff(shop.employee)).toMatch(/^\/pages\/chat\/application\/org\/shop\/shop-order-detail\?/)
})

test('who names an organisation in what they ask needs the same rights in it', async () => {
  const [shop, other] = [newShop(1, 10), newShop(1, 10)]
  const { orgCode, shopCode } = shop
  const page = { pageNo: 1, pageSize: 10, keyword: '', stockZero: false }
  const ask = (phone: string, state: 0 | 1 | '' = '', named = { orgCode, shopCode }) =>
    server.call(
      'shop/mgr/shop/goods/queryShopGoodsPage',
      { ...page, ...named, state },
      { token: server.signIn(phone) },
    )
  const { phone } = shop.shopManager
  const refused = [
    await ask(shop.employee.phone),
    await ask(other.shopManager.phone),
    await ask(phone, '', { orgCode, shopCode: other.shopCode }),
    await shop.call('mgr/shop/goods/updateState', { goodsCode: other.goodsCode, state: 0 }),
  ]
  expect(refused.map(({ code }) => code)).not.toContain(1)
  expect((await ask(phone, 1)).data.total).toBe(1)
  await shop.call('mgr/shop/goods/updateState', { goodsCode: shop.goodsCode, state: 0 })
  expect([(await ask(phone, 1)).data.total, (await ask(phone)).data.total]).toEqual([0, 1])
})

test('goods are found by any part of their names, in the order asked for', async () => {
  const { orgCode } = newOrganisation()
  const sell = (goodsName: string, sellPrice: number) =>
    publish({ orgCode, goodsName, categoryId: 10101 }, [{ skuAttrs: [], sellPrice, stockNum: 1 }])
  const [a, b, c] = [sell('碧螺春 Gift礼盒 250克', 88.5), sell('洞庭碧螺春茶', 9), sell('螺春碧玉 gift', 120)]
  const find = async (keyword: string, orderType = 0) => {
    const token = server.signIn('13800000002')
    const ask = { keyword, orderType, pageNo: 1, pageSize: 10 }
    const { data } = await server.call('goods-search/searchGoodsList', ask, { token })
    // The sample shops have such tea as well.
    return data.records
      .map(({ goodsCode }) => [a, b, c].findIndex((one) => one.goodsCode === goodsCode))
      .filter((place) => place >= 0)
  }
  const cases: [keyword: string, orderType: number, found: number[]][] = [
    ['碧螺春', 0, [1, 0]],
    ['螺春', 5, [1, 0, 2]],
    ['螺春', 6, [2, 0, 1]],
    ['碧螺春 礼盒', 0, [0]],
    ['GIF 250', 0, [0]],
    ['玉', 0, [2]],
    ['"碧螺*', 0, [1, 0]],
    ['碧春', 0, []],
  ]
  for (const [keyword, orderType, found] of cases)
    expect([keyword, await find(keyword, orderType)]).toEqual([keyword, found])
  changeGoods(b.goodsCode, { state: 0 })
  expect(await find('碧螺春')).toEqual([0])
})
