import type { Page } from '@playwright/test'
import { aid, call, expect, fingers, newPhone, openPage, signIn, test, topScreen } from '../harness'

const tap = (page: Page, name: string | RegExp) => topScreen(page).getByRole('button', { name }).tap()

/** Goes from the home page to an organisation's accounts. */
async function openAccounts(page: Page, orgShortName: string) {
  await tap(page, '切换身份')
  await page.getByRole('dialog', { name: '切换身份' }).getByRole('button', { name: orgShortName }).tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await tap(page, '展开菜单')
  await tap(page, '财务')
}

test('a company finds all that it sells and buys in chats among its accounts, to the cent, and pays its debts at once', async ({
  page,
  openPhone,
}) => {
  test.slow()
  const [company, partner] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  const bank = { openBankName: '兴业银行', bankAccountName: company.orgName, bankAccountNo: '6229081234' }
  const bound = { ...bank, subbranchName: '杭州分行' }
  await call(page, company.mainManager.phone, 'mgr/org/bank/orgBindSettleBank', bound, company.orgCode)

  const customer = newPhone()
  await aid(page, 'signIn', { phone: customer })
  const sale = {
    sellerNo: company.quickManager.orgEmployeeNo,
    buyerNo: partner.purchaseManager.orgEmployeeNo,
  }
  const purchase = {
    sellerNo: partner.quickManager.orgEmployeeNo,
    buyerNo: company.purchaseManager.orgEmployeeNo,
  }
  // Each costs 12 yuan more for the way.
  await aid(page, 'quickOrder', {
    ...sale,
    name: '龙井',
    price: 1.1,
    days: 20,
    happened: ['pay', 'ship', 'receive'],
  })
  await aid(page, 'quickOrder', { ...sale, name: '普洱', price: 88.88, happened: ['pay'] })
  await aid(page, 'quickOrder', { sellerNo: sale.sellerNo, phone: customer, name: '白茶', price: 19.99 })
  await aid(page, 'quickOrder', { ...purchase, name: '茶壶', price: 5, days: 70, happened: ['pay'] })
  await aid(page, 'quickOrder', { ...purchase, name: '茶杯', price: 0.1 })
  await aid(page, 'quickOrder', { ...purchase, name: '茶盘', price: 0.2 })

  const phone = await openPhone(company.mainManager.phone)
  const top = topScreen(phone)
  await openAccounts(phone, company.orgShortName)
  const rows = (page: Page, ...texts: string[]) =>
    Promise.all(
      texts.map((text) => expect(topScreen(page).getByRole('button', { name: text })).toBeVisible()),
    )
  await rows(phone, '平台已结算：¥ 13.02', '等待平台结算 ¥ 100.88 1', '等待买家付款 ¥ 31.99 1')
  await rows(phone, '已支出：¥ 17', '待支付 ¥ 24.3 2')

  const other = await openPhone(partner.mainManager.phone)
  await openAccounts(other, partner.orgShortName)
  await rows(other, '结算银行卡 未绑定，货款暂不结算')
  await rows(other, '等待平台结算 ¥ 17 1', '等待买家付款 ¥ 24.3 2', '已支出：¥ 113.98')

  await tap(phone, /商品交易收入/)
  await tap(phone, /结算单号/)
  await expect(top.getByText('结算金额¥13.02').first()).toBeVisible()
  await tap(phone, /订单号/)
  await expect(top.getByText('龙井', { exact: true })).toBeVisible()
  await phone.goBack()
  await phone.goBack()
  await phone.goBack()
  await tap(phone, /等待买家付款/)
  await tap(phone, /待收金额：¥31.99/)
  await expect(top.getByRole('article')).toContainText('白茶')
  await phone.goBack()
  await phone.goBack()
  await tap(phone, /等待平台结算/)
  await expect(top.getByRole('article')).toHaveCount(1)
  await expect(top.getByRole('article')).toContainText('普洱')
  await phone.goBack()

  await tap(phone, /^待支付/)
  await tap(phone, /待付金额：¥24.3/)
  await top.getByRole('checkbox').first().tap()
  await expect(top.getByText('合计：¥12.2')).toBeVisible()
  await top.getByRole('checkbox', { name: '全选' }).tap()
  await expect(top.getByText('合计：¥24.3')).toBeVisible()
  await tap(phone, '合并付款')
  await tap(phone, '支付 ¥ 24.3')
  await tap(phone, '确认付款')
  await tap(phone, '返回帐目')
  await rows(phone, '已支出：¥ 41.3', '待支付 ¥ 0')
  await rows(other, '等待平台结算 ¥ 41.3 3', '等待买家付款 ¥ 0')

  await tap(phone, /商品交易支出/)
  await expect(top.getByRole('article')).toHaveCount(3)
  await tap(phone, '选择月份')
  await tap(phone, '确定')
  await expect(top.getByText(/^\d{4}-\d\d支出¥24.3/)).toBeVisible()
  await expect(top.getByRole('article')).toHaveCount(2)
})

test('a year that still rolls when it is confirmed counts as it will stop', async ({ page, top }) => {
  const { mainManager, orgCode } = await aid(page, 'newOrganisation')
  await signIn(page, mainManager.phone)
  const folder = '/pages/mgr/finance/quick-trade/quick-trade-income'
  await openPage(page, `${folder}/org-quick-trade-settle-list?orgCode=${orgCode}`)
  await top.getByRole('button', { name: '选择月份' }).tap()
  // The finger waits until the sheet stands.
  await top.getByRole('button', { name: '确定' }).tap({ trial: true })
  const touch = await fingers(page)
  const { x, y } = (await top.locator('.van-picker-column').first().boundingBox())!
  const finger = (up: number) => [{ x: x + 20, y: y + 150 - up }]
  await touch('touchStart', finger(0))
  for (const up of [20, 40, 60]) await touch('touchMove', finger(up))
  await touch('touchEnd')
  await top.getByRole('button', { name: '确定' }).tap()
  const month = top.getByRole('button', { name: /^\d{4}-\d\d$/ })
  await expect(month).toBeVisible()
  await expect(month).not.toContainText(String(new Date().getFullYear()))
})
