import type { Page } from '@playwright/test'
import { beWrittenTo, expect, holdBack, newPhone, press, signIn, test, topScreen } from '../harness'

const row = (page: Page, text: string) =>
  topScreen(page).locator('.conversations').getByRole('button', { name: text })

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

test('chats that do not come are not taken for none, and can be asked for again', async ({ page, top }) => {
  await signIn(page, newPhone())
  // The chat service is reached, and says nothing.
  let silent = true
  const reached = new Promise<void>((resolve) =>
    page.routeWebSocket(/\/im$/, (socket) => {
      if (!silent) socket.connectToServer()
      resolve()
    }),
  )
  await page.goto('/')
  await reached
  await expect(top.getByLabel('加载中')).toBeVisible()
  await expect(top.getByText('加载失败，请检查网络')).toBeVisible()
  silent = false
  await top.getByRole('button', { name: '重试' }).tap()
  await expect(row(page, '系统通知')).toBeVisible({ timeout: 20_000 })
})

test('the second of two quick taps on the send button sends and opens nothing, also before the login', async ({
  openPhone,
}) => {
  const phone = newPhone()
  const page = await openPhone(phone)
  await beWrittenTo(page, phone, '周五见')
  await row(page, '周五见').tap()
  const top = topScreen(page)
  const field = top.getByPlaceholder('说点什么')
  await expect(field).toBeVisible()
  const accounts = await holdBack(page, 'getImIdentityLoginKey')
  await page.reload()
  await field.fill('好')
  await expect(page.locator('#splash')).toHaveCount(0)
  const send = top.getByRole('button', { name: '发送', exact: true })
  const { x, y } = (await send.boundingBox())!
  await page.touchscreen.tap(x + 9, y + 9)
  await page.touchscreen.tap(x + 9, y + 9)
  accounts.letGo()
  await expect(send).toHaveCount(0)
  await expect(top.getByText('好', { exact: true })).toBeVisible()
  await expect(top.locator('[aria-expanded=true]')).toHaveCount(0)
})

test('who has two phones goes on chatting on the one that they take up', async ({ openPhone }) => {
  const phone = newPhone()
  const first = await openPhone(phone)
  await beWrittenTo(first, phone, '在吗')
  await row(first, '在吗').tap()
  const second = await openPhone(phone)
  await expect(row(second, '在吗')).toBeVisible()

  await first.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(async () => {
    await topScreen(first).getByPlaceholder('说点什么').fill('在的')
    await topScreen(first).getByRole('button', { name: '发送', exact: true }).tap()
    await expect(topScreen(first).locator('.bubble', { hasText: '在的' })).toBeVisible({ timeout: 1000 })
  }).toPass()
  await expect(topScreen(first).getByRole('button', { name: '重新发送' })).toHaveCount(0)
})

test('without a network a chat is not deleted, which is said at once', async ({ openPhone }) => {
  const phone = newPhone()
  const page = await openPhone(phone)
  const top = topScreen(page)
  await beWrittenTo(page, phone, '周五见')
  await press(page, row(page, '周五见'))
  await top.getByRole('menuitem', { name: '删除该聊天' }).tap()
  await page.context().setOffline(true)
  await top.getByRole('button', { name: '确认' }).tap()
  await expect(page.getByText('删除该聊天失败,请检查网络!')).toBeVisible({ timeout: 3000 })
  await page.context().setOffline(false)
  await top.getByRole('button', { name: '确认' }).tap()
  await expect(row(page, '周五见')).toBeHidden()
})
