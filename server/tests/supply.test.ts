import { final } from '@contract/calls'
import type { Ask, Path } from '@contract/index'
import type { GoodsForm } from '@contract/shop/publish'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { channels } from '../reach'
import { findByPhone } from '../records/account/account'
import { changeService, serve, services } from '../records/contacts/customer'
import { asEmployee, personal } from '../records/identity/identity'
import { business, changeOrganisation } from '../records/organisation/organisation'
import { changeGoods, goods, skus } from '../records/trade/goods/goods'
import { openShop } from '../records/trade/shop'
import { offer, sell } from '../seed/goods'
import { newOrganisation } from './test-organisation'
import { startServer } from './testing'

type Org = ReturnType<typeof newOrganisation>
interface Kind {
  myOrgCode: string
  supplyGoodsCode: string
  supplyGoodsSkuCode: string
}

let server: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

const phoneOf = ({ phone, orgCode = '' }: { phone: string; orgCode?: string }) => {
  const token = server.signIn(phone)
  return <P extends Path>(path: P, ask: Ask<P>) => server.call(path, ask, { token, orgCode })
}

const kind = { skuSellPrice: '88', skuMarketPrice: '99', stock: '5', minBuyNum: '1', imgUrl: '' }
const form: GoodsForm = {
  shopCode: '',
  orgCode: '',
  goodsName: '无店扳手',
  categoryId: 2040101,
  brandId: '',
  brandName: '',
  goodsIntro: '只供客户',
  goodsDesc: '',
  postageTemplateId: '',
  stockReduce: 1,
  shopGoodsSortId: '',
  state: 1,
  goodsDynamicAttr: '[]',
  goodsSpecs: JSON.stringify([{ specName: '包装', specValues: [{ specValue: '罐装' }] }]),
  goodsSkus: JSON.stringify([{ ...kind, skuAttrs: ['罐装'] }]),
  goodsService: '',
  goodsCarouselImgFiles: ['carourse_0'],
  goodsDetailImgFiles: [],
  goodsSkuImgFiles: [],
}
/** An employee publishes goods, for customers alone unless they name the shop. */
const publish = async ({ phone, orgCode }: Org['employee'], changed: Partial<GoodsForm> = {}) =>
  server.call(
    'shop/mgr/shop/goods/saveGoods',
    { ...form, orgCode, ...changed },
    { token: server.signIn(phone), orgCode, files: { carourse_0: 'a.png' } },
  )

/** The goods that an employee manages. */
async function ownGoods(phone: ReturnType<typeof phoneOf>, state: 0 | 1 | '') {
  const ask = { pageNo: 1, pageSize: 9, goodsName: '', state, orderType: '', salesOver: '' } as const
  return (await phone('mgr/shop/goods/pageShopGoods', ask)).data.records
}

test('customers see the goods of the categories that the supply manager has opened to them, and no others', async () => {
  const [seller, buyer, other] = [newOrganisation(), newOrganisation(), newOrganisation()]
  offer(seller.orgCode, [
    ['龙井', '绿茶', 'goods-01', 128.5, 398, 20],
    ['滇红', '红茶', 'goods-13', 88, 88, 0],
    ['盖碗', '茶杯', 'goods-02', 36, 36, 5],
  ])
  const { serviceId: orgCustomerId } = serve(asEmployee(seller.employee), asEmployee(buyer.mainManager))
  const person = serve(asEmployee(seller.employee), personal(findByPhone(buyer.employee.phone)!))
  changeService(person, { customerNoteName: '拖欠货款' })

  const manager = phoneOf(seller.supplyManager)
  const company = { customerType: 2, customerCode: buyer.orgCode } as const
  const shown = async (phone: ReturnType<typeof phoneOf>, myIdentyType: 1 | 2 = 2) => {
    const { data } = await phone('supply/getMySupplyByOrg', { orgCode: seller.orgCode, myIdentyType })
    const names = data.supplyGoodsList.map(({ supplyGoodsName }) => supplyGoodsName)
    return [...names, ...data.categoryList.map(({ categoryName }) => categoryName)]
  }
  const start = 'mgr/org/org-customer-category'
  expect(await shown(phoneOf(buyer.employee))).toEqual([])

  const sorts = (await manager(`${start}/listSupplySorts`, company)).data
  expect(sorts.map(({ categoryName, children }) => [categoryName, ...children])).toEqual([
    ['食品饮料', { categoryId: 101, categoryName: '茶叶', isSupply: false }],
    ['家居日用', { categoryId: 201, categoryName: '茶具水具', isSupply: false }],
  ])
  await manager(`${start}/updateSupplySorts`, { ...company, addSorts: [101, 201], delSorts: [] })
  await manager(`${start}/updateSupplySorts`, { ...company, addSorts: [101], delSorts: [201] })
  expect(await shown(phoneOf(buyer.employee))).toEqual([])
  await manager(`${start}/updateSupplySetting`, { ...company, supplyState: 1 })
  expect((await manager(`${start}/getSupplySetting`, company)).data).toEqual({
    supplyState: 1,
    supplyList: [{ categoryId: 101, categoryName: '茶叶' }],
  })
  expect(await shown(phoneOf(buyer.employee))).toEqual(['龙井', '滇红', '绿茶', '红茶'])
  // Who has it open hears of every change, also without a right to buy.
  const heard: string[] = []
  const send = (frame: string) => void heard.push(JSON.parse(frame).bizParam.kind)
  channels.add(buyer.employee.userAccountNo, { token: '', close() {}, send })
  await shown(phoneOf(buyer.employee))
  await manager(`${start}/updateSupplySorts`, { ...company, addSorts: [], delSorts: [201] })
  expect(heard).toEqual(['provider'])
  expect(await shown(phoneOf({ phone: buyer.employee.phone }), 1)).toEqual([])
  expect(await shown(phoneOf(other.mainManager))).toEqual([])

  // Of customers whom others serve, a supply manager learns no more than who they are.
  const find = async (phone: typeof manager, keywords: string) =>
    (await phone('mgr/org/org-customer/queryOrgCustomer', { keywords, groupId: null, customerType: null }))
      .data
  expect([await find(phoneOf(seller.mainManager), '拖欠'), await find(manager, '拖欠')]).toMatchObject([
    [{}],
    [],
  ])
  expect(await find(manager, buyer.orgName)).toMatchObject([company])

  const refused = [
    await manager('mgr/org/org-customer/getOrgCustomer', { orgCustomerId }),
    await manager('emp/customer/getOrgCustomer', { orgCustomerId }),
    await manager(`${start}/updateSupplySorts`, { ...company, addSorts: [102], delSorts: [] }),
    await manager(`${start}/getSupplySetting`, { ...company, customerCode: other.orgCode }),
    await phoneOf(seller.employee)(`${start}/updateSupplySetting`, { ...company, supplyState: 0 }),
    await phoneOf(other.mainManager)(`${start}/getSupplySetting`, company),
  ]
  expect(refused.map(({ code }) => code)).not.toContain(1)
})

test('what a shop has on its shelf can be supplied once that business is open', async () => {
  const [seller, buyer] = [newOrganisation(), newOrganisation()]
  const [tea] = sell(seller.orgCode, [['龙井', '绿茶', 'goods-01', 9, 9, 20]])
  const service = serve(asEmployee(seller.employee), asEmployee(buyer.mainManager))
  const company = { customerType: 2, customerCode: buyer.orgCode } as const
  const sorts = async () =>
    (await phoneOf(seller.mainManager)('mgr/org/org-customer-category/listSupplySorts', company)).data
  expect(await sorts()).toMatchObject([{ children: [{ categoryId: 101 }] }])
  changeService(service, { supplyState: 1, supplySorts: [101] })
  const supplied = async () => {
    const ask = { orgCode: seller.orgCode, myIdentyType: 2 } as const
    return (await phoneOf(buyer.mainManager)('supply/getMySupplyByOrg', ask)).data.supplyGoodsList.length
  }
  expect(await supplied()).toBe(1)
  changeGoods(tea!.goodsCode, { state: 0 })
  expect(await supplied()).toBe(0)
  changeGoods(tea!.goodsCode, { state: 1 })
  changeOrganisation(seller.orgCode, { openBusinesses: [business.shop] })
  expect(await sorts()).toEqual([])
})

test('who has no shop publishes for customers alone, until the staff of one put that on their shelf', async () => {
  const [seller, buyer] = [newOrganisation({ openBusinesses: [business.supply] }), newOrganisation()]
  const service = serve(asEmployee(seller.employee), asEmployee(buyer.mainManager))
  let manager = phoneOf(seller.supplyManager)
  const customer = phoneOf(buyer.mainManager)
  const person = phoneOf({ phone: buyer.mainManager.phone })
  const { goodsCode } = (await publish(seller.supplyManager)).data
  changeService(service, { supplyState: 1, supplySorts: [204] })

  const own = async (state: 0 | 1) => (await ownGoods(manager, state)).map((row) => [row.state, row.supplied])
  const supplied = async () => {
    const ask = { orgCode: seller.orgCode, myIdentyType: 2 } as const
    return (await customer('supply/getMySupplyByOrg', ask)).data.supplyGoodsList.length
  }
  /** What somebody finds of it who is no customer, or looks for it in the mall. */
  async function seenByAll() {
    const search = { pageNo: 1, pageSize: 9, keyword: '无店扳手', orderType: 0 }
    const goodsSkuCode = skus.find({ goodsCode })!.goodsSkuCode
    return [
      (await person('goods-search/searchGoodsList', search)).data.total,
      (await person('goods/getGoodsDetail', { goodsCode })).data.goodsCountState,
      (await person('shoppingcart/saveShoppingcart', { goodsSkuCode, cartNum: 1, addType: 2 })).code,
      (await person('user-collect/saveUserCollect', { collectType: 1, targetCode: goodsCode })).code,
    ]
  }
  const put = (state: 0 | 1) => manager('mgr/shop/goods/updateState', { goodsCode, state })
  expect([await supplied(), await own(1), await own(0)]).toEqual([1, [[1, undefined]], []])
  expect(await seenByAll()).toEqual([0, 0, 0, 0])
  await put(0)
  expect([await supplied(), await own(1), await own(0)]).toEqual([0, [], [[0, undefined]]])
  expect(await seenByAll()).toEqual([0, 0, 0, 0])

  openShop(seller.orgCode)
  expect((await seenByAll()).slice(0, 2)).toEqual([0, 0])
  await put(1)
  expect([await own(1), await own(0)]).toEqual([[[1, 1]], []])
  manager = phoneOf(seller.shopManager)
  expect([await supplied(), await own(1), await own(0)]).toEqual([1, [], [[0, 1]]])
  expect((await seenByAll()).slice(0, 2)).toEqual([0, 0])
  await put(1)
  expect([await supplied(), (await seenByAll())[0]]).toEqual([1, 1])
  await put(0)
  expect(await supplied()).toBe(0)
})

test('beside a shop, a supply manager publishes for customers alone, and leaves alone what is its own', async () => {
  const { orgCode, shopManager, supplyManager, shopCode } = newOrganisation()
  const [clerk, supplier] = [phoneOf(shopManager), phoneOf(supplyManager)]
  const { postageTemplateId } = (await clerk('mgr/shop/open/getShopPostageList', {})).data[0]!
  const inShop = { shopCode, postageTemplateId, state: 0 } as const
  expect((await publish(supplyManager, inShop)).code).toBe(final)
  const supplied = (await publish(supplyManager)).data.goodsCode
  const waiting = (await publish(shopManager, inShop)).data.goodsCode
  const [sold, withdrawn] = sell(orgCode, [
    ['龙井', '绿茶', 'goods-01', 9, 9, 20],
    ['滇红', '红茶', 'goods-13', 8, 8, 20],
  ]).map(({ goodsCode }) => goodsCode) as [string, string]
  changeGoods(withdrawn, { state: 0 })
  // What only customers can see is not sent to others in a chat.
  const ask = { pageNo: 1, pageSize: 9, goodsName: '', orderType: '' } as const
  const { records } = (await clerk('emp/shop/goods/pageShopGoods', ask)).data
  expect(records.map(({ goodsCode }) => goodsCode)).toEqual([withdrawn, sold, waiting])

  const listed = async () => {
    const lists = await Promise.all(([1, 0, ''] as const).map((state) => ownGoods(supplier, state)))
    return lists.map((rows) => rows.map(({ goodsCode }) => goodsCode))
  }
  expect(await listed()).toEqual([[supplied], [], [supplied]])
  await supplier('mgr/shop/goods/updateState', { goodsCode: supplied, state: 0 })
  expect(await listed()).toEqual([[], [supplied], [supplied]])

  /** What becomes of all that a supply manager can try with some goods. */
  const tried = async (goodsCode: string) => [
    (await supplier('mgr/shop/goods/getGoodsDetail', { goodsCode })).code,
    (await supplier('mgr/shop/goods/updateState', { goodsCode, state: 1 })).code,
    (await supplier('mgr/shop/goods/updateGoodsSkuApp', { goodsCode, goodsSkus: '[]' })).code,
    (await supplier('mgr/shop/goods/updateGoodsPostage', { goodsCode, postageTemplateId })).code,
  ]
  expect(await tried(supplied)).toEqual([1, 1, 1, 1])
  await clerk('mgr/shop/goods/updateState', { goodsCode: supplied, state: 1 })
  for (const goodsCode of [supplied, waiting, sold, withdrawn])
    expect(await tried(goodsCode)).toEqual([final, final, final, final])
  expect(await listed()).toEqual([[], [], []])
})

test('managers see a provider as their supplier, with those who buy there', async () => {
  const [seller, buyer] = [newOrganisation(), newOrganisation()]
  offer(seller.orgCode, [['龙井', '绿茶', 'goods-01', 128.5, 398, 20]])
  const service = serve(asEmployee(seller.employee), asEmployee(buyer.mainManager))
  const { orgEmployeeNo } = seller.employee
  changeService(service, { buyers: [], supplyState: 1, supplySorts: [101] })
  const start = 'org/mgr/org-service'
  const orgServiceId = service.serviceId

  const manager = phoneOf(buyer.subManager)
  const info = async () => (await manager(`${start}/getSupplierInfo`, { orgServiceId })).data
  expect(await info()).toMatchObject({
    orgInfo: { orgCode: seller.orgCode },
    supplierContacts: [{ orgEmployeeNo, buyerList: [] }],
    supplyList: [{ supplyGoodsName: '龙井', minSellPrice: 128.5 }],
  })
  changeService(service, { buyers: [buyer.purchaseManager.orgEmployeeNo] })
  expect((await info()).supplierContacts[0]!.buyerList).toMatchObject([{ employeeName: '秦月' }])
  expect((await manager(`${start}/listSuppliers`, {})).data).toMatchObject({
    supplierList: [{ contactsId: orgServiceId, supplyTotal: 1, supplySorts: [101], buyerList: [{}] }],
    sortShowList: [{ letter: '食品饮料', sortList: [{ id: 101, name: '茶叶', number: 1 }] }],
  })
  const person = await manager(`${start}/getSupplierPersonInfo`, { orgServiceId, orgEmployeeNo })
  expect(person.data).toMatchObject({ employeeInfo: { employeeName: '叶青' }, buyerList: [{}] })

  const refused = [
    await manager(`${start}/getSupplierPersonInfo`, {
      orgServiceId,
      orgEmployeeNo: seller.mainManager.orgEmployeeNo,
    }),
    await phoneOf(buyer.purchaseManager)(`${start}/getSupplierInfo`, { orgServiceId }),
    await phoneOf(seller.mainManager)(`${start}/getSupplierInfo`, { orgServiceId }),
  ]
  expect(refused.map(({ code }) => code)).not.toContain(1)
})

test('a buyer searches among what is supplied, and puts it aside as long as it is', async () => {
  const [tea, pots, buyer, stranger] = [1, 2, 3, 4].map(() => newOrganisation()) as [Org, Org, Org, Org]
  offer(tea.orgCode, [
    ['龙井', '绿茶', 'goods-01', 128.5, 398, 20],
    ['龙井茶糕', '麦片', 'goods-11', 9, 9, 20],
    ['滇红', '红茶', 'goods-13', 88, 88, 0],
  ])
  offer(pots.orgCode, [['龙井杯', '茶杯', 'goods-02', 36, 36, 5]])
  const [fromTea] = [tea, pots].map(({ employee }) =>
    serve(asEmployee(employee), asEmployee(buyer.mainManager)),
  )
  const open = (service: typeof fromTea, ...supplySorts: number[]) =>
    changeService(services.get(service!.serviceId)!, { supplyState: 1, supplySorts })
  open(fromTea, 101)
  open(services.find({ orgCode: pots.orgCode }), 201)

  // These calls name the organisation in what they ask.
  const phone = phoneOf({ phone: buyer.purchaseManager.phone })
  const asked = { pageNo: 1, pageSize: 10, indentityType: 2, indentityCode: buyer.orgCode } as const
  const search = async (keyword: string, orderType = 0) => {
    const { data } = await phone('supply/goods/search/searchSupplyGoodsList', {
      ...asked,
      keyword,
      orderType,
    })
    return data.records.map(({ supplyGoodsName }) => supplyGoodsName)
  }
  expect(await search('龙井')).toEqual(['龙井杯', '龙井'])
  expect(await search('', 4)).toEqual(['龙井杯', '滇红', '龙井'])
  expect(await search('', 5)).toEqual(['龙井', '滇红', '龙井杯'])
  const suppliers = async (orderType: number) => {
    const path = 'mgr/org/purchases/goods/searchSupplyGoodsByShopList'
    const { data } = await phone(path, { ...asked, keyword: '', orderType })
    return data.records.map(({ orgCode, supplyTotal }) => [orgCode, supplyTotal])
  }
  expect(await suppliers(0)).toEqual([
    [tea.orgCode, 2],
    [pots.orgCode, 1],
  ])
  expect(await suppliers(4)).toEqual((await suppliers(0)).reverse())

  const myOrgCode = buyer.orgCode
  const [green, black] = ['龙井', '滇红'].map((goodsName) => {
    const { goodsCode } = goods.find({ orgCode: tea.orgCode, goodsName })!
    return {
      myOrgCode,
      supplyGoodsCode: goodsCode,
      supplyGoodsSkuCode: skus.find({ goodsCode })!.goodsSkuCode,
    }
  }) as [Kind, Kind]
  const save = async (kind: Kind, cartNum: number, addType: 1 | 2, by = phone) =>
    (await by('purchasesCart/savePurchasesCart', { ...kind, cartNum, addType })).code
  const listed = async () => (await phone('purchasesCart/getPurchasesCartCategory', { myOrgCode })).data
  expect([await save(green, 2, 1), await save(green, 3, 1), await save(green, 21, 2)]).toEqual([1, 1, 0])
  expect(await save(black, 1, 1)).toBe(0)
  expect(await listed()).toMatchObject([
    { threeCategoryName: '绿茶', items: [{ supplyGoodsName: '龙井', cartNum: 5, saleNum: 20, skuState: 1 }] },
  ])
  // It is nothing for the mall, where the price can be followed on.
  const goodsSkuCode = green.supplyGoodsSkuCode
  const inMall = await phone('shoppingcart/saveShoppingcart', { goodsSkuCode, cartNum: 1, addType: 2 })
  expect(inMall.code).toBe(0)
  // Nor does the list go on telling the price to who is supplied no more.
  open(fromTea)
  skus.change(goodsSkuCode, { sellPrice: 99 })
  expect(await listed()).toMatchObject([{ items: [{ skuState: 2, sellPrice: 128.5, saleNum: 0 }] }])
  expect([await save(green, 1, 2), await search('龙井')]).toEqual([0, ['龙井杯']])

  // Nobody does this for an organisation of others, nor without the right to.
  const purchasescartIds = (await listed()).flatMap(({ items }) => items.map((one) => one.purchasesCartId))
  for (const other of [stranger.mainManager, buyer.employee]) {
    const call = phoneOf({ phone: other.phone })
    expect(await save(green, 1, 1, call)).not.toBe(1)
    const gone = await call('purchasesCart/deletePurchasesCart', { myOrgCode, purchasescartIds })
    expect(gone.code).not.toBe(1)
  }
  await phone('purchasesCart/deletePurchasesCart', { myOrgCode, purchasescartIds })
  expect(await listed()).toEqual([])
})
