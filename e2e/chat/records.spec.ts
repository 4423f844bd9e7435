import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'
import { aid, expect, holdBack, newPhone, openPage, pick, press, test, topScreen } from '../harness'

declare const window: Window & { database: typeof import('@/platform/database').$sqliteDbUtil }

const row = (page: Page, name: string) =>
  topScreen(page).locator('.conversations').getByRole('button', { name })

/** Two friends, the first of whom has the chat open in which the second has written. Gives its address. */
async function chatting(page: Page, phones: [string, string], texts: string[]) {
  // From now on the phone keeps each message as it comes.
  await expect(topScreen(page).getByText('还没有聊天')).toBeVisible()
  await aid(page, 'befriend', { phones })
  for (const text of texts) await aid(page, 'say', { from: phones[1], to: phones[0], text })
  await row(page, texts.at(-1)!).tap()
  await expect(topScreen(page)).toHaveAttribute('data-route', '/pages/chat/chat-jia')
  await expect(topScreen(page).getByText(texts.at(-1)!)).toBeInViewport()
  const { searchParams } = new URL(page.url())
  return `myUserId=${searchParams.get('myUserId')}&targetUserId=${searchParams.get('targetUserId')}`
}

test('a found message leads to its place in the chat', async ({ openPhone }) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  const page = await openPhone(phones[0])
  await openPhone(phones[1])
  const talk = Array.from({ length: 40 }, (_, number) => `第${number}句`)
  const chat = await chatting(page, phones, ['路边的茶(新)到了没有', ...talk, '晚上喝茶(新)吗'])
  const top = topScreen(page)

  await openPage(page, `/pages/chat/search/chat-search-index?${chat}`)
  await expect(top.getByRole('textbox')).toBeFocused()
  await top.getByRole('textbox').fill('茶(新')
  await expect(top.getByText('有2条相关的聊天记录')).toBeVisible()
  await expect(top.locator('mark')).toHaveText(['茶(新', '茶(新'])
  await top.getByRole('textbox').fill('茶。新')
  await expect(top.getByText('没有找到"茶。新"相关的聊天记录')).toBeVisible()
  await openPage(page, '/pages/open/search/search-global')
  await top.getByRole('textbox').fill('茶。新')
  await expect(top.getByText('没有找到"茶。新"相关的聊天记录')).toBeVisible()

  await openPage(page, '/pages/chat/search/global/chat-search-global-index?keyword=茶(新')
  await top.getByText('共找到2条相关聊天记录').tap()
  await top.getByRole('button', { name: '路边的茶' }).tap()
  await expect(top.getByText('路边的茶(新)到了没有')).toBeInViewport()
  await expect(top.getByText('晚上喝茶(新)吗')).toHaveCount(0)
  // What comes after it is loaded on the way down.
  await expect(async () => {
    await top.locator('.chat-scroll').evaluate((list) => list.scrollTo(0, list.scrollHeight))
    await expect(top.getByText('晚上喝茶(新)吗')).toBeInViewport({ timeout: 300 })
  }).toPass()

  // Who writes there sees what they wrote, at the end of the chat.
  await page.goBack()
  await top.getByRole('button', { name: '路边的茶' }).tap()
  await expect(top.getByText('路边的茶(新)到了没有')).toBeInViewport()
  await top.getByPlaceholder('说点什么').fill('早就到了')
  await top.getByRole('button', { name: '发送', exact: true }).tap()
  await expect(top.getByText('早就到了')).toBeInViewport()
  await expect(top.getByText('晚上喝茶(新)吗')).toBeInViewport()
})

test('pictures of a chat are looked through, forwarded with a note, and deleted', async ({ openPhone }) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  const [page, other] = [await openPhone(phones[0]), await openPhone(phones[1])]
  const chat = await chatting(page, phones, ['发张照片'])
  const top = topScreen(page)
  await top.getByRole('button', { name: '更多', exact: true }).tap()
  const files = ['avatar-01', 'avatar-02'].map((name) => `server/seed/pictures/${name}.png`)
  await pick(page, top.getByRole('button', { name: '发送图片' }), files)
  await expect(top.getByRole('button', { name: '图片' })).toHaveCount(2)
  await row(other, '[图片]').tap()
  await expect(topScreen(other).getByRole('button', { name: '图片' })).toHaveCount(2)

  await openPage(page, `/pages/chat/search/chat-search-image-video?${chat}`)
  await expect(top.getByText('本周')).toBeVisible()
  await top.getByRole('button', { name: '选择' }).tap()
  await top.getByRole('checkbox').first().tap()
  await expect(top.getByRole('heading', { name: '已选择1个文件' })).toBeVisible()
  await top.getByRole('button', { name: '转发' }).tap()
  await top.locator('.person-row').first().tap()
  await expect(top.getByPlaceholder('给对方的留言:')).toBeFocused()
  await top.getByPlaceholder('给对方的留言:').fill('再看一次')
  await top.getByRole('button', { name: '发送' }).tap()
  await expect(topScreen(other).getByText('再看一次')).toBeInViewport()
  await expect(topScreen(other).getByRole('button', { name: '图片' })).toHaveCount(3)

  await expect(top.getByRole('heading', { name: '图片及视频' })).toBeVisible()
  await top.getByRole('button', { name: '选择' }).tap()
  await top.getByRole('checkbox').first().tap()
  await top.getByRole('button', { name: '删除' }).tap()
  await top.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
  await expect(top.getByRole('button', { name: '图片' })).toHaveCount(1)
  const others = topScreen(other).getByRole('button', { name: '图片' })
  await expect(others).toHaveCount(3)

  // What is taken back leaves the pictures that somebody looks through.
  const [, own, peer] = /myUserId=(.*)&targetUserId=(.*)/.exec(chat)!
  const gallery = `/pages/chat/search/chat-search-image-video?myUserId=${peer}&targetUserId=${own}`
  await openPage(other, gallery)
  await expect(others).toHaveCount(3)
  await openPage(page, `/pages/chat/chat-jia?${chat}`)
  await press(page, top.getByRole('button', { name: '图片' }).last())
  await top.getByRole('menuitem', { name: '撤回' }).tap()
  await expect(others).toHaveCount(2)
})

test('a picture that is deleted with its chat while it is on its way reaches nobody', async ({
  openPhone,
}) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  const [page, other] = [await openPhone(phones[0]), await openPhone(phones[1])]
  await chatting(page, phones, ['发张照片'])
  const top = topScreen(page)
  const { answered, letGo } = await holdBack(page, 'im/files')
  await top.getByRole('button', { name: '更多', exact: true }).tap()
  await pick(page, top.getByRole('button', { name: '发送图片' }), 'server/seed/pictures/avatar-01.png')
  await answered
  await page.goBack()
  await press(page, row(page, '[图片]'))
  await top.getByRole('menuitem', { name: '删除该聊天' }).tap()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).tap()
  await expect(top.getByText('还没有聊天')).toBeVisible()
  letGo()
  await aid(page, 'say', { from: phones[1], to: phones[0], text: '照片呢' })
  await row(page, '照片呢').tap()
  await top.getByPlaceholder('说点什么').fill('算了')
  await top.getByRole('button', { name: '发送', exact: true }).tap()
  await row(other, '算了').tap()
  await expect(topScreen(other).getByText('算了')).toBeInViewport()
  await expect(topScreen(other).getByText('撤回了一条消息')).toHaveCount(0)
  await expect(topScreen(other).getByRole('button', { name: '图片' })).toHaveCount(0)
})

/** A picture of a code, as somebody sends it. */
async function codePicture(format: 'QRCode' | 'AztecCode' | 'PDF417' | 'EAN13', text: string) {
  const writer = readFileSync('node_modules/zxing-wasm/dist/writer/zxing_writer.wasm')
  prepareZXingModule({ overrides: { wasmBinary: writer.buffer as ArrayBuffer } })
  const { image } = await writeBarcode(text, { format, scale: 4 })
  return { name: `${format}.png`, mimeType: 'image/png', buffer: Buffer.from(await image!.arrayBuffer()) }
}

test('a long press on a picture finds a QR, Aztec or PDF417 code in it, but no barcode', async ({
  openPhone,
}) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  const page = await openPhone(phones[0])
  await aid(page, 'signIn', { phone: phones[1] })
  await chatting(page, phones, ['扫一下'])
  const top = topScreen(page)
  const codes = [
    ['QRCode', '一号码'],
    ['AztecCode', '二号码'],
    ['PDF417', '三号码'],
    ['EAN13', '6901234567892'],
  ] as const
  await top.getByRole('button', { name: '更多', exact: true }).tap()
  const files = await Promise.all(codes.map(([format, text]) => codePicture(format, text)))
  await pick(page, top.getByRole('button', { name: '发送图片' }), files)

  const viewer = page.getByRole('dialog')
  const found = page.getByRole('button', { name: '识别图片的二维码' })
  for (const [index, [format, text]] of codes.entries()) {
    await top.getByRole('button', { name: '图片' }).nth(index).tap()
    await press(page, viewer.locator('.van-swipe'))
    await expect(page.getByRole('button', { name: '转发给朋友' })).toBeVisible()
    if (format === 'EAN13') {
      // The reader is there by now, and takes a moment.
      await page.waitForTimeout(1000)
      await expect(found).toBeHidden()
    } else {
      await found.tap()
      await expect(page.getByText(text)).toBeVisible()
    }
    await page.getByRole('button', { name: '取消' }).tap()
    await viewer.getByRole('button', { name: '关闭' }).tap()
  }
})

test('the older pictures of a chat come up when the newer ones are deleted', async ({ openPhone }) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  const page = await openPhone(phones[0])
  await aid(page, 'signIn', { phone: phones[1] })
  const chat = await chatting(page, phones, ['看照片'])
  const [, own, peer] = /myUserId=(.*)&targetUserId=(.*)/.exec(chat)!
  await openPage(page, '/e2e/database')
  await page.waitForFunction(() => 'database' in window)
  await page.evaluate(
    async ([own, peer]) => {
      const pictures = Array.from({ length: 45 }, (_, number) => ({
        ID: `picture${number + 10}`,
        type: 'image',
        conversationID: `C2C${peer}`,
        from: peer,
        to: own,
        flow: 'in',
        time: 1_700_000_000 + number,
        status: 'success',
        isRevoked: 'false',
        cloudCustomData: { thumbPath: '', thumbWidth: 9, thumbHeight: 9 },
      }))
      await window.database.openSqliteDb(`${own}_im`, `_doc/sqliteDB/${own}_im.db`)
      await window.database.replaceRows(`${own}_im`, 'im_message', pictures)
    },
    [own!, peer!] as const,
  )
  await openPage(page, `/pages/chat/search/chat-search-image-video?${chat}`)
  const top = topScreen(page)
  const pictures = top.getByRole('button', { name: '图片' })
  await expect(pictures).toHaveCount(41)
  for (const left of [35, 25]) {
    await top.getByRole('button', { name: '选择' }).tap()
    for (let number = 0; number < 10; number++) await top.getByRole('checkbox').nth(number).tap()
    await top.getByRole('button', { name: '删除' }).tap()
    await top.getByRole('dialog').getByRole('button', { name: '删除' }).tap()
    await expect(pictures).toHaveCount(left)
  }

  // A found message that is gone leads to the end of the chat.
  await openPage(page, `/pages/chat/chat-jia?${chat}&messageId=gone`)
  await expect(top.getByText('看照片')).toBeInViewport()
})
