import { expect, openPage, signIn, test } from '../harness'

test.beforeEach(({ page }) => signIn(page))

test('the kinds of some goods rule each other out, and are bought by as many as they are sold', async ({
  page,
  top,
}) => {
  await openPage(page, '/e2e/trade/goods')
  await top.getByRole('button', { name: '立即购买' }).tap()
  const sheet = top.getByRole('dialog', { name: '选择规格' })
  const tap = (name: string) => sheet.getByRole('button', { name, exact: true }).tap()
  await tap('立即购买')
  await expect(page.getByText('请选择:等级')).toBeVisible()
  await tap('一级')
  await expect(sheet.getByRole('button', { name: '礼盒500克' })).toBeDisabled()
  await tap('试喝装50克')
  await expect(sheet.getByRole('button', { name: '已售罄' })).toBeDisabled()
  await tap('罐装250克')
  await tap('雨前')
  await tap('立即购买')
  await expect(page.getByText('最低购买数为:2')).toBeVisible()
  await tap('增加')
  await expect(sheet.getByRole('button', { name: '修改数量' })).toHaveText('2')
  await tap('立即购买')
  await expect(top.getByRole('heading', { name: '我的购物车' })).toBeVisible()
})
