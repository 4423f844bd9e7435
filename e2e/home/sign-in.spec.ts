import type { Page, Route } from '@playwright/test'
import { laterBy } from '../own-server'
import {
  aid,
  expect,
  holdBack,
  loseAnswer,
  newPhone,
  samplePhones,
  signIn,
  test,
  topScreen,
} from '../harness'

const login = '/pages/login/login'
const home = '/pages/index/index'
const person = '/e2e/person'

/** What the phone keeps whoever is signed in. */
const phoneKeys = [
  'appConfigData',
  'appHasNewVersion',
  'appNetworkState',
  'appShow',
  'appVersionInfo',
  'app_badge_num',
  'areaData',
  'areaDataTime',
  'cacheAutoLastTime',
  'deviceNo',
  'imAppId',
  'pushClientId',
  'statusBarHeight',
  'systemInfo',
  'windowHeight',
]

const phoneField = (page: Page) => topScreen(page).getByPlaceholder('手机号码')
const codeField = (page: Page) => topScreen(page).getByPlaceholder('验证码')
const agreement = (page: Page) => topScreen(page).getByText('同意', { exact: true })
const signInButton = (page: Page) => topScreen(page).getByRole('button', { name: '登 录' })
const getCode = (page: Page) => topScreen(page).getByRole('button', { name: '获取验证码' })

async function askForCode(page: Page, phone: string) {
  await agreement(page).click()
  await phoneField(page).fill(phone)
  await getCode(page).click()
  await expect(page.getByText('验证码已发送')).toBeVisible()
}

const stored = (page: Page) =>
  page.evaluate(() => Object.fromEntries(Object.entries(localStorage)) as Record<string, string>)

test('a phone number is pasted as phones copy it', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto('/')
  await phoneField(page).focus()
  await page.evaluate(() => navigator.clipboard.writeText('+86 138 0000 0002'))
  await page.keyboard.press('Control+v')
  await expect(phoneField(page)).toHaveValue('13800000002')
})

test('a new phone number signs in, after every refusal on the way', async ({ page, top }) => {
  const phone = newPhone()
  await page.goto('/')
  await getCode(page).click()
  await expect(page.getByText('请先同意Vemo服务协议和隐私协议')).toBeVisible()
  // The keyboard would lie over the agreement.
  await expect(codeField(page)).not.toBeFocused()
  await agreement(page).click()
  await phoneField(page).fill(phone.slice(1))
  await getCode(page).click()
  await expect(page.getByText('手机号不正确')).toBeVisible()
  await expect(codeField(page)).not.toBeFocused()
  await signInButton(page).click()
  await expect(page.getByText('手机号格式不正确')).toBeVisible()

  await phoneField(page).fill(phone)
  await getCode(page).click()
  await expect(codeField(page)).toBeFocused()
  await expect(page.getByText('验证码已发送')).toBeVisible()
  await expect(top.getByRole('button', { name: /重新获取\(5\d\)/ })).toBeDisabled()
  const { code } = await aid(page, 'smsCode', { phone })

  await codeField(page).fill(code.slice(1))
  await signInButton(page).click()
  await expect(page.getByText('验证码为6位数字')).toBeVisible()
  await codeField(page).fill(String((Number(code) + 1) % 1_000_000).padStart(6, '0'))
  await signInButton(page).click()
  await expect(page.getByText('验证码错误')).toBeVisible()

  await codeField(page).fill(code)
  await signInButton(page).click()
  await expect(page.getByText('登录成功')).toBeVisible()
  await expect(top).toHaveAttribute('data-route', home)
  await page.goto(person)
  await expect(top.getByTestId('person')).toContainText(`用户${phone.slice(-4)}`)
  await top.getByRole('button', { name: '退出登录' }).click()
  await expect(phoneField(page)).toHaveValue(phone)
})

test('the agreement is asked for: yes signs in, no quits', async ({ page, top }) => {
  const phone = newPhone()
  await page.goto('/')
  await askForCode(page, phone)
  const { code } = await aid(page, 'smsCode', { phone })

  await page.reload()
  await phoneField(page).fill(phone)
  await codeField(page).fill(code)
  const dialog = top.getByRole('dialog')
  await signInButton(page).click()
  await dialog.getByRole('button', { name: '不同意退出' }).click()
  await expect(page.getByText('Vemo已退出')).toBeVisible()

  await page.getByRole('button', { name: '重新打开' }).click()
  await agreement(page).click()
  await phoneField(page).fill(phone)
  await getCode(page).click()
  await expect(page.getByText(/请\d+秒后再试/)).toBeVisible()
  await expect(top.getByRole('button', { name: /重新获取/ })).toBeDisabled()
  await agreement(page).click()
  await codeField(page).fill(code)
  await signInButton(page).click()
  await dialog.getByRole('button', { name: '同意协议' }).click()
  await expect(top).toHaveAttribute('data-route', home)
})

test('a second tap sends nothing, and without an answer the button is free again', async ({ page }) => {
  const sent: Route[] = []
  await page.route('**/phoneLogin', (route) => void sent.push(route))
  await page.goto('/')
  await agreement(page).click()
  await phoneField(page).fill(newPhone())
  await codeField(page).fill('123456')
  await signInButton(page).click()
  await expect(signInButton(page)).toHaveAttribute('aria-busy', 'true')
  await signInButton(page).click()
  expect(sent).toHaveLength(1)
  await sent[0]!.abort()
  await expect(page.getByText('登录请求失败-1')).toBeVisible()
  await expect(signInButton(page)).toHaveAttribute('aria-busy', 'false')
})

test('a sign-in without an answer does not use up its code', async ({ page, top }) => {
  const phone = newPhone()
  await page.goto('/')
  await askForCode(page, phone)
  await codeField(page).fill((await aid(page, 'smsCode', { phone })).code)
  await loseAnswer(page, 'phoneLogin')
  await signInButton(page).click()
  await expect(page.getByText('登录请求失败-1')).toBeVisible()
  await signInButton(page).click()
  await expect(top).toHaveAttribute('data-route', home)
})

test('who follows a link to an offer sees it as soon as they have signed in', async ({ page, top }) => {
  const phone = newPhone()
  const offer = '/pages/mgr/quick-trade/buy/quick-preselection-detail'
  await page.goto(`${offer}?quickPreselectionCode=1`)
  await askForCode(page, phone)
  // While the person reads the code in another app, the phone may drop this one.
  await page.reload()
  await expect(phoneField(page)).toHaveValue(phone)
  await agreement(page).click()
  await codeField(page).fill((await aid(page, 'smsCode', { phone })).code)
  await signInButton(page).click()
  await expect(top).toHaveAttribute('data-route', offer)
  await page.goBack()
  await expect(top).toHaveAttribute('data-route', home)
})

test('a link to an offer waits also for who signs in from another window', async ({ page, top }) => {
  const offer = '/pages/mgr/quick-trade/buy/quick-preselection-detail'
  await page.goto(`${offer}?quickPreselectionCode=1`)
  await expect(agreement(page)).toBeVisible()
  await signIn(page, newPhone())
  await page.goto('/')
  await expect(top).toHaveAttribute('data-route', offer)
  await page.reload()
  await page.goBack()
  await expect(top).toHaveAttribute('data-route', home)
})

test('the next start shows the person before any reply, and without the server too', async ({
  page,
  top,
}) => {
  await signIn(page)
  const { token } = await stored(page)
  await page.goto(person)
  await expect(top.getByTestId('person')).toHaveText('林晓梅 2 3')

  await page.route('**/vemo/api/**', (route) =>
    route.request().url().endsWith('checkLoginState') ? route.continue() : undefined,
  )
  await page.reload()
  await expect(top.getByTestId('person')).toHaveText('林晓梅 2 3')
  expect((await stored(page)).token, 'a token that still holds is kept').toBe(token)

  await page.unrouteAll()
  await page.route('**/vemo/api/**', (route) => route.abort())
  await page.reload()
  await expect(top.getByTestId('person')).toHaveText('林晓梅 2 3')
})

test('a login that has ended opens no page, and leaves the sign-in form alone', async ({
  page,
  context,
  top,
}) => {
  const phone = newPhone()
  await signIn(page, phone)
  // The next start asks for it once more, and hears late that the tokens are no longer good.
  await page.route('**/getUserProfile', (route) => route.abort())
  await page.goto(person)
  await expect(top.getByTestId('person')).toContainText('用户')
  await page.waitForFunction(() => 'imAccount' in localStorage)
  // Closed meanwhile, the app neither asks again nor hears of it.
  await page.goto('/favicon.svg')
  await page.unrouteAll()
  await aid(page, 'expireTokens', { phone, kinds: ['access', 'refresh'] })
  const refused = page.waitForResponse('**/getTokenByRefreshToken')
  await page.goto(person)
  await expect(top).toHaveAttribute('data-route', login)
  await expect(page.getByText('登录已失效，请重新登录')).toBeVisible()
  await phoneField(page).fill('13800000099')
  await refused
  await context.setOffline(true)
  await context.setOffline(false)
  await page.waitForTimeout(1000)
  await expect(phoneField(page)).toHaveValue('13800000099')
  await page.goto('/pages/mgr/personal/setting/setting')
  await expect(top).toHaveAttribute('data-route', login)
})

test('whom a slow server refuses signs in anew, whatever page they asked for', async ({ page, top }) => {
  const phone = newPhone()
  await signIn(page, phone)
  await aid(page, 'expireTokens', { phone, kinds: ['access', 'refresh'] })
  await page.route('**/checkLoginState', () => {})
  await page.goto('/pages/mgr/personal/setting/setting')
  await expect(top).toHaveAttribute('data-route', login)
  await expect(agreement(page)).toBeVisible()

  // Its word counts also when it comes late, and nothing else does.
  await signIn(page, phone)
  await aid(page, 'expireTokens', { phone, kinds: ['access', 'refresh'] })
  await page.unrouteAll()
  await page.route('**/vemo/api/**', async (route) => {
    if (!route.request().url().endsWith('checkLoginState')) return
    await page.waitForTimeout(1500)
    await route.continue()
  })
  await page.goto('/')
  await expect(top).toHaveAttribute('data-route', login)
})

test('a phone whose date is wrong stays signed in', async ({ page, top }) => {
  await page.addInitScript(laterBy(60))
  await signIn(page, newPhone())
  await page.goto(person)
  await expect(top.getByTestId('person')).toContainText('用户')
  // After a second, a slow server would not have been waited for.
  await page.waitForTimeout(1500)
  expect(await stored(page)).toHaveProperty('refreshToken')
})

test('signing out leaves nothing of the person, and the next one sees only their own', async ({
  page,
  top,
}) => {
  await signIn(page, samplePhones.manager)
  await page.goto(person)
  await expect(top.getByTestId('person')).toHaveText('林晓梅 2 3')

  const pictures = (create = false) =>
    page.evaluate(async (create) => {
      const documents = await (await navigator.storage.getDirectory()).getDirectoryHandle('doc', { create })
      return documents.getDirectoryHandle('cache', { create }).then(Boolean, () => false)
    }, create)
  expect(await pictures(true)).toBe(true)

  // An answer that is still on its way when the person leaves must not bring them back.
  const late: (() => void)[] = []
  await page.route('**/getAccountBase', async (route) => {
    const response = await route.fetch()
    await new Promise<void>((resolve) => late.push(resolve))
    await route.fulfill({ response })
  })
  await top.getByRole('button', { name: '刷新' }).click()
  await expect.poll(() => late.length).toBe(1)
  await top.getByRole('button', { name: '退出登录' }).click()
  await expect(top).toHaveAttribute('data-route', login)
  late[0]!()
  await page.unrouteAll({ behavior: 'wait' })

  expect(Object.keys(await stored(page)).filter((key) => !phoneKeys.includes(key))).toEqual([])
  await expect.poll(() => pictures()).toBe(false)
  await page.goBack()
  await expect(page, 'Back leaves the app').toHaveURL('/favicon.svg')

  // The next person's data does not come: nobody else's may stand in its place.
  await page.route('**/vemo/api/**/get*', (route) => route.abort())
  const phone = newPhone()
  await signIn(page, phone)
  await page.goto(person)
  await expect(top.getByTestId('person')).toHaveText('0 0')
})

test('Back after signing out shows the sign-in, also where the browser has forgotten which pages were open', async ({
  page,
  top,
}) => {
  await signIn(page, newPhone())
  await page.goto('/')
  await expect(top.getByText('还没有聊天')).toBeVisible()
  await page.evaluate(() => sessionStorage.clear())
  await page.goto('/pages/mgr/personal/setting/setting')
  await top.getByRole('button', { name: '退出登录' }).tap()
  await expect(top).toHaveAttribute('data-route', login)
  await page.goBack()
  await expect(phoneField(page)).toBeVisible()
})

test('a page that Back brings as it was left begins anew, so that nobody reads there who has signed out', async ({
  page,
}) => {
  await signIn(page)
  await page.goto('/')
  await expect(page.getByText('周一鸣')).toBeVisible()
  await page.evaluate(() => {
    dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }))
    localStorage.clear()
    dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
  })
  await expect(phoneField(page)).toBeVisible()
  await expect(page.getByText('周一鸣')).toHaveCount(0)
})

test('the chats of who signs in next are waited for like those of the first', async ({ page, top }) => {
  await signIn(page, newPhone())
  await page.goto('/')
  await expect(top.getByText('还没有聊天')).toBeVisible()
  await top.getByRole('button', { name: '个人中心' }).tap()
  await top.getByText('设置', { exact: true }).tap()
  await top.getByRole('button', { name: '退出登录' }).tap()

  const phone = newPhone()
  await askForCode(page, phone)
  await codeField(page).fill((await aid(page, 'smsCode', { phone })).code)
  const accounts = await holdBack(page, 'getImIdentityLoginKey')
  await signInButton(page).click()
  await expect(top.locator('.conversations').getByLabel('加载中')).toBeVisible()
  accounts.letGo()
  await expect(top.getByText('还没有聊天')).toBeVisible()
})

test('a person can sign out hours later, and is signed out when the login has ended', async ({
  page,
  top,
}) => {
  const phone = newPhone()
  // The chats would notice first.
  await page.route('**/chat/im/**', (route) => route.abort())
  for (const ended of [false, true]) {
    await signIn(page, phone)
    await page.goto(person)
    await expect(top.getByTestId('person')).toContainText('用户')
    await aid(page, 'expireTokens', { phone, kinds: ended ? ['access', 'refresh'] : ['access'] })
    const tapped = top.getByRole('button', { name: ended ? '刷新' : '退出登录' }).click({ timeout: 5000 })
    // What the app still asks at its start may hear first that the login has ended.
    await (ended ? tapped.catch(() => {}) : tapped)
    await expect(top).toHaveAttribute('data-route', login)
    expect(await stored(page)).not.toHaveProperty('refreshToken')
    if (ended) await expect(page.getByText('登录已失效，请重新登录')).toBeVisible()
  }
})

test('a WeChat account without a phone number gets one, and signs in at once the next time', async ({
  page,
  top,
}) => {
  const openId = newPhone()
  const user = { openId, accessToken: `test-${openId}`, nickName: '小北' }
  await page.route('**/getOutsideUsers', (route) =>
    route.fulfill({ json: { code: 1, msg: '', data: [user] } }),
  )
  await signIn(page, samplePhones.person)
  await page.goto(person)
  await top.getByRole('button', { name: '微信登录' }).click()
  await top.getByText('小北').click()
  await expect(top).toHaveAttribute('data-route', '/pages/login/reg')
  expect(page.url()).not.toContain(openId)

  const phone = newPhone()
  await phoneField(page).fill(phone)
  await top.getByRole('button', { name: '提 交' }).click()
  await expect(page.getByText('验证码为6位数字')).toBeVisible()
  await getCode(page).click()
  await expect(page.getByText('验证码已发送')).toBeVisible()
  await codeField(page).fill((await aid(page, 'smsCode', { phone, purpose: 'bind' })).code)
  await top.getByRole('button', { name: '提 交' }).click()
  await expect(top).toHaveAttribute('data-route', home)

  await page.goto(person)
  await expect(top.getByTestId('person')).toContainText(`用户${phone.slice(-4)}`)
  await top.getByRole('button', { name: '微信登录' }).click()
  await top.getByText('小北').click()
  await expect(top).toHaveAttribute('data-route', home)
})
