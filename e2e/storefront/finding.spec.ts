import { aid, beWrittenTo, expect, topScreen, test } from '../harness'

test('the home page finds a colleague and what was written in a chat', async ({ page, openPhone }) => {
  const { mainManager } = await aid(page, 'newOrganisation')
  await beWrittenTo(page, mainManager.phone, '周五一起去龙井村采茶')
  const phone = await openPhone(mainManager.phone)
  const top = topScreen(phone)
  await expect(top.getByText('周五一起去龙井村采茶')).toBeVisible()
  await top.getByRole('button', { name: '搜索' }).tap()
  const box = top.getByRole('textbox')
  await expect(box).toBeFocused()

  await box.fill('叶青')
  await expect(top.getByText('聊天记录')).toBeHidden()
  await top.getByRole('button', { name: '叶青' }).tap()
  await expect(top).toHaveAttribute('data-route', '/pages/open/info/user-relation-info')
  await phone.goBack()

  await box.fill('采茶')
  await expect(top.getByText('找人')).toBeHidden()
  await top.getByRole('button', { name: '采茶' }).tap()
  await expect(top.getByPlaceholder('说点什么')).toBeVisible()
  await phone.goBack()
  await top.getByRole('button', { name: '清空' }).tap()
  await top.getByRole('button', { name: '搜联系人' }).tap()
  await expect(top).toHaveAttribute('data-route', '/pages/contacts/search-contacts')
})
