import type { Page } from '@playwright/test'
import { withQuery } from '@rules/addresses'
import {
  aid,
  beWrittenTo,
  call,
  cutOff,
  expect,
  holdBack,
  newPhone,
  openPage,
  samplePhones,
  signIn,
  test,
} from '../harness'

const index = '/pages/contacts/new-apply/apply/apply-index'

/** Opens a page on a phone that knows for whom the person works. */
async function openAsMember(page: Page, url: string) {
  await page.goto('/')
  await page.waitForFunction(() => localStorage.orgListLocal)
  await openPage(page, url)
}

test('a person is found by number; Back forgets the search first, and a late answer brings nothing back', async ({
  page,
  top,
}) => {
  await signIn(page, newPhone())
  await page.goto('/')
  await top.getByRole('button', { name: '更多功能' }).tap()
  await top.getByRole('menuitem', { name: '添加朋友' }).tap()
  const box = top.getByRole('textbox', { name: '搜索Vemo号/手机号' })
  const search = async (keyword: string) => {
    await box.fill(keyword)
    await box.press('Enter')
  }

  await search('  ')
  await expect(top.getByText('搜索结果：')).toBeHidden()
  await search(samplePhones.person)
  await expect(top.getByRole('button', { name: '周一鸣' })).toBeVisible()
  await search(newPhone())
  await expect(top.getByText('该用户不存在')).toBeVisible()

  const late = await holdBack(page, 'searchNewFriends')
  await search(samplePhones.person)
  await late.answered
  await page.goBack()
  await expect(box).toHaveValue('')
  late.letGo()
  await search(samplePhones.subManager)
  await expect(top.getByRole('button', { name: '老王' })).toBeVisible()
  await expect(top.getByRole('button', { name: '周一鸣' })).toBeHidden()

  await top.getByRole('button', { name: '老王' }).tap()
  await expect(top).toHaveAttribute('data-route', '/pages/open/info/user-relation-info')
  await page.goBack()
  await page.goBack()
  // The search is forgotten, and the browser led back to the page that stays.
  await expect(box).toHaveValue('')
  await expect(page).toHaveURL(index)
  await page.goBack()
  await expect(top).toHaveAttribute('data-route', '/pages/index/index')
})

test('who works for organisations says as whom they look, beginning with the current identity', async ({
  page,
  top,
}) => {
  const { mainManager, orgName, orgCode } = await aid(page, 'newOrganisation', {})
  await signIn(page, mainManager.phone)
  await openAsMember(page, index)
  await top.getByRole('textbox').fill(samplePhones.person)
  await top.getByRole('textbox').press('Enter')
  await top.getByRole('button', { name: '周一鸣' }).tap()
  await expect(top.getByRole('radio', { name: '私人' })).toBeChecked()
  await top.getByRole('radio', { name: orgName }).tap()
  await top.getByRole('button', { name: '下一步' }).tap()
  await expect(top).toHaveAttribute('data-route', '/pages/open/info/user-relation-info')
  await expect(page).toHaveURL(new RegExp(`source=1&.*myIdentyType=2&myOrgCode=${orgCode}$`))
})

const matches = [
  ['小安', samplePhones.person],
  ['王建国', '138 0000 0004'],
  ['*茶店', samplePhones.shopManager],
  ['座机', '0571-88001234'],
] as const

test.describe('people of the phone book who have an account are listed by letter', () => {
  test.beforeEach(async ({ page }) => {
    const phone = newPhone()
    await signIn(page, phone)
    await aid(page, 'befriend', { phones: [phone, samplePhones.person] })
  })
  test.afterEach(async ({ page, top }) => {
    await expect(top.getByRole('button', { name: '小安' })).toContainText('已添加')
    await expect(top.getByRole('button', { name: '王建国' })).not.toContainText('已添加')
    await expect(top.getByRole('heading')).toHaveText(['手机通讯录', 'W', 'X', '#'])
    await top.getByRole('button', { name: '茶店' }).tap()
    await expect(page).toHaveURL(/user-relation-info\?source=2&/)
  })

  test('as the phone hands them over', async ({ page, top }) => {
    await page.addInitScript((people) => {
      let opened = 0
      const select = async () => {
        if (!opened++) throw new Error('not allowed')
        return people.map(([name, tel]) => ({ name: [name], tel: [tel] }))
      }
      Object.defineProperty(navigator, 'contacts', { value: { select } })
    }, matches)
    await openPage(page, index)
    await top.getByRole('button', { name: '手机通讯录' }).tap()
    await expect(top).toHaveAttribute('data-route', index)
    await top.getByRole('button', { name: '手机通讯录' }).tap()
  })

  test('as they are typed where the phone has none', async ({ page, top }) => {
    await openPage(page, index)
    await top.getByRole('button', { name: '手机通讯录' }).tap()
    await top.getByPlaceholder('输入或粘贴手机号').fill(matches.map((line) => line.join(' ')).join('\n'))
    await top.getByRole('button', { name: '完成' }).tap()
  })
})

test('an employee is added to each of the own identities, but not to one of the same organisation', async ({
  page,
  top,
}) => {
  const { mainManager, employee, orgName } = await aid(page, 'newOrganisation', {})
  await signIn(page, employee.phone)
  await openAsMember(page, (await aid(page, 'employeeCode', mainManager)).route)
  const choose = (name: string) => top.getByRole('radio', { name }).tap()
  await choose(orgName)
  await expect(top.getByRole('button', { name: '同一组织不能添加为服务商' })).toBeDisabled()

  await top.getByRole('button', { name: '叶青' }).tap()
  await choose('私人')
  const add = top.getByRole('button', { name: '确认添加' })
  await cutOff(page, 'addOrgServiceEmpApply', 2)
  await add.tap()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await add.tap()
  await expect(top.getByRole('button', { name: '已添加' })).toBeDisabled()
  await page.reload()
  await choose('私人')
  await expect(top.getByRole('button', { name: '已添加' })).toBeDisabled()
})

test('who asked an employee by their number reads on the same page that they agreed', async ({
  page,
  top,
}) => {
  const { orgCode, employee } = await aid(page, 'newOrganisation', {})
  await signIn(page, newPhone())
  await openPage(page, `/pages/open/info/employee-biz-info?orgEmployeeNo=${employee.orgEmployeeNo}`)
  await top.getByRole('button', { name: '确认添加' }).tap()
  await expect(top.getByRole('button', { name: '已申请，等待对方同意' })).toBeDisabled()
  const [apply] = await call(
    page,
    employee.phone,
    'friends-apply/queryReceiveApply',
    { identyType: 2 },
    orgCode,
  )
  const { friendsApplyId: applyId } = apply!
  await call(page, employee.phone, 'friends-apply/agreeApply', { applyId, noteName: '', groupId: null })
  await expect(top.getByRole('button', { name: '已添加' })).toBeDisabled()
})

test('contacts are searched while the person types; a lost answer is no "nobody", a late one fills no empty box', async ({
  page,
  top,
}) => {
  const phone = newPhone()
  await signIn(page, phone)
  await beWrittenTo(page, phone, '在吗', '何佳怡')
  await cutOff(page, 'searchPerson', 1)
  await openPage(page, withQuery('/pages/contacts/search-contacts', { keyword: '佳怡' }))
  await top.getByRole('button', { name: '重试' }).tap()
  const found = top.getByRole('button', { name: '何佳怡' })
  await expect(found).toBeVisible()

  const box = top.getByRole('textbox', { name: '搜索联系人' })
  await box.fill('佳怡怡')
  await expect(top.getByText('暂未搜索到关于"佳怡怡"的联系人')).toBeVisible()
  const late = await holdBack(page, 'searchPerson')
  await box.fill('佳')
  await late.answered
  await top.getByRole('button', { name: '清空' }).tap()
  const arrived = page.waitForResponse('**/searchPerson')
  late.letGo()
  await arrived
  await page.waitForTimeout(100)
  await expect(top.getByText('搜索联系人')).toBeVisible()
  await expect(found).toBeHidden()

  await box.fill('佳')
  await found.tap()
  await expect(top).toHaveAttribute('data-route', '/pages/open/info/user-relation-info')
})

test('who was found, and renamed on the card, has the new name where they were found', async ({
  page,
  top,
}) => {
  const phones: [string, string] = [newPhone(), newPhone()]
  for (const phone of phones) await aid(page, 'signIn', { phone })
  await aid(page, 'changeAccount', { phone: phones[1], nickName: '白露' })
  await aid(page, 'befriend', { phones })
  await signIn(page, phones[0])
  for (const [search, name] of [
    ['/pages/contacts/search-contacts', '小白'],
    ['/pages/open/search/search-global', '白老师'],
  ] as const) {
    await openPage(page, search)
    await top.getByRole('textbox').fill('白露')
    await top.getByRole('button', { name: '白露' }).tap()
    await top.getByRole('button', { name: '设置备注' }).tap()
    await top.getByPlaceholder('请输入备注名').fill(name)
    await top.getByRole('button', { name: '确 定' }).tap()
    await expect(top.getByRole('dialog')).toBeHidden()
    await page.goBack()
    await expect(top.getByRole('button', { name })).toBeVisible()
  }
})
