import type { Page } from '@playwright/test'
import { aid, expect, newPhone, pick, press, test, topScreen, withMicrophone } from '../harness'

test.use(withMicrophone)

const row = (page: Page, name: string) =>
  topScreen(page).locator('.conversations').getByRole('button', { name })
const say = async (page: Page, text: string) => {
  await topScreen(page).getByPlaceholder('说点什么').fill(text)
  await topScreen(page).getByRole('button', { name: '发送', exact: true }).tap()
}

/** A film of a second, as phones take them. */
async function newFilm(page: Page) {
  const film = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 90, height: 160 })
    const context = canvas.getContext('2d')!
    const recorder = new MediaRecorder(canvas.captureStream(10), { mimeType: 'video/mp4' })
    const film = new Promise<Blob>((resolve) => (recorder.ondataavailable = ({ data }) => resolve(data)))
    recorder.start()
    for (let picture = 0; picture < 12; picture++) {
      context.fillStyle = `hsl(${picture * 30} 70% 60%)`
      context.fillRect(0, 0, 90, 160)
      await new Promise((resolve) => setTimeout(resolve, 100))
    }
    recorder.stop()
    return [...new Uint8Array(await (await film).arrayBuffer())]
  })
  return { name: 'film.mp4', mimeType: 'video/mp4', buffer: Buffer.from(film) }
}

const goods = { customerMsgType: 'goods', goodsCode: '1', goodsName: '明前龙井', minSellPrice: '128.00' }
const order = { customerMsgType: 'order', shopOrderCode: '20270101', goodsCnt: 2, money: '256.00' }

test('two friends send each other all that a chat can hold', async ({ openPhone }) => {
  test.slow()
  const phones: [string, string] = [newPhone(), newPhone()]
  const [ann, bob] = [await openPhone(phones[0]), await openPhone(phones[1])]
  const [annsTop, bobsTop] = [topScreen(ann), topScreen(bob)]
  await aid(ann, 'befriend', { phones })
  await aid(ann, 'say', { from: phones[1], to: phones[0], text: '在吗' })

  await row(ann, '在吗').tap()
  await expect(annsTop.getByText('在吗')).toBeInViewport()
  await say(ann, '在的！\n<b>明天</b>见')
  await row(bob, '明天').tap()
  await expect(bobsTop.getByText('<b>明天</b>见')).toBeInViewport()

  await bobsTop.getByRole('button', { name: '表情' }).tap()
  await bobsTop.getByRole('button', { name: '😀' }).tap()
  await bobsTop.getByRole('button', { name: '发送', exact: true }).tap()
  await expect(annsTop.getByText('😀')).toBeInViewport()

  await annsTop.getByRole('button', { name: '更多', exact: true }).tap()
  await pick(ann, annsTop.getByRole('button', { name: '发送图片' }), 'server/seed/pictures/goods-01.webp')
  const picture = bobsTop.getByRole('button', { name: '图片' }).first()
  await expect(picture.locator('img')).toBeInViewport()

  await bobsTop.getByRole('button', { name: '语音', exact: true }).tap()
  await bobsTop.getByRole('button', { name: '按住 说话' }).tap()
  await expect(bob.getByText('说话时间太短')).toBeVisible()
  await press(bob, bobsTop.getByRole('button', { name: '按住 说话' }), 5000)
  const voice = annsTop.getByRole('button', { name: /^语音 [1-9]\d*秒/ })
  await expect(annsTop.getByRole('img', { name: '未听' })).toBeVisible()
  await expect(async () => {
    // While it is being fetched, a tap only says so.
    await voice.tap()
    await expect(voice).toHaveAttribute('aria-pressed', 'true', { timeout: 500 })
  }).toPass()
  await expect(annsTop.getByRole('img', { name: '未听' })).toBeHidden()
  // Back ends it, whatever else it closes.
  await press(ann, annsTop.getByText('😀'))
  await expect(annsTop.getByRole('menuitem', { name: '转发' })).toBeVisible()
  await ann.goBack()
  await expect(voice).toHaveAttribute('aria-pressed', 'false', { timeout: 500 })

  const film = await newFilm(bob)
  await bobsTop.getByRole('button', { name: '更多', exact: true }).tap()
  await pick(bob, bobsTop.getByRole('button', { name: '发送视频' }), film)
  await expect(bobsTop.getByRole('button', { name: '视频' }).locator('img')).toBeVisible()
  await annsTop.getByRole('button', { name: '视频' }).tap()
  await ann.getByRole('button', { name: '播放' }).tap()
  await expect
    .poll(() => ann.locator('video').evaluate((film: HTMLVideoElement) => film.currentTime))
    .toBeGreaterThan(0)
  await ann.getByRole('button', { name: '关闭视频' }).tap()
  await ann.getByRole('dialog').getByRole('button', { name: '关闭' }).tap()

  await aid(ann, 'say', { from: phones[1], to: phones[0], text: 'goods', card: goods })
  await aid(ann, 'say', { from: phones[1], to: phones[0], text: 'order', card: order })
  await expect(annsTop.getByRole('button', { name: '￥ 128.00' })).toBeVisible()
  // On his own phone too, where the list moves to what he has sent.
  for (const top of [annsTop, bobsTop])
    await expect(top.getByRole('button', { name: '共 2 件商品，合计：¥256.00' })).toBeInViewport()

  await press(bob, picture)
  await bobsTop.getByRole('menuitem', { name: '转发' }).tap()
  await bobsTop.locator('.person-row').first().tap()
  await bobsTop.getByRole('button', { name: '发送' }).tap()
  const forwarded = annsTop.getByRole('button', { name: '图片' }).nth(1)
  await expect(forwarded.locator('img')).toBeInViewport()
  // Bob has seen only the small one, and forwards the picture itself.
  await forwarded.tap()
  const viewed = ann.getByRole('dialog').locator('img').last()
  await expect.poll(() => viewed.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(600)

  await picture.tap()
  await expect(bob.getByRole('dialog')).toBeVisible()
  await bob.goBack()
  await expect(bob.getByRole('dialog')).toBeHidden()
})

test('what is taken back goes from both phones; what was refused can be sent again, after a restart too', async ({
  openPhone,
}) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  const [ann, bob] = [await openPhone(phones[0]), await openPhone(phones[1])]
  const [annsTop, bobsTop] = [topScreen(ann), topScreen(bob)]
  await aid(ann, 'befriend', { phones })
  await aid(ann, 'say', { from: phones[1], to: phones[0], text: '在吗' })
  // Her phone's clock is five minutes ahead.
  await ann.addInitScript('{ const now = Date.now; Date.now = () => now() + 300_000 }')
  await ann.reload()
  await row(ann, '在吗').tap()
  await say(ann, '明天见')
  await row(bob, '明天见').tap()
  await expect(bobsTop.getByText('明天见')).toBeInViewport()

  await press(ann, annsTop.getByText('明天见'))
  await annsTop.getByRole('menuitem', { name: '撤回' }).tap()
  await expect(annsTop.getByText('你撤回了一条消息')).toBeVisible()
  await expect(bobsTop.getByText('对方撤回了一条消息')).toBeVisible()
  await expect(bobsTop.getByText('明天见')).toHaveCount(0)

  await aid(bob, 'refuse', { phones: [phones[1], phones[0]], refused: true })
  await say(ann, '后天见')
  await expect(ann.getByText('对方拒收您的消息,发送失败')).toBeVisible()
  const again = annsTop.getByRole('button', { name: '重新发送' })
  await expect(again).toBeVisible()
  await expect(bobsTop.getByText('后天见')).toHaveCount(0)
  await aid(bob, 'refuse', { phones: [phones[1], phones[0]], refused: false })
  await ann.reload()
  await again.tap()
  await expect(bobsTop.getByText('后天见')).toBeInViewport()
  await expect(again).toBeHidden()
  await expect(annsTop.getByText('后天见')).toHaveCount(1)
})

test('what is typed waits in its chat, after a restart too, and goes out with the word still being composed', async ({
  openPhone,
}) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  const ann = await openPhone(phones[0])
  const field = topScreen(ann).getByPlaceholder('说点什么')
  await aid(ann, 'signIn', { phone: phones[1] })
  await aid(ann, 'befriend', { phones })
  await aid(ann, 'say', { from: phones[1], to: phones[0], text: '在吗' })
  await row(ann, '在吗').tap()
  await field.fill('在的，')
  await ann.goBack()
  await ann.reload()
  await row(ann, '在吗').tap()
  await expect(field).toHaveValue('在的，')

  await field.focus()
  await ann.keyboard.press('End')
  const keyboard = await ann.context().newCDPSession(ann)
  await keyboard.send('Input.imeSetComposition', { text: '明天见', selectionStart: 3, selectionEnd: 3 })
  await topScreen(ann).getByRole('button', { name: '发送', exact: true }).tap()
  await expect(topScreen(ann).getByText('在的，明天见')).toBeVisible()
  await expect(field).toHaveValue('')
  await ann.goBack()
  await row(ann, '明天见').tap()
  await expect(field).toHaveValue('')
})
