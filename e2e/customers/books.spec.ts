import type { Page } from '@playwright/test'
import {
  aid,
  answerNext,
  call,
  cutOff,
  expect,
  leave,
  newPhone,
  openPage,
  press,
  samplePhones,
  signIn,
  test,
  topScreen,
} from '../harness'

const book = '/pages/mgr/org/customer-manage/customer-manage'
const ownCustomers = '/pages/mgr/org/emp/emp-customer/emp-customer'

/** Lets a person act for the organisation, and opens the tab with their own customers. */
async function openOwn(page: Page, orgShortName: string) {
  await page.getByRole('button', { name: '切换身份' }).click()
  const choice = page.getByRole('dialog', { name: '切换身份' })
  await choice.getByRole('button', { name: orgShortName }).click()
  await topScreen(page).getByRole('navigation').getByRole('button', { name: '客户', exact: true }).click()
  await expect(page).toHaveURL(ownCustomers)
}

test('a manager invites customers, sorts them and says who serves them, who see them at once', async ({
  page,
  top,
  openPhone,
}) => {
  // A long way on three phones: a busy machine takes more than a minute.
  test.slow()
  const { orgCode, orgShortName, subManager, employee } = await aid(page, 'newOrganisation')
  const [found, listed] = [newPhone(), newPhone()]
  await aid(page, 'signIn', { phone: listed })
  await aid(page, 'changeAccount', { phone: listed, nickName: '白露' })
  const customer = await openPhone(found)
  await aid(page, 'changeAccount', { phone: found, nickName: '苏禾' })
  const waiter = await openPhone(employee.phone)
  await openOwn(waiter, orgShortName)
  const own = (name: string) => topScreen(waiter).getByRole('button', { name })
  await expect(own('全部客户 (0)')).toBeVisible()

  await signIn(page, subManager.phone)
  await openPage(page, `${book}?orgCode=${orgCode}`)
  const button = (name: string) => top.getByRole('button', { name })
  const type = async (text: string, confirm: string) => {
    await top.getByRole('dialog').getByRole('textbox').fill(text)
    await button(confirm).click()
  }
  await button('添加客户').click()
  const number = top.getByRole('textbox', { name: '搜索Vemo号/手机号' })
  await number.fill(found)
  await top.getByText('搜索', { exact: true }).click()
  await button('发送邀请').click()
  await expect(top.getByText('已邀请')).toBeVisible()
  await button('手机通讯录').click()
  await top.getByPlaceholder('输入或粘贴手机号').fill(`白露 ${listed}`)
  await button('完成').click()
  await top.getByRole('button', { name: '添加', exact: true }).click()
  await expect(top.getByText('待同意')).toBeVisible()

  await openPage(customer, '/pages/mgr/personal/service-provider/apply/apply-list')
  await topScreen(customer).getByRole('button', { name: '同 意' }).click()
  await expect(topScreen(customer).getByText('已通过')).toBeVisible()
  await page.goBack()
  await page.goBack()
  await expect(button('全部客户 (1)')).toBeVisible()

  await button('新建分组').click()
  await type('  ', '确认')
  await expect(page.getByText('请输入组名')).toBeVisible()
  await type(' 茶楼 ', '确认')
  await button('茶楼(0)').click()
  await button('默认分组(1)').click()
  await press(page, button('苏禾'))
  await button('设置分组').click()
  await top.getByRole('radio', { name: '茶楼' }).click()
  await button('保存').click()
  await expect(button('茶楼(1)')).toHaveAttribute('aria-expanded', 'true')

  await press(page, button('苏禾'))
  await button('分配客户经理').click()
  await top.getByRole('radio', { name: '唐捷' }).click()
  await button('确定').click()
  await press(page, button('苏禾'))
  await button('分配服务人员').click()
  for (const helper of ['叶青', '顾明']) await top.getByRole('checkbox', { name: helper }).click()
  await button('确定').click()
  await expect(own('全部客户 (1)')).toBeVisible()
  await own('默认分组(1)').click()
  await expect(own('苏禾')).toBeVisible()

  await press(page, button('苏禾'))
  await button('客户备注').click()
  await type('苏老板', '确认')
  await expect(button('苏老板')).toBeVisible()
  await expect(own('苏老板')).toBeVisible()

  await press(page, button('茶楼(1)'))
  await top.getByRole('menuitem', { name: '删除分组' }).click()
  await button('确定').click()
  await expect(button('默认分组(1)')).toHaveAttribute('aria-expanded', 'true')
  await press(page, button('苏老板'))
  await button('删除').click()
  await button('确定').click()
  await expect(button('全部客户 (0)')).toBeVisible()
  await expect(own('全部客户 (0)')).toBeVisible()
})

test('an employee sorts and finds their own customers', async ({ page, top }) => {
  const { orgCode, orgShortName, employee } = await aid(page, 'newOrganisation')
  const { orgEmployeeNo, phone } = employee
  for (const nickName of ['苏禾', '白露']) {
    const person = newPhone()
    await aid(page, 'signIn', { phone: person })
    await aid(page, 'changeAccount', { phone: person, nickName })
    await aid(page, 'serve', { orgEmployeeNo, phone: person })
  }
  await signIn(page, phone)
  await page.goto('/')
  await openOwn(page, orgShortName)
  const button = (name: string) => top.getByRole('button', { name })

  await button('默认分组(2)').click()
  await press(page, button('苏禾'))
  await expect(button('设置分组')).toBeVisible()
  await expect(button('删除')).toHaveCount(0)
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await press(page, button('苏禾'))
  await button('设置分组').click()
  await button('添加分组').click()
  await top.getByPlaceholder('请输入分组名称').fill('常客')
  await button('确认添加').click()
  await expect(top.getByRole('radio', { name: '默认分组' })).toBeChecked()
  await top.getByRole('radio', { name: '常客' }).click()
  await button('保存').click()
  await button('常客(1)').click()
  await press(page, button('常客(1)'))
  await top.getByRole('menuitem', { name: '重命名' }).click()
  await expect(top.getByPlaceholder('请输入分组名称')).toBeFocused()
  await top.getByPlaceholder('请输入分组名称').fill('老主顾')
  await button('确认修改').click()
  await expect(button('老主顾(1)')).toHaveAttribute('aria-expanded', 'true')

  const box = top.getByRole('textbox', { name: '搜索客户' })
  const find = async (keyword: string) => {
    await box.fill(keyword)
    await box.press('Enter')
  }
  const result = top.getByRole('region', { name: '搜索结果' })
  await find('  ')
  await expect(result).toBeHidden()
  await find('苏州')
  await expect(result.getByText('未查询到客户')).toBeVisible()
  await cutOff(page, 'queryCustomerOfEmp', 1)
  await find('露')
  await result.getByRole('button', { name: '重试' }).click()
  await expect(result.getByRole('button', { name: '白露' })).toBeVisible()
  const refused = { json: { code: 0, msg: '您没有该操作权限', data: null } }
  await answerNext(page, 'queryCustomerOfEmp', (route) => route.fulfill(refused))
  await find('白')
  await expect(result.getByText('您没有该操作权限')).toBeVisible()
  await page.goBack()
  await expect(result).toBeHidden()
  await expect(box).toHaveValue('')

  await button('全部客户 (2)').click()
  await expect(top.getByText('全部客户(2)')).toBeVisible()
  for (const [current, next] of [
    ['老主顾', '默认分组'],
    ['默认分组', '老主顾'],
  ] as const) {
    await press(page, button('苏禾'))
    await button('设置分组').click()
    await expect(top.getByRole('radio', { name: current })).toBeChecked()
    await top.getByRole('radio', { name: next }).click()
    await button('保存').click()
  }
  await button('苏禾').click()
  await expect(page).toHaveURL(new RegExp(`/emp-customer/customer-info/personal/.*orgCode=${orgCode}`))
})

test('who was found among the customers of one organisation is gone once the person acts for another', async ({
  page,
  top,
}) => {
  await signIn(page, samplePhones.manager)
  await page.goto('/')
  await openOwn(page, '青禾茶业')
  const box = top.getByRole('textbox', { name: '搜索客户' })
  await box.fill('郑')
  await box.press('Enter')
  await expect(top.getByRole('button', { name: '郑国强' })).toBeVisible()
  await top.getByRole('navigation').getByRole('button', { name: 'Vemo' }).click()
  await openOwn(page, '海川贸易')
  await expect(top.getByText('我的客户')).toBeVisible()
  await expect(box).toHaveValue('')
  await expect(top.getByRole('button', { name: '郑国强' })).toBeHidden()
})

test('a manager who does not wait sees where customers went all the same', async ({ page, top }) => {
  const { orgCode, employee, subManager, shopManager } = await aid(page, 'newOrganisation')
  await aid(page, 'serve', { orgEmployeeNo: employee.orgEmployeeNo, phone: shopManager.phone })
  await call(page, subManager.phone, 'contacts-group/addGroup', { groupType: 4, groupName: '茶楼' }, orgCode)
  await signIn(page, subManager.phone)
  await openPage(page, `${book}?orgCode=${orgCode}`)
  const button = (name: string) => top.getByRole('button', { name })
  await button('全部客户 (1)').click()
  const chooseGroup = async () => {
    await press(page, button('方圆'))
    await button('设置分组').click()
  }

  await chooseGroup()
  await top.getByRole('radio', { name: '茶楼' }).click()
  let letGo = () => {}
  const held = new Promise<void>((resolve) => (letGo = resolve))
  await page.route('**/moveToGroup', (route) => held.then(() => route.continue()))
  await button('保存').click()
  await page.goBack()
  await expect(button('方圆')).toBeVisible()
  const read = page.waitForResponse('**/queryOrgCustomer')
  letGo()
  await read
  await chooseGroup()
  await expect(top.getByRole('radio', { name: '茶楼' })).toBeChecked()
})

test('an employee who is suspended meanwhile is led home from the customers', async ({ page, top }) => {
  const { orgCode, orgShortName, employee, mainManager } = await aid(page, 'newOrganisation')
  const { orgEmployeeNo, phone } = employee
  await signIn(page, phone)
  await page.goto('/')
  await openOwn(page, orgShortName)
  const suspension = { orgEmployeeNo, state: -2 } as const
  await call(page, mainManager.phone, 'mgr/org/org-employee/updateEmployeeState', suspension, orgCode)
  await expect(page).toHaveURL('/pages/index/index')
  await expect(top.getByText('个人身份')).toBeVisible()
})

test('who was found shows the name that was given meanwhile, also where the search fails then', async ({
  page,
  top,
}) => {
  const { orgCode, employee, subManager, shopManager } = await aid(page, 'newOrganisation')
  await aid(page, 'serve', { orgEmployeeNo: employee.orgEmployeeNo, phone: shopManager.phone })
  await signIn(page, subManager.phone)
  await openPage(page, `${book}?orgCode=${orgCode}`)
  const button = (name: string) => top.getByRole('button', { name })
  await top.getByRole('textbox').fill('方')
  await top.getByRole('textbox').press('Enter')
  await button('方圆').click()
  await button('设置备注').click()
  await top.getByPlaceholder('请输入备注名').fill('方老板')
  await button('确 定').click()
  await expect(top.getByText('昵称：方圆')).toBeVisible()
  await leave(page)
  await expect(button('方圆')).toContainText('方老板')

  await button('方圆').click()
  await expect(top.getByText('昵称：方圆')).toBeVisible()
  const failed = page.waitForEvent('requestfailed')
  await cutOff(page, 'queryOrgCustomer', 1)
  await page.goBack()
  await failed
  await expect(button('方圆')).toContainText('方老板')
})
