import type { Page } from '@playwright/test'
import QRCode from 'qrcode'
import { aid, expect, pick, samplePhones, signIn, test, topScreen } from '../harness'

const scanned = '/pages/open/info/user-relation-info'

/** The QR code of the person who is signed in, as their phone keeps it. */
async function ownCode(page: Page) {
  const list = await page.waitForFunction(() => localStorage.getItem('identyQrcodeList'))
  return JSON.parse((await list.jsonValue())!)[0].qrcodeJson as string
}

test.beforeEach(async ({ page, top }) => {
  await signIn(page, samplePhones.person)
  await page.goto('/e2e/person')
  await expect(top.getByTestId('person')).toContainText('周一鸣')
})

test('the camera reads a code, and Back leads to where the scan began', async ({ page, top }) => {
  const picture = await QRCode.toDataURL(await ownCode(page), { width: 300 })
  await page.evaluate(async (picture) => {
    const image = new Image()
    image.src = picture
    await image.decode()
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width: 640, height: 480 })
    const context = canvas.getContext('2d')!
    setInterval(() => context.drawImage(image, 170, 90), 50)
    MediaDevices.prototype.getUserMedia = async () => canvas.captureStream()
  }, picture)
  await top.getByRole('button', { name: '扫一扫' }).click()
  // Reading pictures is work: a busy machine needs its time.
  await expect(top).toHaveAttribute('data-route', scanned, { timeout: 20_000 })
  await page.goBack()
  await expect(top).toHaveAttribute('data-route', '/e2e/person')
})

test('without a camera a picture or the typed text does', async ({ page, top }) => {
  const code = await ownCode(page)
  const picture = (buffer: Buffer) => ({ name: 'a.png', mimeType: 'image/png', buffer })

  await top.getByRole('button', { name: '扫一扫' }).click()
  await expect(top.getByText('无法使用相机，请选择图片或输入内容')).toBeVisible()
  const album = top.getByRole('button', { name: '相册' })
  await pick(page, album, picture(await page.screenshot()))
  await expect(top.getByText('未发现二维码')).toBeVisible()
  await pick(page, album, picture(await QRCode.toBuffer(code)))
  await expect(top).toHaveAttribute('data-route', scanned)

  await page.goBack()
  await top.getByRole('button', { name: '扫一扫' }).click()
  await top.getByRole('button', { name: '输入' }).click()
  await top.getByPlaceholder('请输入二维码内容').fill('qrcode=ABC')
  let asked = 0
  page.on('request', (request) => (asked += Number(request.url().endsWith('/recieveQrcode'))))
  await top.getByRole('button', { name: '确认' }).dblclick()
  await expect(top).toHaveAttribute('data-route', '/e2e/person')
  await expect(page.getByText('二维码扫描结果:ABC')).toBeVisible()
  expect(asked).toBe(1)
})

test("a code that the phone's own camera has read opens in the app after the sign-in, and signs nobody in elsewhere", async ({
  page,
  top,
  browser,
}) => {
  const other = await browser.newPage({ baseURL: new URL(page.url()).origin })
  const shown = topScreen(other)
  await other.goto(await ownCode(page))
  await expect(shown).toHaveAttribute('data-route', '/pages/login/login')
  await signIn(other, samplePhones.manager)
  await other.goto('/')
  await expect(shown).toHaveAttribute('data-route', scanned)
  await expect(shown).toContainText('周一鸣')
  await other.goBack()
  await expect(shown).toHaveAttribute('data-route', '/pages/index/index')
  await other.close()

  const { qrCodeToken } = await aid(page, 'askShopWebLogin')
  for (const [code, answer] of [
    [qrCodeToken, '请用Vemo的“扫一扫”扫描此二维码'],
    ['ABC', '无法识别的二维码'],
  ]) {
    await page.goto('/favicon.svg')
    await page.goto(`/?qrcode=${code}`)
    await expect(top).toContainText(answer!)
  }
})
