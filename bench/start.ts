import type { Page } from '@playwright/test'
import { crowd } from '../e2e/contacts/crowd'
import { aid, newPhone, signIn } from '../e2e/harness'
import { onPhone, serveApp } from './site'

/** When somebody can read and tap their chats, in milliseconds since the first paint, or since they opened the app. */
async function listTime(fromPaint: boolean) {
  while (
    document.getElementById('splash') ||
    document.querySelectorAll('.conversations .person-row').length < 2
  )
    await new Promise(requestAnimationFrame)
  await new Promise((painted) => setTimeout(painted))
  const [paint] = performance.getEntriesByType('paint')
  return performance.now() - (fromPaint ? paint!.startTime : 0)
}

/** Signs in somebody with so many chats, and so many contacts below each letter. */
async function prepare(page: Page, chats: number, below: number) {
  const phone = newPhone()
  await signIn(page, phone)
  for (let n = 0; n < chats; n++) {
    const friend = newPhone()
    await aid(page, 'signIn', { phone: friend })
    await aid(page, 'befriend', { phones: [phone, friend] })
    await aid(page, 'say', { from: friend, to: phone, text: `你好 ${n}` })
  }
  await page.route('**/getAllIdentyContacts', (route) =>
    route.fulfill({ json: { code: 1, msg: '', data: [crowd(below)] } }),
  )
}

/** On a slow processor and a slow line: the first start after a sign-in, and the median of the next ten. */
async function times(page: Page, chats: number, below: number) {
  await prepare(page, chats, below)
  const client = await page.context().newCDPSession(page)
  const line = { offline: false, latency: 60, downloadThroughput: 1e7, uploadThroughput: 1e7 }
  await client.send('Network.emulateNetworkConditions', line)
  async function start(fromPaint: boolean) {
    await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    await page.goto('/', { waitUntil: 'commit' })
    const time = await page.evaluate(listTime, fromPaint)
    await client.send('Emulation.setCPUThrottlingRate', { rate: 1 })
    // What follows the start is over.
    await page.waitForTimeout(3000)
    await page.goto('/favicon.svg')
    return time
  }
  const first = await start(false)
  const next: number[] = []
  while (next.length < 10) next.push(await start(true))
  return { first: Math.round(first), next: Math.round(next.sort((a, b) => a - b)[5]!) }
}

/** With 200 chats and 3000 contacts; the baseline has one chat and 27 contacts. */
export const start = {
  names: ['start-first', 'start-list'],
  async run() {
    const server = await serveApp()
    const measure = (chats: number, below: number) =>
      onPhone(server.address, (page) => times(page, chats, below), { serviceWorkers: 'allow' })
    try {
      const [many, few] = [await measure(200, 112), await measure(1, 1)]
      return [
        { name: 'start-first', median: many.first, unit: 'ms', baseline: few.first },
        { name: 'start-list', median: many.next, unit: 'ms', baseline: few.next },
      ]
    } finally {
      await server.remove()
    }
  },
}
