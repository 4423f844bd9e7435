import { expect, signIn, test } from '../harness'

// Recording the test would hold up the screen itself.
test.use({ trace: 'off' })

interface TraceEvent {
  name: string
  tid: number
  pid: number
  /** Microseconds on the processor. */
  tdur?: number
  args?: { name?: string }
}

test('500 pictures kept on the phone scroll without holding up the screen', async ({ page, browser }) => {
  test.slow()
  await signIn(page)
  const scroll = (step: number) =>
    page.evaluate(async (step) => {
      const body = document.querySelector('.page.top .body')!
      const end = body.scrollHeight - body.clientHeight
      for (let top = 0; top < end + step; top += step) {
        body.scrollTop = top
        await new Promise(requestAnimationFrame)
      }
    }, step)
  const kept = page.locator('.portrait[src^=blob]')
  await page.goto('/e2e/pictures-many')
  await expect(kept).not.toHaveCount(0)
  await scroll(800)
  await expect(kept).toHaveCount(500, { timeout: 30_000 })

  await page.reload()
  await expect(kept).not.toHaveCount(0)
  await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)))
  await browser.startTracing(page, { categories: ['toplevel'] })
  await scroll(240)
  const trace: { traceEvents: TraceEvent[] } = JSON.parse((await browser.stopTracing()).toString())
  const screens = trace.traceEvents.filter(({ args }) => args?.name === 'CrRendererMain')
  const tasks = trace.traceEvents.filter(
    ({ name, tid, pid }) =>
      name.includes('RunTask') && screens.some((thread) => thread.tid === tid && thread.pid === pid),
  )
  // Time on the processor, so that other work on this machine does not count.
  expect(Math.max(...tasks.map(({ tdur = 0 }) => tdur / 1000))).toBeLessThan(50)
})
