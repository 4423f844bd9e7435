import { withQuery } from '@rules/addresses'
import type { Locator, Page } from '@playwright/test'
import { aid, call, cutOff, expect, holdBack, newPhone, openPage, signIn, test, topScreen } from '../harness'

const pages = '/pages/mgr/personal/service-provider'
const sorts = 'serviceProvider/personalServiceProviderSort'

/** Somebody who has one category of favourites. */
async function newPerson(page: Page) {
  const phone = newPhone()
  await signIn(page, phone)
  await call(page, phone, `${sorts}/saveOrgServiceUseSort`, { sortName: '干杂批发' })
  const [category] = await call(page, phone, `${sorts}/listOrgServiceUseSort`, {})
  return { phone, pid: category!.orgServiceUseSortId }
}

async function say(screen: Locator, text: string) {
  await screen.getByPlaceholder('说点什么').fill(text)
  await screen.getByRole('button', { name: '发送', exact: true }).tap()
}

const spices = { professionId: '0103', cityAreaId: '510100', marketId: '11', marketName: '蜀南香料市场' }

test('a saved search leads to a new organisation, which is asked and agrees to serve', async ({
  page,
  top,
  openPhone,
}) => {
  // Three phones start one after the other.
  test.slow()
  const { orgCode, orgName, orgShortName, mainManager, employee } = await aid(page, 'newOrganisation', spices)
  const { orgEmployeeNo } = employee
  const reception = { orgEmployeeJson: JSON.stringify([{ type: 'add', orgEmployeeNo }]) }
  await call(page, mainManager.phone, 'mgr/org/org-biz-employee/setOrgReception', reception, orgCode)
  const theirs = await openPhone(employee.phone)
  await topScreen(theirs).getByRole('button', { name: '切换身份' }).tap()
  await theirs.getByRole('dialog', { name: '切换身份' }).getByRole('button', { name: orgShortName }).tap()

  const phone = newPhone()
  await signIn(page, phone)
  const button = (name: string) => top.getByRole('button', { name })
  const dialog = page.getByRole('dialog')
  const tab = `${pages}/service-provider-index`
  const openSearch = async () => {
    await top.getByRole('button', { name: '干杂批发', exact: true }).tap()
    await top.getByRole('button', { name: orgShortName, exact: true }).tap()
  }

  await openPage(page, tab)
  await button('新建分类').tap()
  await top.getByPlaceholder('请输入分类名称').fill('干杂批发')
  await button('确认提交').tap()
  await button('在干杂批发中添加关键字').tap()
  await top.getByPlaceholder('请输入关键字').fill(orgShortName)
  await button('行业').tap()
  await dialog.getByRole('radio', { name: '食品生鲜' }).tap()
  await dialog.getByRole('button', { name: '确定选择' }).tap()
  await button('城市').tap()
  await dialog.getByText('四川省').tap()
  await dialog.getByText('成都市').tap()
  await expect(button('城市 四川省-成都市')).toBeVisible()
  await button('市场').tap()
  await dialog.getByRole('checkbox', { name: '蜀南香料市场' }).tap()
  await dialog.getByRole('button', { name: '确认选择' }).tap()
  await button('确认提交').tap()

  await openSearch()
  await expect(top.getByText('暂无匹配的服务商')).toBeVisible()
  await button('查找更多服务商').tap()
  await button(`${orgName}的操作`).tap()
  await button('去咨询').tap()
  await say(top, '有花椒吗')

  await topScreen(theirs).getByText('有花椒吗').tap()
  await say(topScreen(theirs), '有，汉源的')
  await expect(top.getByText('有，汉源的')).toBeVisible()

  await page.goBack()
  await button('添加服务商').tap()
  await expect(page.getByText('已发送添加申请')).toBeVisible()
  await button('添加服务商').tap()
  await expect(page.getByText('已发送添加', { exact: true })).toBeVisible()

  const managers = await openPhone(mainManager.phone)
  const screen = topScreen(managers)
  const customers = '/pages/mgr/org/emp/emp-customer/customer-apply/customer-apply-list'
  await openPage(managers, withQuery(customers, { orgCode }))
  await screen.getByRole('button', { name: '同 意' }).tap()
  await expect(screen.getByText('已通过')).toBeVisible()
  await openPage(
    managers,
    withQuery('/pages/mgr/org/customer-manage/customer-list/customer-list', { orgCode }),
  )
  await expect(screen.getByRole('button', { name: `用户${phone.slice(-4)}` })).toBeVisible()
  await openPage(page, `${pages}/service-provider-list`)
  await expect(button(`${orgName}的操作`)).toBeVisible()

  // The search now finds it without looking further, and goes back past the page that was replaced.
  await openPage(page, tab)
  await openSearch()
  await expect(button(`${orgName}的操作`)).toBeVisible()
  await button('查找更多服务商').tap()
  await expect(page).toHaveURL(/find-service-result\?findType=findAll&.*&areaId=510100&marketIds=11$/)
  await page.goBack()
  await expect(top).toHaveAttribute('data-route', tab)
})

test('results are narrowed down by cities and their markets; what is not confirmed changes nothing', async ({
  page,
  top,
}) => {
  await signIn(page, newPhone())
  await openPage(page, `${pages}/find-service/find-service-condition`)
  await top.getByRole('button', { name: '查 找' }).tap()
  await expect(page).toHaveURL(/findType=findAll&keyword=&professionId=00&.*&areaId=null&marketIds=$/)
  const tab = (name: string) => top.getByRole('button', { name, exact: true })
  const check = (name: string) => top.getByRole('checkbox', { name })
  const confirm = () => top.getByRole('button', { name: '确 定' }).tap()
  const row = (name: string) => top.getByRole('button', { name: `${name}的操作` })
  const ticked = async (...names: string[]) => {
    for (const name of ['全部', '地区', '市场'])
      await expect(tab(name)).toHaveAttribute('aria-pressed', String(names.includes(name)))
  }
  await ticked('全部')

  await tab('地区').tap()
  await top.getByRole('tab', { name: '四川省' }).tap()
  await check('成都市').tap()
  await top.getByRole('tab', { name: '浙江省' }).tap()
  await check('宁波市').tap()
  await confirm()
  await ticked('地区')
  await expect(row('成都椒香源有限公司')).toBeVisible()
  await expect(row('杭州山里红食品有限公司')).toBeHidden()

  await tab('市场').tap()
  await expect(top.getByRole('checkbox')).toHaveCount(5)
  await check('蜀南香料市场').tap()
  await confirm()
  await ticked('地区', '市场')
  await expect(row('宁波潮汐水产有限公司')).toBeHidden()

  await tab('市场').tap()
  await check('东海水产市场').tap()
  await tab('地区').tap()
  await check('成都市').tap()
  await page.goBack()
  await ticked('地区', '市场')
  await tab('地区').tap()
  await expect(check('成都市')).toBeChecked()
  await check('成都市').tap()
  await confirm()
  await ticked('地区')
  await expect(row('宁波潮汐水产有限公司')).toBeVisible()
  await expect(row('成都椒香源有限公司')).toBeHidden()

  await tab('地区').tap()
  await tab('全部').tap()
  await ticked('全部')

  const box = top.getByRole('textbox')
  const late = await holdBack(page, 'searchServiceProvider')
  await box.fill('带鱼')
  await box.press('Enter')
  await late.answered
  const list = top.locator('.paged-list')
  await expect(list).toHaveClass(/outdated/)
  await box.fill('花椒')
  await box.press('Enter')
  await expect(row('杭州青禾茶业有限公司')).toBeHidden()
  await expect(list).not.toHaveClass(/outdated/)
  late.letGo()
  await page.waitForTimeout(300)
  await expect(row('宁波潮汐水产有限公司')).toBeHidden()
  await top.getByRole('button', { name: '清空' }).tap()
  await expect(row('宁波潮汐水产有限公司')).toBeVisible()
  await row('成都椒香源有限公司').tap()
  await top.getByRole('button', { name: '去咨询' }).tap()
  const chat = page.getByRole('button', { name: '聊一聊' })
  await chat.tap()
  await expect(page.getByText('请选择客服')).toBeVisible()
  await expect(page.getByRole('radio')).toHaveCount(3)
  await page.getByRole('radio').nth(1).tap()
  await chat.tap()
  await expect(top).toHaveAttribute('data-route', '/pages/chat/chat-jia')
})

test('an employee sees the own organisation as one to buy from, and asks another one for its own', async ({
  page,
  top,
}) => {
  const { orgCode, orgName, employee } = await aid(page, 'newOrganisation', spices)
  const other = await aid(page, 'newOrganisation', spices)
  await signIn(page, employee.phone)
  const search = { orgCode, findType: 'findAll', keyword: '青山', professionId: '01', areaId: '510100' }
  await openPage(page, withQuery('/pages/mgr/org/emp/emp-service/find-service/find-service-result', search))
  const box = top.getByRole('textbox')
  const actions = async (name: string) => {
    await box.fill(name)
    await box.press('Enter')
    // Rows that take the place of others are closed.
    await expect(top.getByRole('button', { name: /的操作$/ })).toHaveCount(1)
    await top.getByRole('button', { name: `${name}的操作` }).tap()
    return top.locator('footer').getByRole('button')
  }
  await expect(await actions(orgName)).toHaveText(['商品交易', '去咨询'])
  const toAsk = await actions(other.orgName)
  await expect(toAsk).toHaveText(['添加服务商', '去咨询'])
  await toAsk.first().tap()
  await expect(page.getByText('已发送添加申请')).toBeVisible()
  const ask = [page, other.mainManager.phone, 'emp/customer/listApplyCustomer', {}, other.orgCode] as const
  expect(await call(...ask)).toMatchObject([{ customerType: 2, customerName: orgName }])
})

test('a saved search is changed, put on top, found by its words and deleted', async ({ page, top }) => {
  const { phone, pid } = await newPerson(page)
  const saved = { professionId: '0103', areaId: '510100', marketIds: '11,5' }
  for (const sortName of ['花椒', '白胡椒'])
    await call(page, phone, `${sorts}/saveOrgServiceUseSort`, { pId: pid, sortName, ...saved })
  await openPage(page, withQuery(`${pages}/sort/sort-list`, { pid, sortName: '干杂批发' }))
  const rows = top.getByRole('button', { name: /食品生鲜/ })
  const choose = async (search: string, action: string) => {
    await top.getByRole('button', { name: `${search}的操作` }).tap()
    await page.getByRole('dialog').getByRole('button', { name: action, exact: true }).tap()
  }
  await expect(rows).toHaveText([/花椒/, /白胡椒/])
  await choose('白胡椒', '置顶')
  await expect(rows).toHaveText([/白胡椒/, /花椒/])
  await choose('白胡椒', '取消置顶')
  await expect(rows).toHaveText([/花椒/, /白胡椒/])

  await cutOff(page, 'getSortDetail', 1)
  await choose('白胡椒', '编辑')
  const retry = top.getByRole('button', { name: '重试' })
  await expect(retry).toBeVisible()
  await expect(top.getByRole('button', { name: '返回' })).toBeVisible()
  await retry.tap()
  const market = top.getByRole('button', { name: /^市场/ })
  await expect(market).toHaveText(/蜀南香料市场,锦江服饰广场/)
  await top.getByRole('button', { name: '城市 四川省-成都市' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '清空' }).tap()
  await expect(market).toHaveText(/请选择所属的市场/)
  await top.getByRole('button', { name: '重 置' }).tap()
  await expect(market).toHaveText(/蜀南香料市场,锦江服饰广场/)
  await market.tap()
  await page.getByRole('checkbox', { name: '蜀南香料市场' }).tap()
  await page.getByRole('button', { name: '确认选择' }).tap()
  const text = top.getByPlaceholder('请输入关键字')
  await text.fill(' null ')
  await top.getByRole('button', { name: '确认提交' }).tap()
  await expect(page.getByText('未填写关键字')).toBeVisible()
  await text.fill('黑胡椒')
  await top.getByRole('button', { name: '确认提交' }).tap()
  await expect(page.getByText('修改成功')).toBeVisible()
  await page.goBack()
  await expect(rows).toHaveText([/花椒/, /黑胡椒 食品生鲜锦江服饰广场$/])

  const box = top.getByRole('textbox', { name: /搜索关键字/ })
  await box.fill('黑')
  await box.press('Enter')
  await expect(rows).toHaveText([/黑胡椒/])
  await choose('黑胡椒', '删除')
  await page.getByRole('button', { name: '确定删除' }).tap()
  await expect(top.getByText('暂无关键字设置')).toBeVisible()
  await box.fill('')
  await expect(rows).toHaveText([/花椒/])

  await top.getByRole('button', { name: '修改名称' }).tap()
  await page.getByRole('dialog').getByRole('textbox').fill('调味料')
  await page.getByRole('button', { name: '确认修改' }).tap()
  await expect(top.getByRole('heading', { name: '调味料' })).toBeVisible()
})
