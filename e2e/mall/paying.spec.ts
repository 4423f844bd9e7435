import type { Page } from '@playwright/test'
import { aid, call, expect, loseAnswer, newPhone, openPage, signIn, test, topScreen } from '../harness'

/** Somebody who is about to pay an order of 460 yuan. */
async function newPayer(page: Page) {
  const phone = newPhone()
  await signIn(page, phone)
  const { orgCode } = await aid(page, 'newOrganisation')
  const { skuCodes } = await aid(page, 'sell', {
    orgCode,
    goods: [['西施壶', '茶壶', 'goods-15', 460, 460, 3]],
  })
  const { shopOrderCode } = await aid(page, 'order', { phone, skuCode: skuCodes[0]!, num: 1, reached: 0 })
  await openPage(page, `/pages/mgr/personal/shoporder/shop-order-pay?shopOrderCodes=${shopOrderCode}`)
  return { phone, shopOrderCode }
}

test('who was refused pays in another app, and is asked whether they have', async ({ page, top }) => {
  await newPayer(page)
  const tap = (name: string) => top.getByRole('button', { name, exact: true }).tap()
  await tap('支付 ¥ 460')
  await tap('银行拒绝付款')
  await expect(top.getByText('没有扣款')).toBeVisible()
  await tap('确认')
  await expect(page.getByText('取消支付')).toBeVisible()

  await top.getByRole('radio', { name: '支付宝App支付' }).tap()
  await tap('支付 ¥ 460')
  await expect(top.getByRole('heading', { name: '付款', exact: true })).toBeVisible()
  await expect(top.getByText('支付宝App支付')).toBeVisible()
  await page.goBack()
  await expect(top.getByRole('dialog', { name: '是否支付完成?' })).toBeVisible()
  await tap('未支付')
  await tap('支付 ¥ 460')
  await expect(top.getByRole('button', { name: '确认付款' })).toBeVisible()
  // The other app may take so long that the phone has closed this one.
  await page.reload()
  await tap('确认付款')
  await expect(top.getByRole('heading', { name: '支付成功' })).toBeVisible()
})

test('ways to pay that did not come are there after the next tap', async ({ page, top }) => {
  await loseAnswer(page, 'pay-channel/getShopOrderPayChannel')
  await newPayer(page)
  await top.getByRole('button', { name: '支付 ¥ 460' }).tap()
  await expect(page.getByText('请选择支付方式')).toBeVisible()
  await expect(top.getByRole('radio').first()).toBeChecked()
  await top.getByRole('button', { name: '支付 ¥ 460' }).tap()
  await expect(top.getByRole('button', { name: '确认付款' })).toBeVisible()
})

test('whose money comes late reads that it is on its way, and why a second payment goes back', async ({
  page,
  top,
}) => {
  const { phone, shopOrderCode } = await newPayer(page)
  const tap = (name: string) => top.getByRole('button', { name, exact: true }).tap()
  await tap('支付 ¥ 460')
  await tap('付款，但款项晚到')
  await expect(top.getByText('支付结果查询中')).toBeVisible()
  await aid(page, 'moneyComes', { phone, seconds: 3600 })
  await expect(top.getByRole('heading', { name: '款项在途中' })).toBeVisible({ timeout: 30_000 })
  await tap('查看订单')
  await tap('去付款')
  await expect(top.getByText('已有一笔付款在途中')).toBeVisible()
  await tap('支付 ¥ 460')
  await expect(top.getByRole('button', { name: '确认付款' })).toBeVisible()
  // The first money is there before the second is paid.
  await aid(page, 'moneyComes', { phone, seconds: 0 })
  const order = () => call(page, phone, 'shop-order/getPersonalShopOrder', { shopOrderCode })
  await expect.poll(async () => (await order()).state).toBe(10)
  await tap('确认付款')
  await expect(top.getByRole('heading', { name: '付款已退回' })).toBeVisible()
  await expect(top.getByText(`订单${shopOrderCode}已支付，¥460已原路退回`)).toBeVisible()
})

test('who pays an order that was cancelled meanwhile reads where the money is', async ({ page, top }) => {
  const { phone, shopOrderCode } = await newPayer(page)
  await top.getByRole('button', { name: '支付 ¥ 460' }).tap()
  await expect(top.getByRole('button', { name: '确认付款' })).toBeVisible()
  await call(page, phone, 'shop-order/cancleShopOrder', { shopOrderCode })
  await top.getByRole('button', { name: '确认付款' }).tap()
  await expect(top.getByRole('heading', { name: '付款已退回' })).toBeVisible()
  await expect(top.getByText('已取消，¥460已原路退回')).toBeVisible()
})

test('a transfer names the account, and its money is waited for', async ({ page, top }) => {
  await newPayer(page)
  await top.getByRole('radio', { name: '银行转账' }).tap()
  await top.getByRole('button', { name: '支付 ¥ 460' }).tap()
  const account = top.getByRole('dialog', { name: '线下转帐收款帐号' })
  await expect(
    account.getByText(/收款银行:.+\n支行:.+\n帐户名:.+\n银行帐号:\d+\n备注付款码:\d+/),
  ).toBeVisible()
  await account.getByRole('button', { name: '支付完成' }).tap()
  await expect(top.getByText('支付结果查询中')).toBeVisible()
  await expect(top.getByRole('heading', { name: '支付成功' })).toBeVisible({ timeout: 30_000 })
})

test('what is paid, or where it goes, changes on the other phone of the person too', async ({
  page,
  top,
  openPhone,
}) => {
  const { phone } = await newPayer(page)
  const other = await openPhone(phone)
  const otherTop = topScreen(other)
  await openPage(other, '/pages/mgr/personal/shoppingcart/confirm-order')
  await expect(otherTop.getByText('收货人: 何佳怡')).toBeVisible()
  const [address] = await call(page, phone, 'receiver-address/listReceiverAddress', {})
  const { receiverAddressId } = address!
  const corrected = { ...address!, truename: '何欣' }
  await call(page, phone, 'receiver-address/updateReceiverAddress', corrected)
  await expect(otherTop.getByText('收货人: 何欣')).toBeVisible()
  await call(page, phone, 'receiver-address/deleteReceiverAddress', { receiverAddressId })
  await expect(otherTop.getByText('点击选择/添加收货地址')).toBeVisible()

  await openPage(other, await page.evaluate(() => location.pathname + location.search))
  await expect(otherTop.getByRole('button', { name: '支付 ¥ 460' })).toBeVisible()
  await top.getByRole('button', { name: '支付 ¥ 460' }).tap()
  await top.getByRole('button', { name: '付款，但款项晚到' }).tap()
  await expect(otherTop.getByText('已有一笔付款在途中')).toBeVisible()
  await aid(page, 'moneyComes', { phone, seconds: 3600 })
  await expect(top.getByRole('heading', { name: '款项在途中' })).toBeVisible({ timeout: 30_000 })
  await aid(page, 'moneyComes', { phone, seconds: 0 })
  await expect(top.getByRole('heading', { name: '支付成功' })).toBeVisible()
  await expect(otherTop.getByText('订单已支付或已取消')).toBeVisible()
  await expect(otherTop.getByRole('button', { name: '支付 ¥ 460' })).toHaveCount(0)
})

test('the address of the payment page alone names no payment, and leads back home', async ({ page, top }) => {
  await signIn(page)
  await page.goto('/pages/components/payment')
  await expect(top.getByText('支付信息不存在')).toBeVisible()
  await page.goBack()
  await expect(top).toHaveAttribute('data-route', '/pages/index/index')
})
