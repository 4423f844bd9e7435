import { gzipSync } from 'node:zlib'
import { chromium, type Browser, type Page } from '@playwright/test'
import { build, preview } from 'vite'
import { findChromium } from '../scripts/chromium.js'
import { onPhone, serveApp } from './site'
import type { Walks } from './walk'

declare const window: Window & Walks

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!
const round = (value: number) => Math.round(value * 10) / 10

/** Builds both apps and serves them. */
async function serve() {
  const server = await serveApp()
  const bare = { configFile: false, root: 'bench/bare', logLevel: 'error' } as const
  await build({ ...bare, build: { outDir: '../../dist/bare', emptyOutDir: true } })
  const baseline = await preview({ ...bare, build: { outDir: '../../dist/bare' }, preview: { port: 0 } })
  return {
    app: server.address,
    bare: baseline.resolvedUrls!.local[0]!,
    async stop() {
      await server.remove()
      await baseline.close()
    },
  }
}

const on = <Result>(url: string, run: (page: Page) => Promise<Result>) =>
  onPhone(url, async (page) => {
    await page.addInitScript(() => {
      localStorage.token = '"t"'
      localStorage.tokenExpireTime = '9999999999'
    })
    await page.route('**/checkLoginState', (route) =>
      route.fulfill({ json: { code: 1, msg: '', data: null } }),
    )
    await page.goto(url)
    return run(page)
  })

/** Kilobytes of script, gzipped, that come before the page can be used. */
async function scriptSize(browser: Browser, url: string) {
  const page = await browser.newPage({ serviceWorkers: 'block' })
  const sizes: Promise<number>[] = []
  page.on('response', (response) => {
    if (response.request().resourceType() === 'script')
      sizes.push(response.body().then((body) => gzipSync(body).length))
  })
  await page.goto(url, { waitUntil: 'networkidle' })
  const total = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
  await page.close()
  return round(total / 1000)
}

/** Milliseconds until a page is painted, forth and back, on a slow processor. */
async function walkTimes(page: Page) {
  const client = await page.context().newCDPSession(page)
  await page.waitForFunction(() => 'walk' in window)
  await page.evaluate(() => window.walk())
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const times: Awaited<ReturnType<Walks['walk']>>[] = []
  for (let run = 0; run < 9; run++) times.push(await page.evaluate(() => window.walk()))
  return { open: round(median(times.map((t) => t.open))), back: round(median(times.map((t) => t.back))) }
}

/** What opening and closing pages leaves behind. */
async function leftovers(page: Page) {
  const client = await page.context().newCDPSession(page)
  await page.waitForFunction(() => 'walk' in window)
  await client.send('Performance.enable')
  const walk = (times: number) => page.evaluate((times) => window.walkOften(times), times)
  const measure = async () => {
    await page.waitForTimeout(500)
    for (let n = 0; n < 3; n++) await client.send('HeapProfiler.collectGarbage')
    const { metrics } = await client.send('Performance.getMetrics')
    const get = (name: string) => metrics.find((metric) => metric.name === name)!.value
    return { nodes: get('Nodes'), listeners: get('JSEventListeners'), heap: get('JSHeapUsedSize') }
  }
  await walk(10)
  const before = await measure()
  await walk(190)
  const after = await measure()
  return {
    nodes: after.nodes - before.nodes,
    listeners: after.listeners - before.listeners,
    heap: round((after.heap - before.heap) / 1e6),
  }
}

export const pages = {
  names: ['entry-script', 'page-open', 'page-back', 'pages-nodes', 'pages-listeners', 'pages-memory'],
  async run() {
    const { app, bare, stop } = await serve()
    const browser = await chromium.launch({ executablePath: findChromium() })
    try {
      const [script, bareScript] = [await scriptSize(browser, app), await scriptSize(browser, bare)]
      const times = await on(`${app}/e2e/rows`, walkTimes)
      const bareTimes = await on(bare, walkTimes)
      const left = await on(`${app}/e2e/rows`, leftovers)
      return [
        { name: 'entry-script', median: script, unit: 'kB', baseline: bareScript },
        { name: 'page-open', median: times.open, unit: 'ms', baseline: bareTimes.open },
        { name: 'page-back', median: times.back, unit: 'ms', baseline: bareTimes.back },
        { name: 'pages-nodes', median: left.nodes, unit: 'nodes', baseline: 0 },
        { name: 'pages-listeners', median: left.listeners, unit: 'listeners', baseline: 0 },
        { name: 'pages-memory', median: left.heap, unit: 'MB', baseline: 0 },
      ]
    } finally {
      await browser.close()
      await stop()
    }
  },
}
