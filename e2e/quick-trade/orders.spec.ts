import type { Locator, Page } from '@playwright/test'
import { withQuery } from '@rules/addresses'
import {
  aid,
  call,
  cutOff,
  expect,
  holdBack,
  newPhone,
  openPage,
  pick,
  signIn,
  test,
  topScreen,
} from '../harness'

const sold = '/pages/mgr/quick-trade/order/quick-order-list'
const bought = '/pages/mgr/purchase/quick-purchase/quick-order-org-purchase-list'

/** What a person does on the page on top of a phone. */
function hands(page: Page) {
  const top = topScreen(page)
  const tap = (name: string, within: Locator = top) => within.getByRole('button', { name, exact: true }).tap()
  return {
    top,
    tap,
    confirm: (name = '确认') => tap(name, top.getByRole('dialog')),
    card: (text: string) => top.getByRole('article').filter({ hasText: text }),
  }
}

test('seller and purchaser follow their orders on two phones, from a new price to a refund', async ({
  page,
  openPhone,
}) => {
  test.slow()
  const [shop, company] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  const { quickManager, orgCode } = shop
  const { purchaseManager } = company
  for (const [name, price] of Object.entries({ 龙井: 0.1, 普洱: 0.2, 红茶: 20, 礼盒: 0 })) {
    const buyerNo = purchaseManager.orgEmployeeNo
    await aid(page, 'quickOrder', { sellerNo: quickManager.orgEmployeeNo, buyerNo, name, price })
  }
  const [sellerPhone, buyerPhone] = [
    await openPhone(quickManager.phone),
    await openPhone(purchaseManager.phone),
  ]
  await openPage(sellerPhone, `${sold}?orgCode=${orgCode}&mainState=1`)
  await openPage(buyerPhone, `${bought}?orgCode=${company.orgCode}`)
  const [seller, buyer] = [hands(sellerPhone), hands(buyerPhone)]
  const box = (text: string) => buyer.card(text).getByRole('checkbox')

  // Whoever has ticked an order at one price has not agreed to another.
  await box('红茶').tap()
  await expect(buyer.top.getByText('合计：¥32')).toBeVisible()
  // The head opens the order as all of the card does.
  await seller.card('红茶').tap({ position: { x: 100, y: 20 } })
  await seller.tap('修改商品价格')
  const dialog = seller.top.getByRole('dialog', { name: '修改价格' })
  await dialog.getByLabel('价格').fill('0')
  await expect(dialog.getByText('(总价:价格格式不正确)')).toBeVisible()
  await dialog.getByLabel('价格').fill('0.1')
  await dialog.getByLabel('数量').fill('3')
  await expect(dialog.getByText('(总价:0.1*3=0.3)')).toBeVisible()
  await seller.confirm('确认修改')
  await expect(buyer.card('红茶')).toContainText('金额：¥12.3')
  await expect(buyer.top.getByText('合计')).toBeHidden()

  // What has no price cannot be paid yet, nor ticked with all others.
  await expect(buyer.card('礼盒')).toContainText('价格面议')
  await expect(buyer.card('礼盒')).toContainText('金额：¥12 起')
  await expect(box('礼盒')).toBeHidden()
  await box('龙井').tap()
  await buyer.top.getByRole('checkbox', { name: '全选' }).tap()
  await expect(buyer.top.getByText('合计：¥36.6')).toBeVisible()
  await buyer.tap('合并付款')
  await buyer.tap('支付 ¥ 36.6')
  await buyer.tap('确认付款')
  await expect(buyer.top.getByRole('heading', { name: '支付成功' })).toBeVisible()
  await buyer.tap('查看订单')
  for (const name of ['龙井', '普洱', '红茶']) await expect(buyer.card(name)).toContainText('待发货(已付款)')

  await expect(seller.top.getByRole('heading', { name: '待发货(已付款)' })).toBeVisible()
  await seller.tap('去发货')
  await seller.top.getByRole('button', { name: /^选择快递物流/ }).tap()
  await seller.top.getByRole('region', { name: '常' }).getByText('顺丰速运').tap()
  await seller.top.getByPlaceholder('请填写物流单号').fill('SF1001')
  await seller.tap('发货')
  await buyer.card('红茶').getByText('红茶').tap()
  await expect(buyer.top.getByRole('heading', { name: '已发货' })).toBeVisible()
  await buyer.tap('确认收货')
  await buyer.confirm()
  await expect(seller.top.getByRole('heading', { name: '已收货(已付款)' })).toBeVisible()

  await buyer.tap('申请退款')
  await expect(buyer.top.getByPlaceholder('您可以具体说明')).toBeVisible()
  await buyer.tap('返回')
  await buyer.tap('申请退款')
  await buyer.top.getByPlaceholder('您可以具体说明').fill('茶叶  受潮')
  await buyer.tap('提交申请')
  await expect(buyer.top.getByRole('heading', { name: '待商家同意' })).toBeVisible()
  await seller.tap('处理售后')
  await seller.tap('拒绝')
  await seller.confirm('确定拒绝')
  await expect(sellerPhone.getByText('请填写拒绝原因')).toBeVisible()
  await seller.top.getByPlaceholder('请填写您拒绝的理由').fill('请先寄回')
  await seller.confirm('确定拒绝')
  await expect(buyer.top.getByRole('heading', { name: '商家已拒绝' })).toBeVisible()
  await expect(buyer.top.getByText('请先寄回').first()).toBeVisible()

  // The order goes on as before, and the buyer asks once more.
  await buyer.tap('查看订单')
  await buyer.tap('申请退款')
  await buyer.tap('提交申请')
  await openPage(
    sellerPhone,
    `/pages/mgr/quick-trade/order/after-sales/quick-order-after-sales-list?orgCode=${orgCode}&state=0`,
  )
  await expect(seller.top.getByRole('tab', { name: '待同意' })).toHaveAttribute('aria-selected', 'true')
  await seller.tap('同意')
  await expect(seller.top.getByText('退款¥12.3给买方')).toBeVisible()
  await seller.confirm()
  await expect(seller.top.getByText('暂无售后单')).toBeVisible()
  await expect(buyer.top.getByRole('heading', { name: '已完成' })).toBeVisible()
  await expect(buyer.top.getByText('退款流水号')).toBeVisible()
  await buyer.tap('查看订单')
  await expect(buyer.top.getByRole('heading', { name: '已退款' })).toBeVisible()
})

test('a transfer is told with a photo, and the seller says that it has come', async ({ page, openPhone }) => {
  const phone = newPhone()
  const { quickManager, mainManager, orgCode } = await aid(page, 'newOrganisation')
  const buyerPhone = await openPhone(phone)
  const order = { sellerNo: quickManager.orgEmployeeNo, phone, name: '龙井', price: 398 }
  await aid(page, 'quickOrder', order)
  const sellerPhone = await openPhone(quickManager.phone)
  const [seller, buyer] = [hands(sellerPhone), hands(buyerPhone)]
  await openPage(sellerPhone, `/pages/mgr/quick-trade/quick-setting/quick-pay-set?orgCode=${orgCode}`)
  await seller.top.getByRole('switch', { name: '在线支付' }).tap()
  await expect(sellerPhone.getByText('设置成功')).toBeVisible()
  await openPage(buyerPhone, '/pages/mgr/personal/quick-trade/quick-order-personal-list')
  await buyer.tap('去付款')
  // It is the only way that the seller takes.
  await expect(buyer.top.getByRole('radio')).toHaveCount(1)
  await buyer.tap('查看商家收款帐号')
  await buyer.top.getByPlaceholder('请输入转帐备注').fill('尾号1234')
  await pick(
    buyerPhone,
    buyer.top.getByRole('button', { name: '添加图片' }),
    'server/seed/pictures/avatar-01.png',
  )
  await buyer.tap('已转账,确认提交')
  await buyer.confirm('知道了,返回订单')
  await expect(buyer.card('龙井')).toContainText('待发货(已付款)')

  const bossPhone = await openPhone(mainManager.phone)
  const boss = hands(bossPhone)
  await openPage(sellerPhone, `/pages/mgr/quick-trade/order/quick-order-list?orgCode=${orgCode}`)
  await seller.tap('确认收款')
  await openPage(bossPhone, `/pages/chat/system-message?identyType=2&orgCode=${orgCode}`)
  await boss.top.getByText('买家告知已转账').tap()
  for (const [{ top }, note] of [
    [seller, '已到帐'],
    [boss, '没看到'],
  ] as const) {
    await expect(top.getByText('尾号1234')).toBeVisible()
    await top.getByPlaceholder('请输入转帐备注').fill(note)
  }
  await seller.tap('已收款,确认提交')
  await seller.confirm('知道了,返回')
  await expect(seller.card('龙井')).toContainText('待发货(已付款)')
  await expect(boss.top.getByText('已确认到帐')).toBeVisible()
  await boss.tap('已收款,确认提交')
  await expect(bossPhone.getByText('内容刚刚有变动')).toBeVisible()
  await buyer.card('龙井').getByText('龙井').tap()
  for (const told of ['尾号1234', '已到帐', '付款凭证(买家)'])
    await expect(buyer.top.getByText(told)).toBeVisible()

  await buyer.tap('修改转账')
  const note = buyer.top.getByPlaceholder('请输入转帐备注')
  await expect(note).toHaveValue('尾号1234')
  await note.fill('尾号5678')
  await buyer.tap('修改转账')
  await expect(buyer.top.getByRole('dialog', { name: '转账付款已提交给商家' })).toBeVisible()
  await buyerPhone.goBack()
  await buyer.card('龙井').getByText('龙井').tap()
  await expect(buyer.top.getByText('尾号5678')).toBeVisible()
})

test('a seller notes something on an order, above the keyboard', async ({ page, top }) => {
  const phone = newPhone()
  await aid(page, 'signIn', { phone })
  const { quickManager, orgCode } = await aid(page, 'newOrganisation')
  const order = { sellerNo: quickManager.orgEmployeeNo, phone, name: '龙井', price: 398 }
  const { quickOrderCode } = await aid(page, 'quickOrder', order)
  await signIn(page, quickManager.phone)
  await openPage(
    page,
    withQuery('/pages/mgr/quick-trade/order/quick-order-detail', { quickOrderCode, orgCode }),
  )
  const { tap } = hands(page)
  await tap('修改', top.locator('dl > div').filter({ hasText: '卖家备注' }))
  const note = top.getByPlaceholder('最多不超过200字')
  await expect(note).toBeFocused()
  await page.evaluate(() => {
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - 340 })
    visualViewport!.dispatchEvent(new Event('resize'))
  })
  await expect
    .poll(async () => {
      const { y, height } = (await note.boundingBox())!
      return y + height
    })
    .toBeLessThan(812 - 340)
  await note.fill('送礼盒')
  await tap('确认修改')
  await expect(top.getByText('送礼盒')).toBeVisible()
})

test('an order that was paid, or cancelled, on another phone asks for no money and no parcel', async ({
  page,
  openPhone,
}) => {
  const phone = newPhone()
  const { quickManager, orgCode } = await aid(page, 'newOrganisation')
  const phones = [await openPhone(phone), await openPhone(phone)]
  const order = { sellerNo: quickManager.orgEmployeeNo, phone, name: '龙井', price: 398 }
  const { quickOrderCode } = await aid(page, 'quickOrder', order)
  const transfer = `/pages/mgr/personal/quick-trade/pay/quick-order-pay-offline?quickOrderCode=${quickOrderCode}`
  const [first, second] = phones.map(hands)
  for (const one of phones) await openPage(one, transfer)
  await expect(second!.top.getByRole('button', { name: '已转账,确认提交' })).toBeVisible()
  await first!.tap('已转账,确认提交')
  await expect(first!.top.getByRole('dialog', { name: '转账付款信息已提交' })).toBeVisible()
  await expect(second!.top.getByText('订单已付款，请勿重复转账')).toBeVisible()
  await expect(second!.top.getByRole('button', { name: '已转账,确认提交' })).toBeHidden()

  const other = await aid(page, 'quickOrder', { ...order, name: '普洱' })
  await signIn(page, quickManager.phone)
  const send = '/pages/mgr/quick-trade/order/logistics/quick-order-send'
  await openPage(page, withQuery(send, { ...other, orgCode }))
  const seller = hands(page)
  await expect(seller.top.getByText('龙井路1号')).toBeVisible()
  await call(page, phone, 'quick-trade/order/cancleQuickOrder', other)
  await expect(seller.top.getByText('订单已取消，现在不能发货')).toBeVisible()
  await expect(seller.top.getByRole('button', { name: '发货', exact: true })).toBeHidden()
})

test('a reason for a refund that is wrong once the goods are sent is chosen anew', async ({ page, top }) => {
  const phone = newPhone()
  const { quickManager, orgCode } = await aid(page, 'newOrganisation')
  await signIn(page, phone)
  const sold = { sellerNo: quickManager.orgEmployeeNo, phone, name: '龙井', price: 398 }
  const { quickOrderCode } = await aid(page, 'quickOrder', { ...sold, happened: ['pay'] })
  const form = '/pages/mgr/personal/quick-trade/after-sales/quick-order-after-sales-personal-apply'
  await openPage(page, withQuery(form, { quickOrderCode, afterSalesType: 2 }))
  const { tap } = hands(page)
  await tap('退款原因 不想要了')
  await tap('商家迟迟未发货')
  const parcel = {
    sendType: 3,
    logisticsCompanyId: '',
    logisticsCompanyName: '',
    logisticsCode: '',
    sendNote: '',
  } as const
  await call(
    page,
    quickManager.phone,
    'mgr/quick-trade/order/sendQuickOrderGoods',
    { quickOrderCode, ...parcel },
    orgCode,
  )
  await expect(top.getByText('请选择退款原因')).toBeVisible()
  await tap('提交申请')
  await tap('退款原因 请选择退款原因')
  await tap('质量问题')
  // The code of the next page is slow to come. The form doesn't say meanwhile that nothing can be asked for any more.
  const { letGo } = await holdBack(page, 'assets/*.js')
  const readAnew = page.waitForResponse(/getPersonalQuickOrder$/)
  await tap('提交申请')
  await (await readAnew).finished()
  await page.waitForTimeout(200)
  await expect(top.getByText('现在不能申请退款')).toHaveCount(0)
  letGo()
  await expect(top.getByText('自动同意')).toBeVisible()
  await expect(top.locator('dl > div').filter({ hasText: '申请原因' })).toContainText('质量问题')
})

test('who acts for an organisation turns from buying for themselves to buying for it', async ({ page }) => {
  const [shop, company] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  const { phone, orgEmployeeNo: buyerNo } = company.purchaseManager
  const { orgEmployeeNo: sellerEmpNo } = shop.quickManager
  await aid(page, 'serve', { orgEmployeeNo: sellerEmpNo, buyerNo })
  await aid(page, 'quickOrder', { sellerNo: sellerEmpNo, buyerNo, name: '龙井', price: 398 })
  await signIn(page, phone)
  const { top, tap } = hands(page)
  await page.goto('/')
  await tap('切换身份')
  await top.getByRole('button', { name: company.orgShortName }).tap()
  const goods = '/pages/mgr/quick-trade/buy/quick-goods-buy'
  await openPage(page, withQuery(goods, { orgCode: shop.orgCode, sellerEmpNo, buyerType: 1 }))
  await top.getByRole('button', { name: `改为${company.orgShortName}购买` }).tap()
  await expect(top.getByText('为企业购买')).toBeVisible()
  await tap('龙井')
  await tap('增加')
  await expect(top.getByText('已选：1件商品')).toBeVisible()
})

test('an order goes into the chat as a card, and each side finds it at the other one', async ({
  page,
  openPhone,
}) => {
  const phone = newPhone()
  const { quickManager, orgCode } = await aid(page, 'newOrganisation')
  const buyerPhone = await openPhone(phone)
  const { orgEmployeeNo } = quickManager
  const { serviceId: orgServiceId } = await aid(page, 'serve', { orgEmployeeNo, phone })
  await aid(page, 'quickOrder', { sellerNo: orgEmployeeNo, phone, name: '龙井', price: 398 })
  const sellerPhone = await openPhone(quickManager.phone)
  const [seller, buyer] = [hands(sellerPhone), hands(buyerPhone)]
  const [friend] = await call(
    page,
    quickManager.phone,
    'mgr/quickTrade/preselection/queryFriendsCustomer',
    { keyword: '' },
    orgCode,
  )
  const { customerImUserId, customerPersonCode } = friend!

  const chat = { myUserId: quickManager.imUserId, targetUserId: customerImUserId }
  await openPage(sellerPhone, `/pages/chat/chat-jia?${new URLSearchParams(chat)}`)
  await seller.tap('商品交易')
  await seller.top.getByText('向您的客户发送商品交易订单').tap()
  await seller.tap('发送')
  await expect(seller.top.getByText('龙井')).toBeVisible()
  await openPage(
    buyerPhone,
    `/pages/chat/chat-jia?${new URLSearchParams({ myUserId: customerImUserId, targetUserId: quickManager.imUserId })}`,
  )
  await buyer.top.getByText('龙井').tap()
  await expect(buyer.top.getByRole('heading', { name: '待发货(未付款)' })).toBeVisible()

  await openPage(
    buyerPhone,
    `/pages/mgr/personal/service-provider/service-provider-detail?orgServiceId=${orgServiceId}`,
  )
  await buyer.tap('商品交易订单')
  const customer = { orgCode, buyerType: '1', buyerCode: customerPersonCode }
  await openPage(
    sellerPhone,
    `/pages/mgr/org/customer-manage/customer-biz/quick-trade/order/quick-order-list?${new URLSearchParams(customer)}`,
  )
  // What is asked about paying holds, as long as it says something.
  await seller.top.getByRole('button', { name: '全部' }).tap()
  await seller.tap('未付款')
  await seller.top.getByRole('tab', { name: '处理中' }).tap()
  await expect(seller.card('龙井')).toBeVisible()
  await buyer.tap('取消订单')
  await cutOff(buyerPhone, 'cancleQuickOrder', 2)
  await buyer.confirm()
  await expect(buyerPhone.getByText('取消异常')).toBeVisible()
  await buyer.confirm()
  await expect(buyer.card('龙井')).toContainText('已取消')
  await expect(seller.top.getByText('没有找到订单')).toBeVisible()
  await seller.top.getByRole('tab', { name: '其它' }).tap()
  await expect(seller.card('龙井')).toContainText('已取消')
  await expect(seller.top.getByRole('button', { name: '未付款' })).toBeVisible()
  await seller.top.getByRole('tab', { name: '已收货' }).tap()
  await seller.top.getByRole('button', { name: '全部' }).first().tap()
  await expect(sellerPhone.getByText('查询已收货状态不能选择付款状态')).toBeVisible()
})

test('who has packed the goods for another address is told so before they are sent', async ({
  page,
  openPhone,
}) => {
  const phone = newPhone()
  const { quickManager, orgCode } = await aid(page, 'newOrganisation')
  await aid(page, 'signIn', { phone })
  const order = { sellerNo: quickManager.orgEmployeeNo, phone, name: '龙井', price: 398 }
  await aid(page, 'quickOrder', order)
  const sellerPhone = await openPhone(quickManager.phone)
  const seller = hands(sellerPhone)
  await openPage(sellerPhone, `${sold}?orgCode=${orgCode}&mainState=1`)
  await seller.tap('去发货')
  await seller.top.getByRole('button', { name: /^选择发货方式/ }).tap()
  await seller.top.getByRole('button', { name: '无需物流' }).tap()

  const all = { pageNo: 1, pageSize: 1, state: '', payState: '' } as const
  const { records } = await call(page, phone, 'quick-trade/order/pagePersonalQuickOrder', all)
  const { quickOrderCode } = records[0]!
  const to = { receiver: '秦月', phone: '13800000010', areaId: '330106008', receiveAddr: '月桂路3号' }
  await call(page, phone, 'quick-trade/order/updateAddress', { quickOrderCode, ...to })
  await expect(seller.top.getByText(/月桂路3号/)).toBeVisible()
  await seller.tap('发货')
  await expect(sellerPhone.getByText(/刚刚有变动/)).toBeVisible()
  await seller.tap('发货')
  await expect(seller.card('龙井')).toContainText('已发货')
})

test('a waybill stays filled in, with its photo, while the buyer asks the money back for a moment', async ({
  page,
}) => {
  const phone = newPhone()
  const { quickManager, orgCode } = await aid(page, 'newOrganisation')
  await aid(page, 'signIn', { phone })
  const order = { sellerNo: quickManager.orgEmployeeNo, phone, name: '龙井', price: 398 }
  const { quickOrderCode } = await aid(page, 'quickOrder', { ...order, happened: ['pay'] })
  await signIn(page, quickManager.phone)
  const send = '/pages/mgr/quick-trade/order/logistics/quick-order-send'
  await openPage(page, withQuery(send, { quickOrderCode, orgCode }))
  const { top, tap } = hands(page)
  await top.getByRole('button', { name: /^选择快递物流/ }).tap()
  await tap('没找到？自定义快递物流')
  await pick(page, top.getByRole('button', { name: '添加图片' }), 'server/seed/pictures/avatar-01.png')

  const requests = 'quick-trade/after-sales'
  const asked = { quickOrderCode, afterSalesType: 2, applyReason: 1, applyDesc: '' } as const
  await call(page, phone, `${requests}/applyQuickOrderAfterSales`, asked)
  await expect(top.getByText('现在不能发货')).toBeVisible()
  await expect(top.getByText('上传物流单照片')).toBeHidden()
  const { afterSalesQuickCode } = await call(page, phone, `${requests}/getAfterSalesQuick`, {
    quickOrderCode,
  })
  await call(page, phone, `${requests}/cancleAfterSalesQuick`, { afterSalesQuickCode })
  await expect(top.getByRole('button', { name: '图片1' })).toBeVisible()
})

test('the account for a transfer is chosen, also after a reload of the page with the accounts', async ({
  page,
  top,
}) => {
  const [{ mainManager, orgCode, orgName }, { purchaseManager }] = [
    await aid(page, 'newOrganisation'),
    await aid(page, 'newOrganisation'),
  ]
  const [sellerNo, buyerNo] = [mainManager.orgEmployeeNo, purchaseManager.orgEmployeeNo]
  const { quickOrderCode } = await aid(page, 'quickOrder', { sellerNo, buyerNo, name: '龙井', price: 20 })
  const bank = { openBankName: '兴业银行', subbranchName: '杭州支行', bankAccountNo: '6222021234567890' }
  const bind = 'mgr/org/bank/orgBindSettleBank'
  await call(page, mainManager.phone, bind, { ...bank, bankAccountName: orgName }, orgCode)

  await signIn(page, mainManager.phone)
  await openPage(
    page,
    withQuery('/pages/mgr/quick-trade/order/quick-order-detail', { orgCode, quickOrderCode }),
  )
  const account = top.locator('dl > div').filter({ hasText: '收款账户' })
  await account.getByRole('button', { name: '修改' }).tap()
  await expect(top.getByRole('button', { name: /杭州支行/ })).toBeVisible()
  await page.reload()
  await top.getByRole('button', { name: /杭州支行/ }).tap()
  await expect(page.getByText('修改收款帐号成功')).toBeVisible()
})
