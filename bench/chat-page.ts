import type { Page } from '@playwright/test'
import { samplePhones, signIn } from '../e2e/harness'
import type { walks } from './long-chat'
import { onPhone, serveApp } from './site'

declare const window: Window & { walks: typeof walks }

const stored = 100_000
const shown = 600

async function open(page: Page) {
  await signIn(page, samplePhones.manager)
  await page.goto('/')
  await page.locator('.conversations .person-row').nth(2).waitFor()
  await page.goto('/e2e/long-chat')
  await page.waitForFunction(() => 'walks' in window)
}

async function median(run: () => Promise<number>) {
  const values: number[] = []
  while (values.length < 9) values.push(await run())
  return Math.round(values.sort((a, b) => a - b)[4]! * 10) / 10
}

const openTime = (page: Page, url: string) =>
  median(async () => {
    const time = await page.evaluate((url) => window.walks.openChat(url), url)
    await page.evaluate(() => window.walks.leave())
    return time
  })

async function measure(page: Page) {
  await open(page)
  const [long, short] = (await page.evaluate((count) => window.walks.fillChat(count), stored)) as [
    string,
    string,
  ]
  const client = await page.context().newCDPSession(page)
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const times = [await openTime(page, long), await openTime(page, short)] as const

  await page.evaluate((url) => window.walks.openChat(url), long)
  const moved = await page.evaluate((count) => window.walks.growChat(count), shown)
  const fling = await median(() => page.evaluate(() => window.walks.fling('.chat-scroll')))
  await page.evaluate(() => window.walks.openPage('/e2e/rows'))
  const bareFling = await median(() => page.evaluate(() => window.walks.fling('.body')))
  return [
    { name: 'chat-open', median: times[0], unit: 'ms', baseline: times[1] },
    { name: 'chat-older', median: moved, unit: 'px', baseline: 0 },
    { name: 'chat-fling', median: fling, unit: 'ms', baseline: bareFling },
  ]
}

/** On a slow processor: opening a long chat and a short one, older messages that come, and a fling over many. */
export const chatPage = {
  names: ['chat-open', 'chat-older', 'chat-fling'],
  async run() {
    const server = await serveApp()
    try {
      return await onPhone(server.address, measure)
    } finally {
      await server.remove()
    }
  },
}
