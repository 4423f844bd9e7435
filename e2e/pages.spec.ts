import { expect, test } from './harness'

test.beforeEach(async ({ page }) => {
  await page.addInitScript(() => {
    localStorage.token = '"t"'
    localStorage.tokenExpireTime = '9999999999'
  })
  await page.route('**/checkLoginState', (route) => route.fulfill({ json: { code: 1, msg: '', data: null } }))
})

const tap = (name: string) => ({ name, exact: true })

test('three pages deep, a dialog, a reload and back out of the app', async ({ page, top }) => {
  await page.goto('about:blank')
  await page.goto('/e2e/stacked?depth=1')
  await top.getByRole('button', tap('下一页')).click()
  await expect(top.getByRole('heading')).toHaveText('第2层')
  await expect(top.getByTestId('state')).toContainText('茶 & 咖啡 100%|')
  await top.getByText('第300行').scrollIntoViewIfNeeded()
  const scrolled = () =>
    page
      .locator('.page[data-route="/e2e/stacked"] .body')
      .nth(1)
      .evaluate((e) => e.scrollTop)
  const before = await scrolled()
  await top.getByText('第300行').evaluate((e) => e.closest('.page')!.querySelectorAll('button')[1]!.click())
  await expect(top.getByRole('heading')).toHaveText('第3层')

  await top.getByRole('button', tap('对话框')).click()
  await page.goBack()
  await expect(top.getByRole('dialog')).toHaveCount(0)
  await expect(top.getByRole('heading')).toHaveText('第3层')

  await page.goBack()
  await expect(top.getByRole('heading')).toHaveText('第2层')
  expect(await scrolled()).toBe(before)

  await page.reload()
  await expect(top.getByRole('heading')).toHaveText('第2层')
  await page.goBack()
  await expect(top.getByRole('heading')).toHaveText('第1层')
  await page.goBack()
  await expect(top).toHaveAttribute('data-route', '/pages/index/index')
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
})
