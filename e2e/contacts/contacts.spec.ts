import { beWrittenTo, expect, newPhone, signIn, test } from '../harness'
import { crowd } from './crowd'

test('of 3000 contacts only those near the window are drawn, and a letter leads straight to its people', async ({
  page,
  top,
}) => {
  await page.route('**/getAllIdentyContacts', (route) =>
    route.fulfill({ json: { code: 1, msg: '', data: [crowd(112)] } }),
  )
  await signIn(page, newPhone())
  await page.goto('/')
  await top.getByRole('button', { name: '联系人' }).tap()
  await expect(top.getByText('A-0', { exact: true })).toBeInViewport()

  const rows = top.locator('.letter-list .person-row')
  for (const [letter, name] of [
    ['Q', 'Q-0'],
    ['#', 'Z1-0'],
    ['B', 'B-0'],
  ] as const) {
    await top.getByRole('button', { name: letter, exact: true }).tap()
    await expect(top.getByText(name, { exact: true })).toBeInViewport()
    expect(await rows.count()).toBeLessThan(40)
  }
})

test('contacts that did not come can be asked for again', async ({ page, top }) => {
  let isDown = true
  await page.route('**/getAllIdentyContacts', (route) => (isDown ? route.abort() : route.fallback()))
  const phone = newPhone()
  await signIn(page, phone)
  await beWrittenTo(page, phone, '在吗', '何佳怡')
  await page.goto('/')
  await top.getByRole('button', { name: '联系人' }).tap()
  await top.getByRole('button', { name: '重试' }).tap()
  isDown = false
  await expect(top.getByText('何佳怡')).toBeVisible()
})
