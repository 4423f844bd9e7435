import type { Page } from '@playwright/test'
import { aid, call, openPage, signIn, topScreen } from '../e2e/harness'
import { onPhone, serveApp } from './site'

const median = (values: number[]) => Math.round(values.sort((a, b) => a - b)[values.length >> 1]! * 10) / 10

/** Milliseconds from the server's answer to a tap on "plus" until the number on the page is another one. */
async function countTime() {
  let answered = 0
  const { fetch } = window
  window.fetch = async (...asked) => {
    const reply = await fetch(...asked)
    if (String(asked[0]).includes('saveOrUpdateQuickCart')) answered = performance.now()
    return reply
  }
  const box = document.querySelector('.page.top .count-box')!
  const number = box.querySelector('.number')!
  const before = number.textContent
  box.querySelector<HTMLElement>('[aria-label=增加]')!.click()
  while (number.textContent === before) await new Promise(requestAnimationFrame)
  await new Promise((painted) => setTimeout(painted))
  window.fetch = fetch
  return performance.now() - answered
}

/** Milliseconds until a letter that is typed into the search is painted. */
async function letterTime() {
  const input = document.querySelector<HTMLInputElement>('.page.top .search-box input')!
  const start = performance.now()
  input.value += '茶'
  input.dispatchEvent(new Event('input'))
  await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))
  return performance.now() - start
}

/** On a slow processor, in a list that was scrolled to its end and back. */
async function times(page: Page, count: number) {
  await page.goto('/favicon.svg')
  const { orgCode, quickManager } = await aid(page, 'newOrganisation')
  const skus = ['罐装', '袋装', '散装'].map((skuName) => ({ type: 'add', skuName, minSellNum: 1 }))
  for (let n = 0; n < count; n++) {
    const goods = { quickGoodsName: `龙井${n}`, quickGoodsSkuJson: JSON.stringify(skus) }
    await call(page, quickManager.phone, 'mgr/quickTrade/quickGoods/saveQuickGoods', goods, orgCode)
  }
  await signIn(page, quickManager.phone)
  await openPage(page, `/pages/mgr/quick-trade/sell/quick-goods-sell?createType=3&orgCode=${orgCode}`)
  const groups = topScreen(page).locator('.folding-group')
  while ((await groups.count()) < count) await groups.last().scrollIntoViewIfNeeded()
  await groups.first().getByRole('button').tap()
  const client = await page.context().newCDPSession(page)
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const runs = { count: [] as number[], letter: [] as number[] }
  while (runs.count.length < 15) {
    runs.count.push(await page.evaluate(countTime))
    // What the page reads anew afterwards is over.
    await page.waitForTimeout(500)
    runs.letter.push(await page.evaluate(letterTime))
  }
  return { count: median(runs.count), letter: median(runs.letter) }
}

/** 500 goods to choose from; the baseline has 5. */
export const quickGoods = {
  names: ['quick-count', 'quick-letter'],
  async run() {
    const server = await serveApp()
    try {
      const many = await onPhone(server.address, (page) => times(page, 500))
      const few = await onPhone(server.address, (page) => times(page, 5))
      return [
        { name: 'quick-count', median: many.count, unit: 'ms', baseline: few.count },
        { name: 'quick-letter', median: many.letter, unit: 'ms', baseline: few.letter },
      ]
    } finally {
      await server.remove()
    }
  },
}
