import type { Ask, Path } from '@contract/index'
import { sumOf } from '@rules/money'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findByPhone } from '../records/account/account'
import { addReceiverAddress } from '../records/account/receiver-address'
import { asEmployee, ownerOf, personal } from '../records/identity/identity'
import { addBank } from '../records/organisation/org-bank'
import { settleOrders } from '../records/trade/money/settlement'
import { orderInChat, sellInChats, type Ordered } from '../seed/quick-trade'
import { newOrganisation } from './test-organisation'
import { startServer, stopClock } from './testing'

let server: Awaited<ReturnType<typeof startServer>>
stopClock()
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

const bank = { openBankName: '兴业银行', subbranchName: '', bankAccountName: '青山', bankAccountNo: '6229' }
const first = { pageNo: 1, pageSize: 20 }

/** What an organisation's manager asks. */
const managerOf =
  ({ mainManager, orgCode }: ReturnType<typeof newOrganisation>) =>
  async <P extends Path>(path: P, ask: Ask<P>) =>
    (await server.call(path, ask, { token: server.signIn(mainManager.phone), orgCode })).data

/**
 * What has happened to orders since so many days before the 4th of May, who bought them, where their money is for the seller,
 * and for the organisation that bought. Each costs 12 yuan more for the way.
 */
const orders: [
  price: number,
  days: number,
  steps: string,
  buyer: string,
  income: string,
  spending: string,
][] = [
  [0.1, 3, '', 'company', 'unpaid', 'unpaid'],
  [0.2, 3, 'ship', 'company', 'unpaid', 'unpaid'],
  [19.99, 3, 'ship receive', 'person', 'unpaid', ''],
  // Its price is still to be named.
  [0, 3, '', 'company', '', ''],
  [7, 3, 'cancel', 'company', '', ''],
  [88.88, 9, 'pay', 'company', 'waiting', '2026-04'],
  [0.7, 3, 'pay ship', 'company', 'waiting', '2026-05'],
  [5, 3, 'pay ship complain', 'person', 'waiting', ''],
  [6, 3, 'pay complain agree', 'company', '', ''],
  [33.3, 3, 'transfer ship', 'company', '', '2026-05'],
  [1.1, 20, 'pay ship receive', 'company', 'settled', '2026-04'],
  [2.2, 20, 'pay ship receive', 'person', 'settled', ''],
]

test('income and spending agree with the orders to the cent', async () => {
  const [shop, company] = [newOrganisation(), newOrganisation()]
  addBank(shop.orgCode, bank)
  const buyers = {
    company: asEmployee(company.purchaseManager),
    person: personal(findByPhone(company.employee.phone)!),
  }
  const made = orders.map(([price, days, steps, by, income, spending], place) => {
    const buyer = buyers[by as keyof typeof buyers]
    const street = { areaId: '330106008', address: '龙井路1号' }
    addReceiverAddress(ownerOf(buyer), { truename: '秦月', mobilePhone: '13800000009', ...street })
    const codes = sellInChats(shop.orgCode, [['龙井', [`${place}号`, 1, price]]])
    const happened = steps.split(' ').filter(Boolean) as Ordered['happened']
    const seller = shop.quickManager
    const code = orderInChat({ seller, codes, buyer, wanted: { [`${place}号`]: 1 }, days, happened })
    return { code, by, money: sumOf(price, 12), income, spending }
  })
  settleOrders()
  const those = (fields: Partial<(typeof made)[number]>) =>
    made.filter((order) => Object.entries(fields).every(([name, value]) => order[name as 'by'] === value))
  const total = (found: typeof made) => sumOf(...found.map(({ money }) => money))
  const codes = (found: { code: string }[]) => found.map(({ code }) => code).sort()
  const codesIn = (page: { records: { quickOrderCode: string }[] }) =>
    codes(page.records.map(({ quickOrderCode: code }) => ({ code })))

  const sells = managerOf(shop)
  const [unpaid, waiting] = [those({ income: 'unpaid' }), those({ income: 'waiting' })]
  expect(await sells('mgr/finance/quick-trade/getQuickOrderCountMoney', {})).toEqual({
    // 13.10 and 14.20, less 0.6 percent each.
    incomeTotalMoney: 27.13,
    waitSettleMoney: total(waiting),
    waitSettleOrderCount: waiting.length,
    waitPayMoney: total(unpaid),
    waitPayOrderCount: unpaid.length,
  })
  expect(codesIn(await sells('mgr/finance/quick-trade/pageWaitSettleQuickOrder', first))).toEqual(
    codes(waiting),
  )
  const owing = await sells('mgr/finance/quick-trade/pageWaitPayBuyerList', first)
  expect(owing.records.map(({ buyerType, orderCnt }) => [buyerType, orderCnt])).toEqual([
    [1, 1],
    [2, 2],
  ])
  for (const { buyerType, buyerUserAccountNo, buyerOrgCode, ...owed } of owing.records) {
    const buyerCode = buyerType === 1 ? buyerUserAccountNo : buyerOrgCode
    const by = buyerType === 1 ? 'person' : 'company'
    const ask = { ...first, buyerType, buyerCode }
    const page = await sells('mgr/finance/quick-trade/pageWaitPayBuyerDetail', ask)
    expect(codesIn(page)).toEqual(codes(those({ income: 'unpaid', by })))
    expect([owed.totalPayMoney, page.totalPayMoney]).toEqual(
      Array(2).fill(total(those({ income: 'unpaid', by }))),
    )
  }

  const { records } = await sells('mgr/finance/quick-trade/pageOrgSettleSuccess', {
    ...first,
    month: '2026-05',
  })
  expect(records).toMatchObject([{ orderNum: 2, settleTotalMoney: 27.3, settleMoney: 27.13 }])
  const { settleOrderNo } = records[0]!
  const settled = await sells('mgr/finance/quick-trade/getQuickOrderSettleDetail', { settleOrderNo })
  expect(settled.settleOrderItemList.map((item) => [item.orderPayMoney, item.settleMoney])).toEqual([
    [13.1, 13.02],
    [14.2, 14.11],
  ])
  expect(await sells('mgr/finance/shop/getShopSettle', { settleOrderNo })).toBeNull()
  for (const [month, money] of [
    ['2026-04', 0],
    ['2026-05', 27.13],
    ['', 27.13],
  ] as const) {
    const income = await sells('mgr/finance/quick-trade/getQuickOrderSettleMoneyCount', { month })
    expect([month, income.incomeTotalMoney]).toEqual([month, money])
  }

  const buys = managerOf(company)
  const [april, may] = [those({ spending: '2026-04' }), those({ spending: '2026-05' })]
  const debts = those({ spending: 'unpaid' })
  expect(await buys('mgr/finance/quick-trade-purchase/getQuickOrderPurchaseCountMoney', {})).toEqual({
    outTotalMoney: total([...april, ...may]),
    outWaitPayMoney: total(debts),
    outWaitPayCount: debts.length,
  })
  for (const [month, found] of [
    ['2026-04', april],
    ['2026-05', may],
    ['2026-06', []],
    ['', [...april, ...may]],
  ] as const) {
    const page = await buys('mgr/finance/quick-trade-purchase/pageQuickOrderPaySuccess', { ...first, month })
    expect([month, codesIn(page), page.total]).toEqual([month, codes([...found]), found.length])
    const { outTotalMoney } = await buys('mgr/finance/quick-trade-purchase/getQuickOrderOutMoney', { month })
    expect([month, outTotalMoney]).toEqual([month, total([...found])])
  }
  const sellers = await buys('mgr/finance/quick-trade-purchase/pageOrderQuickPurchaseWaitPayList', first)
  expect(sellers.records).toMatchObject([{ orgCode: shop.orgCode, orderCnt: 2, totalPayMoney: 24.3 }])
  const ask = { ...first, sellerOrgCode: shop.orgCode }
  const page = await buys('mgr/finance/quick-trade-purchase/pagePurchaseWaitPayDetail', ask)
  expect([codesIn(page), page.totalPayMoney]).toEqual([codes(debts), 24.3])
})
