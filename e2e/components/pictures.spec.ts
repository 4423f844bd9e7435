import { readFileSync } from 'node:fs'
import type { Locator, Page } from '@playwright/test'
import jsQR from 'jsqr'
import { expect, fingers, largePhoto, newPhone, openPage, pick, signIn, test } from '../harness'

// Who uploads replaces the portrait that they had.
test.beforeEach(({ page }) => signIn(page, newPhone()))

const picture = (name: string) => {
  const file = `server/seed/pictures/${name}.png`
  return { name: `${name}.png`, mimeType: 'image/png', buffer: readFileSync(file) }
}

const add = (page: Page, top: Locator, files: ReturnType<typeof picture>[]) =>
  pick(page, top.getByRole('button', { name: '添加图片' }), files)

/** What a picture looks like, whatever its address. */
const look = (image: Locator) =>
  image.evaluate(async (image: HTMLImageElement) => {
    // Another one may come in its place meanwhile.
    await image.decode().catch(() => {})
    const canvas = document.createElement('canvas')
    canvas.width = canvas.height = 8
    const context = canvas.getContext('2d')!
    context.drawImage(image, 0, 0, 8, 8)
    return [...context.getImageData(0, 0, 8, 8).data].join()
  })

const shownFile = (image: Locator) => expect(image).toHaveAttribute('src', /^blob:/)

async function drag(page: Page, from: Locator, to: { x: number; y: number }) {
  await from.hover()
  await page.mouse.down()
  await page.mouse.move(to.x, to.y, { steps: 5 })
  await page.mouse.up()
}

const centre = async (of: Locator) => {
  const { x, y, width, height } = (await of.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

test('photos are picked, cropped, reordered, removed, uploaded and kept on the phone', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/pictures')
  await add(page, top, ['avatar-01', 'avatar-02', 'avatar-03'].map(picture))

  await expect(top.locator('.frame')).toBeVisible()
  await drag(page, top.locator('.right-bottom'), { x: 200, y: 450 })
  await top.getByRole('button', { name: '完成' }).click()

  const tiles = top.locator('.tile img')
  await expect(tiles).toHaveCount(3)
  for (const tile of await tiles.all()) await shownFile(tile)
  const [cropped, second, third] = [
    await look(tiles.nth(0)),
    await look(tiles.nth(1)),
    await look(tiles.nth(2)),
  ]

  await drag(page, top.locator('#upimg_img_0'), await centre(top.locator('#upimg_img_2')))
  await expect.poll(() => look(tiles.nth(0))).toBe(third)
  await expect.poll(() => look(tiles.nth(2))).toBe(cropped)
  expect(await look(tiles.nth(1))).toBe(second)

  await top.getByRole('button', { name: '删除' }).nth(1).click()
  await expect(tiles).toHaveCount(2)
  await top.getByRole('button', { name: '上传' }).click()

  const uploaded = top.locator('.uploaded')
  await expect(uploaded).toHaveCount(2)
  await shownFile(uploaded.nth(0))
  await shownFile(uploaded.nth(1))

  await page.route('**/files/**', (route) => route.abort())
  await page.reload()
  await shownFile(uploaded.nth(1))
  await expect.poll(() => look(uploaded.nth(0))).toBe(third)
  await expect.poll(() => look(uploaded.nth(1))).toBe(cropped)
})

test('a picture under the frame follows fingers and wheel, and always fills the frame', async ({
  page,
  top,
}) => {
  await page.goto('/e2e/pictures')
  await add(page, top, [picture('avatar-01')])
  const frame = top.locator('.frame')
  const image = top.locator('.area img')
  await expect(frame).toBeVisible()
  const box = async (of: Locator) => {
    const { x, y, width } = (await of.boundingBox())!
    return [x, y, width].map(Math.round)
  }
  // The page that it is on comes from the right.
  await expect.poll(async () => (await box(frame)).toSpliced(1, 1)).toEqual([31, 313])
  const [left, upper] = await box(frame)

  await drag(page, image, { x: 350, y: 700 })
  await expect.poll(() => box(image)).toEqual([left, upper, 375])

  const { x, y } = await centre(frame)
  const touch = await fingers(page)
  const pinch = async (from: number, to: number) => {
    const at = (apart: number) => [
      { x: x - apart, y, id: 1 },
      { x: x + apart, y, id: 2 },
    ]
    await touch('touchStart', at(from))
    await touch('touchMove', at((from + to) / 2))
    await touch('touchMove', at(to))
    await touch('touchEnd')
  }
  await pinch(50, 125)
  await expect.poll(async () => (await box(image))[2]).toBe(525)
  await pinch(125, 20)
  await expect.poll(async () => (await box(image))[2]).toBe(525)
  await page.mouse.move(x, y)
  await page.mouse.wheel(0, -75)
  await expect.poll(async () => (await box(image))[2]).toBe(600)
})

/** Keeps photos from being compressed until the answer is called. */
async function holdCompressing(page: Page) {
  let go = () => {}
  const gone = new Promise<void>((resolve) => (go = resolve))
  await page.route(/compress-worker/, async (route) => {
    await gone
    await route.continue()
  })
  return go
}

test('a large photo shows at once behind the small ones, and is sent once it is compressed', async ({
  page,
  top,
}) => {
  const go = await holdCompressing(page)
  await openPage(page, '/e2e/pictures?crop=no&count=2')
  await add(page, top, [largePhoto('large.jpg'), picture('avatar-01')])
  const tiles = top.locator('.tile img')
  await shownFile(tiles.nth(1))
  await expect(tiles.nth(1)).toHaveJSProperty('naturalWidth', 1000)
  await expect(top.getByRole('button', { name: '添加图片' })).toBeHidden()

  await top.getByRole('button', { name: '上传' }).click()
  const uploaded = top.locator('.uploaded')
  await shownFile(uploaded)
  go()
  await shownFile(uploaded.nth(1))
  const details = await uploaded.nth(1).evaluate(async (image: HTMLImageElement) => {
    await image.decode()
    const file = await (await fetch(image.src)).blob()
    return [image.naturalWidth, file.size < 100_000]
  })
  expect(details).toEqual([1000, true])
})

test('of one picture the last choice wins, also over the stored one when the page is drawn anew', async ({
  page,
  top,
}) => {
  const go = await holdCompressing(page)
  await openPage(page, '/e2e/pictures?crop=no&count=1&stored=/files/seed/avatar-03.png')
  const shown = top.locator('.tile img')
  for (const file of [largePhoto('large.jpg'), picture('avatar-01')]) {
    await shownFile(shown)
    const before = await shown.getAttribute('src')
    await pick(page, shown, file)
    await expect(shown).not.toHaveAttribute('src', before!)
  }
  await shownFile(shown)
  const chosen = await look(shown)
  go()
  await top.getByText('照片1').click()
  await expect(top.getByText('照片2')).toBeVisible()
  await expect.poll(() => look(shown)).toBe(chosen)
  await top.getByRole('button', { name: '上传' }).click()
  await shownFile(top.locator('.uploaded'))
  expect(await look(top.locator('.uploaded'))).toBe(chosen)
})

test('a swipe over pictures scrolls the page, a finger that rests on one moves it', async ({ page, top }) => {
  await openPage(page, '/e2e/pictures?crop=no')
  await add(page, top, ['avatar-01', 'avatar-02'].map(picture))
  const tiles = top.locator('.tile img')
  for (const place of [0, 1]) await shownFile(tiles.nth(place))
  const [first, second] = [await look(tiles.nth(0)), await look(tiles.nth(1))]
  // Makes the page long enough to scroll.
  await top.locator('.pictures').evaluate((page) => (page.style.height = '3000px'))
  const touch = await fingers(page)
  const drag = async (from: { x: number; y: number }, to: { x: number; y: number }, rest: number) => {
    await touch('touchStart', [from])
    await page.waitForTimeout(rest)
    for (const part of [0.2, 0.4, 0.6, 0.8, 1])
      await touch('touchMove', [{ x: from.x + part * (to.x - from.x), y: from.y + part * (to.y - from.y) }])
    await touch('touchEnd')
  }
  const scrolled = () => top.locator('.body').evaluate((body) => body.scrollTop)

  await drag(await centre(tiles.nth(0)), await centre(tiles.nth(1)), 600)
  await expect.poll(() => look(tiles.nth(0))).toBe(second)
  expect(await scrolled()).toBe(0)

  const { x, y } = await centre(tiles.nth(0))
  await drag({ x, y }, { x, y: y - 80 }, 0)
  await expect.poll(scrolled).toBeGreaterThan(40)
  expect(await look(tiles.nth(1))).toBe(first)
})

test('a pick with a file of the wrong kind is dropped', async ({ page, top }) => {
  await page.goto('/e2e/pictures')
  const gif = { name: 'b.gif', mimeType: 'image/gif', buffer: Buffer.from('GIF89a') }
  await add(page, top, [picture('avatar-01'), gif])
  await expect(page.getByText('第2个文件格式不正确!')).toBeVisible()
  await expect(top.locator('.tile img')).toHaveCount(0)
})

test('the crop page says when the picture or the list is gone', async ({ page, top }) => {
  const cropPage = (path: string) =>
    `/pages/components/cropper?containerId=gone&fileJson=${encodeURIComponent(JSON.stringify([path]))}`
  await openPage(page, cropPage('_doc/temp/1.jpg'))
  await expect(top.getByRole('dialog')).toContainText('图片加载失败')
  await openPage(page, cropPage('_www/static/img/head/head-mr.png'))
  await top.getByRole('button', { name: '完成' }).click()
  await expect(page.getByText('裁剪组件错误')).toBeVisible()
  await expect(top).not.toHaveAttribute('data-route', '/pages/components/cropper')
})

test('server pictures, placeholders and taps', async ({ page, top }) => {
  const asked: string[] = []
  page.on('request', (request) => asked.push(new URL(request.url()).pathname))
  await page.goto('/e2e/pictures-kinds')
  const shown = (name: string) => top.getByTestId(name)
  await expect(shown('absent')).toHaveAttribute('src', '/static/loadfail.png')
  await expect(shown('empty')).toHaveAttribute('src', '/static/img/head/head-mr.png')
  await expect(shown('missing')).toHaveAttribute('src', '/static/img/head/company-logo.png')
  await expect(shown('failure')).toHaveAttribute('src', '/static/loadfail.png')
  await expect(shown('own')).toHaveAttribute('src', '/static/img/head/head-kefu.png')
  await shownFile(shown('one'))
  await shownFile(shown('other'))
  expect(await look(shown('one'))).not.toBe(await look(shown('other')))

  await shown('own').click()
  await shownFile(shown('tapped'))
  await shown('tapped').click()
  await expect(top.locator('output')).toHaveText('around,picture')
  const viewed = top.locator('.van-image-preview img')
  await expect(viewed).toBeVisible()
  const touch = await fingers(page)
  await touch('touchStart', [await centre(viewed)])
  await page.waitForTimeout(600)
  await touch('touchEnd')
  const download = page.waitForEvent('download')
  await top.getByText('保存到相册').click()
  expect((await download).suggestedFilename()).toMatch(/^Vemo\d+\.png$/)
  await page.goBack()
  await expect(top.locator('.van-image-preview')).toBeHidden()

  await expect(shown('late')).toHaveAttribute('src', '/static/img/head/goods-temp01.png')
  expect(asked).not.toContain('/files/seed/goods-02.webp')
  await shown('late').scrollIntoViewIfNeeded()
  await shownFile(shown('late'))
})

test('QR codes can be read, with a logo and over a picture too', async ({ page, top }) => {
  await page.goto('/e2e/pictures-kinds')
  const read = (id: string) =>
    top.locator(`#${id}`).evaluate((canvas: HTMLCanvasElement) => {
      const { width, height } = canvas
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height)
      return { width, height, data: [...data] }
    })
  const text = async (id: string) => {
    const { data, width, height } = await read(id)
    return jsQR(Uint8ClampedArray.from(data), width, height)?.data
  }
  await expect.poll(() => text('plain')).toBe('https://vemo.test/?qrcode=abc')
  await expect.poll(() => text('person')).toContain('0123456789abcdef')
})
