import { expect, newPhone, openPage, settled, signIn, test } from '../harness'

test.beforeEach(({ page }) => signIn(page, newPhone()))

test('a shop shows its goods by category and by word, sorted, and has its head out of the way meanwhile', async ({
  page,
  top,
}) => {
  await openPage(page, '/pages/open/shop/shop-index?shopCode=88000001')
  const tap = (name: string) => top.getByRole('button', { name, exact: true }).tap()
  const head = top.getByText('浙江省 杭州市 西湖区')
  await tap('商品')
  const list = top.locator('.paged-list')
  await expect(list.getByText('头采龙井')).toBeVisible()
  await settled(page)
  await page.mouse.move(200, 500)
  for (let step = 0; step < 4; step++) await page.mouse.wheel(0, 40)
  await expect(head).toBeHidden()
  await page.mouse.wheel(0, -40)
  await expect(head).toBeVisible()

  await tap('分类')
  await tap('茶壶')
  await expect(top.getByRole('textbox')).not.toBeFocused()
  await expect(top.getByRole('button', { name: '茶壶' })).toHaveAttribute('aria-pressed', 'true')
  await expect(list.getByRole('button')).toHaveCount(2)
  await tap('价格')
  await expect(list.getByRole('button').first()).toContainText('460')
  await tap('茶壶')
  const drawer = top.getByRole('dialog', { name: '商品分类' })
  await drawer.getByRole('button', { name: '重 置' }).tap()
  await page.goBack()
  await expect(drawer).toBeHidden()
  await expect(list.getByRole('button')).toHaveCount(2)
  await tap('茶壶')
  await drawer.getByRole('button', { name: '确 定' }).tap()
  await expect(top.getByRole('button', { name: '全部分类' })).toBeVisible()
  await top.getByRole('textbox').fill('紫砂')
  await top.getByRole('textbox').press('Enter')
  await expect(list.getByRole('button')).toHaveText([/西施壶/, /石瓢/])
})

test('what a shop tells of itself can be read in full', async ({ page, top }) => {
  await openPage(page, '/pages/open/shop/shop-index?shopCode=88000001')
  await top.getByText('青禾茶业').tap()
  await top.getByRole('button', { name: /^店铺简介/ }).tap()
  const text = top.getByRole('dialog', { name: '店铺简介' })
  await expect(text).toContainText('专注龙井与白茶二十年')
  await page.goBack()
  await expect(text).toBeHidden()
  await expect(top.getByText('开店日期')).toBeVisible()
})
