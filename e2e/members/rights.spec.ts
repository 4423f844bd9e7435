import type { Ask, Path } from '@contract/index'
import { withQuery } from '@rules/addresses'
import { aid, call, cutOff, expect, newPhone, openPage, signIn, test, topScreen } from '../harness'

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
  await button('服务范围-全店').last().click()
  await top.getByRole('radio', { name: '指定类目' }).click()
  await button('确认').click()
  await expect(page.getByText('请至少选择一个服务类目')).toBeVisible()
  await top.getByRole('radio', { name: '全店' }).click()
  await top.getByRole('switch', { name: '是否暂停服务' }).click()
  await button('确认').click()
  await expect(button('暂停服务  服务范围-全店')).toBeVisible()
  await button('保存').click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await button('暂停服务').click()
  await expect(top.getByRole('switch', { name: '是否暂停服务' })).toBeChecked()
  await page.reload()
  await top.getByRole('switch', { name: '是否暂停服务' }).click()
  await button('确认').click()
  await expect(button('正常服务  服务范围-全店')).toHaveCount(2)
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
  await expect(top.getByRole('checkbox', { name: '叶青' })).toBeVisible()
  await button('提交').click()
  await expect(page.getByText('请选择要添加的员工')).toBeVisible()
  for (const name of ['许静', '叶青']) await top.getByRole('checkbox', { name }).click()
  await button('提交').click()
  await expect(button('叶青')).toContainText('商品交易员工，未设置权限')
  // A sub manager has all rights anyway.
  await button('设置').first().click()
  await expect(button('移除员工')).toBeVisible()
  await expect(button('设置商品交易权限')).toHaveCount(0)
  await page.goBack()
  await button('设置').last().click()
  await expect(button('设置商品交易权限')).toBeVisible()
  await cutOff(page, 'removeOrgBizEmployee', 2)
  await button('移除员工').click()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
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

test('what two managers tick at the same time, both keep', async ({ page, top }) => {
  const { orgCode, mainManager, subManager, ...org } = await aid(page, 'newOrganisation')
  const { orgEmployeeNo } = org.employee
  const asMain = <P extends Path>(path: P, ask: Ask<P>) => call(page, mainManager.phone, path, ask, orgCode)
  await asMain('mgr/org/org-employee/addEmpBiz', { orgEmployeeNo, bizType: '7' })
  const place = { orgEmployeeNo, orgBizType: 7 }
  await signIn(page, subManager.phone)
  await openPage(
    page,
    withQuery('/pages/mgr/org/permission/org-biz-employee-permission', { orgCode, ...place }),
  )
  const right = (name: string) => top.getByRole('checkbox', { name })
  await right('交易订单').click()
  const permissionList = JSON.stringify([{ permissionId: 701 }, { permissionId: 703 }])
  await asMain('mgr/org/permission/saveOrgBizEmployeePermission', { ...place, permissionList, before: '' })
  await expect(right('交易售后')).toBeChecked()
  await expect(right('交易订单')).toBeChecked()
  await top.getByRole('button', { name: '保存' }).click()
  await expect(page.getByText('保存成功')).toBeVisible()
  await page.reload()
  for (const name of ['交易订单', '交易售后']) await expect(right(name)).toBeChecked()

  // Who has been suspended since they were ticked is left out.
  const phone = newPhone()
  await aid(page, 'signIn', { phone })
  const { serviceId: orgCustomerId } = await aid(page, 'serve', { orgEmployeeNo, phone })
  await openPage(
    page,
    withQuery('/pages/mgr/org/customer-manage/set-service/set-service', { orgCode, orgCustomerId }),
  )
  for (const name of ['罗石', '秦月']) await top.getByRole('checkbox', { name }).click()
  await asMain('mgr/org/org-employee/updateEmployeeState', { ...org.stockManager, state: -2 })
  const orgEmployeeJson = JSON.stringify([{ type: 'add', orgEmployeeNo: org.quickManager.orgEmployeeNo }])
  await asMain('mgr/org/org-customer/setCustomerService', { orgCustomerId, orgEmployeeJson })
  await expect(top.getByRole('checkbox', { name: '唐捷' })).toBeChecked()
  await expect(top.getByRole('checkbox', { name: '罗石' })).toHaveCount(0)
  await top.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('设置成功')).toBeVisible()
  const { serviceEmpList } = await asMain('mgr/org/org-customer/listServiceEmployee', { orgCustomerId })
  expect(serviceEmpList.map(({ employeeName }) => employeeName)).toEqual(['叶青', '唐捷', '秦月'])
})
