import type { MenuPage } from '@contract/action'
import type { UserOrg } from '@contract/organisation'
import type { Page } from '@playwright/test'
import {
  aid,
  beWrittenTo,
  expect,
  fingers,
  newPhone,
  openPage,
  samplePhones,
  signIn,
  test,
  topScreen,
} from '../harness'

const home = '/pages/index/index'

const tap = (page: Page, name: string) => topScreen(page).getByRole('button', { name, exact: true }).tap()
const identityRow = (page: Page, name: string) =>
  page.getByRole('dialog', { name: '切换身份' }).getByRole('button', { name })

async function changeIdentity(page: Page, name: string) {
  await tap(page, '切换身份')
  await identityRow(page, name).tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

/** Answers a call of the server with a changed record. */
const change = <Data>(page: Page, path: string, alter: (data: Data) => void) =>
  page.route(`**/${path}`, async (route) => {
    const reply = await (await route.fetch()).json()
    alter(reply.data)
    await route.fulfill({ json: reply })
  })

/** Moves a finger up or down the page. */
async function drag(page: Page, from: number, way: number) {
  const touch = await fingers(page)
  await touch('touchStart', [{ x: 60, y: from }])
  for (let step = 1; step <= 10; step++) await touch('touchMove', [{ x: 60, y: from + (way * step) / 10 }])
  await touch('touchEnd')
}

test('a manager sees what waits in each identity, changes to each, and stays who they are', async ({
  page,
  top,
}) => {
  await signIn(page)
  // Another test may have read all that waited.
  await aid(page, 'notify', { phone: samplePhones.manager, notices: [{ title: '提醒', content: '请查看' }] })
  await page.goto('/')
  const badge = top.getByRole('button', { name: '切换身份' }).locator('.van-badge')
  const waits = async (name: string) =>
    Number(await identityRow(page, name).locator('.van-badge').innerText())
  /** The badge counts what waits in the two others; more may come at any time. */
  const counts = (...others: [string, string]) =>
    expect(async () => {
      await tap(page, '切换身份')
      const sum = (await waits(others[0])) + (await waits(others[1]))
      await page.goBack()
      await expect(badge).toHaveText(String(sum), { timeout: 1000 })
    }).toPass()
  await counts('青禾茶业', '海川贸易')

  await changeIdentity(page, '青禾茶业')
  await counts('林晓梅', '海川贸易')
  await expect(top.getByRole('button', { name: '客户', exact: true })).toBeVisible()
  await page.reload()
  await tap(page, '切换身份')
  await expect(identityRow(page, '青禾茶业')).toHaveAttribute('aria-current', 'true')
  await identityRow(page, '海川贸易').tap()
  await expect(top.getByRole('button', { name: '展开菜单' })).toHaveCount(0)
  await changeIdentity(page, '林晓梅')
  await expect(top.getByRole('button', { name: '我的订单' })).toBeVisible()
})

test('the menu stays with the organisation when the server lists another one first', async ({
  page,
  top,
}) => {
  await signIn(page)
  await page.goto('/')
  await expect(top.getByRole('button', { name: '切换身份' })).toContainText('个人身份')
  await changeIdentity(page, '青禾茶业')
  await expect(top.getByRole('button', { name: '切换身份' })).toContainText('青禾茶业')
  const { orgCode } = await page.evaluate(() => JSON.parse(localStorage.orgListLocal)[0])
  await change<UserOrg[]>(page, 'getUserOrg', (list) => list.reverse())
  const arrival = page.waitForResponse('**/getUserOrg')
  await page.goto('/pages/mgr/org/emp/emp-contacts/emp-contacts')
  await (await arrival).finished()
  await tap(page, '展开菜单')
  await tap(page, '我的档案')
  await expect(page).toHaveURL(new RegExp(`orgCode=${orgCode}`))
})

test('a menu entry opens its page or its tab, and Back alone leads home', async ({ page, top }) => {
  const { orgShortName, mainManager } = await aid(page, 'newOrganisation')
  await signIn(page, mainManager.phone)
  await page.goto('/')
  await changeIdentity(page, orgShortName)
  await tap(page, '展开菜单')
  for (const [entry, route] of [
    ['组织架构', '/pages/mgr/org/org-structure/org-structure'],
    ['客户', '/pages/mgr/org/emp/emp-customer/emp-customer'],
  ] as const) {
    await top.getByRole('navigation').getByText(entry, { exact: true }).tap()
    await expect(top).toHaveAttribute('data-route', route)
    await page.goBack()
    await expect(top).toHaveAttribute('data-route', home)
    // The other tab lives on, and must not lie over this one.
    const levels = (pages: Element[]) => pages.map((frame) => Number(getComputedStyle(frame).zIndex))
    await expect(async () => {
      const [own = 0] = await top.evaluateAll(levels)
      for (const other of await page.locator('.page:not(.top)').evaluateAll(levels))
        expect(other).toBeLessThan(own)
    }).toPass()
  }
  await page.goBack()
  await expect(page).toHaveURL(/favicon/)
})

test('the panel follows the finger, and Back closes it', async ({ page, top }) => {
  await signIn(page)
  await page.goto('/')
  const last = top.getByRole('navigation').getByRole('button').last()
  await expect(top.getByRole('button', { name: '展开菜单' })).toBeVisible()
  await drag(page, 790, -50)
  await expect(last).not.toBeInViewport()
  await drag(page, 790, -80)
  await expect(last).toBeInViewport({ ratio: 1 })
  await page.goBack()
  await expect(last).not.toBeInViewport()
  await expect(top).toHaveAttribute('data-route', home)
})

test('a menu that arrives late can be opened', async ({ page, top }) => {
  let arrive = () => {}
  const arrival = new Promise<void>((resolve) => (arrive = resolve))
  await page.route('**/getAccountBase', async (route) => {
    await arrival
    await route.continue()
  })
  await signIn(page)
  await page.goto('/')
  const entries = top.getByRole('navigation').getByRole('button')
  await expect(entries).toHaveCount(1)
  await expect(top.getByRole('button', { name: '展开菜单' })).toHaveCount(0)
  arrive()
  await tap(page, '展开菜单')
  await expect(entries.last()).toBeInViewport({ ratio: 1 })
})

test('a menu that did not arrive is missed, and asked for by a tap, a pull or the network', async ({
  page,
  context,
  top,
}) => {
  let asked = 0
  await page.route('**/getAccountBase', (route) => {
    asked++
    return route.abort()
  })
  await signIn(page)
  await page.goto('/')
  const retry = top.getByRole('button', { name: '重试' })
  const menu = top.getByRole('button', { name: '展开菜单' })
  const asks = {
    tap: () => retry.tap(),
    pull: () => drag(page, 300, 180),
    network: async () => {
      await context.setOffline(true)
      await context.setOffline(false)
    },
  }
  for (const ask of Object.values(asks)) {
    await expect(top.getByText('菜单加载失败')).toBeVisible()
    const before = asked
    await expect(async () => {
      await ask()
      await expect.poll(() => asked, { timeout: 1000 }).toBeGreaterThan(before)
    }).toPass()
  }
  await expect(top.getByText('菜单加载失败')).toBeVisible()
  await page.unrouteAll()
  await retry.tap()
  await expect(menu).toBeVisible()
  await expect(retry).toBeHidden()
})

test('who has no chat yet is told how to begin, until somebody writes', async ({ page, top }) => {
  const phone = newPhone()
  await signIn(page, phone)
  await page.goto('/')
  const hint = top.getByText('还没有聊天')
  await expect(hint).toBeVisible()
  await beWrittenTo(page, phone, '你好')
  await expect(top.getByRole('button', { name: /阿青/ })).toBeVisible()
  await expect(hint).toBeHidden()
})

test('an application under review is shown, a returned one can be changed', async ({ page, top }) => {
  const phone = samplePhones.applicant
  const orgName = `杭州晨星${newPhone()}工作室`
  await aid(page, 'applyInVain', { phone, orgName, refuseReason: '企业/组织简称与营业执照不符' })
  await signIn(page, phone)
  await page.goto('/')
  await tap(page, '切换身份')
  for (const [state, route] of [
    ['审核中', '/pages/open/org/apply/org-apply-detail'],
    [`${orgName} 已退回`, '/pages/open/org/apply/org-apply'],
  ] as const) {
    await identityRow(page, state).tap()
    await expect(top).toHaveAttribute('data-route', route)
    await expect(top.getByRole('button', { name: '取消申请' })).toBeVisible()
    await page.goBack()
  }
  // Where it cannot be mended, it need not stay for good.
  await top.getByRole('button', { name: '继续填写' }).tap()
  await top.getByRole('button', { name: '取消申请' }).tap()
  await top.getByRole('button', { name: '确认' }).tap()
  await expect(page.getByText('取消成功')).toBeVisible()
  await expect(identityRow(page, '审核中')).toBeVisible()
  await expect(identityRow(page, orgName)).toHaveCount(0)
})

test('the app is shared with the picture of the server, or its own', async ({ page, top }) => {
  await page.addInitScript(() => {
    const shared: string[] = []
    const share = async ({ files = [] }: ShareData) => void shared.push(files[0]!.name)
    Object.assign(navigator, { canShare: () => true, share })
    Object.assign(window, { shared })
  })
  await signIn(page)
  await page.goto('/')
  for (const picture of ['app-download.png', 'download-app02.png']) {
    await tap(page, '更多功能')
    await top.getByRole('menuitem', { name: '分享Vemo' }).tap()
    await tap(page, '微信')
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await expect.poll(() => page.evaluate('shared.at(-1)')).toBe(picture)
    await page.route('**/getDowloadAppImgUrl', (route) => route.abort())
  }
})

test('a workbench draws its entries by their style, with full counts, and says for whom it opens a page', async ({
  page,
  top,
}) => {
  const entry = (title: string, more: Partial<MenuPage> = {}): MenuPage => ({
    menuPageId: title,
    title,
    actionEvent: { actionType: 'navigateTo', actionContent: `/pages/open/public_tip?title=${title}` },
    ...more,
  })
  await change<UserOrg[]>(page, 'getUserOrg', ([org]) => {
    org!.orgBusinessCountList = [
      { type: 'a', num: 150 },
      { type: 'b', num: 5 },
    ]
    org!.orgAppMenuPage.quickMenuPage = [
      entry('一行', { showStyleType: 1, menuNumName: 'a,b,_message_noRead_count' }),
      entry('宫格', { showStyleType: 2, menuNumName: 'a', children: [entry('格子', { menuNumName: 'b' })] }),
      entry('分组', { showStyleType: 3, children: [entry('组内', { menuTip: '提示' })] }),
      entry('未知', { showStyleType: 4 }),
    ]
  })
  await signIn(page)
  await openPage(page, '/e2e/workbench?orgCode=330100100001&shopCode=S9')
  await expect(top.getByText('组内')).toBeVisible()
  await expect(top.locator('.van-badge')).toHaveText(['155', '5'])
  await expect(top.getByText('未知')).toHaveCount(0)
  await top.getByText('分组').tap()
  for (const title of ['一行', '宫格', '格子', '组内']) {
    await top.getByText(title).tap()
    await expect(page).toHaveURL(/\?title=.*&orgCode=330100100001&shopCode=S9$/)
    await expect(top.getByRole('heading')).toHaveText(title)
    await page.goBack()
  }

  await change<UserOrg[]>(page, 'getUserOrg', ([org]) => (org!.orgAppMenuPage.quickMenuPage = []))
  // The phone knows the old menu until the server has answered.
  for (let start = 0; start < 2; start++) {
    await page.reload()
    await expect(top.getByText('您没有该操作权限')).toBeVisible()
  }
})
