import { expect, test } from '../harness'

test('the logo stands there before any other file has come', async ({ page }) => {
  const asked: string[] = []
  await page.route(/\.\w+$/, (route) => void asked.push(route.request().url()))
  await page.goto('/', { waitUntil: 'commit' })
  await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint').length)
  await expect(page.getByAltText('Vemo')).toBeVisible()
  await expect.poll(() => asked.join()).toMatch(/\.js.*\.css|\.css.*\.js/)
})

test('signing in takes a few files of code, not dozens', async ({ page, top }) => {
  const scripts: string[] = []
  page.on('response', (response) => {
    if (response.request().resourceType() === 'script') scripts.push(response.url())
  })
  await page.goto('/')
  await expect(top).toHaveAttribute('data-route', '/pages/login/login')
  expect(scripts.length).toBeLessThan(5)
})
