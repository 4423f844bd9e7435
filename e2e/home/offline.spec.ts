import { expect, test } from '../harness'

test.use({ serviceWorkers: 'allow' })

test('once its files are kept, the app opens and every page too without the server', async ({
  page,
  context,
  top,
}) => {
  await page.goto('/')
  await expect(top).toHaveAttribute('data-route', '/pages/login/login')
  await page.evaluate(async () => {
    const { active, installing, waiting } = await navigator.serviceWorker.ready
    const worker = active ?? waiting ?? installing!
    while (worker.state !== 'activated') await new Promise((resolve) => setTimeout(resolve, 50))
  })
  await context.setOffline(true)
  await page.goto('/pages/open/public_tip')
  await expect(top).toHaveAttribute('data-route', '/pages/open/public_tip')
  await page.goBack()
  await expect(top).toHaveAttribute('data-route', '/pages/login/login')
})
