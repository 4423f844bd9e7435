import { withQuery } from '@rules/addresses'
import { aid, answerNext, expect, loseAnswer, newPhone, openPage, signIn, test } from '../harness'

test('the settings of a contact show what the server has, whatever becomes of its answers', async ({
  page,
  top,
}) => {
  const { employee } = await aid(page, 'newOrganisation', {})
  const phone = newPhone()
  await signIn(page, phone)
  await aid(page, 'befriend', { phones: [phone, employee.phone] })
  const contact = { myIdentyType: 1, targetIdentyType: 1, targetIdentyCode: employee.userAccountNo }
  await openPage(page, withQuery('/pages/open/info/user-relation-set', contact))

  const refused = { json: { code: 0, msg: '暂时不能修改', data: null } }
  const blocked = top.getByRole('switch')
  await answerNext(page, 'updateRefuseChatState', (route) => route.fulfill(refused))
  await blocked.tap()
  await expect(page.getByText('暂时不能修改')).toBeVisible()
  await expect(blocked).not.toBeChecked()

  await loseAnswer(page, 'updateRefuseChatState')
  await blocked.tap()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await expect(blocked).toBeChecked()

  const part = top.getByRole('button', { name: '删除联系人' })
  await answerNext(page, 'delFriends', (route) => route.fulfill(refused))
  await part.tap()
  await page.goBack()
  await expect(top.getByRole('dialog')).toBeHidden()
  await part.tap()
  await top.getByRole('button', { name: '确认删除' }).tap()
  await expect(page.getByText('删除失败')).toBeVisible()

  // That nothing can be read anew either does not hide why.
  await page.context().setOffline(true)
  await part.tap()
  await top.getByRole('button', { name: '确认删除' }).tap()
  await expect(top.getByRole('dialog')).toBeHidden()
  await page.waitForTimeout(300)
  await expect(page.getByRole('status').filter({ hasText: /./ })).toHaveText(['删除失败'])
  await page.context().setOffline(false)

  await part.tap()
  await top.getByRole('button', { name: '确认删除' }).tap()
  await expect(part).toBeHidden()
})
