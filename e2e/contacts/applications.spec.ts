import { withQuery } from '@rules/addresses'
import { aid, cutOff, expect, holdBack, newPhone, openPage, signIn, test, topScreen } from '../harness'

test('an application outlives a lost answer, goes out once, and is accepted also behind the back of who leaves', async ({
  page: ann,
  openPhone,
}) => {
  const { employee, orgCode } = await aid(ann, 'newOrganisation', {})
  await signIn(ann, newPhone())
  await openPage(
    ann,
    withQuery('/pages/contacts/new-apply/apply/apply-note', {
      applySource: 1,
      targetIdentyType: 2,
      targetIdentyCode: employee.orgEmployeeNo,
    }),
  )
  const note = topScreen(ann).getByPlaceholder('填写申请备注')
  await expect(note).toHaveValue(/^我是/)
  await note.fill('茶会上见过')
  await topScreen(ann).getByPlaceholder('请输入备注名').fill('小叶')
  await expect(topScreen(ann).getByText('对方在联系人中的名字为"小叶"')).toBeVisible()

  let sent = 0
  ann.on('request', (request) => (sent += Number(request.url().endsWith('/addFriendsApply'))))
  const apply = topScreen(ann).getByRole('button', { name: '发送添加申请' })
  await cutOff(ann, 'addFriendsApply', 2)
  await apply.tap()
  await expect(ann.getByText('操作失败，请检查网络')).toBeVisible()
  await expect(note).toHaveValue('茶会上见过')
  await apply.dblclick()
  await expect(ann.getByText('发送请求成功')).toBeVisible()
  expect(sent).toBe(3)
  await openPage(ann, '/pages/contacts/new-apply/new-friends?myIdentyType=1&myOrgCode=&applyType=2')
  await expect(topScreen(ann).getByText('待对方同意')).toBeVisible()

  const bob = await openPhone(employee.phone)
  await openPage(bob, `/pages/contacts/new-apply/new-friends?myIdentyType=2&myOrgCode=${orgCode}`)
  await expect(topScreen(bob).getByText('申请备注：茶会上见过')).toBeVisible()
  await topScreen(bob).getByRole('button', { name: '同意' }).tap()
  await topScreen(bob).getByRole('button', { name: '选择分组' }).tap()
  await topScreen(bob).getByRole('button', { name: '添加分组' }).tap()
  await topScreen(bob).getByRole('button', { name: '确认添加' }).tap()
  await expect(bob.getByText('请输入组名')).toBeVisible()
  await topScreen(bob).getByRole('textbox').fill(' 茶商 ')
  await topScreen(bob).getByRole('button', { name: '确认添加' }).tap()
  await topScreen(bob).getByRole('radio', { name: '茶商' }).tap()
  await topScreen(bob).getByRole('button', { name: '保存' }).tap()
  await expect(topScreen(bob).getByRole('button', { name: '选择分组' })).toContainText('茶商')
  const late = await holdBack(bob, 'agreeApply')
  await topScreen(bob).getByRole('button', { name: '完成添加' }).tap()
  await late.answered
  await bob.goBack()
  await expect(topScreen(bob)).toHaveAttribute('data-route', '/pages/contacts/new-apply/new-friends')
  late.letGo()
  await expect(topScreen(bob).getByText('已通过')).toBeVisible()
  await expect(topScreen(ann).getByText('已通过')).toBeVisible()
})
