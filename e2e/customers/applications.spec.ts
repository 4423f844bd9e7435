import { withQuery } from '@rules/addresses'
import { userCardPage } from '@rules/pages'
import { aid, cutOff, expect, openPage, signIn, test, topScreen } from '../harness'

const customers = '/pages/mgr/org/emp/emp-customer/customer-apply/customer-apply-list'
const ofPerson = '/pages/mgr/personal/service-provider/apply/apply-list'
const ofEmployee = '/pages/mgr/org/emp/emp-service/apply/apply-list'

test('a person asks an employee for service, and becomes a customer', async ({ page, top, openPhone }) => {
  const { mainManager, employee, orgCode } = await aid(page, 'newOrganisation')
  const { employee: person } = await aid(page, 'newOrganisation')
  await signIn(page, person.phone)
  for (const targetIdentyCode of [mainManager.orgEmployeeNo, employee.orgEmployeeNo]) {
    await openPage(
      page,
      userCardPage({ source: 1, targetIdentyType: 2, targetIdentyCode, myIdentyType: 1, myOrgCode: '' }),
    )
    await top.getByRole('button', { name: '添加为服务商' }).tap()
    await expect(page.getByText('已发送添加申请')).toBeVisible()
  }

  const theirs = await openPhone(employee.phone)
  await openPage(theirs, withQuery(customers, { orgCode }))
  const row = topScreen(theirs).getByRole('article')
  await expect(row).toContainText(/叶青\s*个人用户/)
  await expect(row).toContainText(/申请成为您的客户.*\d\d:\d\d/)
  await cutOff(theirs, 'refuseCustomerApply', 2)
  await row.getByRole('button', { name: '拒 绝' }).tap()
  await expect(theirs.getByText('操作失败，请检查网络')).toBeVisible()
  await row.getByRole('button', { name: '拒 绝' }).tap()
  await expect(theirs.getByText('处理成功')).toBeVisible()
  await expect(row).toContainText('已拒绝')

  const managers = await openPhone(mainManager.phone)
  await openPage(managers, withQuery(customers, { orgCode }))
  await topScreen(managers).getByRole('button', { name: '同 意' }).tap()
  await expect(topScreen(managers).getByText('已通过')).toBeVisible()
  // The open card of their colleague follows.
  await expect(top.getByRole('button', { name: '添加为服务商' })).toHaveCount(0)
  await openPage(page, '/pages/mgr/personal/service-provider/service-provider-list')
  await expect(top.getByText('我的服务商(1)')).toBeVisible()
})

test('an organisation offers its service to a person, who agrees, and to an employee, who refuses', async ({
  page,
  top,
  openPhone,
}) => {
  const { mainManager, orgCode, orgName } = await aid(page, 'newOrganisation')
  const { employee, orgCode: theirCode } = await aid(page, 'newOrganisation')
  await signIn(page, mainManager.phone)
  for (const target of [
    { targetIdentyType: 1, targetIdentyCode: employee.userAccountNo },
    { targetIdentyType: 2, targetIdentyCode: employee.orgEmployeeNo },
  ] as const) {
    await openPage(page, userCardPage({ source: 1, ...target, myIdentyType: 2, myOrgCode: orgCode }))
    await top.getByRole('button', { name: /邀请.*客户/ }).tap()
    await expect(page.getByText('已发送添加申请')).toBeVisible()
  }

  const theirs = await openPhone(employee.phone)
  const screen = topScreen(theirs)
  await openPage(theirs, withQuery(ofEmployee, { orgCode: theirCode }))
  const row = screen.getByRole('article')
  await expect(row).toContainText(new RegExp(`梁宏\\s*${orgName}`))
  await row.getByRole('button', { name: '拒 绝' }).tap()
  await expect(theirs.getByText('处理成功')).toBeVisible()
  await expect(row.getByRole('button')).toHaveCount(1)
  await row.getByRole('button').tap()
  await expect(theirs).toHaveURL(
    new RegExp(`source=4&targetIdentyType=2&targetIdentyCode=${mainManager.orgEmployeeNo}&myIdentyType=2`),
  )

  await openPage(theirs, ofPerson)
  await row.getByRole('button', { name: '同 意' }).tap()
  await expect(theirs.getByText('添加成功')).toBeVisible()
  await expect(row).toContainText('已通过')
  await openPage(theirs, '/pages/mgr/personal/service-provider/service-provider-list')
  await expect(screen.getByRole('button', { name: `${orgName} 服务商` })).toBeVisible()
})
