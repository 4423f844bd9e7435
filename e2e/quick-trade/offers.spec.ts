import type { Page } from '@playwright/test'
import { aid, call, expect, loseAnswer, newPhone, openPage, test, topScreen } from '../harness'

const tap = (page: Page, name: string | RegExp) => topScreen(page).getByRole('button', { name }).tap()
const workbench = '/pages/mgr/quick-trade/quick-workbench'

/** A customer of an employee, with an address. */
async function newCustomer(page: Page, orgEmployeeNo: string, nickName: string) {
  const phone = newPhone()
  await aid(page, 'signIn', { phone })
  await aid(page, 'changeAccount', { phone, nickName })
  await aid(page, 'serve', { orgEmployeeNo, phone })
  const street = { areaId: '330106008', address: '龙井路1号' }
  await call(page, phone, 'receiver-address/saveReceiverAddress', {
    truename: nickName,
    mobilePhone: '13800000009',
    ...street,
  })
  return phone
}

test('an offer that went to two customers, in a chat and by a link, is gone from the second phone once the first has ordered', async ({
  page,
  openPhone,
}) => {
  const { orgCode, quickManager } = await aid(page, 'newOrganisation')
  const skus = [{ type: 'add', skuName: '罐装', minSellNum: 5 }]
  const goods = { quickGoodsName: '桂花乌龙', quickGoodsSkuJson: JSON.stringify(skus) }
  await call(page, quickManager.phone, 'mgr/quickTrade/quickGoods/saveQuickGoods', goods, orgCode)
  const phones = [
    await newCustomer(page, quickManager.orgEmployeeNo, '何佳怡'),
    await newCustomer(page, quickManager.orgEmployeeNo, '郑国强'),
  ]

  const seller = await openPhone(quickManager.phone)
  const sold = topScreen(seller)
  await openPage(seller, `${workbench}?orgCode=${orgCode}`)
  await tap(seller, '销售开单')
  await tap(seller, '桂花乌龙')
  await tap(seller, '增加')
  await expect(sold.getByRole('button', { name: '修改数量' })).toHaveText('5')
  await tap(seller, '下一步')
  await tap(seller, '修改商品价格')
  const price = sold.getByRole('dialog', { name: '修改商品价格' })
  await price.getByPlaceholder('请输入价格').fill('012')
  await price.getByRole('button', { name: '确认修改' }).tap()
  await expect(seller.getByText('价格必须是大于0的最多两小数')).toBeVisible()
  await price.getByPlaceholder('请输入价格').fill('12.5')
  await price.getByRole('button', { name: '确认修改' }).tap()
  await expect(price).toBeHidden()
  // The offer is made, and the cart empty, but the seller has not learnt of it.
  await loseAnswer(seller, 'saveQuickPreselection')
  await tap(seller, '确定制单')
  await expect(seller.getByText(/没有收到回复/)).toBeVisible()
  await expect(sold.getByText('您还未选择任何商品')).toBeVisible()
  await tap(seller, '确定制单')
  await tap(seller, '发送给客户')
  await tap(seller, 'Vemo分享')
  await sold.getByRole('radio', { name: '何佳怡' }).tap()
  await tap(seller, '确定')
  await expect(sold.getByText('商品预购单')).toBeVisible()
  await seller.goBack()
  const link = seller.evaluate(
    () =>
      new Promise<string>((resolve) => {
        const share = async ({ url }: ShareData) => resolve(url!)
        Object.assign(navigator, { canShare: () => true, share })
      }),
  )
  await tap(seller, '发送给客户')
  await tap(seller, '微信分享')

  const first = await openPhone(phones[0]!)
  // This phone's clock is two hours ahead; the offer holds for one.
  await first.evaluate(() => {
    const { now } = Date
    Date.now = () => now() + 2 * 3600_000
  })
  await topScreen(first).locator('.conversations').getByRole('button', { name: '唐捷' }).tap()
  await tap(first, /预购编号/)
  const second = await openPhone(phones[1]!, await link)
  for (const phone of [first, second])
    await expect(topScreen(phone).getByRole('button', { name: '确定下单' })).toBeVisible()
  await tap(first, '确定下单')
  await expect(topScreen(first).getByText('付款总金额')).toBeVisible()
  await expect(topScreen(second).getByText('预购单已失效')).toBeVisible()
  await expect(sold.getByRole('heading', { name: '已下单' })).toBeVisible()

  // The order may go elsewhere than the next one would.
  await first.goto('/')
  await topScreen(first).locator('.conversations').getByRole('button', { name: '唐捷' }).tap()
  await tap(first, /预购编号/)
  await expect(topScreen(first).getByRole('button', { name: '查看订单' })).toBeVisible()
  await expect(topScreen(first).getByText(/收货/)).toHaveCount(0)
})

test('who runs quick trade names its contact and the ways to pay, and joins the plan of its branch', async ({
  page,
  openPhone,
}) => {
  const place = { professionId: '0102', cityAreaId: '330100', mergerName: '浙江省-杭州市' }
  const { orgCode, mainManager } = await aid(page, 'newOrganisation', { ...place, showQuickPlan: 1 })
  const phone = await openPhone(mainManager.phone)
  const top = topScreen(phone)
  await openPage(phone, `${workbench}?orgCode=${orgCode}`)

  await tap(phone, '交易客服')
  await expect(top.getByText('梁宏')).toBeVisible()
  await tap(phone, '更换')
  await top.getByRole('radio', { name: '叶青' }).tap()
  await tap(phone, '提交')
  await expect(top.getByRole('radio')).toHaveCount(0)
  await expect(top.getByText('叶青')).toBeVisible()
  await phone.goBack()

  await tap(phone, '交易设置')
  await tap(phone, '支付设置')
  await expect(top.getByText('未设置业务收款帐户信息')).toBeVisible()
  await top.getByRole('switch', { name: '线下支付' }).tap()
  await expect(phone.getByText('设置成功')).toBeVisible()
  await expect(top.getByText('未设置业务收款帐户信息')).toBeHidden()
  await phone.goBack()
  await phone.goBack()

  await expect(top.getByRole('button', { name: /未加入/ })).toBeVisible()
  await openPage(phone, `/pages/mgr/quick-trade/open-quick/open-step02?orgCode=${orgCode}`)
  await tap(phone, '下一步')
  await tap(phone, '确认提交')
  await expect(phone.getByText('请选择市场', { exact: true })).toBeVisible()
  await tap(phone, /店铺所属市场/)
  await top.getByRole('radio', { name: '城西茶叶市场' }).tap()
  await tap(phone, '确认选择')
  await tap(phone, '确认提交')
  await tap(phone, /已加入/)
  await expect(top.getByText('城西茶叶市场')).toBeVisible()
})
