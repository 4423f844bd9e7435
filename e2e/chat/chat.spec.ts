import type { Page } from '@playwright/test'
import { aid, expect, newPhone, pick, press, test, topScreen } from '../harness'

test.use({
  permissions: ['microphone'],
  launchOptions: async ({ launchOptions }, use) =>
    use({
      ...launchOptions,
      args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    }),
})

const row = (page: Page, name: string) =>
  topScreen(page).locator('.conversations').getByRole('button', { name })
const say = async (page: Page, text: string) => {
  await topScreen(page).getByPlaceholder('说点什么').fill(text)
  await topScreen(page).getByRole('button', { name: '发送', exact: true }).tap()
}

test('two friends chat with texts, a picture and their voice; what is taken back goes from both phones', async ({
  openPhone,
}) => {
  const phones = [newPhone(), newPhone()] as const
  const [ann, bob] = [await openPhone(phones[0]), await openPhone(phones[1])]
  await aid(ann, 'befriend', { phones: [...phones] })
  await aid(ann, 'say', { from: phones[1], to: phones[0], text: '在吗' })

  await row(ann, '在吗').tap()
  await expect(topScreen(ann).getByText('在吗')).toBeInViewport()
  await say(ann, '在的！\n<b>明天</b>见')
  await row(bob, '明天').tap()
  await expect(topScreen(bob).getByText('<b>明天</b>见')).toBeInViewport()

  await topScreen(ann).getByRole('button', { name: '更多', exact: true }).tap()
  await pick(
    ann,
    topScreen(ann).getByRole('button', { name: '发送图片' }),
    'server/seed/pictures/goods-01.png',
  )
  const picture = topScreen(bob).getByRole('button', { name: '图片' })
  await expect(picture.locator('img')).toBeInViewport()

  await topScreen(bob).getByRole('button', { name: '语音', exact: true }).tap()
  await press(bob, topScreen(bob).getByRole('button', { name: '按住 说话' }), 2500)
  const voice = topScreen(ann).getByRole('button', { name: /^语音 [12]秒/ })
  await expect(topScreen(ann).getByRole('img', { name: '未听' })).toBeVisible()
  await expect(async () => {
    // While it is being fetched, a tap only says so.
    await voice.tap()
    await expect(voice).toHaveAttribute('aria-pressed', 'true', { timeout: 500 })
  }).toPass()
  await expect(topScreen(ann).getByRole('img', { name: '未听' })).toBeHidden()

  await press(ann, topScreen(ann).getByText('<b>明天</b>见'))
  await topScreen(ann).getByRole('menuitem', { name: '撤回' }).tap()
  await expect(topScreen(ann).getByText('你撤回了一条消息')).toBeVisible()
  await expect(topScreen(bob).getByText('对方撤回了一条消息')).toBeVisible()
  await expect(topScreen(bob).getByText('明天')).toHaveCount(0)

  await picture.tap()
  await expect(bob.getByRole('button', { name: '关闭' })).toBeVisible()
  await bob.goBack()
  await expect(bob.getByRole('button', { name: '关闭' })).toBeHidden()
  await expect(picture).toBeInViewport()
})
