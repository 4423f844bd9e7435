import type { Page } from '@playwright/test'
import { aid, call, expect, loseAnswer, newPhone, openPage, signIn, test } from '../harness'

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

test('goods of two shops are bought together, and paid at the second try', async ({ page, top }) => {
  const { tea, home } = await newBuyer(page)
  await page.goto('/')
  const button = (name: string) => top.getByRole('button', { name })
  await button('3 购物车').tap()
  await top.getByRole('checkbox', { name: '明前龙井' }).tap()
  await top.getByRole('checkbox', { name: home.orgShortName }).tap()
  await expect(top.getByText('合计：¥297.9')).toBeVisible()
  await button('去结算(2)').tap()

  await expect(top.getByText('收货人: 何佳怡')).toBeVisible()
  await expect(top.getByText('合计：¥305.9')).toBeVisible()
  await top.getByPlaceholder(/留言/).first().fill('请放在门口')
  await button('去付款').tap()
  await expect(top.getByRole('heading', { name: '付款', exact: true })).toBeVisible()
  await page.goBack()
  await expect(top.getByText('共2个订单')).toBeVisible()
  await button('支付 ¥ 305.9').tap()
  await button('确认付款').tap()
  await expect(top.getByRole('heading', { name: '支付成功' })).toBeVisible()
  await button('查看订单').tap()

  const orders = top.getByRole('article')
  await expect(orders).toHaveCount(2)
  await expect(orders.getByText('待发货')).toHaveCount(2)
  await orders.filter({ hasText: tea.orgShortName }).getByText('明前龙井').tap()
  await expect(top.getByText('请放在门口')).toBeVisible()
  await page.goBack()
  await page.goBack()
  await expect(button('1 购物车')).toBeVisible()
})

test('what is short can be lowered, and what is gone deleted', async ({ page, top }) => {
  const { skuCodes } = await newBuyer(page)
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
    await dialog.getByRole('button', { name: '确 定' }).tap()
  }
  await type('0')
  await expect(page.getByText('购买数量必须是大于0整数格式')).toBeVisible()
  await type('4')
  await expect(page.getByText('库存不足，最多可购买2件')).toBeVisible()
  await type('2')
  await expect(dialog).toBeHidden()
  await pot.tap()
  await expect(top.getByText('合计：¥920')).toBeVisible()

  await top.getByRole('button', { name: '编辑' }).tap()
  await top.getByRole('checkbox', { name: '全选' }).tap()
  await top.getByRole('button', { name: '删除' }).tap()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  await expect(top.getByText('购物车是空的!')).toBeVisible()
})

test('goods go to the address that was chosen, as it was changed on the way', async ({ page, top }) => {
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
  await top.getByRole('button', { name: '去付款' }).tap()
  await top.getByRole('button', { name: '取消付款' }).tap()
  const { records } = await call(page, phone, 'shop-order/pagePersonalShopOrder', { pageNo: 1, pageSize: 9 })
  expect(records.map(({ receiver }) => receiver)).toEqual(['何欣'])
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
  const orders = async () =>
    (await call(page, phone, 'shop-order/pagePersonalShopOrder', { pageNo: 1, pageSize: 9 })).records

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
