// Pictures of the main screens for the documents and of the guides in the app, from the built client and the sample data.
import { mkdirSync, writeFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { chromium } from '@playwright/test'
import { openPage, samplePhones, signIn } from '../e2e/harness'
import { createServer } from '../server/app'
import { findChromium } from './chromium.js'
import { installSteps } from './install-steps'

/** The tea company of the samples. */
const sample = { orgCode: '330100100001', shopCode: '88000001' }

const folder = 'docs/screenshots'
const guides = 'public/static/guide'

const server = await createServer({ client: 'dist/client', testAids: true })
await server.listen({ port: 0 })
const { port } = server.server.address() as AddressInfo

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage({
  baseURL: `http://localhost:${port}`,
  viewport: { width: 375, height: 812 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
})
const client = await page.context().newCDPSession(page)

const tap = (name: string) => page.getByRole('button', { name }).tap()
async function take(name: string, into = folder) {
  await page.locator('#splash').waitFor({ state: 'detached' })
  await page.waitForLoadState('networkidle')
  // What slides or fades comes to rest, and pictures take the place of drawings.
  await page.waitForTimeout(2500)
  const { data } = await client.send('Page.captureScreenshot', { format: 'webp', quality: 85 })
  writeFileSync(`${into}/${name}.webp`, data, 'base64')
}

/** Somebody else takes the phone, who knows nothing of the organisation that was shown last. */
async function handTo(phone: string) {
  await page.goto('/favicon.svg')
  await page.evaluate(() => localStorage.clear())
  await signIn(page, phone)
}

for (const place of [folder, guides]) mkdirSync(place, { recursive: true })
await signIn(page)
await page.goto('/')
await page.getByText('周一鸣').waitFor()
await take('home')
await tap('切换身份')
await take('identity-drawer')
await tap('青禾茶业')
await tap('展开菜单')
await take('panel-employee')
await take('shop-5', guides)
await tap('客户管理')
await tap('批发客户')
await take('customers')
await openPage(page, `/pages/mgr/quick-trade/order/quick-order-list?mainState=1&orgCode=${sample.orgCode}`)
await take('quick-orders')
await openPage(page, `/pages/open/shop/shop-index?shopCode=${sample.shopCode}`)
await take('shop')
await page
  .getByRole('button', { name: /骨瓷茶杯/ })
  .first()
  .tap()
await take('goods')
await handTo(samplePhones.person)
await openPage(page, '/pages/mgr/personal/shoporder/shop-order-personal-list')
await take('orders')

await handTo(samplePhones.applicant)
await page.goto('/')
await tap('更多功能')
await take('register-1', guides)
await page.goto('/pages/open/org/apply/org-apply')
await take('register-2', guides)
await page.goto('/')
await tap('切换身份')
await take('register-3', guides)
await tap('杭州思远文化传媒有限公司')
await take('register-4', guides)

await handTo(samplePhones.otherManager)
await page.goto('/')
await tap('切换身份')
await take('register-5', guides)
await tap('宁波海川贸易有限公司')
await tap('展开菜单')
await tap('企业业务')
await take('shop-1', guides)
await tap('在商城开店')
await page.getByRole('checkbox').tap()
await take('shop-2', guides)
await tap('下一步')
await take('shop-3', guides)

await page.evaluate(() => localStorage.clear())
await page.goto('/')
for (const [name, drawn] of Object.entries(installSteps)) {
  await page.evaluate((html) => {
    document.querySelector('#drawn')?.remove()
    document.body.insertAdjacentHTML('beforeend', html)
  }, drawn)
  await take(name, guides)
}

await browser.close()
await server.close()
