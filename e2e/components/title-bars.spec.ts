import { expect, newPhone, openPage, signIn, test } from '../harness'

test.beforeEach(({ page }) => signIn(page, newPhone()))

test('the more menu closes by Back, by its mask and by an entry, and the page stays', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/title-bars')
  const menu = top.getByRole('menu')
  const more = top.getByLabel('更多').first()
  const showPop = top.locator('.pop')

  await more.click()
  await expect(showPop).toHaveText('true')
  const box = await menu.evaluate((element) => {
    const { offsetLeft, offsetTop, offsetWidth } = element.parentElement!
    return { right: offsetLeft + offsetWidth, top: offsetTop }
  })
  expect(box).toEqual({ right: 351, top: 39 })
  await page.goBack()
  await expect(menu).toBeHidden()
  await expect(showPop).toHaveText('false')

  await more.click()
  await menu.getByText('消息中心').click({ trial: true })
  await page.touchscreen.tap(60, 700)
  await expect(menu).toBeHidden()
  await expect(showPop).toHaveText('false')

  await more.click()
  await menu.getByText('消息中心').click()
  await expect(page).toHaveURL(/system-message\?identyType=1$/)
  await page.goBack()
  await expect(showPop).toHaveText('false')
  await expect(menu).toBeHidden()
})

test('a menu opens where the finger is; its disabled entry does nothing', async ({ page, top }) => {
  await page.goto('/e2e/title-bars')
  const told = top.locator('output').first()
  const menu = top.getByRole('menu')
  await top.locator('.ground').click({ position: { x: 370, y: 200 } })
  await expect(menu).toBeVisible()
  const right = await menu.evaluate(({ parentElement: box }) => box!.offsetLeft + box!.offsetWidth)
  // The menu stays eight pixels within the window.
  expect(right).toBeCloseTo(375 - 8, 0)
  await menu.getByText('删除').click({ force: true })
  await expect(menu).toBeVisible()
  await menu.getByText('置顶').click()
  await expect(menu).toBeHidden()
  await expect(told).toHaveText('置顶')
})

test('the share sheet closes by its button and by Back only', async ({ page, top }) => {
  await page.goto('/e2e/title-bars')
  const sheet = top.getByRole('dialog', { name: '分享到' })
  await top.getByLabel('分享', { exact: true }).click()
  await sheet.getByText('微信').click()
  await page.touchscreen.tap(60, 300)
  await expect(sheet).toBeVisible()
  await sheet.getByText('取消分享').click()
  await expect(sheet).toBeHidden()

  await top.getByLabel('分享', { exact: true }).click()
  await page.goBack()
  await expect(sheet).toBeHidden()
  await expect(top.locator('.pop')).toHaveText('false')
})

test('a search box tells each change, or only that it was tapped', async ({ page, top }) => {
  await page.goto('/e2e/title-bars')
  const told = top.locator('output').first()
  const [filter, link, plain] = [0, 1, 2].map((index) => top.getByRole('search').nth(index))
  const input = filter!.getByRole('textbox')
  await input.fill('a')
  await input.fill('')
  await expect(filter!.getByLabel('清空')).toBeHidden()
  await input.fill('b')
  await filter!.getByLabel('清空').click()
  await input.fill('c')
  await input.press('Enter')
  await expect(told).toHaveText('doSearch a,doSearch ,doSearch b,doSearch ,doSearch c,doSearch c')
  await filter!.getByLabel('搜索', { exact: true }).click()
  await expect(input).toBeFocused()

  await link!.getByText('搜索店内商品').click()
  await link!.getByLabel('搜索', { exact: true }).click()
  await plain!.getByRole('textbox').fill('d')
  await plain!.getByLabel('清空').click()
  await plain!.getByRole('textbox').press('Enter')
  await expect(told).toHaveText(/doSearch c,tapSearchLink,tapSearch,plain$/)
})

test('a bar over a picture turns solid as the page is scrolled', async ({ page, top }) => {
  await openPage(page, '/e2e/title-bars-over?solidAt=120')
  const bar = top.locator('.nav-bar')
  const scrollTo = (y: number) => top.locator('.body').evaluate((body, y) => body.scrollTo(0, y), y)
  await expect(bar).toHaveCSS('background-color', 'rgba(255, 255, 255, 0)')
  expect((await top.locator('.picture').boundingBox())!.y).toBe(0)
  await scrollTo(60)
  await expect(bar).toHaveCSS('background-color', 'rgba(255, 255, 255, 0.5)')
  await scrollTo(500)
  await expect(bar).toHaveCSS('background-color', 'rgb(255, 255, 255)')
  await expect(bar).toBeInViewport({ ratio: 1 })
})

test('search results mark the keyword as plain text and lead on', async ({ page, top }) => {
  await page.goto('/e2e/title-bars-search')
  const people = top.locator('.search-result').first()
  const chats = top.locator('.search-result').nth(1)
  await expect(people.locator('.row')).toHaveCount(3)
  await expect(chats.locator('.row').first()).toContainText('老王（茶厂）•西双版纳古树普洱茶业客户')
  await expect(chats.locator('mark')).toHaveText(['茶'])
  await top.getByRole('textbox').fill('.')
  await expect(top.locator('mark')).toHaveCount(0)
  await top.getByRole('textbox').fill('茶&#')

  await top.locator('.forward .row').click()
  await expect(top.locator('output')).toHaveText(
    '云南古树茶业王经理负责华南地区批发(员工名称:王茶花)|所属组织:云南省西双版纳古树普洱茶业股份有限公司',
  )
  await people.locator('.row').nth(1).click()
  await expect(page).toHaveURL(
    /user-relation-info\?.*targetIdentyCode=e%261&myIdentyType=2&myOrgCode=org%231$/,
  )
  await page.goBack()
  await people.getByText('查找更多联系人(共4条)').click()
  await expect(page).toHaveURL(/search-contacts\?keyword=/)
  expect(new URL(page.url()).searchParams.get('keyword')).toBe('茶&#')
})
