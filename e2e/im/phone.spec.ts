import type { Page } from '@playwright/test'
import {
  aid,
  beWrittenTo,
  expect,
  holdBack,
  newPhone,
  openPage,
  pick,
  press,
  settled,
  signIn,
  test,
  topScreen,
} from '../harness'

const row = (page: Page, text: string) =>
  topScreen(page).locator('.conversations').getByRole('button', { name: text })

test('chats are there at the next start, before any reply and without the server too', async ({
  openPhone,
}) => {
  const phone = newPhone()
  const page = await openPhone(phone)
  await expect(topScreen(page).getByText('还没有聊天')).toBeVisible()
  await beWrittenTo(page, phone, '周五见')
  await expect(row(page, '周五见')).toBeVisible()

  await page.route(/\/vemo\/api\/|\/im/, (route) => route.abort())
  await page.routeWebSocket(/.*/, (socket) => socket.close())
  await page.reload()
  await row(page, '周五见').tap()
  await expect(topScreen(page).getByText('周五见')).toBeInViewport()
})

test('a damaged database is told of and made whole: from what can be read, and from the service', async ({
  openPhone,
}) => {
  const phone = newPhone()
  const page = await openPhone(phone)
  await beWrittenTo(page, phone, '周五见')
  /** Overwrites a page of the file while the app is closed. */
  const damage = async (number: number) => {
    await page.goto('/favicon.svg')
    const done = await page.evaluate(async (number) => {
      const root = await navigator.storage.getDirectory()
      const folder = await (await root.getDirectoryHandle('databases')).getDirectoryHandle('.opaque')
      let damaged = 0
      for await (const handle of folder.values() as AsyncIterable<FileSystemFileHandle>) {
        const name = await (await handle.getFile()).slice(0, 512).text()
        if (!/_im\.db\0/.test(name)) continue
        const file = await handle.createWritable({ keepExistingData: true })
        await file.write({ type: 'write', position: 4096 + 8192 * (number - 1), data: new Uint8Array(8192) })
        await file.close()
        damaged++
      }
      return damaged
    }, number)
    expect(done).toBe(1)
    await page.goto('/')
    // Some damage shows only when the chat is read.
    await Promise.all([expect(page.getByText('聊天记录文件有损坏')).toBeVisible(), row(page, '周五见').tap()])
    await expect(topScreen(page).getByText('周五见')).toBeInViewport()
  }
  await expect(row(page, '周五见')).toBeVisible()
  await page.waitForTimeout(1500)
  // The page from which all messages are found.
  await damage(4)
  await page.route(/\/vemo\/api\/|\/im/, (route) => route.abort())
  await page.routeWebSocket(/.*/, (socket) => socket.close())
  await damage(1)
})

test('who has lost their chats to the browser is told once, and gets the last ones back', async ({
  openPhone,
}) => {
  const phone = newPhone()
  const page = await openPhone(phone)
  await beWrittenTo(page, phone, '周五见')
  await expect(row(page, '周五见')).toBeVisible()
  await page.waitForTimeout(1500)
  await page.reload()
  await expect(row(page, '周五见')).toBeVisible()
  await page.goto('/favicon.svg')
  const clear = () =>
    page.evaluate(async () => {
      const root = await navigator.storage.getDirectory()
      await root.removeEntry('databases', { recursive: true })
    })
  // The page that has just gone may still hold them.
  await expect(clear).toPass()
  const cleared = page.getByText('聊天记录已被浏览器清除')
  await page.goto('/')
  await expect(cleared).toBeVisible()
  await expect(row(page, '周五见')).toBeVisible()
  await page.waitForTimeout(1500)
  await page.reload()
  await row(page, '周五见').tap()
  await expect(topScreen(page).getByText('周五见')).toBeInViewport()
  await expect(cleared).toBeHidden()
})

test('chats go on, and what waits is sent, when the browser clears the files of the open app', async ({
  openPhone,
}) => {
  const phone = newPhone()
  const page = await openPhone(phone)
  await beWrittenTo(page, phone, '收到了')
  await beWrittenTo(page, phone, '周五见')
  let isCut = false
  let cut = () => {}
  await page.routeWebSocket(/\/im$/, (socket) => {
    cut = () => void socket.close()
    if (isCut) cut()
    else socket.connectToServer()
  })
  await page.reload()
  await row(page, '周五见').tap()
  const top = topScreen(page)
  const bubbles = top.locator('.bubble')
  const say = async (text: string) => {
    await top.getByPlaceholder('说点什么').fill(text)
    await top.getByRole('button', { name: '发送', exact: true }).tap()
    await expect(bubbles.last()).toHaveText(text)
  }
  await expect(bubbles).toHaveText('周五见')
  isCut = true
  cut()
  await say('好')
  const session = await page.context().newCDPSession(page)
  const { origin } = new URL(page.url())
  await session.send('Storage.clearDataForOrigin', { origin, storageTypes: 'file_systems' })
  await say('几点')
  isCut = false
  await expect(top.locator('.sending')).toHaveCount(0)
  await say('在哪')
  await expect(page.getByText('手机存储空间不足')).toBeHidden()
  await page.goBack()
  await row(page, '在哪').tap()
  await expect(bubbles).toHaveText(['周五见', '好', '几点', '在哪'])
  await page.goto('/')
  await expect(row(page, '收到了')).toBeVisible()
})

test('of many chats only those near the window are drawn, and all are found on the way down', async ({
  page,
  top,
}) => {
  const phone = newPhone()
  await signIn(page, phone)
  await Promise.all(Array.from({ length: 50 }, (_, number) => beWrittenTo(page, phone, `第${number}位`)))
  await page.goto('/')
  const rows = top.locator('.conversations .person-row')
  await expect(rows.nth(19)).toBeAttached()
  await page.waitForTimeout(500)
  expect(await rows.count()).toBeLessThan(30)
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    await expect(rows).toHaveCount(51, { timeout: 300 })
  }).toPass()

  // Who looks for somebody to forward to is not taken back to the top when a message comes.
  await openPage(page, '/pages/chat/chat-forward?forwardType=0')
  const receivers = top.locator('.person-row')
  await expect(async () => {
    await receivers.last().scrollIntoViewIfNeeded()
    await expect(receivers).toHaveCount(50, { timeout: 300 })
  }).toPass()
  await beWrittenTo(page, phone, '在吗')
  await expect(receivers).toHaveCount(51)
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
  await topScreen(page).getByRole('button', { name: '更多', exact: true }).tap()
  const uploaded = page.waitForResponse((response) => response.url().endsWith('/im/files') && response.ok())
  await pick(
    page,
    topScreen(page).getByRole('button', { name: '发送图片' }),
    'server/seed/pictures/goods-01.webp',
  )
  await expect(topScreen(page).getByRole('button', { name: '图片' }).locator('img')).toBeInViewport()
  await uploaded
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
  // A slow one may still come.
  await page.waitForTimeout(7000)
  await expect(top.getByText('加载失败，请检查网络')).toBeHidden()
  await expect(top.getByText('加载失败，请检查网络')).toBeVisible({ timeout: 20_000 })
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
  await settled(page)
  const send = top.getByRole('button', { name: '发送', exact: true })
  const { x, y } = (await send.boundingBox())!
  await page.touchscreen.tap(x + 9, y + 9)
  await page.touchscreen.tap(x + 9, y + 9)
  accounts.letGo()
  await expect(send).toHaveCount(0)
  await expect(top.getByText('好', { exact: true })).toBeVisible()
  await expect(top.locator('[aria-expanded=true]')).toHaveCount(0)
})

test('who has two phones chats on both', async ({ openPhone }) => {
  const phone = newPhone()
  const [first, second] = [await openPhone(phone), await openPhone(phone)]
  const texts = (page: Page) => topScreen(page).locator('.bubble')
  await beWrittenTo(first, phone, '在吗')
  await row(first, '在吗').tap()
  await row(second, '在吗').tap()
  for (const [one, text] of [
    [first, '在的'],
    [second, '怎么了'],
  ] as const) {
    await topScreen(one).getByPlaceholder('说点什么').fill(text)
    await topScreen(one).getByRole('button', { name: '发送', exact: true }).tap()
    for (const page of [first, second]) await expect(texts(page).last()).toHaveText(text)
  }
  const third = await openPhone(phone)
  await row(third, '怎么了').tap()
  for (const page of [first, second, third]) await expect(texts(page)).toHaveText(['在吗', '在的', '怎么了'])

  await topScreen(first).getByRole('button', { name: '更多', exact: true }).tap()
  const picture = 'server/seed/pictures/avatar-01.png'
  await pick(first, topScreen(first).getByRole('button', { name: '发送图片' }), picture)
  await expect(topScreen(second).getByRole('button', { name: '图片' }).locator('img')).toBeInViewport()

  await press(first, texts(first).nth(1))
  await topScreen(first).getByRole('menuitem', { name: '删除' }).tap()
  for (const page of [first, second]) await expect(texts(page)).toHaveText(['在吗', '怎么了'])
  for (const page of [first, second]) await page.goBack()
  await press(second, row(second, '图片'))
  await topScreen(second).getByRole('menuitem', { name: '删除该聊天' }).tap()
  await topScreen(second).getByRole('button', { name: '确认' }).tap()
  for (const page of [first, second]) await expect(row(page, '图片')).toHaveCount(0)
})

test('a phone closed right after sending, deleting and choosing pictures does it at its next start', async ({
  openPhone,
}) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  const [page, friend] = [await openPhone(phones[0]), await openPhone(phones[1])]
  await aid(page, 'befriend', { phones })
  for (const text of ['删掉', '看看照片']) await aid(page, 'say', { from: phones[1], to: phones[0], text })
  const top = topScreen(page)
  await row(page, '看看照片').tap()
  await expect(top.getByText('删掉')).toBeInViewport()
  // From now on nothing that the phone says is heard.
  await page.route('**/im/files', (route) => route.abort())
  await page.routeWebSocket(/\/im$/, (socket) => {
    const server = socket.connectToServer()
    socket.onMessage((text) => String(text).includes('"login"') && server.send(text))
  })
  await page.reload()
  await press(page, top.getByText('删掉'))
  await top.getByRole('menuitem', { name: '删除' }).tap()
  await expect(top.getByText('删掉')).toHaveCount(0)
  await top.getByRole('button', { name: '更多', exact: true }).tap()
  const pictures = [1, 2, 3, 4, 5].map((number) => `server/seed/pictures/avatar-0${number}.png`)
  await pick(page, top.getByRole('button', { name: '发送图片' }), pictures)
  await expect(top.getByRole('button', { name: '图片' })).toHaveCount(5)
  await top.getByPlaceholder('说点什么').fill('好看吗')
  await top.getByRole('button', { name: '发送', exact: true }).tap()
  await expect(top.getByPlaceholder('说点什么')).toHaveValue('')
  const context = page.context()
  await page.close()

  const again = await context.newPage()
  await again.goto('/')
  await row(friend, '好看吗').or(row(friend, '图片')).tap()
  await expect(topScreen(friend).getByRole('button', { name: '图片' })).toHaveCount(5)
  await expect(topScreen(friend).getByText('好看吗')).toBeVisible()
  await row(again, '好看吗').or(row(again, '图片')).tap()
  await expect(topScreen(again).getByRole('button', { name: '图片' })).toHaveCount(5)
  await expect(topScreen(again).getByLabel('加载中')).toHaveCount(0)
  await expect(topScreen(again).getByText('删掉')).toHaveCount(0)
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

test('who signs in for the first time is said to be away no more; pictures chosen without a network wait for it', async ({
  openPhone,
}) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  const page = await openPhone(phones[0])
  const top = topScreen(page)
  await aid(page, 'signIn', { phone: phones[1] })
  await aid(page, 'befriend', { phones })
  await aid(page, 'say', { from: phones[1], to: phones[0], text: '在吗' })
  await row(page, '在吗').tap()
  const away = top.getByText('对方不在线')
  await expect(away).toBeVisible()
  const friend = await openPhone(phones[1])
  await expect(away).toBeHidden()

  await top.getByRole('button', { name: '更多', exact: true }).tap()
  const button = top.getByRole('button', { name: '发送图片' })
  await expect(button).toBeVisible()
  await page.context().setOffline(true)
  // Large enough to be made smaller first.
  await pick(page, button, 'server/seed/pictures/goods-01.webp')
  await expect(top.getByRole('button', { name: '图片' })).toBeVisible()
  await page.waitForTimeout(500)
  await expect(top.getByRole('button', { name: '重新发送' })).toHaveCount(0)
  await page.context().setOffline(false)
  await expect(row(friend, '[图片]')).toBeVisible({ timeout: 30_000 })
})
