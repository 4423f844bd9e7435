import type { Page } from '@playwright/test'
import { aid, expect, newPhone, signIn, test, topScreen } from '../harness'

const row = (page: Page, text: string) =>
  topScreen(page).locator('.conversations').getByRole('button', { name: text })

/** A friend of the person writes to them. */
async function beWrittenTo(page: Page, phone: string, text: string) {
  const friend = newPhone()
  await aid(page, 'signIn', { phone: friend })
  await aid(page, 'befriend', { phones: [phone, friend] })
  await aid(page, 'say', { from: friend, to: phone, text })
}

test('chats are there at the next start, before any reply and without the server too', async ({
  openPhone,
}) => {
  const phone = newPhone()
  const page = await openPhone(phone)
  await beWrittenTo(page, phone, '周五见')
  await expect(row(page, '周五见')).toBeVisible()

  await page.route(/\/vemo\/api\/|\/im/, (route) => route.abort())
  await page.routeWebSocket(/.*/, (socket) => socket.close())
  await page.reload()
  await row(page, '周五见').tap()
  await expect(topScreen(page).getByText('周五见')).toBeInViewport()
})

test('a private window without files says that chats will not last, and chats all the same', async ({
  page,
}) => {
  const phone = newPhone()
  const noFiles = `navigator.storage.getDirectory = () => Promise.reject(new DOMException('', 'SecurityError'))`
  await page.addInitScript(noFiles)
  await page.route(/worker-[\w-]+\.js$/, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: `${noFiles};${await response.text()}` })
  })
  await signIn(page, phone)
  await page.goto('/')
  await expect(page.getByText('聊天记录在关闭后会消失')).toBeVisible()
  await beWrittenTo(page, phone, '周五见')
  await row(page, '周五见').tap()
  await expect(topScreen(page).getByText('周五见')).toBeInViewport()
})

test('chats that are still to come are not taken for none', async ({ page, top }) => {
  await signIn(page, newPhone())
  // The chat service is reached, and says nothing.
  const reached = new Promise<void>((resolve) => page.routeWebSocket(/\/im$/, () => resolve()))
  await page.goto('/')
  await reached
  await expect(top.getByLabel('加载中')).toBeVisible()
})

test('the second of two quick taps on the send button opens nothing', async ({ openPhone }) => {
  const phone = newPhone()
  const page = await openPhone(phone)
  await beWrittenTo(page, phone, '周五见')
  await row(page, '周五见').tap()
  const top = topScreen(page)
  await top.getByPlaceholder('说点什么').fill('好')
  const send = top.getByRole('button', { name: '发送', exact: true })
  const { x, y } = (await send.boundingBox())!
  await page.touchscreen.tap(x + 9, y + 9)
  await page.touchscreen.tap(x + 9, y + 9)
  await expect(send).toHaveCount(0)
  await expect(top.getByText('好', { exact: true })).toBeVisible()
  await expect(top.locator('[aria-expanded=true]')).toHaveCount(0)
})
