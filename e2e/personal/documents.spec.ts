import type { Page } from '@playwright/test'
import { company } from '../../rules/company'
import { expect, samplePhones, signIn, test, topScreen } from '../harness'

const about = '/pages/mgr/personal/about'
const agreements = `${about}/service-agreement`
const help = '/pages/mgr/personal/help'

const row = (page: Page, name: string | RegExp) => topScreen(page).getByRole('button', { name })
const back = (page: Page) => row(page, '返回').click()

/** The numbers that the page hands to the phone. */
async function calledNumbers(page: Page) {
  const numbers: string[] = []
  const client = await page.context().newCDPSession(page)
  await client.send('Page.enable')
  client.on('Page.frameRequestedNavigation', ({ url }) => void numbers.push(url))
  return numbers
}

test('the login page leads to the whole agreement and the whole privacy policy', async ({ page, top }) => {
  await page.goto('/')
  for (const [link, title, heading, end] of [
    ['《Vemo服务协议》', 'Vemo平台服务协议', 'Vemo用户服务条款', '（正文完）'],
    ['《隐私协议》', '隐私协议', 'Vemo隐私政策', '约定的方式解决。'],
  ] as const) {
    await top.getByRole('button', { name: link }).click()
    await expect(top.getByRole('heading', { level: 1 })).toHaveText(title)
    await expect(top.getByRole('heading', { level: 2 })).toHaveText(heading)
    await expect(top.locator('article')).toContainText(company.name)
    await expect(top.locator('article')).toHaveText(new RegExp(`${end}$`))
    await back(page)
    await expect(top).toHaveAttribute('data-route', '/pages/login/login')
  }
})

test('no document shows a mark, and only the convention has a link', async ({ page, top }) => {
  await page.goto('/')
  for (const [name, links] of Object.entries({
    'service-agreement': 0,
    privacy: 0,
    standard: 0,
    'pact-agreement': 1,
    'auth-agreement': 0,
  })) {
    await page.goto(`${agreements}/${name}`)
    await expect(top.locator('article')).toContainText('示范文本')
    await expect(top.locator('article')).not.toHaveText(/\*\*|->|<-|[{}[\]]/)
    await expect(top.locator('article a')).toHaveCount(links)
  }
})

test('the convention opens the certification rules, and Back returns to where it was', async ({
  page,
  top,
}) => {
  await page.goto(`${agreements}/pact-agreement`)
  await top.getByText('具体详见《Vemo认证规范》').click()
  await expect(top).toHaveAttribute('data-route', `${agreements}/auth-agreement`)
  await back(page)
  await expect(top).toHaveAttribute('data-route', `${agreements}/pact-agreement`)
})

test('Back closes the menu at the top right first', async ({ page, top }) => {
  await signIn(page)
  for (const route of [`${agreements}/privacy`, `${help}/admin/change-admin`]) {
    await page.goto(route)
    await row(page, '更多').click()
    await expect(top.getByRole('menu')).toBeVisible()
    await page.goBack()
    await expect(top.getByRole('menu')).toBeHidden()
    await expect(top).toHaveAttribute('data-route', route)
    await page.goBack()
    await expect(top).not.toHaveAttribute('data-route', route)
  }
})

test('the about page shows the version and its four entries', async ({ page, top }) => {
  await signIn(page)
  await page.goto(`${about}/about`)
  await expect(top.getByRole('button', { name: /^Version \d+\.\d+\.\d+$/ })).toBeVisible()
  const entries = top.locator('.form-row')
  await expect(entries).toHaveText(['Vemo平台服务协议', '隐私政策', '用户行为规范', '联系客服'])
  const routes = [
    'service-agreement/service-agreement',
    'service-agreement/privacy',
    'service-agreement/standard',
  ]
  for (const [index, route] of [...routes, 'contact-customer-service'].entries()) {
    await entries.nth(index).click()
    await expect(top).toHaveAttribute('data-route', `${about}/${route}`)
    await back(page)
    await expect(top).toHaveAttribute('data-route', `${about}/about`)
  }
})

test('customer service is reached in the name of the person, and by the number that the server gives', async ({
  page,
  top,
}) => {
  await signIn(page, samplePhones.manager)
  await page.route('**/getPlatCustomerService', async (route) => {
    const response = await route.fetch()
    const reply = await response.json()
    await route.fulfill({ json: { ...reply, data: { ...reply.data, customerServicePhone: '0571-12345' } } })
  })
  await page.goto(`${about}/contact-customer-service`)
  const account = () => page.evaluate(() => localStorage.getItem('accountInfoLocal'))
  await expect.poll(account).toBeTruthy()
  const own = JSON.parse((await account())!).imUserId
  await row(page, '在线联系').click()
  await expect(top).toHaveAttribute('data-route', '/pages/chat/chat-jia')
  const { searchParams } = new URL(page.url())
  expect(searchParams.get('myUserId')).toBe(own)
  expect(searchParams.get('targetUserId')).toMatch(/^im\d+$/)
  expect(searchParams.get('targetUserId')).not.toBe(own)

  // Some browsers now ask whether to call, and take no more taps.
  await page.goBack()
  const numbers = await calledNumbers(page)
  await row(page, `电话联系: ${company.hotline}`).click()
  await expect.poll(() => numbers).toEqual(['tel:057112345'])
})

test('without an answer of the server the hotline of the app helps', async ({ page, top }) => {
  await signIn(page)
  await page.route('**/getPlatCustomerService', (route) =>
    route.fulfill({ json: { code: 0, msg: 'x', data: null } }),
  )
  await page.goto(`${about}/contact-customer-service`)
  await row(page, '在线联系').click()
  await expect(page.getByText(`暂时无法在线联系，请拨打${company.hotline}`)).toBeVisible()
  await expect(top).toHaveAttribute('data-route', `${about}/contact-customer-service`)
  const numbers = await calledNumbers(page)
  await row(page, /^电话联系/).click()
  await expect.poll(() => numbers).toEqual(['tel:4000000000'])
})

test('the help centre leads to its topic, whose button calls the hotline', async ({ page, top }) => {
  await signIn(page)
  await page.goto(`${help}/help`)
  await row(page, '如何更换主管理员？').click()
  await expect(top.getByText('请联系平台客服提交资料进行修改')).toBeVisible()
  const numbers = await calledNumbers(page)
  await row(page, '拨打客服热线').click()
  await expect.poll(() => numbers).toEqual(['tel:4000000000'])
})
