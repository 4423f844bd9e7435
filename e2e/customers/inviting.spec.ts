import { aid, cutOff, expect, newPhone, openPage, signIn, test } from '../harness'

const index = '/pages/mgr/org/customer-manage/customer-add/customer-add-index'

test('a manager invites people by number and from the phone book to become customers', async ({
  page,
  top,
}) => {
  const { orgCode, subManager } = await aid(page, 'newOrganisation')
  const [found, listed] = [newPhone(), newPhone()]
  for (const [phone, nickName] of [
    [found, '苏禾'],
    [listed, '白露'],
  ] as const) {
    await aid(page, 'signIn', { phone })
    await aid(page, 'changeAccount', { phone, nickName })
  }
  await signIn(page, subManager.phone)
  await openPage(page, `${index}?orgCode=${orgCode}`)
  const button = (name: string) => top.getByRole('button', { name })
  const box = top.getByRole('textbox', { name: '搜索Vemo号/手机号' })
  const find = async (keyword: string) => {
    await box.fill(keyword)
    await box.press('Enter')
  }

  await find('10000000000')
  await button('该用户不存在').tap()
  await expect(box).toHaveValue('')
  await expect(top.getByText('搜索结果：')).toBeHidden()

  await cutOff(page, 'searchNewCustomer', 1)
  await find(found)
  await button('加载失败，点击重试').tap()
  await cutOff(page, 'invitePersonalCustomer', 2)
  await button('发送邀请').tap()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await button('发送邀请').tap()
  await expect(top.getByText('已邀请')).toBeVisible()

  const openBook = async (people: string) => {
    await button('手机通讯录').tap()
    await top.getByPlaceholder('输入或粘贴手机号').fill(people)
    await button('完成').tap()
  }
  await openBook(`苏禾 ${found}\n白露 ${listed}`)
  const row = (name: string) => top.locator('.invite-row', { hasText: name })
  await expect(row('苏禾')).toContainText('待同意')
  await row('白露').getByRole('button', { name: '添加' }).tap()
  await expect(page.getByText('已发出邀请')).toBeVisible()
  await expect(row('白露')).toContainText('待同意')
  await row('白露').getByRole('button').tap()
  await expect(page).toHaveURL(/user-relation-info\?source=2&targetIdentyType=1&myIdentyType=2&myOrgCode=/)
})
