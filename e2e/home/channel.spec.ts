import type { Page } from '@playwright/test'
import { aid, expect, newPhone, signIn, test, topScreen } from '../harness'
import { ownServer } from '../own-server'

/** Opens the drawer that shows the person's name. */
const openDrawer = (page: Page) => topScreen(page).getByRole('button', { name: '个人中心' }).click()
const nameOn = (page: Page) => topScreen(page).getByRole('heading', { level: 2 }).first()

test('a name that changes at the server shows on every phone of the person', async ({ openPhone }) => {
  const phone = newPhone()
  const phones = [await openPhone(phone), await openPhone(phone)]
  for (const page of phones) await openDrawer(page)
  await aid(phones[0]!, 'changeAccount', { phone, nickName: '周二鸣' })
  for (const page of phones) await expect(nameOn(page)).toHaveText('周二鸣')
})

test('what changes while a phone starts shows there too', async ({ page }) => {
  const phone = newPhone()
  await signIn(page, phone)
  let open = () => {}
  const opened = new Promise<void>((resolve) => (open = resolve))
  await page.routeWebSocket(/\/ws\?/, async (socket) => {
    await opened
    socket.connectToServer()
  })
  await page.goto('/')
  await openDrawer(page)
  await expect(nameOn(page)).toHaveText(`用户${phone.slice(-4)}`)
  await aid(page, 'changeAccount', { phone, nickName: '周四鸣' })
  open()
  await expect(nameOn(page)).toHaveText('周四鸣')
})

test('a killed server has all phones back within three seconds of its return', async ({ openPhone }) => {
  test.setTimeout(120_000)
  const server = await ownServer()
  try {
    const phone = newPhone()
    const phones: Page[] = []
    for (let count = 0; count < 3; count++) phones.push(await openPhone(phone, server.address))
    for (const page of phones) await openDrawer(page)

    await server.kill()
    // Longer than browsers let a page try new sockets without holding them back.
    await phones[0]!.waitForTimeout(15_000)
    let frames = 0
    for (const page of phones)
      page.on('websocket', (socket) =>
        socket.on('framereceived', ({ payload }) => String(payload).includes('refreshAccount') && frames++),
      )
    await server.start()
    await phones[0]!.waitForTimeout(3000)
    await aid(phones[0]!, 'changeAccount', { phone, nickName: '周三鸣' })
    for (const page of phones) await expect(nameOn(page)).toHaveText('周三鸣')
    expect(frames, 'one connection each').toBe(3)
  } finally {
    await server.remove()
  }
})
