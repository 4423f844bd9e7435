import { readdirSync } from 'node:fs'
import { expect, signIn, test } from '../harness'

test('two fingers enlarge a page, which no part takes for a keyboard', async ({ page, context }) => {
  await signIn(page)
  await page.goto('/e2e/look')
  await expect(page.locator('#splash')).toHaveCount(0)
  const client = await context.newCDPSession(page)
  await client.send('Input.synthesizePinchGesture', { x: 187, y: 400, scaleFactor: 2 })
  const seen = () =>
    page.evaluate(() => ({
      scale: Math.round(visualViewport!.scale),
      keyboard: parseFloat(document.documentElement.style.getPropertyValue('--keyboard')) || 0,
    }))
  await expect.poll(seen).toEqual({ scale: 2, keyboard: 0 })
})

test("a screen's own styles count more than those of the blocks in it", async ({ page }) => {
  await signIn(page)
  await page.goto('/e2e/look')
  // The circle beside a message is smaller than others.
  await expect(page.locator('.sending')).toHaveCSS('width', '16px')
})

/** Screens that stand alone; the others leave when they are given nothing. */
const screens = readdirSync('src/pages', { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!init|cropper|version-upgrade)\.vue$/.test(file))
  .map((file) => `/pages/${file.replaceAll('\\', '/').replace('.vue', '')}`)

test('every screen bears a narrow window with texts 1.4 times as large', async ({ page, top }) => {
  test.setTimeout(30_000 + screens.length * 2000)
  await page.setViewportSize({ width: 320, height: 568 })
  await signIn(page)
  await page.goto('/e2e/look')
  await expect(page.locator('#splash')).toHaveCount(0)
  await page.addStyleTag({ content: 'body { -webkit-text-size-adjust: 140% !important }' })

  const faults: string[] = []
  for (const screen of ['/e2e/look', ...screens]) {
    await page.evaluate(
      (screen) => (window as unknown as { reLaunch(url: string): Promise<unknown> }).reLaunch(screen),
      screen,
    )
    // What the server tells is drawn too.
    await page.waitForTimeout(300)
    const found = await top.evaluate((frame) => {
      const body = frame.querySelector('.body')!
      const tooWide = [...frame.querySelectorAll('*')].filter(
        (element) =>
          element === body ||
          (!element.childElementCount &&
            element.textContent?.trim() &&
            element.clientWidth &&
            getComputedStyle(element).overflowX === 'visible'),
      )
      return tooWide
        .filter((element) => element.scrollWidth > element.clientWidth + 1)
        .map((element) => `${element.className} ${element.textContent?.trim().slice(0, 20)}`)
    })
    faults.push(...found.map((fault) => `${screen}: ${fault}`))
  }
  expect(faults).toEqual([])
})
