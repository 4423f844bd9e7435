import { cutOff, expect, holdBack, newPhone, signIn, test } from '../harness'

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

test('what is typed stays until the server has it, and a late answer closes no other dialog', async ({
  page: tab,
  top,
}) => {
  const button = (name: string) => top.getByRole('button', { name })
  await cutOff(tab, 'account/updateUserSign', 2)
  await button('个性签名').click()
  await top.getByRole('textbox').fill('一期一会')
  await button('保存').click()
  await expect(tab.getByText('操作失败，请检查网络')).toBeVisible()
  await expect(top.getByRole('textbox')).toHaveValue('一期一会')
  await button('保存').click()
  await expect(top.getByRole('textbox')).toBeHidden()
  await expect(button('个性签名')).toContainText('一期一会')

  const late = await holdBack(tab, 'account/updateUserName')
  await button('Vemo号').click()
  await top.getByRole('textbox').fill(`v${newPhone()}`)
  await button('确 定').click()
  await late.answered
  await tab.goBack()
  await expect(top.getByRole('dialog')).toBeHidden()
  await button('昵称').click()
  await top.getByRole('textbox').fill('小满')
  const shown = tab.waitForResponse('**/getAccountBase')
  late.letGo()
  await shown
  await expect(button('Vemo号')).toContainText('v19')
  await expect(top.getByRole('textbox')).toHaveValue('小满')
  await button('确 定').click()
  await expect(button('昵称')).toContainText('小满')
})

test('an account that comes late does not bring the old name back', async ({ page: tab, top }) => {
  // The start before the reload asks for the account too.
  await expect(top.getByRole('button', { name: '昵称' })).toBeVisible()
  const late = await holdBack(tab, 'account/getAccountBase')
  await tab.reload()
  await late.answered
  await top.getByRole('button', { name: '昵称' }).click()
  await top.getByRole('textbox').fill('小满')
  await top.getByRole('button', { name: '确 定' }).click()
  await expect(top.getByRole('button', { name: '昵称' })).toContainText('小满')
  const arrival = tab.waitForResponse('**/getAccountBase')
  late.letGo()
  await (await arrival).finished()
  await expect(top.getByRole('button', { name: '昵称' })).toContainText('小满')
})
