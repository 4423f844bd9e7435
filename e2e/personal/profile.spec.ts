import { expect, newPhone, signIn, test } from '../harness'

const page = '/pages/mgr/personal/person-info/person-info'

test.beforeEach(async ({ page: tab }) => {
  await signIn(tab, newPhone())
  await tab.goto(page)
})

test('a person changes nickname, sex, area and signature, and finds them again', async ({
  page: tab,
  top,
}) => {
  const row = (label: string) => top.getByRole('button', { name: label })
  await row('昵称').click()
  await expect(top.getByRole('textbox')).toBeFocused()
  await top.getByRole('textbox').fill('NULL')
  await top.getByRole('button', { name: '确 定' }).click()
  await expect(tab.getByText('昵称不能为空')).toBeVisible()
  await top.getByRole('textbox').fill(' 小满 ')
  await top.getByRole('button', { name: '确 定' }).click()
  await expect(row('昵称')).toContainText('小满')
  await expect(top.getByRole('dialog')).toBeHidden()

  await row('性别').click()
  await top.getByRole('button', { name: '女', exact: true }).click()
  await expect(row('性别')).toContainText('女')

  await row('所在地区').click()
  for (const name of ['浙江省', '杭州市', '西湖区']) await top.getByRole('menuitemradio', { name }).click()
  await expect(row('所在地区')).toContainText('浙江省-杭州市-西湖区')

  await row('个性签名').click()
  await top.getByRole('textbox').fill('一期一会')
  await top.getByRole('button', { name: '保存' }).click()
  await expect(row('个性签名')).toContainText('一期一会')

  await tab.reload()
  for (const value of ['小满', '女', '浙江省-杭州市-西湖区', '一期一会'])
    await expect(top.getByText(value)).toBeVisible()
})

test('what the server refuses is said, and never looks done', async ({ page: tab, top }) => {
  await top.getByRole('button', { name: 'Vemo号' }).click()
  await top.getByRole('textbox').fill('1号')
  await top.getByRole('button', { name: '确 定' }).click()
  await expect(tab.getByText('Vemo号须以字母开头')).toBeVisible()
  await expect(top.getByRole('textbox')).toHaveValue('1号')
  await tab.goBack()
  await expect(top.getByRole('dialog')).toBeHidden()

  const refused = { code: 0, msg: '暂时不能修改', data: null }
  await tab.route('**/account/updateSex', (route) => route.fulfill({ json: refused }))
  await top.getByRole('button', { name: '性别' }).click()
  await top.getByRole('button', { name: '女', exact: true }).click()
  await expect(tab.getByText('暂时不能修改')).toBeVisible()
  await expect(top.getByRole('button', { name: '性别' })).toContainText('男')
})
