import type { Page } from '@playwright/test'
import {
  aid,
  call,
  expect,
  holdBack,
  loseAnswer,
  newPhone,
  openPage,
  signIn,
  test,
  topScreen,
} from '../harness'

/** Adds goods with kinds of the same name as they stand in the list. */
async function addGoods(page: Page, name: string, kinds: [name: string, least: string][]) {
  const top = topScreen(page)
  await top.getByRole('button', { name: '添加商品' }).tap()
  await top.getByPlaceholder('请输入商品名称').fill(name)
  const dialog = top.getByRole('dialog', { name: '输入规格内容' })
  for (const [kind, least] of kinds) {
    await top.getByRole('button', { name: '添加规格' }).tap()
    await dialog.getByPlaceholder('请输入规格').fill(kind)
    // It takes the place of the 1 that stands there.
    await dialog.getByPlaceholder('请输入数量').tap()
    await page.keyboard.type(least)
    await dialog.getByRole('button', { name: '确 定' }).tap()
    await expect(dialog).toBeHidden()
  }
  await top.getByRole('button', { name: '确认保存' }).tap()
  await expect(top.getByRole('button', { name, exact: true })).toBeVisible()
}

const folder = 'mgr/quickTrade/quickGoods'
const sku = { type: 'add', skuName: '250克', minSellNum: 1 }

/** Opens goods that have one kind in their editor. */
async function editGoods(page: Page) {
  const { quickManager, orgCode } = await aid(page, 'newOrganisation')
  const { phone } = quickManager
  const goods = { quickGoodsName: '龙井', quickGoodsSkuJson: JSON.stringify([sku]) }
  await call(page, phone, `${folder}/saveQuickGoods`, goods, orgCode)
  const list = () =>
    call(page, phone, `${folder}/listQuickGoods`, { quickGoodsName: '', state: null }, orgCode)
  const { quickGoodsCode } = (await list())[0]!
  await signIn(page, phone)
  const editor = '/pages/mgr/quick-trade/manage/goods/quick-goods-update'
  await openPage(page, `${editor}?orgCode=${orgCode}&quickGoodsCode=${quickGoodsCode}`)
  const top = topScreen(page)
  return {
    phone,
    orgCode,
    quickGoodsCode,
    name: top.getByPlaceholder('请输入商品名称'),
    /** Adds a kind, or names the one on top anew. */
    async addKind(name: string, button = '添加规格') {
      // Once saved, a new one goes from the top to the end.
      await expect(top.locator('form')).toHaveJSProperty('inert', false)
      await top.getByRole('button', { name: button }).first().tap()
      const dialog = top.getByRole('dialog', { name: '输入规格内容' })
      await dialog.getByPlaceholder('请输入规格').fill(name)
      await dialog.getByRole('button', { name: '确 定' }).tap()
      await expect(dialog).toBeHidden()
    },
    async save(told = '修改成功') {
      await top.getByRole('button', { name: '确认保存' }).tap()
      await expect(page.getByText(told)).toBeVisible()
    },
    async kept() {
      const { quickGoodsName, quickGoodsSkuList } = (await list())[0]!
      return [quickGoodsName, ...quickGoodsSkuList.map(({ skuName }) => skuName)]
    },
  }
}

test('goods that two colleagues edit at once get what both have changed', async ({ page, top }) => {
  const { phone, orgCode, quickGoodsCode, name, addKind, save, kept } = await editGoods(page)
  await addKind('500克')
  const { seen } = await call(page, phone, `${folder}/getQuickGoodsDetail`, { quickGoodsCode }, orgCode)
  const added = JSON.stringify([{ ...sku, skuName: '礼盒' }])
  const theirs = { quickGoodsCode, seen, quickGoodsName: '雨前龙井', quickGoodsSkuJson: added }
  await call(page, phone, `${folder}/updateQuickGoods`, theirs, orgCode)
  await expect(top.getByText('礼盒')).toBeVisible()
  await expect(name).toHaveValue('雨前龙井')
  await save()
  expect(await kept()).toEqual(['雨前龙井', '250克', '礼盒', '500克'])
})

test('a save whose answer is lost counts once, whatever is typed before the next; Back asks about none on its way', async ({
  page,
}) => {
  const { name, addKind, save, kept } = await editGoods(page)
  const renameFirst = (kind: string) => addKind(kind, '修 改')
  for (const [type, typeOn] of [
    [() => addKind('500克'), async () => {}],
    [() => addKind('礼盒'), () => name.fill('雨前龙井')],
    [() => addKind('罐装'), () => renameFirst('铁罐')],
    [() => renameFirst('半斤'), () => renameFirst('250克装')],
  ] as const) {
    await type()
    await loseAnswer(page, 'updateQuickGoods')
    // The page hears of the change all the same.
    const readAnew = page.waitForResponse(/getQuickGoodsDetail$/)
    await save('操作失败，请检查网络')
    await readAnew
    await typeOn()
    await save()
  }
  expect(await kept()).toEqual(['雨前龙井', '250克装', '500克', '礼盒', '铁罐'])

  await name.fill('明前龙井')
  const { answered, letGo } = await holdBack(page, 'updateQuickGoods')
  const saved = save()
  await answered
  await page.goBack()
  await expect(name).toHaveCount(0)
  letGo()
  await saved
})

test('an organisation opens quick trade and makes an offer in a chat, which the customer orders and pays', async ({
  page,
  top,
  openPhone,
}) => {
  const org = await aid(page, 'newOrganisation', { openBusinesses: [], showQuickPlan: 0 })
  const { orgCode, mainManager } = org
  const buyerPhone = newPhone()
  await aid(page, 'signIn', { phone: buyerPhone })
  await aid(page, 'changeAccount', { phone: buyerPhone, nickName: '何佳怡' })
  await aid(page, 'serve', { orgEmployeeNo: mainManager.orgEmployeeNo, phone: buyerPhone })
  await call(page, buyerPhone, 'receiver-address/saveReceiverAddress', {
    truename: '何佳怡',
    mobilePhone: '13800000009',
    areaId: '330106008',
    address: '龙井路1号',
  })
  const button = (name: string | RegExp) => top.getByRole('button', { name })

  await signIn(page, mainManager.phone)
  await openPage(page, `/pages/mgr/quick-trade/open-quick/open-step01?orgCode=${orgCode}`)
  await button('下一步').tap()
  await expect(page.getByText('请先选择所属行业')).toBeVisible()
  await button('行业(必选)').tap()
  await top.getByRole('radio', { name: '茶叶酒水' }).tap()
  await button('确定选择').tap()
  await top.getByRole('checkbox', { name: '同意' }).tap()
  await button('下一步').tap()
  await button('跳过').tap()
  await expect(top.getByText('商品交易工作台')).toBeVisible()
  await button('商品管理').tap()
  await addGoods(page, '雨前龙井', [
    ['250克', '1'],
    ['500克', '5'],
  ])
  await addGoods(page, '滇红金芽', [
    ['罐装', '1'],
    ['散装', '2'],
    ['试喝装', '1'],
  ])
  // A word that nobody has searched for yet counts once the list is narrowed down.
  await top.getByPlaceholder('搜索商品').fill('龙井')
  await button('筛选').tap()
  await top.getByRole('radio', { name: '上架中' }).tap()
  await expect(button('滇红金芽')).toBeHidden()
  await button('上架中').tap()
  await top.getByRole('radio', { name: '已下架' }).tap()
  await expect(top.getByText('请换个词或条件再找')).toBeVisible()
  await button('已下架').tap()
  await expect(top.getByRole('radio', { name: '已下架' })).toBeChecked()

  const customer = await openPhone(buyerPhone)
  const buyerTop = topScreen(customer)
  const [peer] = await call(
    page,
    mainManager.phone,
    'mgr/quickTrade/preselection/queryFriendsCustomer',
    { keyword: '' },
    orgCode,
  )
  await openPage(
    page,
    `/pages/chat/chat-jia?myUserId=${mainManager.imUserId}&targetUserId=${peer!.customerImUserId}`,
  )
  await button('商品交易').tap()
  await button('去制单').tap()
  await button('雨前龙井').tap()
  await button('滇红金芽').tap()
  for (const place of [0, 1, 2, 3, 4]) await button('增加').nth(place).tap()
  await expect(top.getByText('已选：5种商品')).toBeVisible()
  await button('下一步').tap()
  await expect(top.getByText('何佳怡')).toBeVisible()
  await button('确定制单').tap()
  await expect(page.getByText(/未设置价格/)).toBeVisible()
  const price = top.getByRole('dialog', { name: '修改商品价格' })
  for (const place of [0, 1, 2, 3, 4]) {
    await button('修改商品价格').nth(place).tap()
    await price.getByPlaceholder('请输入价格').fill(`${place + 1}.1`)
    await price.getByRole('button', { name: '确认修改' }).tap()
    await expect(price).toBeHidden()
  }
  // The offer finds its chat, also when the app was closed meanwhile.
  await page.reload()
  await button('确定制单').tap()
  await expect(top.getByText('商品预购单')).toBeVisible()

  await buyerTop.locator('.conversations').getByRole('button', { name: mainManager.employeeName }).tap()
  await buyerTop.getByRole('button', { name: /预购编号/ }).tap()
  await expect(buyerTop.getByText('收货人: 何佳怡')).toBeVisible()
  const tap = (name: string) => buyerTop.getByRole('button', { name }).tap()
  await tap('确定下单')
  await expect(buyerTop.getByText('付款总金额')).toBeVisible()
  await tap('支付 ¥ 34')
  await tap('确认付款')
  await expect(buyerTop.getByRole('heading', { name: '支付成功' })).toBeVisible()

  await tap('返回首页')
  await buyerTop.locator('.conversations').getByRole('button', { name: mainManager.employeeName }).tap()
  await tap('对方名片')
  await tap('商家制单')
  await tap('雨前龙井')
  await buyerTop.getByRole('button', { name: '增加' }).first().tap()
  await expect(buyerTop.getByText('已选：1件商品')).toBeVisible()
  // Without a network neither the goods come nor the cart.
  await customer.route(/(page|list)Quick(Goods|Cart)$/, (route) => route.abort())
  await customer.reload()
  await expect(buyerTop.getByText('加载失败')).toBeVisible()
  await customer.route(/(page|list)Quick(Goods|Cart)$/, (route) => route.continue())
  await tap('重试')
  await expect(buyerTop.getByText('已选：1件商品')).toBeVisible()
  await tap('去下单')

  // However little room the sheet has, no line of the cart is cut.
  const sheet = buyerTop.getByRole('dialog', { name: '已选商品' })
  await expect(sheet).toContainText('买家：何佳怡')
  // The note at its end waits for a tap: the keyboard would come up over the order.
  await expect(sheet).toBeFocused()
  await customer.setViewportSize({ width: 375, height: 400 })
  const cutOff = (card: HTMLElement) => card.scrollHeight - card.clientHeight
  expect(await sheet.locator('.card').last().evaluate(cutOff)).toBe(0)
  await customer.setViewportSize({ width: 375, height: 812 })
  // The way on stays in sight above the keyboard.
  const type = (height: number) =>
    customer.evaluate((px) => document.documentElement.style.setProperty('--keyboard', `${px}px`), height)
  await type(336)
  await expect(sheet.getByRole('button', { name: '创建订单' })).toBeInViewport({ ratio: 1 })
  await type(0)

  // Five are the fewest. Back closes what was opened last.
  await sheet.getByRole('button', { name: '修改数量' }).tap()
  const number = buyerTop.getByRole('dialog', { name: '输入数量' })
  for (const [typed, fault] of [
    ['007', '购买数量必须是大于0整数格式'],
    ['3', '输入数量不能小于起售量'],
  ] as const) {
    await number.getByPlaceholder('请输入数量').fill(typed)
    await number.getByRole('button', { name: '确认' }).tap()
    await expect(customer.getByText(fault)).toBeVisible()
  }
  await customer.goBack()
  await expect(number).toBeHidden()
  await customer.goBack()
  await expect(sheet).toBeHidden()
  await tap('去下单')
  await tap('创建订单')
  await expect(buyerTop.getByText('下单成功')).toBeVisible()
  await tap('返回，联系商家')
  await expect(buyerTop.getByPlaceholder('说点什么')).toBeVisible()
  const { records } = await call(customer, buyerPhone, 'quick-trade/order/pagePersonalQuickOrder', {
    pageNo: 1,
    pageSize: 9,
    state: '',
    payState: '',
  })
  expect(records.map(({ money, payStateDesc }) => [money, payStateDesc])).toEqual([
    [0, '未付款'],
    [34, '已付款'],
  ])

  // Without a chat below there is a new one.
  const { quickOrderCode } = records[0]!
  await openPage(
    customer,
    `/pages/mgr/quick-trade/buy/create-order-success?buyerType=1&quickOrderCode=${quickOrderCode}`,
  )
  await expect(buyerTop.getByText('面议')).toHaveCount(2)
  await expect(buyerTop.getByText('订单中有商品还没有定价')).toBeVisible()
  await tap('返回，联系商家')
  await expect(buyerTop.getByText('商品预购单')).toBeVisible()
})
