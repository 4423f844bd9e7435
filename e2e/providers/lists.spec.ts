import { withQuery } from '@rules/addresses'
import { aid, call, cutOff, expect, loseAnswer, openPage, press, signIn, test } from '../harness'

test('a person trades with a service provider, writes to it, finds it, and gives it up', async ({
  page,
  top,
}) => {
  const provider = await aid(page, 'newOrganisation')
  const { employee: person } = await aid(page, 'newOrganisation')
  await signIn(page, person.phone)
  await aid(page, 'serve', { orgEmployeeNo: provider.employee.orgEmployeeNo, phone: person.phone })
  await openPage(page, '/pages/mgr/personal/service-provider/service-provider-list')
  const row = top.getByRole('button', { name: `${provider.orgName} 服务商` })
  await expect(top.getByText('我的服务商(1)')).toBeVisible()
  await expect(top.getByRole('button', { name: '聊一聊' })).toBeHidden()
  await top.getByRole('button', { name: `${provider.orgName}的操作` }).tap()

  await top.getByRole('button', { name: '商品交易' }).tap()
  await expect(page).toHaveURL(
    new RegExp(
      `quick-goods-buy\\?orgCode=${provider.orgCode}&buyerType=1&buyerOrgCode=&sellerEmpNo=${provider.employee.orgEmployeeNo}$`,
    ),
  )
  await page.goBack()
  await top.getByRole('button', { name: '聊一聊' }).tap()
  await expect(top).toHaveAttribute('data-route', '/pages/chat/chat-jia')
  await expect(top.getByText('叶青')).toBeVisible()
  await page.goBack()

  const box = top.getByRole('textbox', { name: '搜索服务商' })
  const found = top.getByRole('region', { name: '搜索结果' })
  await box.fill('没有')
  await box.press('Enter')
  await expect(found.getByText('未查询到服务商')).toBeVisible()
  await box.fill(provider.orgShortName)
  await box.press('Enter')
  await found.getByRole('button', { name: provider.orgName }).tap()
  await expect(page).toHaveURL(/\/service-provider-detail\?orgServiceId=\d+$/)
  await page.goBack()
  await page.goBack()
  await expect(found).toBeHidden()

  const remove = async () => {
    await page.getByRole('button', { name: '删除服务商' }).tap()
    await page.getByRole('button', { name: '确定', exact: true }).tap()
  }
  await press(page, row)
  await cutOff(page, 'deleteOrgService', 2)
  await remove()
  await expect(page.getByText('删除失败')).toBeVisible()
  await loseAnswer(page, 'deleteOrgService')
  await remove()
  await expect(top.getByText('我的服务商(0)')).toBeVisible()
  await expect(top.getByText('暂无匹配的服务商')).toBeVisible()
  await expect(page.getByRole('button', { name: '删除服务商' })).toBeHidden()
})

test("an employee's providers lead managers to the organisation's book, others to their own page of it", async ({
  page,
  top,
}) => {
  const provider = await aid(page, 'newOrganisation')
  const { employee, mainManager, subManager, orgCode } = await aid(page, 'newOrganisation')
  for (const { phone, orgEmployeeNo: buyerNo, folder } of [
    { ...employee, folder: 'emp/emp-service' },
    { ...subManager, folder: 'service-manage' },
  ]) {
    await aid(page, 'serve', { orgEmployeeNo: provider.employee.orgEmployeeNo, buyerNo })
    await signIn(page, phone)
    for (const list of ['emp-service-list', 'service-info/all-service-list']) {
      await openPage(page, withQuery(`/pages/mgr/org/emp/emp-service/${list}`, { orgCode }))
      await expect(top.getByText(/^(我的|全部)服务商\(1\)$/)).toBeVisible()
      await top.getByRole('button', { name: `${provider.orgName} 服务商` }).tap()
      await expect(top).toHaveAttribute('data-route', `/pages/mgr/org/${folder}/service-info/service-info`)
    }
  }

  await signIn(page, employee.phone)
  await openPage(page, withQuery('/pages/mgr/org/emp/emp-service/emp-service-list', { orgCode }))
  await expect(top.getByText('我的服务商(1)')).toBeVisible()
  const { orgEmployeeNo } = employee
  const setState = 'mgr/org/org-employee/updateEmployeeState'
  for (const [state, told] of [
    [-2, '您现在不能使用该组织的身份'],
    [1, '我的服务商(1)'],
  ] as const) {
    await call(page, mainManager.phone, setState, { orgEmployeeNo, state }, orgCode)
    await expect(top.getByText(told)).toBeVisible()
  }
})
