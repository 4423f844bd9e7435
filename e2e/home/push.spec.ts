import type { BrowserContext, Page } from '@playwright/test'
import type { PushPayload } from '../../contract/push'
import { findChromium } from '../../scripts/chromium.js'
import { aid, expect, newPhone, showApp, signIn, test, topScreen } from '../harness'

test.use({ launchOptions: { executablePath: findChromium() } })

const news: PushPayload = {
  title: '订单提醒',
  content: '您有一个新的订单',
  actionEvent: { actionType: 'navigateTo', actionContent: '/pages/open/public_tip?title=新订单' },
  cover: true,
  notifyId: 'order',
}

/** Chromium loses a notification that is asked for while it comes up: then another one is sent. */
const sendUntil = (send: () => Promise<unknown>, arrived: () => Promise<unknown>) =>
  expect(async () => {
    await send()
    await arrived()
  }).toPass()

/** Pushes until the phone listens; a later push replaces the one before. */
const pushUntil = (page: Page, phone: string, arrived: () => Promise<unknown>) =>
  sendUntil(() => aid(page, 'push', { phone, ...news }), arrived)

/** Opens the app for a new person once its service worker runs. */
async function openApp(page: Page) {
  const phone = newPhone()
  await signIn(page, phone)
  await page.goto('/')
  await page.evaluate(async () => {
    const { active } = await navigator.serviceWorker.ready
    while (active!.state !== 'activated') await new Promise((resolve) => setTimeout(resolve, 50))
  })
  return phone
}

/** Taps the notification as the phone would; only the phone itself can bring a window to the front. */
const tapNotification = (context: BrowserContext) =>
  context.serviceWorkers()[0]!.evaluate(async () => {
    const worker = self as unknown as { registration: ServiceWorkerRegistration }
    const [notification] = await worker.registration.getNotifications()
    const event = Object.assign(new Event('notificationclick'), {
      notification,
      waitUntil: (work: Promise<unknown>) => work.catch(() => {}),
    })
    dispatchEvent(event)
  })

const expectShown = (page: Page, titles: string[]) =>
  expect
    .poll(
      () =>
        page.evaluate(async () => {
          const notifications = await (await navigator.serviceWorker.ready).getNotifications()
          return notifications.map(({ title }) => title).sort()
        }),
      { timeout: 4000 },
    )
    .toEqual(titles.sort())

test.describe('where the browser shows notifications', () => {
  test.use({ serviceWorkers: 'allow', permissions: ['notifications'] })

  test('a push reaches the app in the background, and a tap opens the page it names', async ({
    page,
    context,
    top,
  }) => {
    const phone = await openApp(page)
    await showApp(page, false)
    await pushUntil(page, phone, () => expectShown(page, ['订单提醒']))
    await tapNotification(context)
    await expect(top).toHaveAttribute('data-route', '/pages/open/public_tip')
    await expectShown(page, [])
  })

  test('what announced messages of the open chat goes once the person is back', async ({ page, top }) => {
    const [phone, friend] = [await openApp(page), newPhone()]
    const say = (text: string) => aid(page, 'say', { from: friend, to: phone, text })
    await aid(page, 'signIn', { phone: friend })
    await aid(page, 'befriend', { phones: [phone, friend] })
    await say('在吗')
    await top.locator('.conversations').getByRole('button', { name: '在吗' }).tap()
    await expect(top.getByPlaceholder('说点什么')).toBeVisible()
    await showApp(page, false)
    await pushUntil(page, phone, () => expectShown(page, ['订单提醒']))
    await sendUntil(
      () => say('到了'),
      () => expectShown(page, ['订单提醒', `用户${friend.slice(-4)}`]),
    )
    await showApp(page, true)
    await expectShown(page, ['订单提醒'])
  })

  test('a tap while the app is closed counts once, at its next start', async ({ page, context }) => {
    const phone = await openApp(page)
    await pushUntil(page, phone, () => expectShown(page, ['订单提醒']))
    await page.goto('about:blank')
    await tapNotification(context)
    const opened = await context.newPage()
    await opened.goto('/')
    await expect(topScreen(opened)).toHaveAttribute('data-route', '/pages/open/public_tip')
    expect(await opened.evaluate(() => caches.has('tapped-notification'))).toBe(false)
  })
})

test('without notifications a banner shows the push, and a tap opens its page', async ({ page, top }) => {
  const phone = newPhone()
  await signIn(page, phone)
  await page.goto('/')
  const banner = page.getByRole('button', { name: '您有一个新的订单' })
  await pushUntil(page, phone, () => banner.click({ timeout: 4000 }))
  await expect(top).toHaveAttribute('data-route', '/pages/open/public_tip')
  await expect(banner).toBeHidden()
  await page.reload()
  await pushUntil(page, phone, () => expect(banner).toBeVisible({ timeout: 4000 }))
})

test('a stream of pushes that has gone silent is opened anew', async ({ page }) => {
  await signIn(page, newPhone())
  await page.clock.install()
  await Promise.all([page.waitForResponse(/\/push\?/), page.goto('/')])
  const again = page.waitForResponse(/\/push\?/)
  // Twice as long as it may be silent: that it has opened may still be on its way to the app.
  await page.clock.runFor(200_000)
  await again
})
