// Pictures of the main screens for the documents, from the built client and the sample data.
import { mkdirSync, writeFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { chromium } from '@playwright/test'
import { signIn } from '../e2e/harness'
import { createServer } from '../server/app'
import { findChromium } from './chromium.js'

const folder = 'docs/screenshots'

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
async function take(name: string) {
  await page.locator('#splash').waitFor({ state: 'detached' })
  await page.waitForLoadState('networkidle')
  // What slides or fades comes to rest, and pictures take the place of drawings.
  await page.waitForTimeout(2500)
  const { data } = await client.send('Page.captureScreenshot', { format: 'webp', quality: 85 })
  writeFileSync(`${folder}/${name}.webp`, data, 'base64')
}

mkdirSync(folder, { recursive: true })
await signIn(page)
await page.goto('/')
await page.getByText('周一鸣').waitFor()
await take('home')
await tap('个人中心')
await take('personal-drawer')
await page.goBack()
await tap('切换身份')
await take('identity-drawer')
await page.goBack()
await tap('展开菜单')
await take('panel-person')
await tap('我的订单')
await take('workbench')
await page.goBack()
await tap('切换身份')
await tap('青禾茶业')
await tap('展开菜单')
await take('panel-employee')

await browser.close()
await server.close()
