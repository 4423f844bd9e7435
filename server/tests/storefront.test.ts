import type { Flag } from '@contract/calls'
import type { Ask, Path } from '@contract/index'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { channels } from '../reach'
import { changeOrganisation } from '../records/organisation/organisation'
import { countSold, type Goods } from '../records/trade/goods/goods'
import { changeShop, shopOf } from '../records/trade/shop'
import { offer, plainSku, sell } from '../seed/goods'
import { samplePhones } from '../seed/phones'
import { newOrganisation } from './test-organisation'
import { startServer } from './testing'

let server: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

const page = { pageNo: 1, pageSize: 9 }
const callAs =
  (phone: string) =>
  <P extends Path>(path: P, ask: Ask<P>) =>
    server.call(path, ask, { token: server.signIn(phone) })

test('favourites stand once each, the newest first, for nobody else, and only of what there is', async () => {
  const [one, other] = [newOrganisation(), newOrganisation()]
  const call = callAs(one.employee.phone)
  const [tea] = sell(one.orgCode, [['云雾茶', '绿茶', 'goods-01', 9, 9, 9]])
  const goods = { collectType: 1, targetCode: tea!.goodsCode } as const
  for (const targetCode of [one.shopCode, other.shopCode, one.shopCode])
    await call('user-collect/saveUserCollect', { collectType: 2, targetCode })
  await call('user-collect/saveUserCollect', goods)
  const shops = () => call('user-collect/pageUserShopCollect', { ...page, orderType: 0 })
  expect((await shops()).data.records.map(({ shopCode }) => shopCode)).toEqual([other.shopCode, one.shopCode])
  const kept = await call('user-collect/pageUserGoodsCollect', { ...page, orderType: 0 })
  expect(kept.data.records).toMatchObject([{ goodsName: '云雾茶', shopCode: one.shopCode, state: 1 }])
  const theirs = callAs(other.employee.phone)
  expect((await theirs('user-collect/getUserCollectState', goods)).data).toEqual({ collectState: 0 })

  await call('user-collect/deleteUserCollect', { collectType: 2, targetCode: other.shopCode })
  expect((await shops()).data.total).toBe(1)
  for (const [collectType, msg] of [
    [1, '商品不存在'],
    [2, '店铺不存在'],
  ] as const)
    expect(await call('user-collect/saveUserCollect', { collectType, targetCode: '0' })).toMatchObject({
      code: 0,
      msg,
    })
})

test('who looks at goods, or at their shop, learns what becomes of them; what is only supplied is not for all', async () => {
  const { orgCode, shopCode, shopManager, ...staff } = newOrganisation()
  const people = [staff.employee, staff.stockManager, staff.quickManager]
  const told = people.map(({ userAccountNo }) => {
    const heard: string[] = []
    channels.add(userAccountNo, {
      token: '',
      close() {},
      send: (frame) => heard.push(JSON.parse(frame).bizParam),
    })
    return heard
  })
  const [buyer, visitor] = [callAs(staff.employee.phone), callAs(staff.stockManager.phone)]
  const [[tea], [loose]] = [
    sell(orgCode, [['云雾茶', '绿茶', 'goods-01', 9, 9, 9]]),
    offer(orgCode, [['散茶', '绿茶', 'goods-01', 3, 3, 9]]),
  ]
  const see = async ({ goodsCode }: Readonly<Goods>) =>
    (await buyer('goods/getGoodsDetail', { goodsCode })).data.goodsCountState
  const shelve = ({ goodsCode }: Readonly<Goods>, state: Flag) => {
    const manager = { token: server.signIn(shopManager.phone), orgCode }
    return server.call('mgr/shop/goods/updateState', { goodsCode, state }, manager)
  }
  const kinds = ({ goodsCode }: Readonly<Goods>) => buyer('goods-search/getGoodsSku', { goodsCode, orgCode })

  expect([await see(tea!), await see(loose!), (await kinds(loose!)).code]).toEqual([1, 0, 0])
  await visitor('shop/getShopInfo', { shopCode })
  await shelve(tea!, 0)
  const change = { kind: 'goods', id: tea!.goodsCode }
  expect(told).toEqual([[change], [change], []])
  expect(await see(tea!)).toBe(2)
  const line = { goodsSkuCode: plainSku(tea!), cartNum: 1, buyType: 0 } as const
  expect((await buyer('shoppingcart/saveShoppingcart', line)).msg).toBe('商品已下架')

  // What was in the shop once is known to its buyers.
  for (const state of [1, 0] as const) await shelve(loose!, state)
  expect(await see(loose!)).toBe(2)

  const whom = async () =>
    (await buyer('customer-service/getGoodsCustomerServiceList', tea!)).data.map((one) => one.employeeName)
  expect(await whom()).toEqual([shopManager.employeeName])
  const { orgEmployeeNo } = shopManager
  const mainManager = { token: server.signIn(staff.mainManager.phone), orgCode }
  await server.call('mgr/org/org-employee/updateEmployeeState', { orgEmployeeNo, state: -2 }, mainManager)
  expect(told[0]!.at(-1)).toEqual({ kind: 'shop', id: shopCode })
  expect(await whom()).toEqual([staff.mainManager.employeeName])
})

test('shops and organisations are found by the names that they have now; who has sold more comes first', async () => {
  const [busy, quiet] = [newOrganisation(), newOrganisation()]
  const call = callAs(quiet.employee.phone)
  const names = async (orderType: number) => {
    const found = await call('shop/search/searchShopList', { ...page, keyword: '云栖竹径', orderType })
    return found.data.records.map(({ shopName, goodsList }) => [shopName, goodsList.length])
  }
  const [pot] = sell(busy.orgCode, [['竹茶盘', '绿茶', 'goods-02', 9, 9, 99]])
  countSold(pot!.goodsCode, 40)
  expect(await names(0)).toEqual([])
  changeShop(shopOf(busy.orgCode), { shopName: '云栖竹径茶具' })
  changeShop(shopOf(quiet.orgCode), { shopName: '云栖竹径书店' })
  const [shelf, books] = [
    ['云栖竹径茶具', 1],
    ['云栖竹径书店', 0],
  ]
  expect([await names(0), await names(1)]).toEqual([
    [books, shelf],
    [shelf, books],
  ])
  expect((await call('shop/search/getShopSearchTip', { keyword: '竹径' })).data[0]).toBe('云栖竹径茶具')

  changeOrganisation(quiet.orgCode, { orgName: '杭州云栖书业有限公司' })
  const found = await call('orginfo/search/searchOrgList', { ...page, keyword: '云栖书', orderType: 0 })
  expect(found.data.records).toMatchObject([{ orgCode: quiet.orgCode }])
})

test('goods are found by what they are sold as, whatever their names', async () => {
  const { orgCode, employee } = newOrganisation()
  const [pot] = sell(orgCode, [['西施', '茶壶', 'goods-15', 460, 460, 9]])
  for (const keyword of ['茶壶', '西施 茶壶']) {
    const search = { ...page, keyword, orderType: 0 }
    const { data } = await callAs(employee.phone)('goods-search/searchGoodsList', search)
    expect(data.records.map(({ goodsCode }) => goodsCode)).toContain(pot!.goodsCode)
  }
})

test('each word that is offered for a search finds something there', async () => {
  const call = callAs(samplePhones.manager)
  const by = { ...page, orderType: 0 }
  const finds = {
    goods: async (keyword: string) => call('goods-search/searchGoodsList', { ...by, keyword }),
    shop: async (keyword: string) => call('shop/search/searchShopList', { ...by, keyword }),
    org: async (keyword: string) => call('orginfo/search/searchOrgList', { ...by, keyword }),
    supply: async (keyword: string) =>
      call('supply/goods/search/searchSupplyGoodsList', {
        ...by,
        keyword,
        indentityType: 1,
        indentityCode: '',
      }),
  }
  const hot = (await call('search/getHotSearchTotal', {})).data
  const offered: [keyof typeof finds, string[]][] = [
    ['goods', hot.goodsHot],
    ['shop', hot.shopHot],
    ['org', hot.orgInfoHot],
    ['supply', hot.supplyHot],
  ]
  expect(offered.filter(([, words]) => !words.length)).toEqual([])
  for (const keyword of ['茶', '耳机', '杯', '电源', '蜜', '青'])
    offered.push(
      ['goods', (await call('goods-search/getGoodsSearchTip', { keyword })).data],
      ['shop', (await call('shop/search/getShopSearchTip', { keyword })).data],
      ['org', (await call('orginfo/search/getOrgSearchTip', { keyword })).data],
    )
  for (const [type, words] of offered)
    for (const word of words)
      expect([word, (await finds[type](word)).data.records.length > 0]).toEqual([word, true])
})
