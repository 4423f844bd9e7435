import type { Page } from '@playwright/test'
import { aid, openPage, signIn, topScreen } from '../e2e/harness'
import { onPhone, serveApp } from './site'

const pictures = ['01', '02', '03', '04', '05', '08', '11', '12', '13', '14', '15', '16']

/** Milliseconds from a tap on the last goods in sight until their own page shows their picture. */
async function openTime() {
  const rows = [...document.querySelectorAll<HTMLElement>('.page.top .goods-row')]
  const row = rows.findLast((one) => one.getBoundingClientRect().bottom < innerHeight)!
  const start = performance.now()
  row.click()
  let picture: HTMLImageElement | null = null
  while (!picture?.complete || !picture.naturalWidth) {
    await new Promise(requestAnimationFrame)
    picture = document.querySelector('.page.top .picture-swipe img[src^=blob]')
  }
  await new Promise((painted) => setTimeout(painted))
  return performance.now() - start
}

/** The longest frame, in milliseconds, while the list is flung from its end to its beginning. */
async function flingTime() {
  const list = document.querySelector('.page.top .paged-list')!
  list.scrollTop = list.scrollHeight
  await new Promise((done) => setTimeout(done, 500))
  let longest = 0
  let last = await new Promise<number>(requestAnimationFrame)
  while (list.scrollTop > 0) {
    list.scrollTop -= 400
    const now = await new Promise<number>(requestAnimationFrame)
    longest = Math.max(longest, now - last)
    last = now
  }
  return longest
}

async function median(run: () => Promise<number>) {
  const values: number[] = []
  while (values.length < 9) values.push(await run())
  return Math.round(values.sort((a, b) => a - b)[4]! * 10) / 10
}

/** On a slow processor, in the results of a search that were all scrolled through. */
async function times(page: Page, count: number) {
  await page.goto('/favicon.svg')
  const { orgCode, orgShortName, employee } = await aid(page, 'newOrganisation')
  const goods = Array.from({ length: count }, (_, n) => {
    const picture = `goods-${pictures[n % pictures.length]}`
    return [`${orgShortName}龙井 ${n}号`, '绿茶', picture, 90 + n, 98 + n, 5] as const
  })
  await aid(page, 'sell', { orgCode, goods: goods.map((one) => [...one]) })
  await signIn(page, employee.phone)
  await openPage(page, `/pages/open/shop/goods/search/search_goods?keyword=${orgShortName}`)
  const rows = topScreen(page).locator('.goods-row')
  await rows.first().waitFor()
  while ((await rows.count()) < count)
    await page.evaluate(() => document.querySelector('.paged-list')!.scrollBy(0, 1e6))
  const client = await page.context().newCDPSession(page)
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const fling = await median(() => page.evaluate(flingTime))
  const open = await median(async () => {
    const time = await page.evaluate(openTime)
    await page.goBack()
    await page.waitForTimeout(500)
    return time
  })
  return { fling, open }
}

/** 600 goods that were found; the baseline has 20. */
export const goodsPage = {
  names: ['goods-open', 'goods-fling'],
  async run() {
    const server = await serveApp()
    try {
      const many = await onPhone(server.address, (page) => times(page, 600))
      const few = await onPhone(server.address, (page) => times(page, 20))
      return [
        { name: 'goods-open', median: many.open, unit: 'ms', baseline: few.open },
        { name: 'goods-fling', median: many.fling, unit: 'ms', baseline: few.fling },
      ]
    } finally {
      await server.remove()
    }
  },
}
