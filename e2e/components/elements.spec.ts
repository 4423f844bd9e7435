import type { Page } from '@playwright/test'
import { expect, test, topScreen } from '../harness'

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

test('the focus goes into what opens over a page, stays there, and comes back', async ({ page, top }) => {
  await page.goto('/e2e/elements')
  for (const [opener, role, close] of [
    ['普通对话框', 'dialog', '取消'],
    ['菜单', 'menu', '加一'],
  ] as const) {
    await top.getByRole('button', { name: opener }).click()
    const isWithin = () => top.getByRole(role).evaluate((box) => box.contains(document.activeElement))
    await expect.poll(isWithin).toBe(true)
    for (let steps = 0; steps < 4; steps++) {
      await page.keyboard.press('Tab')
      expect(await page.evaluate(() => document.activeElement!.closest('.body > * > button'))).toBeNull()
    }
    await top.getByRole(role).getByText(close).click()
    await expect(top.getByRole('button', { name: opener })).toBeFocused()
  }
})

test('the answers of a dialog stay in sight above the keyboard', async ({ page, top }) => {
  await page.goto('/e2e/elements')
  await top.getByText('普通对话框').click()
  await page.evaluate(() => {
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - 340 })
    visualViewport!.dispatchEvent(new Event('resize'))
  })
  const answer = (await top.getByRole('dialog').getByRole('button', { name: '确认' }).boundingBox())!
  expect(answer.y + answer.height).toBeLessThan(812 - 340)
})

test('tabs, switches and regions can be chosen without a finger', async ({ page, top }) => {
  await page.goto('/e2e/look')
  const { keyboard } = page
  const toggle = top.getByRole('switch').first()
  await toggle.focus()
  await keyboard.press('Space')
  await expect(toggle).not.toBeChecked()
  await keyboard.press('Tab')
  await expect(page.locator(':focus')).toHaveCSS('outline-style', 'solid')

  const [first, second] = [top.getByRole('tab').nth(0), top.getByRole('tab').nth(1)]
  await first.focus()
  await keyboard.press('ArrowRight')
  await keyboard.press('Enter')
  await expect(second).toHaveAttribute('aria-selected', 'true')

  await top.getByText('所在地区').first().click()
  const sheet = top.getByRole('dialog', { name: '所在地区' })
  await sheet.getByRole('tab').last().focus()
  await keyboard.press('ArrowDown')
  await keyboard.press('Enter')
  await expect(sheet.getByRole('tab').first()).toHaveText('浙江省')
  await keyboard.press('Escape')
  await expect(sheet).toBeHidden()
  await expect(toggle).toBeVisible()
})

test('a dialog that goes with its page takes no focus from the next one', async ({ page, top }) => {
  await page.goto('/e2e/elements')
  await top.getByRole('button', { name: '去搜索' }).click()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  await expect(top.getByRole('textbox')).toBeFocused()
  await expect(page.locator('[data-route="/e2e/elements"]')).toHaveCount(0)
  await expect(top.getByRole('textbox')).toBeFocused()
})

test('what has just opened or closes takes no taps, and a slow answer is given once', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/elements')
  // The moment in which something opens or closes lasts, however slow this machine is.
  const slow = ':root { --van-duration-base: 2s !important } .shield { animation-duration: 2s !important }'
  await page.addStyleTag({ content: slow })
  const tapTwice = async (opener: string, role: 'button' | 'menuitem', name: string) => {
    await top.getByRole('button', { name: opener }).tap()
    const target = top.getByRole(role, { name, exact: true })
    const { x, y, width, height } = (await target.boundingBox())!
    const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2)
    await tap()
    await target.click({ trial: true })
    await tap()
    await page.waitForTimeout(130)
    await tap()
    await expect(target).toBeHidden()
  }
  await tapTwice('即关对话框', 'button', '确认')
  await expect(top.locator('output')).toHaveText('1')
  await tapTwice('慢关对话框', 'button', '确认')
  await expect(top.locator('output')).toHaveText('2')
  await tapTwice('菜单', 'menuitem', '加一')
  await expect(top.locator('output')).toHaveText('3')
  await top.getByText('代为确认').click()
  await expect(top.locator('output'), 'the last dialog is confirmed again').toHaveText('4')
})

test('a slow answer closes only the dialog that asked', async ({ page, top }) => {
  await page.goto('/e2e/elements')
  const dialog = top.getByRole('dialog')
  await top.getByText('慢关对话框').click()
  await dialog.getByRole('button', { name: '确认' }).click()
  await dialog.getByRole('button', { name: '取消' }).click()
  await expect(dialog).toBeHidden()
  await top.getByText('普通对话框').click()
  await page.waitForTimeout(1200)
  await expect(dialog).toBeVisible()
  await expect(top.locator('output')).toHaveText('1')
})

test('a text is copied, or said not to be', async ({ page, top, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto('/e2e/elements')
  const clipboard = await page.evaluateHandle(() => navigator.clipboard)
  const copied = () => clipboard.evaluate((clipboard) => clipboard.readText())
  await top.getByText('复制').click()
  await expect(page.getByText('复制成功')).toBeVisible()
  expect(await copied()).toBe('茶 & 咖啡')

  await clipboard.evaluate((clipboard) => clipboard.writeText(''))
  // So it is over plain HTTP.
  await page.evaluate(() => Object.defineProperty(navigator, 'clipboard', { value: undefined }))
  await top.getByText('复制').click()
  await expect.poll(copied).toBe('茶 & 咖啡')
  await page.evaluate(() => (document.execCommand = () => false))
  await top.getByText('复制').click()
  await expect(page.getByText('复制失败')).toBeVisible()
})

interface Ask {
  pageNo: number
  filter: string
  settle(ok: boolean | 'refused', first: number, count: number, pages: number): void
}
declare const window: Window & { asks: Ask[]; reload(): void; changed(id?: string): void }

/** Answers what the list has asked, and tells what that was. */
async function openList(page: Page) {
  await page.goto('/e2e/paged')
  await expect(topScreen(page).locator('.paged-list')).toBeVisible()
  const settle = (
    index: number,
    ...[ok, first = 1, count = 0, pages = 1]: Partial<Parameters<Ask['settle']>>
  ) =>
    page.evaluate(([index, ok, first, count, pages]) => window.asks[index]!.settle(ok, first, count, pages), [
      index,
      ok!,
      first,
      count,
      pages,
    ] as const)
  const asked = () => page.evaluate(() => window.asks.map((ask) => ask.filter + ask.pageNo))
  return { settle, asked }
}

test('a paged list fills the page, grows, keeps what it shows and drops late answers', async ({
  page,
  top,
}) => {
  const { settle, asked } = await openList(page)
  const list = top.locator('.paged-list')
  const { height } = (await list.boundingBox())!
  expect(height).toBe(812 - 44 - 55)

  await settle(0, false)
  await expect(top.getByText('加载失败，请检查网络')).toBeVisible()
  await top.getByText('重试').click()
  await settle(1, true, 1, 20, 2)
  const row = (name: string) => top.getByText(name, { exact: true })
  await row('a1').click()
  await list.evaluate((e) => e.scrollTo(0, e.scrollHeight))
  await expect.poll(asked).toEqual(['a1', 'a1', 'a2'])
  await settle(2, true, 20, 20, 3)
  await expect(row('a39')).toBeAttached()
  await expect(row('a20')).toHaveCount(1)

  // One record has come to the front: what was opened stays open, and with its record.
  await page.evaluate(() => void window.reload())
  await settle(3, true, 0, 20, 2)
  await expect(row('a0')).toBeVisible()
  await expect(top.locator('details[open]')).toHaveText('a1')

  await list.evaluate((e) => e.scrollTo(0, e.scrollHeight))
  await expect.poll(asked).toHaveLength(5)
  await top.getByText('换成b').click()
  await settle(5, true, 1, 1, 1)
  await settle(4, true, 20, 20, 2)
  await expect(row('b1')).toBeVisible()
  await expect(list.locator('.row')).toHaveCount(1)
  await page.waitForTimeout(800)
  expect(await asked()).toEqual(['a1', 'a1', 'a2', 'a1', 'a2', 'b1'])
})

test('a refused list drops its rows, and begins at its first page when the network is back', async ({
  page,
  top,
  context,
}) => {
  const { settle, asked } = await openList(page)
  await settle(0, true, 1, 20, 2)
  await expect(top.getByText('a20', { exact: true })).toBeAttached()
  await expect
    .poll(async () => {
      await top.locator('.paged-list').evaluate((e) => e.scrollTo(0, e.scrollHeight))
      return asked()
    })
    .toEqual(['a1', 'a2'])
  await settle(1, 'refused')
  await expect(top.getByText('没有权限')).toBeVisible()
  await expect(top.locator('.row')).toHaveCount(0)
  await context.setOffline(true)
  await context.setOffline(false)
  await expect.poll(asked).toEqual(['a1', 'a2', 'a1'])
})

for (const holder of ['the browser', 'the list'])
  test(`who has scrolled a paged list stays there while its records change, held by ${holder}`, async ({
    page,
    top,
  }) => {
    if (holder === 'the list') await page.addInitScript(() => (CSS.supports = () => false))
    const { settle, asked } = await openList(page)
    const list = top.locator('.paged-list')
    if (holder === 'the list') await list.evaluate((e) => (e.style.overflowAnchor = 'none'))
    const row = (name: string) => top.getByText(name, { exact: true })
    await settle(0, true, 1, 20, 3)
    await expect(row('a20')).toBeAttached()
    await expect
      .poll(async () => {
        await list.evaluate((e) => e.scrollTo(0, e.scrollHeight))
        return asked()
      })
      .toEqual(['a1', 'a2'])
    await settle(1, true, 21, 20, 3)
    // So far from the end that no further page is asked for.
    await row('a24').evaluate((e) => e.scrollIntoView({ block: 'end' }))

    // Two change at once, on two pages: both are read anew.
    await page.evaluate(() => ['a3', 'a24'].forEach((name) => window.changed(name)))
    await settle(3, true, 21, 20, 3)
    await settle(2, true, 1, 20, 3)
    await expect(row('a24')).toHaveAttribute('title', '3')
    await expect(row('a3')).toHaveAttribute('title', '2')

    // One comes to the front, and others that are not shown change with it; afterwards nobody has heard anything for a while.
    await page.evaluate(() => [1, 2, 3, 4, 5].forEach((n) => window.changed(`new${n}`)))
    for (const index of [4, 5]) {
      await expect.poll(asked).toHaveLength(index + 1)
      await settle(index, true, index === 4 ? 0 : 20, 20, 3)
    }
    for (const index of [6, 7]) {
      await expect.poll(asked).toHaveLength(index + 1)
      await settle(index, true, index === 6 ? 0 : 20, 20, 3)
    }
    await expect(row('a0')).toBeAttached()
    await expect(row('a24')).toBeInViewport()
    await page.evaluate(() => void window.changed())
    await expect.poll(asked).toHaveLength(9)
    await settle(8, true, 2, 20, 3)
    await expect.poll(asked).toHaveLength(10)
    await settle(9, true, 22, 20, 3)
    await expect(row('a1')).toHaveCount(0)
    await expect(row('a24')).toBeInViewport()
    await expect(list.locator('.row')).toHaveCount(40)

    // In a list by price, one that changes may move to another page.
    await page.evaluate(() => void window.changed('a24'))
    for (const [index, first] of [25, 45, 5, 25].entries()) {
      await expect.poll(asked).toHaveLength(11 + index)
      await settle(10 + index, true, first, 20, 4)
    }
    await expect(row('a5')).toHaveAttribute('title', '12')
    await expect(row('a24')).toHaveCount(1)

    // What is found for something else begins at its top.
    await top.getByText('换成b').click()
    await settle(14, true, 1, 20, 3)
    await expect(row('b1')).toBeInViewport()
  })
