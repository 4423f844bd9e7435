import { aid, expect, newPhone, openPage, press, signIn, test, topScreen } from '../harness'

const structure = '/pages/mgr/org/org-structure/org-structure'

test('a person asks to join, gets a place and a role, and loses them; their menu follows each time', async ({
  page,
  top,
  openPhone,
}) => {
  // A long way on two phones: a busy machine takes more than a minute.
  test.slow()
  const org = await aid(page, 'newOrganisation')
  const phone = newPhone()
  const theirs = await openPhone(phone)
  await aid(page, 'changeAccount', { phone, nickName: '苏禾', realAuth: 1 })
  const mine = topScreen(theirs)
  const theirButton = (name: string) => mine.getByRole('button', { name })
  await theirs.goto('/pages/open/org/join/join')
  await theirButton('输入组织码').click()
  await mine.getByRole('textbox').fill('123')
  await mine.getByRole('textbox').press('Enter')
  await expect(theirs.getByText('该组织不存在')).toBeVisible()
  await mine.getByRole('textbox').fill(` ${org.orgCode} `)

  await signIn(page, org.mainManager.phone)
  await openPage(page, `${structure}?orgCode=${org.orgCode}`)
  const button = (name: string) => top.getByRole('button', { name })
  await expect(button('新申请成员(0)')).toBeVisible()
  await theirButton('申请加入组织').click()
  await expect(mine.getByText(org.orgName)).toBeVisible()
  await theirButton('申请加入').click()
  await expect(theirButton('请等待审核')).toBeDisabled()
  await button('新申请成员(1)').click()
  await button('忽 略').click()
  await theirButton('申请加入').click()
  await expect(theirButton('请等待审核')).toBeDisabled()
  await page.goBack()

  await button('新申请成员(1)').click()
  await button('同 意').click()
  await expect(top.getByText(/^已通过 \d/)).toBeVisible()
  await expect(theirButton('您已加入该组织')).toBeVisible()
  await page.goBack()
  await expect(button('新申请成员(0)')).toBeVisible()

  await button('新建职位').click()
  await button('确认').click()
  await expect(page.getByText('请输入职位')).toBeVisible()
  await top.getByRole('textbox').fill('品茶师')
  await button('确认').click()
  await expect(button('品茶师 (0)')).toBeVisible()
  await button('未设置成员 (9)').click()
  await press(page, button('苏禾'))
  await button('设置职位').click()
  await top.getByRole('radio', { name: '品茶师' }).click()
  await button('确认保存').click()
  await expect(button('未设置成员 (8)')).toHaveAttribute('aria-expanded', 'true')
  await button('品茶师 (1)').click()

  await theirs.goto('/')
  await theirButton('切换身份').click()
  await theirs
    .getByRole('dialog', { name: '切换身份' })
    .getByRole('button', { name: org.orgShortName })
    .click()
  const menu = mine.getByRole('navigation')
  await expect(menu.getByText('我的档案')).toHaveCount(1)
  await expect(menu.getByText('组织架构')).toHaveCount(0)

  await button('苏禾').click()
  await expect(top.getByText('职位：品茶师')).toBeVisible()
  await button('设置为子管理员').click()
  await expect(menu.getByText('组织架构')).toHaveCount(1)
  await button('取消子管理员').click()
  await expect(menu.getByText('组织架构')).toHaveCount(0)

  const onDuty = top.getByRole('switch', { name: '员工状态' })
  await onDuty.click()
  await expect(onDuty).toBeChecked()
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(onDuty).not.toBeChecked()
  await expect(top.getByText('停职', { exact: true })).toBeVisible()
  await expect(theirButton('切换身份')).toContainText('个人身份')
})

test('an invited person joins by the notice', async ({ page, top, openPhone }) => {
  const org = await aid(page, 'newOrganisation')
  const phone = newPhone()
  const theirs = await openPhone(phone)
  const mine = topScreen(theirs)
  await signIn(page, org.subManager.phone)
  const folder = '/pages/mgr/org/org-structure/employee-manage/add-employee'
  await openPage(page, `${folder}/add-employee-index?orgCode=${org.orgCode}`)
  const find = async (number: string) => {
    await top.getByRole('textbox').fill(number)
    await top.getByRole('textbox').press('Enter')
  }
  await find('10000000000')
  await expect(top.getByText('该用户不存在')).toBeVisible()
  await find(org.employee.phone)
  await expect(top.getByText('已加入')).toBeVisible()
  await find(phone)
  await top.getByRole('button', { name: '邀请加入' }).click()
  await expect(top.getByText('已邀请')).toBeVisible()

  const second = topScreen(await openPhone(phone))
  for (const screen of [mine, second]) {
    await screen.getByRole('button', { name: /系统通知/ }).click()
    await screen.getByRole('button', { name: /组织邀请/ }).click()
    await expect(screen.getByRole('button', { name: '同意加入' })).toBeVisible()
  }
  await mine.getByRole('button', { name: '同意加入' }).click()
  await expect(mine.getByRole('button', { name: '已同意' })).toBeDisabled()
  await expect(second.getByRole('button', { name: '已同意' })).toBeDisabled()
  // Who has invited them sees it without another search.
  await expect(top.getByText('已加入')).toBeVisible()

  // The notice leads to where the new member gets their work.
  await page.goto('/')
  await top.getByRole('button', { name: '切换身份' }).click()
  await top.getByRole('dialog', { name: '切换身份' }).getByRole('button', { name: org.orgName }).click()
  await top.getByRole('button', { name: /系统通知/ }).click()
  await top.getByRole('button', { name: /加入邀请已接受/ }).click()
  await expect(top.getByRole('button', { name: '员工业务' })).toBeVisible()
})

test('a member is found, filled in and shown as such everywhere; their own archive follows', async ({
  page,
  top,
  openPhone,
}) => {
  const { orgCode, mainManager, employee } = await aid(page, 'newOrganisation')
  await signIn(page, mainManager.phone)
  const button = (name: string) => top.getByRole('button', { name })
  await openPage(page, `${structure}?orgCode=${orgCode}`)
  await button('全部成员').click()
  await expect(top.getByText('成员列表(8)')).toBeVisible()
  await button('筛选').click()
  await page.goBack()
  await expect(page.getByRole('dialog', { name: '筛选条件' })).toBeHidden()
  await button('筛选').click()
  await top.getByPlaceholder('员工姓名').fill('叶')
  await button('确 定').click()
  await expect(top.getByText('成员列表(1)')).toBeVisible()

  await button('叶青').click()
  await button('员工资料').click()
  await top.getByLabel('员工姓名').fill(' ')
  await button('保存').click()
  await expect(page.getByText('请输入员工姓名')).toBeVisible()
  await top.getByLabel('员工姓名').fill('叶小青')
  await top.getByLabel('工号').fill('0071')
  await button('保存').click()
  await expect(page.getByText('修改成功')).toBeVisible()
  await page.goBack()
  await expect(top.getByText('工号：0071')).toBeVisible()
  await page.goBack()
  await expect(button('叶小青')).toBeVisible()

  const theirs = await openPhone(employee.phone)
  await openPage(theirs, `/pages/mgr/org/emp/emp-archive/emp-archive?orgCode=${orgCode}`)
  const mine = topScreen(theirs)
  await expect(mine.getByText('0071')).toBeVisible()
  await expect(mine.getByText('管理角色')).toHaveCount(0)
  await mine.getByLabel('邮箱').fill('a@')
  await mine.getByRole('button', { name: '保存' }).click()
  await expect(theirs.getByText('邮箱格式错误')).toBeVisible()
  await mine.getByLabel('邮箱').fill('ye@example.com')
  await mine.getByRole('button', { name: '保存' }).click()
  await expect(theirs.getByText('修改成功')).toBeVisible()
})

test('thousands of members open as fast as a few', async ({ page, top }) => {
  const { orgCode, mainManager } = await aid(page, 'newOrganisation')
  await signIn(page, mainManager.phone)
  await page.route('**/getOrgStructure', async (route) => {
    const reply = await (await route.fetch()).json()
    const [member] = reply.data.noPostionEmp
    reply.data.noPostionEmp = Array.from({ length: 2000 }, (_, n) => ({
      ...member,
      orgEmployeeNo: String(n),
      employeeName: `员工${n}`,
    }))
    await route.fulfill({ json: reply })
  })
  await openPage(page, `${structure}?orgCode=${orgCode}`)
  const rows = top.getByRole('button', { name: /^员工\d/ })
  await expect(top.getByRole('button', { name: '未设置成员 (2000)' })).toBeVisible()
  await expect(rows).toHaveCount(0)
  await top.getByRole('button', { name: '未设置成员 (2000)' }).click()
  await expect(rows.first()).toBeVisible()
  expect(await rows.count()).toBeLessThan(50)
  await rows.last().scrollIntoViewIfNeeded()
  await expect(top.getByRole('button', { name: /^员工25/ })).toBeAttached()
})
