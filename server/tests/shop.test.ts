import { final } from '@contract/calls'
import type { Ask, Path } from '@contract/index'
import type { GoodsForm, SkuForm } from '@contract/shop/publish'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { changeEmployee } from '../records/organisation/employee'
import {
  countSold,
  goods,
  returnStock,
  sendStock,
  skus,
  takeStock,
  type Goods,
} from '../records/trade/goods/goods'
import { addGoods, offer } from '../seed/goods'
import { newOrganisation } from './test-organisation'
import { startServer } from './testing'

let server: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => void (server = await startServer()))
afterAll(() => server.app.close())

function newShop() {
  const shop = newOrganisation()
  const callAs =
    ({ phone }: { phone: string }) =>
    <P extends Path>(path: P, ask: Ask<P>, more: { files?: Record<string, string>; id?: string } = {}) =>
      server.call(path, ask, { token: server.signIn(phone), orgCode: shop.orgCode, ...more })
  return { ...shop, callAs, call: callAs(shop.shopManager) }
}

/** What a buyer asks, without an organisation. */
const ask = async <P extends Path>(path: P, asked: Ask<P>) =>
  (await server.call(path, asked, { token: server.signIn('13800000002') })).data

const page = { pageNo: 1, pageSize: 10 }
const teaAttrs = [
  {
    dynamicAttrId: 1,
    attrName: '产地',
    inputJson: { areaId: '330106', areaMergerName: '浙江省->杭州市->西湖区' },
  },
  { dynamicAttrId: 3, attrName: '保质期', inputJson: '18' },
  { dynamicAttrId: 5, attrName: '净含量', inputJson: '250' },
  { dynamicAttrId: 6, attrName: '等级', inputJson: '特级' },
]

/** A tea in two specs and four kinds, of which the two of the first grade share a picture. */
async function teaForm({ call, orgCode, shopCode }: ReturnType<typeof newShop>): Promise<GoodsForm> {
  const kinds = ['特级,罐装', '特级,礼盒', '一级,罐装', '一级,礼盒'].map((key, place): SkuForm => ({
    skuAttrs: key.split(','),
    skuSellPrice: `${100 + place}.5`,
    skuMarketPrice: '200',
    stock: String(place),
    minBuyNum: '1',
    imgUrl: place < 2 ? 'blob:tin' : '',
  }))
  const specs = { 等级: ['特级', '一级'], 包装: ['罐装', '礼盒'], 年份: [] }
  const [freight] = (await call('mgr/shop/open/getShopPostageList', {})).data
  const [service] = (await call('mgr/shop/open/getShopAftersalesServiceList', {})).data
  return {
    shopCode,
    orgCode,
    goodsName: '明前龙井',
    categoryId: 1010101,
    brandId: 1,
    brandName: '青禾',
    goodsIntro: '头采嫩芽',
    goodsDesc: '',
    postageTemplateId: freight!.postageTemplateId,
    stockReduce: 1,
    shopGoodsSortId: '',
    state: 1,
    goodsDynamicAttr: JSON.stringify(teaAttrs),
    goodsSpecs: JSON.stringify(
      Object.entries(specs).map(([specName, values]) => ({
        specName,
        specValues: values.map((specValue) => ({ specName, specValue })),
      })),
    ),
    goodsSkus: JSON.stringify(kinds),
    goodsService: service!.shopServiceId,
    goodsCarouselImgFiles: ['carourse_0', 'carourse_1'],
    goodsDetailImgFiles: ['detail_0'],
    goodsSkuImgFiles: ['sku_0'],
  }
}
const files = { carourse_0: 'a.png', carourse_1: 'b.png', detail_0: 'c.png', sku_0: 'd.png' }

test('a tea goes up once, is found by both sides, and is kept by its shop', async () => {
  const shop = newShop()
  const { call, orgCode, shopCode } = shop
  const form = await teaForm(shop)
  const save = 'shop/mgr/shop/goods/saveGoods'
  const sent = { files, id: 'one-tea' }
  const [first, again] = [await call(save, form, sent), await call(save, form, sent)]
  expect([first.code, again.data]).toEqual([1, first.data])
  const { goodsCode } = first.data

  const list = { ...page, orgCode, shopCode, keyword: '龙井', state: '', stockZero: false } as const
  expect((await call('shop/mgr/shop/goods/queryShopGoodsPage', list)).data.total).toBe(1)
  const seen = await ask('goods/getGoodsDetail', { goodsCode })
  expect(seen).toMatchObject({
    goodsCountState: 1,
    goodsIntro: '头采嫩芽',
    minSellPrice: 100.5,
    maxSellPrice: 103.5,
    saleTotal: 6,
    attrs: [
      { attrName: '产地', attrValue: '浙江省 杭州市 西湖区' },
      { attrValue: '18个月' },
      { attrValue: '250克' },
      { attrValue: '特级' },
    ],
    stockGoodsSpecList: [{ specName: '等级' }, { specName: '包装' }],
    postageTemplate: { postagePriceDesc: '每单8元' },
    goodsServices: [{ serviceName: '七天无理由退货' }],
  })
  if (!seen.goodsCountState) throw new Error('It is gone')
  const pictures = seen.goodsSkus.map(({ skuImgUrl }) => skuImgUrl)
  expect([pictures[0], pictures.slice(2)]).toEqual([pictures[1], ['', '']])
  expect(pictures[0]).toMatch(/^\/files\//)

  // One kind becomes cheaper, another leaves the shelf; the first picture goes, and the other one leads.
  const [cheap, , , last] = seen.goodsSkus.map((sku) => ({
    goodsSkuCode: sku.goodsSkuCode,
    sellPrice: sku.sellPrice,
    marketPrice: sku.marketPrice,
    minBuyNum: 1,
    state: 1,
    imgState: 0,
    skuImgFileName: '',
  }))
  const found = (await call('mgr/shop/goods/getGoodsDetail', { goodsCode })).data
  const change = (skus: object[]) =>
    call('mgr/shop/goods/updateGoodsSkuApp', {
      goodsCode,
      goodsSkus: JSON.stringify(skus),
      seen: found.seen,
    })
  expect((await change([{ ...cheap, sellPrice: '201' }])).msg).toBe('规格:特级,罐装,销售价必须小于市场价')
  expect(
    (
      await change([
        { ...cheap, sellPrice: '88' },
        { ...last, state: 0 },
      ])
    ).code,
  ).toBe(1)
  const own = (await call('mgr/shop/goods/getGoodsDetail', { goodsCode })).data
  const [gone, stays] = own.goodsCarouselsResource.map(({ resourceFileId: resourceId }) => resourceId)
  const edited = await call('mgr/shop/goods/updateGoodsBaseInfo', {
    goodsCode,
    seen: own.seen,
    goodsName: '明前狮峰龙井',
    shopGoodsSortId: '',
    goodsCarouselImg: JSON.stringify([
      { type: 'delete', resourceId: gone, name: 'a' },
      { type: 'normal', resourceId: stays, name: 'b' },
      { type: 'normal', resourceId: '/files/of-somebody-else.png', name: 'x' },
    ]),
    goodsDetailImg: '[]',
    goodsService: '',
    goodsIntro: '改过的介绍',
  })
  expect(edited.code).toBe(1)
  // The form knows nothing of the description's picture, as one that is older than it.
  expect((await call('mgr/shop/goods/getGoodsDetail', { goodsCode })).data.goodsDetailResource).toHaveLength(
    1,
  )
  expect(await ask('goods/getGoodsDetail', { goodsCode })).toMatchObject({
    goodsName: '明前狮峰龙井',
    goodsIntro: '改过的介绍',
    mainImgUrl: stays,
    goodsMinCarousels: [stays],
    minSellPrice: 88,
    saleTotal: 3,
    goodsSkus: [{ sellPrice: 88 }, {}, {}],
  })
})

test('both texts of new goods are one from then on: who edits it changes what buyers and lists read', async () => {
  const shop = newShop()
  const { call } = shop
  const form = await teaForm(shop)
  const texts = async (goodsCode: string) => {
    const own = (await call('mgr/shop/goods/getGoodsDetail', { goodsCode })).data
    const seen = await ask('goods/getGoodsDetail', { goodsCode })
    const asked = { ...page, goodsName: '', state: '', orderType: '', salesOver: '' } as const
    const [row] = (await call('mgr/shop/goods/pageShopGoods', asked)).data.records
    return { own, all: [own.goodsIntro, seen.goodsCountState && seen.goodsIntro, row!.goodsIntro] }
  }
  for (const [goodsIntro, goodsDesc, text] of [
    ['头采', '清明前采摘。\n冷藏保存。', '头采\n清明前采摘。\n冷藏保存。'],
    ['头采', '头采，清明前采摘。', '头采，清明前采摘。'],
    ['', '清明前采摘。', '清明前采摘。'],
  ] as const) {
    const told = { ...form, goodsIntro, goodsDesc }
    const { goodsCode } = (await call('shop/mgr/shop/goods/saveGoods', told, { files })).data
    const { own, all } = await texts(goodsCode)
    expect(all).toEqual([text, text, text.split('\n')[0]])
    const edit = (goodsIntro: string, seen: string) =>
      call('mgr/shop/goods/updateGoodsBaseInfo', {
        goodsCode,
        seen,
        goodsIntro,
        goodsName: '龙井',
        shopGoodsSortId: '',
        goodsService: '',
        goodsCarouselImg: '[]',
        goodsDetailImg: '[]',
      })
    expect((await edit('二采\n新茶', own.seen)).code).toBe(1)
    expect((await texts(goodsCode)).all).toEqual(['二采\n新茶', '二采\n新茶', '二采'])
  }
})

test('goods leave the shelf with the last of their kinds, and come back with the first', async () => {
  const { orgCode, call } = newShop()
  const [{ goodsCode }] = addGoods(orgCode, [['龙井', '绿茶', 'goods-01', 9, 19, 20]], {}) as [Goods]
  const shelve = async (...states: (0 | 1)[]) => {
    const { goodsSkus, seen } = (await call('mgr/shop/goods/getGoodsDetail', { goodsCode })).data
    const changes = goodsSkus.map((sku, place) => ({ ...sku, state: states[place], imgState: 0 }))
    await call('mgr/shop/goods/updateGoodsSkuApp', { goodsCode, seen, goodsSkus: JSON.stringify(changes) })
    const { state, saleTotal } = goods.get(goodsCode)!
    return [state, saleTotal]
  }
  const putUp = async (state: 0 | 1) => (await call('mgr/shop/goods/updateState', { goodsCode, state })).code
  expect(await shelve(0, 0)).toEqual([0, 40])
  // An order from before gives back its pieces.
  returnStock(skus.find({ goodsCode })!.goodsSkuCode, 3)
  expect(goods.get(goodsCode)!.saleTotal).toBe(43)
  takeStock(skus.find({ goodsCode })!.goodsSkuCode, 3)
  expect(await putUp(1)).toBe(0)
  expect(await shelve(0, 1)).toEqual([1, 20])
  // What the seller has taken off stays off.
  expect(await putUp(0)).toBe(1)
  expect([await shelve(0, 0), await shelve(1, 1)]).toEqual([
    [0, 40],
    [0, 40],
  ])
  expect(await putUp(1)).toBe(1)
})

test('what a shop may not sell, or has not told, is refused', async () => {
  const [shop, other] = [newShop(), newShop()]
  const form = await teaForm(shop)
  const kinds: SkuForm[] = JSON.parse(form.goodsSkus)
  const cases: [changed: Partial<GoodsForm>, msg: string][] = [
    [{ goodsName: ' ' }, '商品名称'],
    [{ categoryId: 10101 }, '请选择类目'],
    [{ categoryId: 1020401 }, '销售保健食品需要经营资质'],
    [{ goodsDynamicAttr: JSON.stringify(teaAttrs.slice(1)) }, '请选择产地'],
    [
      { goodsDynamicAttr: JSON.stringify([...teaAttrs.slice(0, 2), { ...teaAttrs[2], inputJson: '半斤' }]) },
      '净含量',
    ],
    [{ goodsSkus: JSON.stringify(kinds.slice(1)) }, '规格有误'],
    [{ goodsSkus: JSON.stringify([kinds[0], ...kinds.slice(0, 3)]) }, '规格有误'],
    [{ goodsSkus: JSON.stringify(kinds.map((kind) => ({ ...kind, skuSellPrice: 0 }))) }, '金额'],
    [{ goodsSkus: JSON.stringify(kinds.map((kind) => ({ ...kind, stock: '-1' }))) }, '库存'],
    [{ goodsSkus: 'null' }, '提交的内容有误'],
    [{ goodsCarouselImgFiles: [] }, '轮播图'],
    [{ goodsCarouselImgFiles: ['missing'] }, 'jpg或png'],
    [{ postageTemplateId: (await teaForm(other)).postageTemplateId }, '运费模板'],
    [{ goodsService: (await teaForm(other)).goodsService }, '服务不存在'],
    [{ shopCode: other.shopCode }, '店铺标识错误'],
  ]
  for (const [changed, msg] of cases) {
    const reply = await shop.call('shop/mgr/shop/goods/saveGoods', { ...form, ...changed }, { files })
    expect([reply.code === 1, reply.msg]).toEqual([false, expect.stringContaining(msg)])
  }
  const all = { ...page, goodsName: '', state: '', orderType: '', salesOver: '' } as const
  expect((await shop.call('mgr/shop/goods/pageShopGoods', all)).data.total).toBe(0)
  const check = { orgCode: shop.orgCode, categoryId: 1020401 }
  expect((await shop.call('mgr/org/auth-material/checkOrgAuthCategory', check)).code).toBe(2)
})

test('specs stay in their order, also where one is called by a number', async () => {
  const shop = newShop()
  const form = await teaForm(shop)
  const goodsSpecs = form.goodsSpecs.replaceAll('包装', '2026')
  const { data } = await shop.call('shop/mgr/shop/goods/saveGoods', { ...form, goodsSpecs }, { files })
  const seen = await ask('goods/getGoodsDetail', data)
  expect(seen).toMatchObject({ stockGoodsSpecList: [{ specName: '等级' }, { specName: '2026' }] })
})

test('goods of an organisation without a shop stay off the shelf, and spoil no search', async () => {
  const { orgCode, mainManager } = newOrganisation({ openBusinesses: [] })
  const [pot] = offer(orgCode, [['无店紫砂壶', '茶壶', 'goods-15', 20, 20, 5]])
  const as = { token: server.signIn(mainManager.phone), orgCode }
  const shelf = { goodsCode: pot!.goodsCode, state: 1 } as const
  expect((await server.call('mgr/shop/goods/updateState', shelf, as)).msg).toBe('店铺不存在')
  const found = await ask('goods-search/searchGoodsList', { ...page, keyword: '紫砂壶', orderType: 0 })
  expect(found.total).toBeGreaterThan(0)
})

test('a clerk touches the goods of the ticked categories alone', async () => {
  const { orgCode, employee, callAs, call } = newShop()
  const [green, black] = addGoods(
    orgCode,
    [
      ['龙井', '绿茶', 'goods-01', 9, 9, 5],
      ['滇红', '红茶', 'goods-13', 8, 8, 0],
    ],
    {},
  )
  // Also those in which there are no goods yet.
  const categories = (await call('shopweb/org/category/listOrgCategory', {})).data
  expect(categories.map(({ categoryName }) => categoryName).slice(0, 3)).toEqual(['绿茶', '红茶', '白茶'])
  const clerk = callAs(employee)
  const all = { ...page, goodsName: '', state: '', orderType: '', salesOver: '' } as const
  expect((await clerk('mgr/shop/goods/pageShopGoods', all)).code).toBe(final)

  const allow = (scope: 1 | 2, state: 0 | 1, categoryIds = '') =>
    changeEmployee(employee.orgEmployeeNo, {
      permissionIdList: ['102'],
      permissionScopes: { 102: { scope, state, categoryIds } },
    })
  const may = async () => {
    const { data } = await clerk('mgr/shop/goods/pageShopGoods', all)
    const changes = [green!, black!].map(({ goodsCode }) =>
      clerk('mgr/shop/goods/updateState', { goodsCode, state: 0 }),
    )
    return [
      data.records.map(({ goodsName }) => goodsName),
      (await Promise.all(changes)).map(({ code }) => code),
    ]
  }
  allow(2, 1, String(categories[0]!.categoryId))
  expect(await may()).toEqual([['龙井'], [1, 0]])
  allow(1, 0)
  expect(await may()).toEqual([[], [0, 0]])
  allow(1, 1)
  expect(await may()).toEqual([
    ['滇红', '龙井'],
    [1, 1],
  ])
  expect((await clerk('mgr/shop/shopGoodsSort/listShopGoodsSort', { level: 1, pid: -1 })).code).toBe(final)
})

test('whoever is suspended joins no staff; whoever answers buyers can be taken off and chosen again', async () => {
  const { employee, mainManager, shopManager, callAs, call } = newShop()
  const { orgEmployeeNo } = employee
  changeEmployee(orgEmployeeNo, { state: -2 })
  const candidates = (await call('mgr/shop/shop-employee/getShopEmployeeRelList', {})).data
  expect(candidates.map((one) => one.orgEmployeeNo)).not.toContain(orgEmployeeNo)
  const join = { orgEmployeeNos: orgEmployeeNo }
  expect((await call('mgr/shop/shop-employee/addShopEmployee', join)).msg).toBe('该员工已停职')
  const runsAll = callAs(mainManager)
  const place = { orgEmployeeNo, bizType: 1 }
  expect((await runsAll('mgr/org/org-employee/addEmpBiz', place)).msg).toBe('该员工已停职')

  const start = 'mgr/shop/shop-customer-service'
  const serving = async () =>
    (await call(`${start}/listCustomerService`, { serviceType: 1 })).data.map((one) => one.employeeName)
  const add = (...numbers: string[]) =>
    call(`${start}/addShopCustomerService`, { employeeCodeJson: JSON.stringify(numbers) })
  // A manager who is suspended for a while has not lost the place.
  changeEmployee(shopManager.orgEmployeeNo, { state: -2 })
  const employeeCodeJson = JSON.stringify([mainManager.orgEmployeeNo])
  await runsAll(`${start}/addShopCustomerService`, { employeeCodeJson })
  changeEmployee(shopManager.orgEmployeeNo, { state: 1 })
  expect(await serving()).toEqual(['方圆', '梁宏'])
  await call(`${start}/deleteShopCustomerService`, { orgEmployeeNo: mainManager.orgEmployeeNo })
  expect(await serving()).toEqual(['方圆'])
  expect((await add(mainManager.orgEmployeeNo, orgEmployeeNo)).msg).toBe('该员工没有客服权限')
  await add(mainManager.orgEmployeeNo)
  expect(await serving()).toEqual(['方圆', '梁宏'])
})

test('the own list sorts and filters also what is sold out or off the shelf', async () => {
  const { orgCode, call } = newShop()
  addGoods(
    orgCode,
    [
      ['甲茶', '绿茶', 'goods-01', 30, 30, 5],
      ['乙茶', '绿茶', 'goods-01', 10, 10, 0],
      ['丙壶', '茶壶', 'goods-15', 20, 20, 90],
    ],
    {},
  )
  addGoods(orgCode, [['丁壶', '茶壶', 'goods-15', 40, 40, 7]], { state: 0 })
  const cases: [filter: object, names: string][] = [
    [{}, '丁壶丙壶乙茶甲茶'],
    [{ orderType: 2 }, '甲茶乙茶丙壶丁壶'],
    [{ orderType: 3 }, '丙壶丁壶甲茶乙茶'],
    [{ orderType: 6 }, '乙茶丙壶甲茶丁壶'],
    [{ state: 0 }, '丁壶'],
    [{ salesOver: 1 }, '乙茶'],
    [{ goodsName: '壶', state: 1 }, '丙壶'],
  ]
  for (const [filter, names] of cases) {
    const asked = { ...page, goodsName: '', state: '', orderType: '', salesOver: '', ...filter } as const
    const { data } = await call('mgr/shop/goods/pageShopGoods', asked)
    expect([filter, data.records.map(({ goodsName }) => goodsName).join('')]).toEqual([filter, names])
  }
})

test('pieces that are kept for buyers can be ordered no more, and are in stock until they are sent', async () => {
  const { orgCode, shopCode, call } = newShop()
  const [{ goodsCode }] = addGoods(orgCode, [['龙井', '绿茶', 'goods-01', 9, 9, 5]], {}) as [Goods]
  const asked = { ...page, orgCode, state: '', orderType: '' } as const
  const found = async () => {
    const soldOut = await call('mgr/shop/goods/pageShopGoods', { ...asked, goodsName: '', salesOver: 1 })
    const gone = { ...asked, shopCode, keyword: '', stockZero: true }
    return [soldOut.data.total, (await call('shop/mgr/shop/goods/queryShopGoodsPage', gone)).data.total]
  }
  const seen = async () => (await call('mgr/shop/goods/getGoodsDetail', { goodsCode })).data.seen
  const before = await seen()
  const kinds = skus.filter({ goodsCode })
  for (const { goodsSkuCode, stockNum } of kinds) takeStock(goodsSkuCode, stockNum)
  expect(await found()).toEqual([1, 0])
  for (const { goodsSkuCode, stockNum } of kinds) sendStock(goodsSkuCode, stockNum)
  expect(await found()).toEqual([1, 1])
  // Whoever edits the goods meanwhile is not disturbed.
  countSold(goodsCode, 5)
  await call('mgr/shop/goods/updateState', { goodsCode, state: 0 })
  expect(await seen()).toBe(before)
})

test('a shop sorts its goods in two levels, and keeps a category that holds anything', async () => {
  const { orgCode, shopCode, call } = newShop()
  const start = 'mgr/shop/shopGoodsSort'
  const add = (sortName: string, pid: number) =>
    call(`${start}/addGoodsSort`, { sortName, pid, level: pid < 0 ? 1 : 2 })
  const below = async (pid: number) =>
    (await call(`${start}/listShopGoodsSort`, { pid, level: pid < 0 ? 1 : 2 })).data
  await add(' 春茶 ', -1)
  expect((await add('春茶', -1)).msg).toBe('该分类已存在')
  const [spring] = await below(-1)
  await add('龙井', spring!.shopGoodsSortId)
  const [dragon] = await below(spring!.shopGoodsSortId)
  expect((await add('狮峰', dragon!.shopGoodsSortId)).code).toBe(0)

  const shopGoodsSortId = dragon!.shopGoodsSortId
  addGoods(orgCode, [['明前', '绿茶', 'goods-01', 30, 30, 5]], { shopGoodsSortId })
  addGoods(orgCode, [['滇红', '红茶', 'goods-01', 30, 30, 5]], {})
  const remove = async (goodsSortId: number) => (await call(`${start}/deleteGoodsSort`, { goodsSortId })).code
  expect([await remove(spring!.shopGoodsSortId), await remove(shopGoodsSortId)]).toEqual([0, 0])
  expect(await ask('shop/getShopSort', { shopCode })).toMatchObject([
    { goodsSortName: '春茶', children: [{ goodsSortName: '龙井', goodsCnt: 1 }] },
  ])
  const found = await ask('shop/queryShopGoodsPage', {
    ...page,
    shopCode,
    keywords: '',
    orderType: 1,
    shopGoodsSortId,
  })
  expect(found.records.map(({ goodsName }) => goodsName)).toEqual(['明前'])
})

test('goods and pictures stand on the first page as the shop has arranged them', async () => {
  const { orgCode, shopCode, call } = newShop()
  const made = addGoods(
    orgCode,
    ['甲', '乙', '丙', '丁'].map((name) => [name, '绿茶', 'goods-01', 9, 9, 5]),
    {},
  )
  const [one, two, three] = made.map(({ goodsCode }) => goodsCode) as [string, string, string]
  const foreign = addGoods(newShop().orgCode, [['外', '绿茶', 'goods-01', 9, 9, 5]], {})[0]!.goodsCode
  const navi = 'mgr/shop/shopGoodsNavi'
  const add = (...goodsCodeArr: string[]) => call(`${navi}/addGoodsToNavi`, { naviType: 2, goodsCodeArr })
  expect([(await add(one, foreign)).code, (await add('')).code]).toEqual([0, 0])
  await add(one, two, three, one)
  const shown = async () =>
    (await ask('shop/getNaviGoods', { shopCode, naviType: 2 })).map((row) => row.goodsName).join('')
  const entries = (await call(`${navi}/listNaviGoods`, { naviType: 2, keywords: '' })).data
  expect(await shown()).toBe('甲乙丙')

  const [{ shopGoodsNaviId: first }, , { shopGoodsNaviId: last }] = entries as [
    (typeof entries)[0],
    (typeof entries)[0],
    (typeof entries)[0],
  ]
  const raise = () => call(`${navi}/updateRank`, { shopGoodsNaviId: last, increment: 1 }, { id: 'lost' })
  await raise()
  expect(await shown()).toBe('甲丙乙')
  // Sent again it moves nothing further, also where another change has come between.
  await call(`${navi}/updateTopState`, { shopGoodsNaviId: first, topState: 0 }, { id: 'other' })
  await raise()
  expect(await shown()).toBe('甲丙乙')
  await call(`${navi}/updateTopState`, { shopGoodsNaviId: last, topState: 1 })
  expect(await shown()).toBe('丙甲乙')
  // Nothing passes what is pinned.
  expect((await call(`${navi}/updateRank`, { shopGoodsNaviId: first, increment: 1 })).code).toBe(0)
  await call('mgr/shop/goods/updateState', { goodsCode: one, state: 0 })
  expect(await shown()).toBe('丙乙')
  const others = await call(`${navi}/pageGoodsOutOfNavi`, { ...page, naviType: 2, keywords: '' })
  expect(others.data.records.map(({ goodsName }) => goodsName)).toEqual(['丁'])

  const ads = 'mgr/shop/shopGoodsResource'
  await call(`${ads}/addResource`, { resourceType: 1, goodsCode: one }, { files: { file: 'ad.png' } })
  await call(`${ads}/addResource`, { resourceType: 1, goodsCode: two }, { files: { file: 'ad.png' } })
  const { carouselList, picList } = await ask('shop/getRecommend', { shopCode })
  expect([carouselList.map(({ goodsCode }) => goodsCode), picList]).toEqual([['', two], []])
})
