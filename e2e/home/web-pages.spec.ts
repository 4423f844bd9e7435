import { aid, expect, openPage, signIn, tapInWeb, test, topScreen } from '../harness'

/** Web pages of another site; each links to the next and posts what its buttons say. */
test.beforeEach(({ context }) =>
  context.route('https://pages.test/**', (route) => {
    const number = Number(new URL(route.request().url()).pathname.slice(1))
    const post = (label: string, messages: unknown) =>
      `<button onclick='parent.postMessage(${JSON.stringify(messages)}, "*")'>${label}</button>`
    return route.fulfill({
      contentType: 'text/html; charset=utf-8',
      body: `<h1>Page ${number}</h1><a href="/${number + 1}">Next</a>
        ${post('Greet', [
          { action: 'toast', content: '你好' },
          { action: 'toast', content: '不该看到' },
        ])}
        ${post('Open', [{ action: 'explorerTo', content: { url: 'https://pages.test/7', showNavigationBar: true } }])}
        ${post('Bare', [{ action: 'explorerTo', content: 'https://pages.test/7' }])}
        ${post('Run', [{ action: 'eval', content: 'alert(1)' }])}
        ${post('Home', [{ action: 'eval', content: 'navigateBack' }])}`,
    })
  }),
)

test('a web page walks on by itself, speaks to the app, and closes in one step', async ({ page, top }) => {
  await openPage(page, '/pages/open/explorer_page?url=https%3A%2F%2Fpages.test%2F1')
  const web = () => topScreen(page).frameLocator('iframe')
  await tapInWeb(page, 'Next')
  await expect(web().getByText('Page 2')).toBeVisible()
  await tapInWeb(page, 'Next')
  await expect(web().getByText('Page 3')).toBeVisible()

  await tapInWeb(page, 'Greet')
  await expect(page.getByText('你好')).toBeVisible()
  await tapInWeb(page, 'Run')
  await tapInWeb(page, 'Open')
  await expect(top).toHaveAttribute('data-route', '/pages/open/explorer_page_navi')
  await expect(top.getByText('加载中...')).toBeVisible()
  const covered = page.frames().find((frame) => frame.url().endsWith('/3'))!
  await covered.evaluate(() => parent.postMessage({ action: 'eval', content: 'navigateBack' }, '*'))
  await tapInWeb(page, 'Next')
  await expect(web().getByText('Page 8')).toBeVisible()
  await top.getByRole('button', { name: '关闭' }).click()
  await expect(top).toHaveAttribute('data-route', '/pages/open/explorer_page')
  await expect(web().getByText('Page 3')).toBeVisible()

  await page.evaluate(() => history.back())
  await expect(web().getByText('Page 2')).toBeVisible()
  await tapInWeb(page, 'Home')
  await expect(top).toHaveAttribute('data-route', '/pages/login/login')
})

test('a link from outside leads to no page that trusts its parameters', async ({ page, top }) => {
  await signIn(page)
  const asked: string[] = []
  page.on('request', (request) => asked.push(request.url()))
  const { qrCodeToken } = await aid(page, 'askShopWebLogin')
  for (const address of [
    `/pages/mgr/personal/auth_shopweb_login?qrCodeToken=${qrCodeToken}`,
    '/pages/login/reg?authType=wx&accessToken=1&openId=1',
    '/pages/open/public_tip?title=系统通知&content=请致电',
  ]) {
    await page.goto(address)
    await expect(top).toHaveAttribute('data-route', '/pages/index/index')
  }
  expect(asked.filter((url) => url.includes('scanShopwebQrcode'))).toEqual([])
  await page.goto('/pages/mgr/personal/about/about')
  await expect(top).toHaveAttribute('data-route', '/pages/mgr/personal/about/about')
})

test('a web page that a link has opened has a bar and says from where it comes, as does what it opens', async ({
  page,
  top,
}) => {
  await page.goto('/pages/open/explorer_page?url=https://pages.test/1')
  await expect(top.getByText('外部网页，来自 pages.test', { exact: true })).toBeVisible()
  await expect(top.getByRole('button', { name: '关闭' })).toBeVisible()
  await tapInWeb(page, 'Open')
  await expect(top.frameLocator('iframe').getByText('Page 7')).toBeVisible()
  await expect(top.getByText('外部网页，来自 pages.test')).toBeVisible()
  await page.reload()
  await expect(top.getByText('外部网页，来自 pages.test')).toBeVisible()
  await page.goBack()
  await expect(top.frameLocator('iframe').getByText('Page 1')).toBeVisible()
  await expect(top.getByText('外部网页，来自 pages.test')).toBeVisible()

  await openPage(page, '/pages/open/explorer_page?url=https://pages.test/1')
  await expect(top.frameLocator('iframe').getByText('Page 1')).toBeVisible()
  await expect(top.getByText('外部网页')).toHaveCount(0)
})

test('without a web address the page stays empty and says so', async ({ page, top }) => {
  for (const url of ['', 'javascript:parent.document.title=1']) {
    await page.goto(`/pages/open/explorer_page?url=${encodeURIComponent(url)}`)
    await expect(page.getByText('地址不存在')).toBeVisible()
    await expect(top.locator('iframe')).toHaveCount(0)
  }
  await page.goto('/pages/open/explorer_page?url=https://pages.test/1')
  await tapInWeb(page, 'Bare')
  await expect(page.getByText('地址不存在')).toBeVisible()
})

test('the tip page takes its title into the bar, and its own words for blanks', async ({ page, top }) => {
  await openPage(
    page,
    '/pages/open/public_tip?title=%E6%9C%AA%E6%89%BE%E5%88%B0%E5%95%86%E5%93%81&content=%20',
  )
  await expect(top.getByRole('heading')).toHaveText('未找到商品')
  await expect(top.getByText('暂无数据')).toBeVisible()
  await page.goto('/pages/open/public_tip')
  await expect(top.getByRole('heading')).toHaveText('暂无')
})

test('the help page, shown without a bar, leads back itself', async ({ page, top }) => {
  await signIn(page)
  await page.goto('/')
  await top.getByRole('button', { name: '个人中心' }).tap()
  await top.getByRole('button', { name: '使用帮助' }).tap()
  await expect(top).toHaveAttribute('data-route', '/pages/open/explorer_page')
  await tapInWeb(page, '返回')
  await expect(top).toHaveAttribute('data-route', '/pages/index/index')
})
