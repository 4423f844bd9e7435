import { aid, call, expect, leave, openPage, press, signIn, test, topScreen } from '../harness'

test('a department gets members and a head, who then adds to it themselves', async ({
  page,
  top,
  openPhone,
}) => {
  const { orgCode, subManager, employee } = await aid(page, 'newOrganisation')
  await signIn(page, subManager.phone)
  await openPage(page, `/pages/mgr/org/org-structure/org-team/org-team?orgCode=${orgCode}`)
  const button = (name: string) => top.getByRole('button', { name })
  await button('添加部门').click()
  await top.getByRole('textbox').fill('仓储部')
  await button('确认添加').click()
  await button('仓储部').click()
  await button('添加成员').click()
  await top.getByRole('checkbox', { name: '全选' }).click()
  await expect(top.getByRole('checkbox', { checked: true })).toHaveCount(9)
  await top.getByRole('checkbox', { name: '全选' }).click()
  for (const name of ['叶青', '方圆']) await top.getByRole('checkbox', { name }).click()
  await button('提交').click()
  await expect(top.getByText('共 2 位成员')).toBeVisible()
  await press(page, button('叶青'))
  await button('设为管理员').click()
  await expect(button('叶青')).toContainText('负责人')
  await press(page, button('方圆'))
  await button('移出部门').click()
  await expect(top.getByText('共 1 位成员')).toBeVisible()
  await leave(page)
  await expect(button('仓储部')).toContainText('成员：1')

  const theirs = await openPhone(employee.phone)
  const mine = topScreen(theirs)
  await openPage(theirs, `/pages/mgr/org/org-team/org-team?orgCode=${orgCode}`)
  await mine.getByRole('button', { name: '仓储部' }).click()
  await mine.getByRole('button', { name: '添加成员' }).click()
  await mine.getByRole('checkbox', { name: '罗石' }).click()
  await mine.getByRole('button', { name: '提交' }).click()
  await expect(mine.getByRole('button', { name: '罗石' })).toBeVisible()

  await press(page, button('仓储部'))
  await top.getByRole('menuitem', { name: '删除部门' }).click()
  await button('确定删除').click()
  await expect(top.getByText('暂时还没有设置任何部门')).toBeVisible()
  await expect(mine.getByText('该部门不存在')).toBeVisible()
  await expect(mine.getByRole('button', { name: '添加成员' })).toBeHidden()
})

test('who loses a role or a right while looking reads so in place of what was there', async ({
  page,
  top,
  openPhone,
}) => {
  const { orgCode, mainManager, subManager, shopManager } = await aid(page, 'newOrganisation')
  await signIn(page, subManager.phone)
  await openPage(page, `/pages/mgr/org/org-structure/org-structure?orgCode=${orgCode}`)
  await expect(top.getByText('未设置成员 (8)')).toBeVisible()
  const theirs = await openPhone(shopManager.phone)
  await openPage(theirs, `/pages/mgr/shop/order/shop-order-list?orgCode=${orgCode}`)
  await expect(topScreen(theirs).getByText('还没有订单')).toBeVisible()

  const as = mainManager.phone
  await call(page, as, 'mgr/org/permission/cancleOrgSubManager', subManager, orgCode)
  await expect(top.getByText('您没有该操作权限')).toBeVisible()
  await expect(top.getByText('未设置成员 (8)')).toBeHidden()
  const place = { ...shopManager, bizType: '1' }
  await call(page, as, 'mgr/org/org-employee/cancelEmpBiz', place, orgCode)
  await expect(topScreen(theirs).getByText('您没有该操作权限')).toBeVisible()
  await expect(topScreen(theirs).getByRole('button', { name: '重试' })).toBeHidden()
  // With the role the page comes back.
  await call(page, as, 'mgr/org/permission/setOrgSubManager', subManager, orgCode)
  await expect(top.getByText('未设置成员 (8)')).toBeVisible()
})
