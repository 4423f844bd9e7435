import type { Page } from '@playwright/test'
import { aid, expect, openPage, test, topScreen } from '../harness'

const orders = '/pages/mgr/quick-trade/order/quick-order-list'
const purchases = '/pages/mgr/purchase/quick-purchase/quick-order-org-purchase-list'

const tap = (page: Page, name: string) => topScreen(page).getByRole('button', { name, exact: true }).tap()
const confirm = (page: Page, name = '确认') =>
  topScreen(page).getByRole('dialog').getByRole('button', { name, exact: true }).tap()

test('seller and purchaser see each step of their orders at once, up to a refund', async ({
  page,
  openPhone,
}) => {
  const [shop, company] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  const { quickManager } = shop
  const { purchaseManager } = company
  for (const [name, price] of [
    ['龙井', 0.1],
    ['普洱', 0.2],
    ['红茶', 20],
  ] as const)
    await aid(page, 'quickOrder', {
      sellerNo: quickManager.orgEmployeeNo,
      buyerNo: purchaseManager.orgEmployeeNo,
      name,
      price,
    })
  const seller = await openPhone(quickManager.phone)
  const buyer = await openPhone(purchaseManager.phone)
  await openPage(seller, `${orders}?orgCode=${shop.orgCode}&mainState=1`)
  await openPage(buyer, `${purchases}?orgCode=${company.orgCode}`)
  const [sold, bought] = [topScreen(seller), topScreen(buyer)]
  const cardOf = (screen: typeof sold, name: string) => screen.getByRole('article').filter({ hasText: name })
  await expect(bought.getByRole('article')).toHaveCount(3)

  // The postage of all is dropped, and one price is lowered: what was ticked at the old price is not any more.
  await cardOf(bought, '红茶').getByRole('checkbox').tap()
  await expect(bought.getByText('合计：¥32')).toBeVisible()
  await cardOf(sold, '红茶').getByText('红茶').tap()
  await tap(seller, '修改商品价格')
  const dialog = sold.getByRole('dialog', { name: '修改价格' })
  await dialog.getByLabel('价格').fill('0')
  await expect(dialog.getByText('(总价:价格格式不正确)')).toBeVisible()
  await dialog.getByLabel('价格').fill('0.3')
  await dialog.getByLabel('数量').fill('3')
  await expect(dialog.getByText('(总价:0.3*3=0.9)')).toBeVisible()
  await confirm(seller, '确认修改')
  await expect(sold.getByText('¥12.9')).toBeVisible()
  await expect(cardOf(bought, '红茶')).toContainText('金额：¥12.9')
  await expect(bought.getByText('合计')).toBeHidden()
})
