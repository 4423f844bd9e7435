import { userCardPage } from '@rules/pages'
import { aid, call, cutOff, expect, newPhone, openPage, press, signIn, test, topScreen } from '../harness'

const tab = '/pages/mgr/personal/service-provider/service-provider-index'

test('favourite searches stay open while they change; only the first six of a category are shown', async ({
  page,
  top,
}) => {
  const phone = newPhone()
  await signIn(page, phone)
  const sorts = 'serviceProvider/personalServiceProviderSort'
  await call(page, phone, `${sorts}/saveOrgServiceUseSort`, { sortName: '干杂批发' })
  const [category] = await call(page, phone, `${sorts}/listOrgServiceUseSort`, {})
  for (const sortName of ['白胡椒', '八角', '桂皮', '花椒', '丁香', '草果', '香叶'])
    await call(page, phone, `${sorts}/saveOrgServiceUseSort`, {
      pId: category!.orgServiceUseSortId,
      sortName,
    })
  await openPage(page, tab)
  const button = (name: string) => top.getByRole('button', { name, exact: true })
  await expect(button('白胡椒')).toBeHidden()
  await button('干杂批发').tap()
  await expect(button('草果')).toBeVisible()
  await expect(button('香叶')).toBeHidden()
  await button('全部').tap()
  await expect(page).toHaveURL(/\/sort\/sort-list\?pid=\d+&sortName=%E5%B9%B2/)
  await page.goBack()

  const act = async (search: string, action: string) => {
    await press(page, button(search))
    await page.getByRole('dialog').getByRole('button', { name: action }).tap()
  }
  await act('花椒', '置顶')
  await expect(top.locator('.searches button').first()).toHaveText('花椒')
  await act('花椒', '取消置顶')
  await expect(top.locator('.searches button').first()).toHaveText('白胡椒')
  await act('八角', '删除')
  await page.getByRole('button', { name: '确定删除' }).tap()
  await expect(button('八角')).toBeHidden()
  await expect(button('香叶')).toBeVisible()
  await expect(button('全部')).toBeHidden()

  // The same person on another phone.
  await call(page, phone, `${sorts}/saveOrgServiceUseSort`, { sortName: '粮油批发' })
  await expect(button('粮油批发')).toBeVisible()

  await button('白胡椒').tap()
  await expect(page).toHaveURL(/\/sort\/sort-search-result\?sortId=\d+$/)
})

test('a person makes categories, renames and deletes them', async ({ page, top }) => {
  await signIn(page, newPhone())
  await openPage(page, tab)
  const button = (name: string) => top.getByRole('button', { name, exact: true })
  const type = async (name: string) => {
    await top.getByPlaceholder('请输入分类名称,如:干杂批发').fill(name)
    await button('确认提交').tap()
  }
  await expect(top.getByText('您还未设置“我常用的”的分类')).toBeVisible()
  await button('新建分类').tap()
  await type('  ')
  await expect(page.getByText('请输入分类名称', { exact: true })).toBeVisible()
  await type(' 干杂 ')
  await button('干杂').tap()
  await button('添加常用关键字').tap()
  await expect(page).toHaveURL(/\/sort\/child-sort-add\?pid=\d+$/)
  await page.goBack()

  await button('干杂的操作').tap()
  await top.getByRole('menuitem', { name: '修改分类名称' }).tap()
  await cutOff(page, 'updateSortName', 2)
  await type('干货')
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await type('干货')
  await expect(button('干货')).toHaveAttribute('aria-expanded', 'true')
  await button('干货的操作').tap()
  await top.getByRole('menuitem', { name: '删除' }).tap()
  await button('确定删除').tap()
  await expect(top.getByText('您还未设置“我常用的”的分类')).toBeVisible()
})

test('an employee sees at once how many organisations offer their service', async ({
  page,
  top,
  openPhone,
}) => {
  const { mainManager, orgCode } = await aid(page, 'newOrganisation')
  const { employee, orgCode: ownCode, orgShortName } = await aid(page, 'newOrganisation')
  const theirs = await openPhone(employee.phone)
  const screen = topScreen(theirs)
  await screen.getByRole('button', { name: '切换身份' }).tap()
  await theirs.getByRole('dialog', { name: '切换身份' }).getByRole('button', { name: orgShortName }).tap()
  await screen.getByRole('navigation').getByRole('button', { name: '服务商' }).tap()
  const offers = screen.getByRole('button', { name: /新的服务商/ })
  await expect(offers).toHaveText('新的服务商')

  await signIn(page, mainManager.phone)
  const target = { targetIdentyType: 2, targetIdentyCode: employee.orgEmployeeNo } as const
  await openPage(page, userCardPage({ source: 1, ...target, myIdentyType: 2, myOrgCode: orgCode }))
  await top.getByRole('button', { name: '邀请成为客户' }).tap()
  await expect(offers).toHaveText('1新的服务商')
  await offers.tap()
  await expect(theirs).toHaveURL(new RegExp(`/emp-service/apply/apply-list\\?orgCode=${ownCode}$`))
})
