import { aid, beWrittenTo, expect, topScreen, test } from '../harness'

test('a colleague and a chat are found from the home page, a company from the orders', async ({
  page,
  openPhone,
}) => {
  const { mainManager, orgName, orgShortName } = await aid(page, 'newOrganisation')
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

  await phone.goto('/')
  const button = (name: string) => top.getByRole('button', { name, exact: true })
  await button('我的订单').tap()
  await button('找商品').tap()
  await button('商品').tap()
  await top.getByRole('dialog').getByText('企业').tap()
  await button('搜索企业').tap()
  await box.fill(orgShortName)
  await button(`查找更多关于"${orgShortName}"的企业`).tap()
  await button(orgName).tap()
  await expect(top.getByRole('heading', { name: orgName })).toBeVisible()
})
