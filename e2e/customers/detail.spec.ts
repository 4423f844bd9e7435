import { aid, expect, leave, openPage, signIn, test } from '../harness'

const folder = '/pages/mgr/org/customer-manage'

test('a manager names a customer for everybody, and gives it another manager, who has a name of their own for it', async ({
  page,
  top,
}) => {
  const { orgCode, mainManager, subManager, employee } = await aid(page, 'newOrganisation')
  const { phone } = (await aid(page, 'newOrganisation')).shopManager
  const { serviceId: orgCustomerId } = await aid(page, 'serve', {
    orgEmployeeNo: mainManager.orgEmployeeNo,
    phone,
  })
  await signIn(page, subManager.phone)
  const query = `orgCode=${orgCode}&orgCustomerId=${orgCustomerId}`
  await openPage(page, `${folder}/customer-info/personal/customer-personal-info?${query}`)
  const button = (name: string) => top.getByRole('button', { name })
  const name = top.getByRole('heading', { name: '方老板' })

  await button('设置备注').click()
  await top.getByPlaceholder('请输入备注名').fill(' 方老板 ')
  await button('确 定').click()
  await expect(name).toBeVisible()
  await expect(top.getByText('昵称：方圆')).toBeVisible()

  await button('客户经理').click()
  await expect(top.getByRole('radio', { name: '梁宏' })).toBeChecked()
  await top.getByRole('radio', { name: '叶青' }).click()
  await expect(top.getByRole('radio', { checked: true })).toHaveCount(1)
  await button('确定').click()
  await expect(page.getByText('设置成功')).toBeVisible()

  await button('客户服务人员').click()
  await expect(top.getByText('叶青 客户经理')).toBeVisible()
  await expect(top.getByRole('checkbox', { name: '叶青' })).toHaveCount(0)
  for (const helper of ['唐捷', '许静', '顾明']) await top.getByRole('checkbox', { name: helper }).click()
  await button('确定').click()
  await expect(button('客户服务人员')).toContainText('+2')

  let saves = 0
  page.on('request', (request) => (saves += Number(/setCustomer(Service|Manager)$/.test(request.url()))))
  for (const part of ['客户经理', '客户服务人员']) {
    await button(part).click()
    await expect(top.getByText('团队成员')).toBeVisible()
    await expect(top.getByText('叶青')).toBeVisible()
    await button('确定').click()
    await expect(name).toBeVisible()
  }
  expect(saves).toBe(0)
  await button('商品交易订单').click()
  await expect(page).toHaveURL(
    /quick-order-list\?orgCode=\d+&buyerType=1&buyerCode=\d+&buyerOrgCode=&mainState=1$/,
  )

  await signIn(page, employee.phone)
  await openPage(
    page,
    `/pages/mgr/org/emp/emp-customer/customer-info/personal/customer-personal-info?${query}`,
  )
  await expect(name).toBeVisible()
  await button('设置备注').click()
  await top.getByPlaceholder('请输入备注名').fill('小方')
  await button('确 定').click()
  await expect(top.getByRole('heading', { name: '小方' })).toBeVisible()
  await expect(top.getByText('企业备注: 方老板')).toBeVisible()
})

test('an employee sees whom it serves, and names a contact for itself alone', async ({ page, top }) => {
  const [ours, theirs] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  const { serviceId: orgCustomerId } = await aid(page, 'serve', {
    orgEmployeeNo: ours.employee.orgEmployeeNo,
    buyerNo: theirs.purchaseManager.orgEmployeeNo,
  })
  await signIn(page, ours.employee.phone)
  const query = `orgCode=${ours.orgCode}&orgCustomerId=${orgCustomerId}`
  await openPage(page, `/pages/mgr/org/emp/emp-customer/customer-info/org/customer-org-info?${query}`)
  const button = (name: string) => top.getByRole('button', { name })

  await button('客户服务人员').click()
  await expect(button('叶青')).toContainText('客户经理')
  await page.goBack()
  await button('联系人').click()
  await button('秦月').click()
  await expect(top.getByText(theirs.orgName)).toBeVisible()
  for (const [typed, line] of [
    ['小秦', '昵称：秦月'],
    ['', theirs.orgName],
  ] as const) {
    await button('设置备注').click()
    await top.getByPlaceholder('请输入备注名').fill(typed)
    await button('确 定').click()
    await expect(top.getByRole('heading', { name: typed || '秦月' })).toBeVisible()
    await expect(top.getByText(line)).toBeVisible()
    await leave(page)
    await button(typed || '秦月').click()
  }
  await button('聊一聊').click()
  await expect(top.getByPlaceholder('说点什么')).toBeVisible()
})
