import { expect, test } from '../harness'

test.beforeEach(async ({ page }) => {
  await page.addInitScript(() => {
    localStorage.token = '"t"'
    localStorage.tokenExpireTime = '9999999999'
  })
  await page.route('**/checkLoginState', (route) => route.fulfill({ json: { code: 1, msg: '', data: null } }))
})

test('toasts end by themselves, a dialog closes or leaves it to its page', async ({ page, top }) => {
  await page.goto('/e2e/elements')
  await top.getByText('页面提示').click()
  await expect(top.getByText('删除失败')).toBeVisible()
  await expect(top.getByText('删除失败')).toBeHidden({ timeout: 4000 })

  const dialog = top.getByRole('dialog')
  for (const button of ['确认', '取消']) {
    await top.getByText('普通对话框').click()
    await dialog.getByRole('button', { name: button }).click()
    await expect(dialog).toBeHidden()
  }
  await top.getByText('自理对话框').click()
  await dialog.getByRole('button', { name: '确认' }).click()
  await expect(top.locator('output')).toHaveText('1')
  await expect(dialog).toBeVisible()
  await dialog.getByRole('button', { name: '取消' }).click()

  await top.getByText('富文本').click()
  await expect(dialog.locator('b')).toHaveText('粗')
  expect(await dialog.innerHTML()).not.toMatch(/onerror|script/)
  await dialog.getByRole('button', { name: '确认' }).click()
  await top.getByText('加载').click()
  await expect(top.getByText('加载中...')).toBeVisible()
})

test('a text is copied, or said not to be', async ({ page, top, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto('/e2e/elements')
  await top.getByText('复制').click()
  await expect(page.getByText('复制成功')).toBeVisible()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('茶 & 咖啡')
  await page.evaluate(() => Object.defineProperty(navigator, 'clipboard', { value: undefined }))
  await top.getByText('复制').click()
  await expect(page.getByText('复制失败')).toBeVisible()
})

interface Ask {
  pageNo: number
  filter: string
  settle(ok: boolean, count: number, pages: number): void
}

test('a paged list fills the page, grows, keeps what it shows and drops late answers', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/paged')
  const settle = (index: number, ok: boolean, count = 0, pages = 1) =>
    page.evaluate(
      ([index, ok, count, pages]) =>
        (window as unknown as { asks: Ask[] }).asks[index as number]!.settle(!!ok, +count!, +pages!),
      [index, ok, count, pages],
    )
  const asked = () =>
    page.evaluate(() => (window as unknown as { asks: Ask[] }).asks.map((a) => a.filter + a.pageNo))
  const list = top.locator('.paged-list')
  const { height } = (await list.boundingBox())!
  expect(height).toBe(812 - 44 - 55)

  await settle(0, false)
  await expect(top.getByText('加载失败，请检查网络')).toBeVisible()
  await top.getByText('重试').click()
  await settle(1, true, 20, 2)
  await expect(top.getByText('a1-0', { exact: true })).toBeVisible()
  await list.evaluate((e) => e.scrollTo(0, e.scrollHeight))
  await expect.poll(asked).toEqual(['a1', 'a1', 'a2'])

  await top.getByText('换成b').click()
  await settle(3, true, 1, 1)
  await settle(2, true, 20, 2)
  await expect(top.getByText('b1-0', { exact: true })).toBeVisible()
  await expect(list.locator('.row')).toHaveCount(1)
  await page.waitForTimeout(800)
  expect(await asked()).toEqual(['a1', 'a1', 'a2', 'b1'])
})
