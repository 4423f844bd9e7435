import type { Page } from '@playwright/test'
import { aid, expect, newPhone, pick, press, test, topScreen, withMicrophone } from '../harness'
import { laterBy, ownServer } from '../own-server'

test.use(withMicrophone)

const row = (page: Page, name: string) =>
  topScreen(page).locator('.conversations').getByRole('button', { name })

/** Starts a phone again until it has kept, and told so, all that has happened. */
const tellKept = (page: Page) =>
  expect(async () => {
    const chats = page.waitForEvent('websocket', (socket) => socket.url().endsWith('/im'))
    await page.reload()
    const socket = await chats
    const [reply, ping] = await Promise.all([
      socket.waitForEvent('framereceived', ({ payload }) => String(payload).includes('"resumed":')),
      socket.waitForEvent('framesent', ({ payload }) => String(payload).startsWith('ping')),
      socket.waitForEvent('framereceived', ({ payload }) => payload === 'pong'),
    ])
    const [, number] = /"number":(\d+)/.exec(String(reply.payload))!
    expect(ping.payload).toBe(`ping ${number}`)
  }).toPass()

test('who opens a chat after ten days hears and sees what came, on both phones', async ({ openPhone }) => {
  const server = await ownServer()
  try {
    const phones: [string, string] = [newPhone(), newPhone()]
    const ann = await openPhone(phones[0], server.address)
    const bobs = [await openPhone(phones[1], server.address), await openPhone(phones[1], server.address)]
    const top = topScreen(ann)
    await aid(ann, 'befriend', { phones })
    await aid(ann, 'say', { from: phones[1], to: phones[0], text: '在吗' })

    const files: string[] = []
    for (const bob of bobs)
      bob.on('response', (response) => {
        if (response.request().method() === 'GET' && response.url().includes('/files/'))
          files.push(response.url())
      })
    await row(ann, '在吗').tap()
    await top.getByRole('button', { name: '更多', exact: true }).tap()
    await pick(ann, top.getByRole('button', { name: '发送图片' }), 'server/seed/pictures/goods-01.webp')
    await expect(row(bobs[0]!, '[图片]')).toBeVisible()
    await top.getByRole('button', { name: '语音', exact: true }).tap()
    await press(ann, top.getByRole('button', { name: '按住 说话' }), 2500)
    for (const bob of bobs) await expect(row(bob, '[语音]')).toBeVisible()
    await expect.poll(() => new Set(files).size).toBe(2)

    for (const page of [ann, ...bobs]) await tellKept(page)
    await server.kill()
    await server.start(10)
    for (const url of files)
      await expect.poll(async () => (await ann.request.head(url)).status(), { message: url }).toBe(404)
    for (const bob of bobs) {
      await bob.addInitScript(laterBy(10))
      await bob.reload()
      await row(bob, '[语音]').tap()
      const voice = topScreen(bob).getByRole('button', { name: /^语音 [1-9]/ })
      await voice.tap()
      await expect(voice).toHaveAttribute('aria-pressed', 'true')
      await expect(
        topScreen(bob).getByRole('button', { name: '图片' }).locator('img[src^=blob]'),
      ).toBeVisible()
    }
  } finally {
    await server.remove()
  }
})
