import { expect, signIn, test, topScreen } from '../harness'

test('a second window says that the app is open already, and goes on once the first is closed', async ({
  page,
  context,
}) => {
  await signIn(page)
  await page.goto('/')
  await expect(topScreen(page)).toBeVisible()
  const second = await context.newPage()
  await second.goto('/')
  await expect(second.getByText('Vemo已在另一个窗口打开')).toBeVisible()
  await page.close()
  await expect(topScreen(second)).toHaveAttribute('data-route', '/pages/index/index')
})

test('who signs out in one window is gone from the others', async ({ page, top, context }) => {
  await signIn(page)
  await page.goto('/e2e/person')
  await expect(top.getByTestId('person')).toContainText('林晓梅')
  const second = await context.newPage()
  await second.goto('/e2e/person')
  await expect(second.getByText('Vemo已在另一个窗口打开')).toBeVisible()
  await top.getByRole('button', { name: '退出登录' }).click()
  await expect(topScreen(second)).toHaveAttribute('data-route', '/pages/login/login')
})
