import type * as Stack from '../../src/platform/pages/stack'
import { expect, test, topScreen } from '../harness'

declare const window: Window & { stack: typeof Stack }

test.beforeEach(async ({ context }) => {
  await context.addInitScript(() => {
    localStorage.token = '"t"'
    localStorage.tokenExpireTime = '9999999999'
  })
  await context.route('**/checkLoginState', (route) =>
    route.fulfill({ json: { code: 1, msg: '', data: null } }),
  )
})

const tap = (name: string) => ({ name, exact: true })

test('three pages deep, a dialog, a reload and back out of the app', async ({ page, top }) => {
  await page.goto('about:blank')
  await page.goto('/e2e/stacked')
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

test('Back leads home from a link, also where the browser passes pages that nobody has touched', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/stacked')
  await expect(top.getByRole('heading')).toHaveText('第1层')
  await page.evaluate(() => history.go(-2))
  await expect(top).toHaveAttribute('data-route', '/pages/index/index')
})

test('Back on the root closes what is open, then leaves, and Forward leads in again', async ({
  page,
  top,
}) => {
  await page.goto('about:blank')
  await page.goto('/e2e/stacked')
  await top.getByRole('button', tap('重开')).click()
  await expect(top.getByRole('heading')).toHaveText('第9层')
  await page.goForward()
  await expect(page, 'closed pages are gone for good').toHaveURL(/depth=9/)
  await top.getByRole('button', tap('抽屉')).click()
  await expect(top.getByText('抽屉内容')).toBeVisible()
  await page.goBack()
  await expect(top.getByText('抽屉内容')).toBeHidden()
  await expect(top.getByRole('heading')).toHaveText('第9层')
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
  await page.goForward()
  await expect(top.getByRole('heading')).toHaveText('第9层')
})

test('a picked value reaches the page below, also one that was reloaded', async ({ page, top }) => {
  await page.goto('/e2e/stacked')
  for (const reload of [false, true]) {
    await top.getByRole('button', tap('下一页')).click()
    await expect(top.getByRole('heading')).toHaveText('第2层')
    if (reload) await page.reload()
    await top.getByRole('button', tap('选择')).click()
    await expect(top.getByTestId('state')).toContainText('picked 苹果')
  }
})

test('a secret field and a record reach the page, stay over a reload and out of the address', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/stacked')
  await top.getByRole('button', tap('秘密')).click()
  await expect(top.getByTestId('state')).toContainText(/4711\|\{\s*"id": "A1"\s*\}/)
  await page.reload()
  await expect(top.getByTestId('state')).toContainText('4711')
  expect(page.url()).not.toContain('4711')
})

test('replace, back by two, tabs, refresh of every open page and unknown routes', async ({ page, top }) => {
  await page.goto('/e2e/stacked')
  await top.getByRole('button', tap('下一页')).click()
  await top.getByRole('button', tap('下一页')).click()
  await top.getByRole('button', tap('刷新')).click()
  await expect(page.getByTestId('state').filter({ hasText: 'reloads 1' })).toHaveCount(3)
  await top.getByRole('button', tap('替换')).click()
  await expect(top.getByRole('heading')).toHaveText('第NaN层')
  await top.getByRole('button', tap('退两页')).click()
  await expect(top.getByRole('heading')).toHaveText('第1层')
  await expect(top.getByTestId('state')).toContainText('shows 2')
  await top.getByRole('button', tap('无此页')).click()
  await expect(top.getByRole('heading')).toHaveText('第1层')
  await top.getByRole('button', tap('首页')).click()
  await expect(top).toHaveAttribute('data-route', '/pages/index/index')
  await expect(page).toHaveURL('/pages/index/index')
  await expect(page.getByTestId('state')).toHaveCount(0)
})

test('a page that does not come changes nothing, and Back calls it off', async ({ page, top }) => {
  await page.goto('/e2e/stacked')
  await top.getByRole('button', tap('下一页')).click()
  await page.route(/assets.shopping_workbench/, (route) => route.abort())
  await page.evaluate(() => window.stack.switchTab('/pages/mgr/personal/shopping_workbench'))
  await expect(page.getByText('页面打开失败，请检查网络')).toBeVisible()

  await page.route(/assets.elements/, () => {})
  await page.evaluate(() => void window.stack.navigateTo('/e2e/elements'))
  await expect(page.locator('.opening')).toBeVisible()
  await page.goBack()
  await expect(page.locator('.opening')).toBeHidden()
  await expect(top.getByRole('heading')).toHaveText('第2层')
  await page.goBack()
  await expect(top.getByRole('heading')).toHaveText('第1层')
})

test('Back during a start leads to the page below the one that is still being fetched', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/stacked')
  await top.getByRole('button', tap('下一页')).click()
  await expect(top.getByRole('heading')).toHaveText('第2层')
  await page.evaluate(() => window.stack.navigateTo('/e2e/elements'))
  const asked = page.waitForRequest(/assets.elements/)
  await page.route(/assets.elements/, () => {})
  await page.reload()
  await asked
  await page.goBack()
  await expect(top.getByRole('heading')).toHaveText('第2层')
})

test('a reload during a start still leads to the page that was asked for', async ({ page, top }) => {
  await page.route(/assets.stacked/, () => {})
  const asked = page.waitForRequest(/assets.stacked/)
  await page.goto('/e2e/stacked')
  await asked
  await page.unrouteAll()
  await page.reload()
  await expect(top.getByRole('heading')).toHaveText('第1层')
})

test('the second of two quick taps does not reach the page that the first one brought', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/stacked')
  const next = top.getByRole('button', tap('下一页'))
  const { x, y } = (await next.boundingBox())!
  // The moment in which a new page takes no taps lasts, however slow this machine is.
  await page.addStyleTag({ content: '.page:nth-of-type(3) { animation-delay: 60s !important }' })
  await next.tap()
  await expect(top.getByRole('heading')).toHaveText('第2层')
  await page.touchscreen.tap(x + 20, y + 20)
  await page.waitForTimeout(500)
  await expect(top.getByRole('heading')).toHaveText('第2层')
})

test('a page that keeps itself stays, however quickly Back is pressed, and may open others', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/stacked')
  await top.getByRole('button', tap('下一页')).click()
  await expect(top.getByRole('heading')).toHaveText('第2层')
  await page.evaluate(() => {
    window.stack.topPage()!.backAsks.push(() => true)
    history.back()
    setTimeout(() => history.back())
  })
  await expect.poll(() => page.evaluate(() => history.state.position)).toBe(4)
  await top.getByRole('button', tap('下一页')).click()
  await expect(top.getByRole('heading')).toHaveText('第3层')
  await page.goBack()
  await expect(top.getByRole('heading')).toHaveText('第2层')
})

test('more pages than the browser remembers still close', async ({ page, top }) => {
  await page.goto('/e2e/stacked')
  await expect(top.getByRole('heading')).toHaveText('第1层')
  await page.evaluate(async () => {
    for (let n = 0; n < 52; n++) await window.stack.navigateTo(`/e2e/elements?n=${n}`)
    await window.stack.navigateBack(52)
  })
  await expect(top.getByRole('heading')).toHaveText('第1层')
  await page.evaluate(() => window.stack.switchTab('/pages/index/index'))
  await expect(top).toHaveAttribute('data-route', '/pages/index/index')
})

test('Back on the root with nothing to leave to keeps the root below what is opened next', async ({
  page,
  context,
}) => {
  await page.goto('/favicon.svg')
  const opened = context.waitForEvent('page')
  await page.evaluate(() => void window.open('/e2e/stacked', '_blank', 'noopener'))
  const app = await opened
  const top = topScreen(app)
  await top.getByRole('button', tap('重开')).click()
  await expect(top.getByRole('heading')).toHaveText('第9层')
  await app.goBack()
  await top.getByRole('button', tap('下一页')).click()
  await expect(top.getByRole('heading')).toHaveText('第10层')
  await app.goBack()
  await expect(top.getByRole('heading')).toHaveText('第9层')
})

test('a start without network can be tried again', async ({ page, top }) => {
  await page.route(/assets.home/, (route) => route.abort())
  await page.goto('/')
  await expect(page.getByText('页面打开失败，请检查网络').first()).toBeVisible()
  await page.unroute(/assets.home/)
  await page.getByRole('button', { name: '重试' }).click()
  await expect(top).toHaveAttribute('data-route', '/pages/index/index')
})

test('without tokens every address leads to the login page, but for the open ones', async ({ browser }) => {
  const page = await browser.newPage()
  for (const [address, route] of [
    ['/', '/pages/login/login'],
    ['/pages/chat/chat-jia?myUserId=1', '/pages/login/login'],
    ['/pages/open/explorer_page?url=https://pages.test', '/pages/open/explorer_page_navi'],
    [
      '/pages/mgr/personal/about/service-agreement/privacy',
      '/pages/mgr/personal/about/service-agreement/privacy',
    ],
  ] as const) {
    await page.goto(address)
    await expect(topScreen(page)).toHaveAttribute('data-route', route)
  }
})

test('an answer that comes late moves nobody who has left the page that asked', async ({ page, top }) => {
  const held: (() => void)[] = []
  await page.route('**/checkUnBundlingPhoneSms', async (route) => {
    await new Promise<void>((resolve) => held.push(resolve))
    await route.fulfill({ json: { code: 1, msg: '', data: null } })
  })
  const folder = '/pages/mgr/personal/setting/accounts-and-security'
  const ask = async () => {
    await page.evaluate((url) => window.stack.navigateTo(url), `${folder}/revise-phone/revise-phone-one`)
    await top.getByPlaceholder('请输入短信验证码').fill('123456')
    await top.getByRole('button', { name: '下一步' }).click()
  }
  const late = async () => {
    await expect.poll(() => held.length).toBe(1)
    const reply = page.waitForResponse('**/checkUnBundlingPhoneSms')
    held.pop()!()
    await reply
    await page.waitForTimeout(500)
  }
  await page.goto('/e2e/stacked')
  await top.getByRole('button', tap('下一页')).click()

  await ask()
  await page.goBack()
  await late()
  await expect(top.getByRole('heading')).toHaveText('第2层')

  await ask()
  await page.evaluate(() => window.stack.navigateTo('/e2e/stacked?depth=7'))
  await late()
  await expect(top.getByRole('heading')).toHaveText('第7层')
  await page.goBack()
  await expect(top, 'where the person comes back, it goes on').toHaveAttribute(
    'data-route',
    /revise-phone-two/,
  )
  await page.goBack()
  await expect(top.getByRole('heading')).toHaveText('第2层')
})
