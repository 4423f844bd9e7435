import { aid, expect, newPhone, openPage, pick, signIn, test, topScreen } from '../harness'

const own = '/pages/mgr/personal/shoporder/shop-order-personal-list'

test('the shop lowers a price, the buyer sees it, cancels and clears the order away', async ({
  page,
  top,
  openPhone,
}) => {
  const phone = newPhone()
  const { orgCode, shopManager } = await aid(page, 'newOrganisation')
  const seller = await openPhone(shopManager.phone)
  const shopTop = topScreen(seller)
  await signIn(page, phone)
  const { skuCodes } = await aid(page, 'sell', {
    orgCode,
    goods: [['西施壶', '茶壶', 'goods-15', 460, 460, 9]],
  })
  await aid(page, 'order', { phone, skuCode: skuCodes[0]!, num: 2, reached: 0 })

  await openPage(seller, `/pages/mgr/shop/order/shop-order-list?orgCode=${orgCode}&state=0`)
  await shopTop.getByText('西施壶').tap()
  await shopTop.getByRole('button', { name: '修改价格' }).tap()
  const dialog = shopTop.getByRole('dialog', { name: '修改价格' })
  await dialog.getByRole('textbox').fill('0')
  await dialog.getByRole('button', { name: '确认修改' }).tap()
  await expect(seller.getByText('金额为数字最多两位小数')).toBeVisible()
  await dialog.getByRole('textbox').fill('399.9')
  await dialog.getByRole('button', { name: '确认修改' }).tap()
  await expect(shopTop.getByText('¥799.8').last()).toBeVisible()
  await shopTop.getByRole('button', { name: '买家' }).tap()
  await expect(shopTop).toHaveAttribute('data-route', '/pages/chat/chat-jia')

  await openPage(page, own)
  const order = top.getByRole('article')
  await expect(order).toContainText('799.8')
  await order.getByRole('button', { name: '取消订单' }).tap()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  await expect(order.getByText('已取消')).toBeVisible()
  await order.getByRole('button', { name: '删除订单' }).tap()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  await expect(top.getByText('还没有订单')).toBeVisible()
})

test('a parcel is followed, and confirmed once it is there', async ({ page, top }) => {
  const phone = newPhone()
  await signIn(page, phone)
  const { orgCode, orgShortName } = await aid(page, 'newOrganisation')
  const { skuCodes } = await aid(page, 'sell', {
    orgCode,
    goods: [['西施壶', '茶壶', 'goods-15', 460, 460, 9]],
  })
  await aid(page, 'order', { phone, skuCode: skuCodes[0]!, num: 1, reached: 30 })

  await page.goto('/')
  await top.getByRole('button', { name: '我的订单' }).tap()
  await top.getByRole('button', { name: '待收货' }).tap()
  await expect(top.getByRole('tab', { name: '待收货' })).toHaveAttribute('aria-selected', 'true')
  const order = top.getByRole('article')
  await order.getByRole('button', { name: '查看物流' }).tap()
  await expect(top.getByText('快件已到达杭州西湖集散点')).toBeVisible()
  await page.goBack()
  await order.getByText('西施壶').tap()
  await top.getByRole('button', { name: '客服' }).tap()
  await expect(top).toHaveAttribute('data-route', '/pages/chat/chat-jia')
  await page.goBack()
  await page.goBack()
  await order.getByRole('button', { name: '确认收货', exact: true }).tap()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  await expect(top.getByText('没有待收货的订单')).toBeVisible()
  await top.getByRole('tab', { name: '已收货' }).tap()
  await expect(order).toContainText(orgShortName)
})

test('the shop sends what was paid, by a company of its own, with a photo', async ({ page, top }) => {
  const phone = newPhone()
  await aid(page, 'signIn', { phone })
  const { orgCode, shopManager } = await aid(page, 'newOrganisation')
  const { skuCodes } = await aid(page, 'sell', {
    orgCode,
    goods: [['西施壶', '茶壶', 'goods-15', 460, 460, 9]],
  })
  await aid(page, 'order', { phone, skuCode: skuCodes[0]!, num: 1, reached: 10 })
  await signIn(page, shopManager.phone)
  await openPage(page, `/pages/mgr/shop/order/shop-order-list?orgCode=${orgCode}&state=10`)
  const tap = (name: string) => top.getByRole('button', { name, exact: true }).tap()
  await tap('去发货')
  await tap('发货')
  await expect(page.getByText('请选择快递物流', { exact: true })).toBeVisible()
  await top.getByRole('button', { name: /^选择快递物流/ }).tap()
  await top.getByRole('region', { name: '常' }).getByText('顺丰速运').tap()
  await expect(top.getByText('顺丰速运')).toBeVisible()
  await top.getByRole('button', { name: /^选择快递物流/ }).tap()
  await tap('没找到？自定义快递物流')
  await top.getByPlaceholder('请填写物流单号').fill('YD1001')
  await tap('发货')
  await expect(page.getByText('请填写物流公司名称')).toBeVisible()
  await top.getByPlaceholder('请填写物流公司名称').fill('山路快运')
  await pick(page, top.getByRole('button', { name: '添加图片' }), 'server/seed/pictures/avatar-01.png')
  await tap('发货')
  await expect(top.getByText('没有待发货的订单')).toBeVisible()
  await top.getByRole('tab', { name: '待收货' }).tap()
  await tap('查看物流')
  await expect(top.getByText('山路快运')).toBeVisible()
  await expect(top.getByRole('button', { name: '图片1' })).toBeVisible()
})

test('both sides see each step of an order in the lists and pages that are open, without a reload', async ({
  page,
  top,
  openPhone,
}) => {
  const phone = newPhone()
  await signIn(page, phone)
  const { orgCode, shopManager } = await aid(page, 'newOrganisation')
  const seller = await openPhone(shopManager.phone)
  const shopTop = topScreen(seller)
  await openPage(seller, `/pages/mgr/shop/order/shop-order-list?orgCode=${orgCode}`)
  await expect(shopTop.getByText('还没有订单')).toBeVisible()
  await openPage(page, own)
  await expect(top.getByText('还没有订单')).toBeVisible()

  const { skuCodes } = await aid(page, 'sell', {
    orgCode,
    goods: [['西施壶', '茶壶', 'goods-15', 460, 460, 9]],
  })
  await aid(page, 'order', { phone, skuCode: skuCodes[0]!, num: 1, reached: 10 })
  await expect(shopTop.getByRole('article')).toContainText('待发货')
  await expect(top.getByRole('article')).toContainText('待发货')

  // The list below the page follows as well.
  await top.getByRole('article').getByText('西施壶').tap()
  await expect(top.getByText('订单信息')).toBeVisible()
  await shopTop.getByRole('button', { name: '去发货' }).tap()
  await shopTop.getByRole('button', { name: /^选择快递物流/ }).tap()
  await shopTop.getByRole('region', { name: '常' }).getByText('顺丰速运').tap()
  await shopTop.getByPlaceholder('请填写物流单号').fill('SF1001')
  await shopTop.getByRole('button', { name: '发货', exact: true }).tap()
  await expect(shopTop.getByRole('article')).toContainText('待收货')
  await expect(top.getByRole('heading', { name: '待收货' })).toBeVisible()
  await page.goBack()
  await expect(top.getByRole('article')).toContainText('待收货')
  await top.getByRole('button', { name: '确认收货', exact: true }).tap()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  await expect(shopTop.getByRole('article')).toContainText('已收货')
})
