import type { Locator, Page } from '@playwright/test'
import { withQuery } from '@rules/addresses'
import { selectedPermissions } from '@rules/permission-tree'
import { aid, call, expect, openPage, samplePhones, settled, signIn, test, topScreen } from '../harness'

// Nothing moves, so that many taps take little time.
test.use({ contextOptions: { reducedMotion: 'reduce' } })

const home = '/pages/index/index'

/** What is wrong with a page, in a few words. */
const read = (page: Locator) =>
  page.evaluate((frame) => {
    const text = (element: Element) => (element.ariaLabel || (element as HTMLElement).innerText).trim()
    const [body, bar] = [frame.querySelector('.body')!, frame.querySelector('.body header')]
    return [
      [...frame.querySelectorAll('h1, h2, h3, .van-cell-group__title')].every(text) || 'an empty heading',
      [...frame.querySelectorAll('button, p')].every((one) => !/^(重试|您没有该操作权限)$/.test(text(one))) ||
        'a failure',
      text(body).length > (bar ? text(bar).length : 0) || 'nothing',
    ].filter((fault) => fault !== true)
  })

/** Looks with each frame that is drawn, where `expect` would wait ever longer. */
const gone = (page: Page, what: string, timeout = 10_000) =>
  page.waitForFunction((what) => !document.querySelector(`.page.top${what}`), what, { timeout })

async function faultsOf(page: Page) {
  await gone(page, ' [aria-busy=true]:not([role=feed], .van-loading)')
  const faults = await read(topScreen(page))
  if (!faults.length) return faults
  // A list says that it is empty once that has settled, and a busy phone draws late what has come.
  await gone(page, ' [aria-busy=true]')
  const faultless = async () => expect(await read(topScreen(page))).toEqual([])
  await expect(faultless)
    .toPass({ timeout: 3000 })
    .catch(() => {})
  return read(topScreen(page))
}

/** Taps the entries of a menu, and those of the menus to which they lead; tells of each page that does not work. */
async function walk(page: Page, way: string, menu: Locator, tell: (fault: string) => void) {
  const top = topScreen(page)
  const here = (await top.getAttribute('data-route'))!
  // A page that comes late takes none of the taps that were meant for this one.
  const start = page.locator(`.page.top[data-route="${here}"]`)
  const entries = start.locator(menu)
  const names = await entries.evaluateAll((buttons) => buttons.map((button) => button.textContent!))
  expect(names, way).not.toEqual([])
  for (const [place, name] of names.entries()) {
    // The panel of a tab page may still be on its way.
    await expect(async () => {
      const expand = start.getByRole('button', { name: '展开菜单' })
      if (here === home && (await expand.count())) await expand.tap({ timeout: 1000 })
      await settled(page)
      if (await start.count()) await entries.nth(place).tap({ timeout: 1000 })
      await gone(page, `[data-route="${here}"]`, 400)
    }).toPass()
    for (const fault of await faultsOf(page)) tell(`${way} > ${name} shows ${fault}`)
    const below = page.locator('.menu-panel button')
    if (await top.locator(below).count()) await walk(page, `${way} > ${name}`, below, tell)
    await page.goBack()
    await expect(top).toHaveAttribute('data-route', here)
  }
}

for (const [who, phone] of Object.entries(samplePhones))
  test(`every menu entry of the sample ${who} leads to a page that works`, async ({ page, top }) => {
    test.slow()
    const faults: string[] = []
    page.on('console', (line) => {
      if (line.type() === 'error') faults.push(`${page.url()}: ${line.text()}`)
    })
    page.on('pageerror', (error) => faults.push(`${page.url()}: ${error.message}`))
    await signIn(page, phone)
    await page.goto('/')
    // The identities and their menus come after the page.
    await page.waitForFunction(() => localStorage.accountInfoLocal && localStorage.orgListLocal)

    const drawer = page.getByRole('dialog', { name: '切换身份' })
    // Applications are no identities yet.
    const identities = drawer.getByRole('button').filter({ hasNot: page.locator('.van-tag') })
    await top.getByRole('button', { name: '切换身份' }).tap()
    const names = await identities.evaluateAll((rows) => rows.map((row) => row.textContent!))
    for (const [place, name] of names.entries()) {
      await identities.nth(place).tap()
      await expect(drawer).toHaveCount(0)
      await walk(
        page,
        name,
        page.getByRole('navigation').locator('.menu-item:not([aria-current])'),
        (fault) => faults.push(fault),
      )
      await page.reload()
      await top.getByRole('button', { name: '切换身份' }).tap()
    }
    expect(faults).toEqual([])
  })

/** The workbench of each business, with the rights that staff can have there. */
const workbenches = {
  1: ['/pages/mgr/shop/shop_workbench', 102, 103, 104, 105, 112, 113, 114],
  3: ['/pages/mgr/purchase/purchase_workbench', 302, 303, 304, 305],
  7: ['/pages/mgr/quick-trade/quick-workbench', 702, 703, 704, 705],
} as const

for (const [orgBizType, [workbench, ...rights]] of Object.entries(workbenches))
  test(`what one right alone opens works, at ${workbench}`, async ({ page }) => {
    test.slow()
    const { mainManager, employee, orgCode } = await aid(page, 'newOrganisation')
    const { orgEmployeeNo } = employee
    const asManager = <P extends Parameters<typeof call>[2]>(path: P, ask: Parameters<typeof call<P>>[3]) =>
      call(page, mainManager.phone, path, ask, orgCode)
    const type = Number(orgBizType)
    await asManager('mgr/org/org-biz-employee/addOrgBizEmployee', {
      orgEmployeeNos: orgEmployeeNo,
      orgBizType: type,
    })
    await signIn(page, employee.phone)
    const faults: string[] = []
    const place = { orgEmployeeNo, orgBizType: type }
    const granted = async () =>
      selectedPermissions(await asManager('mgr/org/permission/getOrgBizEmployeePermissionList', place))
    for (const permissionId of rights) {
      const permissionList = JSON.stringify([{ permissionId }])
      const asked = { ...place, permissionList, before: await granted() }
      await asManager('mgr/org/permission/saveOrgBizEmployeePermission', asked)
      expect(JSON.parse(await granted())).toEqual([expect.objectContaining({ permissionId })])
      await openPage(page, withQuery(workbench, { orgCode }))
      const entries = page.locator('.page.top .menu-panel button')
      await walk(page, String(permissionId), page.locator('.menu-panel button'), (fault) =>
        faults.push(fault),
      )
      expect(await entries.count()).toBeGreaterThan(0)
    }
    expect(faults).toEqual([])
  })
