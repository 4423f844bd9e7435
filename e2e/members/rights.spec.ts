import { aid, expect, openPage, signIn, test, topScreen } from '../harness'

test('the right to manage goods opens the shop to a member, and closes it again', async ({
  page,
  top,
  openPhone,
}) => {
  const { orgCode, orgShortName, mainManager, employee } = await aid(page, 'newOrganisation')
  const theirs = await openPhone(employee.phone)
  const mine = topScreen(theirs)
  await mine.getByRole('button', { name: '切换身份' }).click()
  await theirs.getByRole('dialog', { name: '切换身份' }).getByRole('button', { name: orgShortName }).click()
  const shop = mine.getByRole('navigation').getByText('店铺', { exact: true })
  await expect(mine.getByRole('navigation').getByText('我的档案')).toHaveCount(1)
  await expect(shop).toHaveCount(0)

  await signIn(page, mainManager.phone)
  const { orgEmployeeNo } = employee
  const folder = '/pages/mgr/org/org-structure/employee-manage'
  await openPage(page, `${folder}/employee-info?orgCode=${orgCode}&orgEmployeeNo=${orgEmployeeNo}`)
  const button = (name: string) => top.getByRole('button', { name })
  await button('员工业务').click()
  await button('店铺').click()
  const works = top.getByRole('switch', { name: '设置为店铺员工' })
  await works.click()
  await expect(top.getByText('当前店铺身份：员工')).toBeVisible()
  await button('店铺业务权限设置').click()
  await expect(top.getByText('叶青店铺权限设置')).toBeVisible()
  await top.getByRole('checkbox', { name: '商品管理' }).click()
  await expect(top.getByRole('checkbox', { name: '商品(权限4)' })).toBeChecked()

  await top.getByRole('checkbox', { name: '商品客服' }).click()
  await button('服务范围-全店').click()
  await top.getByRole('radio', { name: '指定类目' }).click()
  await button('确认').click()
  await expect(page.getByText('请至少选择一个服务类目')).toBeVisible()
  await top.getByRole('radio', { name: '全店' }).click()
  await top.getByRole('switch', { name: '是否暂停服务' }).click()
  await button('确认').click()
  await expect(button('暂停服务  服务范围-全店')).toBeVisible()
  await button('保存').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await expect(shop).toHaveCount(1)

  await page.goBack()
  await works.click()
  await expect(top.getByRole('switch', { name: '设置为店铺管理员' })).toHaveCount(0)
  await expect(shop).toHaveCount(0)
})

test('staff of a business and of the front desk are ticked, and taken out again', async ({ page, top }) => {
  const { orgCode, subManager } = await aid(page, 'newOrganisation')
  await signIn(page, subManager.phone)
  const button = (name: string) => top.getByRole('button', { name })
  await openPage(page, `/pages/mgr/org/biz-employee/biz-employee-list?orgCode=${orgCode}&orgBizType=7`)
  await expect(top.getByText('商品交易员工管理')).toBeVisible()
  await expect(button('唐捷')).toContainText('商品交易管理员')
  await button('添加员工').click()
  await button('提交').click()
  await expect(page.getByText('请选择要添加的员工')).toBeVisible()
  await top.getByRole('checkbox', { name: '叶青' }).click()
  await button('提交').click()
  await expect(button('叶青')).toContainText('商品交易员工')
  await button('设置').last().click()
  await button('移除员工').click()
  await expect(button('叶青')).toHaveCount(0)

  await openPage(page, `/pages/mgr/org/org-reception/org-reception-list?orgCode=${orgCode}`)
  await expect(top.getByText('暂时还没有设置企业前台')).toBeVisible()
  await button('设置前台').click()
  await top.getByRole('checkbox', { name: '方圆' }).click()
  await button('提交').click()
  await expect(button('方圆')).toBeVisible()
  await button('设置前台').click()
  await expect(top.getByRole('checkbox', { name: '方圆' })).toBeChecked()
  await top.getByRole('checkbox', { name: '方圆' }).click()
  await button('提交').click()
  await expect(top.getByText('暂时还没有设置企业前台')).toBeVisible()
})
