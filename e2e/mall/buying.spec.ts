import type { Page } from '@playwright/test'
import { aid, call, expect, holdBack, loseAnswer, newPhone, openPage, pick, signIn, test } from '../harness'

const start = { pageNo: 1, pageSize: 9 }

/** Somebody with an address, who has put goods of two shops into the cart. */
async function newBuyer(page: Page) {
  const phone = newPhone()
  await signIn(page, phone)
  const street = { areaId: '330106008', address: '龙井路1号' }
  await call(page, phone, 'receiver-address/saveReceiverAddress', {
    truename: '何佳怡',
    mobilePhone: '13800000009',
    ...street,
  })
  const [tea, home] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  const { skuCodes } = await aid(page, 'sell', {
    orgCode: tea.orgCode,
    goods: [
      ['明前龙井', '绿茶', 'goods-01', 0.1, 0.1, 20],
      ['西施壶', '茶壶', 'goods-15', 460, 460, 3],
    ],
  })
  const { skuCodes: ofHome } = await aid(page, 'sell', {
    orgCode: home.orgCode,
    goods: [['洋槐蜂蜜', '蜂蜜', 'goods-11', 99.2, 99.2, 9]],
  })
  for (const goodsSkuCode of [...skuCodes, ...ofHome])
    await call(page, phone, 'shoppingcart/saveShoppingcart', { goodsSkuCode, cartNum: 3 })
  return { phone, tea, home, skuCodes: skuCodes as [string, string] }
}

test('goods of two shops are bought together, paid at the second try, received, and one kind goes back', async ({
  page,
  top,
}) => {
  const { tea, home } = await newBuyer(page)
  await page.goto('/')
  const button = (name: string) => top.getByRole('button', { name, exact: true })
  await top.getByRole('button', { name: '3 购物车' }).tap()
  await top.getByRole('checkbox', { name: '明前龙井' }).tap()
  await top.getByRole('checkbox', { name: home.orgShortName }).tap()
  await expect(top.getByText('合计：¥297.9')).toBeVisible()
  await button('去结算(2)').tap()

  await expect(top.getByText('收货人: 何佳怡')).toBeVisible()
  await expect(top.getByText('合计：¥305.9')).toBeVisible()
  await top.getByPlaceholder(/留言/).first().fill('请放在门口')
  await button('去付款').tap()
  await expect(button('银行拒绝付款')).toBeVisible()
  await page.reload()
  await button('银行拒绝付款').tap()
  await expect(top.getByText('没有扣款')).toBeVisible()
  await button('确认').tap()
  await expect(top.getByText('共2个订单')).toBeVisible()
  await button('支付 ¥ 305.9').tap()
  await button('确认付款').tap()
  await expect(top.getByRole('heading', { name: '支付成功' })).toBeVisible()
  await button('查看订单').tap()

  const orders = top.getByRole('article')
  await expect(orders).toHaveCount(2)
  await expect(orders.getByText('待发货')).toHaveCount(2)
  const order = orders.filter({ hasText: tea.orgShortName })
  await order.getByText('明前龙井').tap()
  await expect(top.getByText('请放在门口')).toBeVisible()

  const { orgCode, shopManager } = tea
  const sold = await call(page, shopManager.phone, 'mgr/shop/shop-order/pageShopOrder', start, orgCode)
  const parcel = { sendType: 3, logisticsCompanyId: '', logisticsCompanyName: '', logisticsCode: '' } as const
  const { shopOrderCode } = sold.records[0]!
  const sent = { shopOrderCode, ...parcel, sendNote: '' }
  await call(page, shopManager.phone, 'mgr/shop/shop-order/sendShopOrderGoods', sent, orgCode)
  await expect(top.getByRole('heading', { name: '待收货' })).toBeVisible()
  await page.goBack()
  await order.getByRole('button', { name: '确认收货', exact: true }).tap()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  await expect(order.getByText('已收货')).toBeVisible()

  await order.getByText('明前龙井').tap()
  await button('申请售后').tap()
  await top.getByText('我要退货退款').tap()
  await top.getByRole('button', { name: '客服' }).tap()
  await expect(top).toHaveAttribute('data-route', '/pages/chat/chat-jia')
  await page.goBack()
  await page.goBack()
  await top.getByText('我要退款 (无需退货)').tap()
  const money = top.getByPlaceholder('请输入退款金额')
  await expect(money).toHaveValue('8.3')
  await money.fill('8.31')
  await button('提交申请').tap()
  await expect(page.getByText('退款金额最多可退:8.3请修改')).toBeVisible()
  await money.fill('0.25')
  await top.getByRole('button', { name: /^收货状态/ }).tap()
  await button('已收货').tap()
  await pick(page, top.getByRole('button', { name: '添加图片' }), 'server/seed/pictures/avatar-01.png')
  await button('提交申请').tap()
  await expect(page.getByText('提交退款申请成功,请等待商家同意')).toBeVisible()
  await expect(top.getByText('退款申请已提交，请等待商家处理')).toBeVisible()

  await button('“查看售后”').tap()
  const request = top.getByRole('article')
  await expect(request).toContainText('待商家同意')
  await expect(request).toContainText('退款金额：¥0.25')
  await request.getByText('售后单编号').tap()
  await expect(top.getByRole('button', { name: '图片1' })).toBeVisible()
  const requests = await call(
    page,
    shopManager.phone,
    'mgr/shop/after-sales-shop/pageAfterSalesShop',
    start,
    orgCode,
  )
  await call(
    page,
    shopManager.phone,
    'mgr/shop/after-sales-shop/agreeAfterSalesShop',
    requests.records[0]!,
    orgCode,
  )
  await expect(top.getByText('款项已原路退回')).toBeVisible()
  await button('查看订单').tap()
  await expect(top.getByText('退款渠道')).toBeVisible()
  await expect(top.getByText('¥0.25')).toBeVisible()

  for (let pages = 3; pages; pages--) await page.goBack()
  await expect(top.getByText('商家已处理您的退款申请')).toBeVisible()
})

test('what is short can be lowered, and what is gone deleted', async ({ page, top }) => {
  const { phone, tea, skuCodes } = await newBuyer(page)
  const other = newPhone()
  await aid(page, 'signIn', { phone: other })
  await aid(page, 'order', { phone: other, skuCode: skuCodes[1], num: 1, reached: 0 })

  await openPage(page, '/pages/mgr/personal/shoppingcart/shoppingcart')
  const pot = top.getByRole('checkbox', { name: '西施壶' })
  await expect(pot).toBeDisabled()
  await expect(top.getByText('库存不足')).toBeVisible()
  await top.getByRole('button', { name: '修改数量' }).nth(1).tap()
  const dialog = top.getByRole('dialog', { name: '修改数量' })
  const type = async (count: string) => {
    await dialog.getByRole('textbox').fill(count)
    await dialog.getByRole('button', { name: '确认修改' }).tap()
  }
  await type('0')
  await expect(page.getByText('购买数量量必须是大于0整数格式')).toBeVisible()
  await type('4')
  await expect(page.getByText('库存不足，最多可购买2件')).toBeVisible()
  await type('2')
  await expect(dialog).toBeHidden()
  await pot.tap()
  await expect(top.getByText('合计：¥920')).toBeVisible()

  // The shop sells no fewer than nine by now.
  const carts = await call(page, phone, 'shoppingcart/getShoppingcart', { buyType: 0 })
  const { goodsCode } = carts.find(({ orgCode }) => orgCode === tea.orgCode)!.items[0]!
  const own = [tea.shopManager.phone, tea.orgCode] as const
  const { goodsSkus, seen } = await call(page, own[0], 'mgr/shop/goods/getGoodsDetail', { goodsCode }, own[1])
  const sku = { ...goodsSkus[0]!, minBuyNum: 9, imgState: 0, skuImgFileName: '' }
  const ask = { goodsCode, goodsSkus: JSON.stringify([sku]), seen }
  await call(page, own[0], 'mgr/shop/goods/updateGoodsSkuApp', ask, own[1])
  const leaf = top.locator('.cart-line', { hasText: '明前龙井' })
  await leaf.getByRole('button', { name: '减少' }).tap()
  await expect(page.getByText('最低购买数为：9')).toBeVisible()
  await leaf.getByRole('button', { name: '增加' }).tap()
  await expect(leaf.getByRole('button', { name: '修改数量' })).toHaveText('9')

  await top.getByRole('button', { name: '编辑' }).tap()
  await top.getByRole('checkbox', { name: '全选' }).tap()
  await top.getByRole('button', { name: '删除' }).tap()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  await expect(top.getByText('购物车是空的!')).toBeVisible()
})

test('goods go to the address that was chosen, as it was changed on the way, and are paid as was chosen', async ({
  page,
  top,
}) => {
  const { phone } = await newBuyer(page)
  const groups = await call(page, phone, 'shoppingcart/getShoppingcart', {})
  const { shoppingCartId: shoppingcartIds } = groups[0]!.items[0]!
  await call(page, phone, 'receiver-address/saveReceiverAddress', {
    truename: '郑国强',
    mobilePhone: '13800000011',
    areaId: '330106008',
    address: '满觉陇路6号',
  })
  await openPage(page, `/pages/mgr/personal/shoppingcart/confirm-order?shoppingcartIds=${shoppingcartIds}`)
  await top.getByText('收货人: 何佳怡').tap()
  await top.getByRole('button', { name: '编辑' }).last().tap()
  await top.getByPlaceholder('收货人姓名').fill('何欣')
  await top.getByRole('button', { name: '保存并提交' }).tap()
  await top.getByText('何欣').tap()
  await expect(top.getByText('收货人: 何欣')).toBeVisible()
  await top.getByRole('radio', { name: '银行转账' }).tap()
  await top.getByRole('button', { name: '去付款' }).tap()
  await expect(top.getByText('选择支付方式')).toBeVisible()
  await expect(top.getByRole('radio', { name: '银行转账' })).toBeChecked()
  const { records } = await call(page, phone, 'shop-order/pagePersonalShopOrder', start)
  expect(records.map(({ receiver }) => receiver)).toEqual(['何欣'])
})

test('whose answers are lost, from the checkout to the payment, has one order a shop, and pays once', async ({
  page,
  top,
}) => {
  const { phone, home } = await newBuyer(page)
  const tap = (name: string) => top.getByRole('button', { name, exact: true }).tap()
  await openPage(page, '/pages/mgr/personal/shoppingcart/shoppingcart')
  await top.getByRole('checkbox', { name: '明前龙井' }).tap()
  await top.getByRole('checkbox', { name: home.orgShortName }).tap()
  await tap('去结算(2)')
  await expect(top.getByText('收货人: 何佳怡')).toBeVisible()
  await loseAnswer(page, 'saveShopOrder')
  await tap('去付款')
  await expect(page.getByText('订单提交失败!')).toBeVisible()
  await tap('去付款')
  await expect(top.getByRole('button', { name: '确认付款' })).toBeVisible()
  await page.reload()
  await loseAnswer(page, 'pay/report')
  await tap('确认付款')
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await page.reload()
  await tap('确认付款')
  await expect(top.getByRole('heading', { name: '支付成功' })).toBeVisible()
  await expect(top.getByText('共2个订单')).toBeVisible()
  await expect(top.getByText('已原路退回')).toBeHidden()
  const { records } = await call(page, phone, 'shop-order/pagePersonalShopOrder', start)
  expect(records.map(({ state }) => state)).toEqual([10, 10])
  expect(new Set(records.map(({ payOrderRecord }) => payOrderRecord?.payOrderSerialCode)).size).toBe(1)
})

test('what is left of a checkout can be ordered when the rest has gone on another phone', async ({
  page,
  top,
}) => {
  const { phone } = await newBuyer(page)
  await openPage(page, '/pages/mgr/personal/shoppingcart/shoppingcart')
  await top.getByRole('checkbox', { name: '全选' }).tap()
  await top.getByRole('button', { name: /^去结算/ }).tap()
  await expect(top.getByText('共计：3 件商品')).toBeVisible()
  const [group] = await call(page, phone, 'shoppingcart/getShoppingcart', {})
  const shoppingcartIds = group!.items.map(({ shoppingCartId }) => shoppingCartId)
  await call(page, phone, 'shoppingcart/deleteShoppingcart', { shoppingcartIds })
  await top.getByRole('button', { name: '去付款' }).tap()
  await expect(page.getByText('商品已下单或已从购物车移除')).toBeVisible()
  await expect(top.getByText('共计：3 件商品')).toBeHidden()
  await top.getByRole('button', { name: '去付款' }).tap()
  await expect(top.getByRole('button', { name: '确认付款' })).toBeVisible()
})

test('an order without an answer is the same one when it is begun again after a reload', async ({
  page,
  top,
}) => {
  const { phone, skuCodes } = await newBuyer(page)
  /** Chooses three pieces of tea, as the goods' own page does. */
  const buyNow = async () => {
    const ask = { goodsSkuCode: skuCodes[0], cartNum: 3, buyType: 1 } as const
    const { shoppingCartId } = (await call(page, phone, 'shoppingcart/saveShoppingcart', ask))!
    await openPage(
      page,
      `/pages/mgr/personal/shoppingcart/confirm-order?buyType=1&shoppingcartIds=${shoppingCartId}`,
    )
    await expect(top.getByText('收货人: 何佳怡')).toBeVisible()
    await expect(top.getByText('合计：¥8.3')).toBeVisible()
    await top.getByRole('button', { name: '去付款' }).tap()
  }
  const orders = async () => (await call(page, phone, 'shop-order/pagePersonalShopOrder', start)).records

  await loseAnswer(page, 'saveShopOrder')
  await buyNow()
  await expect(page.getByText('订单提交失败!')).toBeVisible()
  await page.reload()
  await top.getByRole('button', { name: '查看订单' }).tap()
  await expect(top.getByRole('article')).toHaveCount(1)

  await buyNow()
  await top.getByRole('button', { name: '确认付款' }).tap()
  await expect(top.getByRole('heading', { name: '支付成功' })).toBeVisible()
  expect(await orders()).toMatchObject([{ state: 10 }])
  // It has been answered: whoever buys the same now wants it twice.
  await buyNow()
  await expect(top.getByRole('button', { name: '确认付款' })).toBeVisible()
  expect(await orders()).toHaveLength(2)
})

test('goods that went into the cart without an answer, and were ordered, can be put in once more', async ({
  page,
  top,
}) => {
  const { phone, skuCodes } = await newBuyer(page)
  const tea = async () => {
    const groups = await call(page, phone, 'shoppingcart/getShoppingcart', {})
    return groups.flatMap(({ items }) => items).find(({ goodsSkuCode }) => goodsSkuCode === skuCodes[0])
  }
  const { goodsCode, shoppingCartId } = (await tea())!
  const putIn = async () => {
    await openPage(page, `/pages/open/shop/goods/goods-show?goodsCode=${goodsCode}`)
    await top.getByRole('button', { name: '加入购物车' }).tap()
    const sheet = top.getByRole('dialog', { name: '选择规格' })
    await sheet.getByRole('button', { name: '标准装' }).tap()
    await sheet.getByRole('button', { name: '加入购物车' }).tap()
  }
  await loseAnswer(page, 'saveShoppingcart')
  await putIn()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()

  await openPage(page, `/pages/mgr/personal/shoppingcart/confirm-order?shoppingcartIds=${shoppingCartId}`)
  await expect(top.getByText('收货人: 何佳怡')).toBeVisible()
  await top.getByRole('button', { name: '去付款' }).tap()
  await expect(top.getByRole('button', { name: '确认付款' })).toBeVisible()
  expect(await tea()).toBeUndefined()
  await putIn()
  await expect(page.getByText('加入购物车成功')).toBeVisible()
  expect(await tea()).toMatchObject({ cartNum: 1 })
})

test('who leaves while an order is on its way reads that it was made', async ({ page, top }) => {
  await newBuyer(page)
  await openPage(page, '/pages/mgr/personal/shoppingcart/shoppingcart')
  await top.getByRole('checkbox', { name: '全选' }).tap()
  await top.getByRole('button', { name: /^去结算/ }).tap()
  const late = await holdBack(page, 'saveShopOrder')
  await top.getByRole('button', { name: '去付款' }).tap()
  await late.answered
  await page.goBack()
  await expect(page.locator('[data-route$="confirm-order"]')).toHaveCount(0)
  late.letGo()
  await expect(page.getByText('订单已提交')).toBeVisible()
  await expect(top.getByText('购物车是空的!')).toBeVisible()
})

test('a checkout that was opened without a network is filled in once there is one', async ({
  page,
  top,
  context,
}) => {
  await newBuyer(page)
  await openPage(page, '/pages/mgr/personal/shoppingcart/shoppingcart')
  await top.getByRole('checkbox', { name: '全选' }).tap()
  const checkOut = () => top.getByRole('button', { name: /^去结算/ }).tap()
  await checkOut()
  await expect(top.getByText('收货人: 何佳怡')).toBeVisible()
  await page.goBack()
  await context.setOffline(true)
  await checkOut()
  await expect(top.getByText('加载失败，请检查网络')).toBeVisible()
  await context.setOffline(false)
  await expect(top.getByText('收货人: 何佳怡')).toBeVisible()
  await expect(top.getByText('共计：3 件商品')).toBeVisible()
  await expect(top.getByRole('radio').first()).toBeChecked()
})

test('a cart that is refused one piece more shows what others have left', async ({ page, top }) => {
  const [phone, faster] = [newPhone(), newPhone()]
  for (const one of [phone, faster]) await aid(page, 'signIn', { phone: one })
  const { orgCode } = await aid(page, 'newOrganisation')
  const { skuCodes } = await aid(page, 'sell', {
    orgCode,
    goods: [['明前龙井', '绿茶', 'goods-01', 9.9, 9.9, 5]],
  })
  const skuCode = skuCodes[0]!
  await call(page, phone, 'shoppingcart/saveShoppingcart', { goodsSkuCode: skuCode, cartNum: 3 })
  await signIn(page, phone)
  await openPage(page, '/pages/mgr/personal/shoppingcart/shoppingcart')
  await top.getByRole('checkbox', { name: '全选' }).tap()
  await aid(page, 'order', { phone: faster, skuCode, num: 3, reached: 10 })
  await top.getByRole('button', { name: '增加' }).tap()
  await expect(page.getByText('库存不足，最多可购买2件')).toBeVisible()
  await expect(top.getByText('库存不足', { exact: true })).toBeVisible()
  await expect(top.getByText('合计：¥0')).toBeVisible()
})
