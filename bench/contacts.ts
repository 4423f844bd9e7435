import type { Page } from '@playwright/test'
import { crowd } from '../e2e/contacts/crowd'
import { samplePhones, signIn } from '../e2e/harness'
import { onPhone, serveApp } from './site'

/** Milliseconds from a tap in the page on top until a name is painted in the window. */
async function timeOf([label, name]: string[]) {
  const start = performance.now()
  const buttons = document.querySelectorAll<HTMLElement>('.page.top button')
  ;[...buttons].find(({ textContent }) => textContent?.trim() === label)!.click()
  for (;;) {
    const rows = [...document.querySelectorAll('.page.top .letter-list .person-row')]
    const y = rows.find((row) => row.textContent!.trim() === name)?.getBoundingClientRect().y ?? -1
    if (y >= 0 && y < innerHeight) break
    await new Promise(requestAnimationFrame)
  }
  await new Promise((painted) => setTimeout(painted))
  return performance.now() - start
}

/** On a slow processor: opening the contacts for the first time, and a tap on a letter far down. */
async function times(page: Page, below: number) {
  await page.route('**/getAllIdentyContacts', (route) =>
    route.fulfill({ json: { code: 1, msg: '', data: [crowd(below)] } }),
  )
  await signIn(page, samplePhones.person)
  const client = await page.context().newCDPSession(page)
  const runs: { open: number; letter: number }[] = []
  while (runs.length < 9) {
    await client.send('Emulation.setCPUThrottlingRate', { rate: 1 })
    await page.goto('/')
    await page.locator('.conversations .person-row').first().waitFor()
    // What follows the start is over.
    await page.waitForTimeout(2500)
    await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    const open = await page.evaluate(timeOf, ['联系人', 'A-0'])
    await page.waitForTimeout(500)
    runs.push({ open, letter: await page.evaluate(timeOf, ['T', 'T-0']) })
  }
  const median = (values: number[]) => Math.round(values.sort((a, b) => a - b)[4]!)
  return { open: median(runs.map(({ open }) => open)), letter: median(runs.map(({ letter }) => letter)) }
}

/** 3000 contacts; the baseline has 27. */
export const contacts = {
  names: ['contacts-open', 'contacts-letter'],
  async run() {
    const server = await serveApp()
    try {
      const many = await onPhone(server.address, (page) => times(page, 112))
      const few = await onPhone(server.address, (page) => times(page, 1))
      return [
        { name: 'contacts-open', median: many.open, unit: 'ms', baseline: few.open },
        { name: 'contacts-letter', median: many.letter, unit: 'ms', baseline: few.letter },
      ]
    } finally {
      await server.remove()
    }
  },
}
