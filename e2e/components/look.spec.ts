import { expect, fingers, newPhone, openPage, signIn, test } from '../harness'

test('two fingers enlarge a page, which no part takes for a keyboard', async ({ page, context }) => {
  await signIn(page)
  await page.goto('/e2e/look')
  await expect(page.locator('#splash')).toHaveCount(0)
  const client = await context.newCDPSession(page)
  await client.send('Input.synthesizePinchGesture', { x: 187, y: 400, scaleFactor: 2 })
  const seen = () =>
    page.evaluate(() => ({
      scale: Math.round(visualViewport!.scale),
      keyboard: parseFloat(document.documentElement.style.getPropertyValue('--keyboard')) || 0,
    }))
  await expect.poll(seen).toEqual({ scale: 2, keyboard: 0 })
})

test("a screen's own styles count more than those of the blocks in it", async ({ page }) => {
  await signIn(page)
  await page.goto('/e2e/look')
  // The circle beside a message is smaller than others.
  await expect(page.locator('.sending')).toHaveCSS('width', '16px')
})

test('the main button stands right below the last card, and stays in sight where the page is longer', async ({
  page,
  top,
}) => {
  await signIn(page, newPhone())
  await openPage(page, '/pages/mgr/personal/setting/real-auth/real-auth')
  const button = top.getByRole('button', { name: '人脸识别' })
  const card = top.locator('.van-cell-group').last()
  const room = async () => {
    const [above, below] = [await card.boundingBox(), await button.boundingBox()]
    return below!.y - above!.y - above!.height
  }
  await expect.poll(room).toBe(24)
  await page.setViewportSize({ width: 375, height: 360 })
  await expect(card).not.toBeInViewport()
  await expect(button).toBeInViewport({ ratio: 1 })
})

test('a finger that rests on a row opens its menu, however late a busy phone hears of it', async ({
  page,
  top,
}) => {
  await signIn(page)
  await page.goto('/e2e/look')
  const row = top.getByText('明天上午十点开会')
  await row.scrollIntoViewIfNeeded()
  const touch = await fingers(page)
  const { x, y } = (await row.boundingBox())!
  const busy = page.evaluate(() => {
    const end = performance.now() + 1200
    while (performance.now() < end);
  })
  const down = touch('touchStart', [{ x: x + 9, y: y + 9 }])
  await page.waitForTimeout(600)
  await Promise.all([busy, down, touch('touchEnd')])
  await expect(top.getByRole('dialog', { name: '性别' })).toBeVisible()
})
