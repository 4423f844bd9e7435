import { userCardPage } from '@rules/pages'
import { aid, beWrittenTo, expect, holdBack, newPhone, openPage, signIn, test } from '../harness'

test('a buyer who taps trade first asks the organisation to serve them, once; then may buy', async ({
  page,
  top,
}) => {
  const { quickManager } = await aid(page, 'newOrganisation', {})
  const card = userCardPage({
    source: 3,
    targetIdentyType: 2,
    targetIdentyCode: quickManager.orgEmployeeNo,
    myIdentyType: 1,
    myOrgCode: '',
  })
  const phone = newPhone()
  await signIn(page, phone)
  await openPage(page, card)
  await expect(top.getByRole('heading', { name: '唐捷' })).toBeVisible()
  await expect(top.getByRole('button', { name: '发消息' })).toBeHidden()

  let sent = 0
  page.on(
    'request',
    (request) => (sent += Number(request.url().endsWith('/addServiceProviderApplyByPerson'))),
  )
  for (let time = 0; time < 2; time++) {
    await top.getByRole('button', { name: '商品交易' }).tap()
    await top.getByRole('button', { name: '发送申请' }).tap()
    await expect(page.getByText('已发送添加申请')).toBeVisible()
    await expect(top.getByRole('dialog')).toBeHidden()
  }
  expect(sent).toBe(1)

  await aid(page, 'serve', { orgEmployeeNo: quickManager.orgEmployeeNo, phone })
  await openPage(page, card)
  await expect(top.getByRole('button', { name: '发消息' })).toBeVisible()
  await top.getByRole('button', { name: '商品交易' }).tap()
  await expect(top).toHaveAttribute('data-route', '/pages/mgr/quick-trade/buy/quick-goods-buy')
})

test('what a chat has told stands on the card at once; what may be done, only when the server says so', async ({
  page,
  top,
}) => {
  const phone = newPhone()
  await signIn(page, phone)
  await beWrittenTo(page, phone, '在吗', '何佳怡')
  await page.goto('/')
  await top.getByRole('button', { name: '何佳怡' }).tap()
  await expect(top.getByPlaceholder('说点什么')).toBeVisible()
  const late = await holdBack(page, 'getIdentyContacts')
  await top.getByRole('button', { name: '对方名片' }).tap()
  await expect(top.getByRole('heading', { name: '何佳怡' })).toBeVisible()
  await expect(top.getByRole('button', { name: '发消息' })).toBeHidden()
  late.letGo()
  await expect(top.getByRole('button', { name: '发消息' })).toBeVisible()

  // What was written is on the phone, and is found without an answer of the server.
  await page.route('**/getIdentyContacts', (route) => route.abort())
  await top.getByRole('button', { name: '设置', exact: true }).tap()
  await top.getByRole('button', { name: '查找聊天记录' }).tap()
  await top.getByRole('textbox').fill('在吗')
  await expect(top.getByText('有1条相关的聊天记录')).toBeVisible()
})

test('the card of somebody new opens from their chat also before the phone knows who they are', async ({
  page,
  top,
}) => {
  const { mainManager, orgCode } = await aid(page, 'newOrganisation', {})
  const { quickManager } = await aid(page, 'newOrganisation', {})
  const { orgEmployeeNo } = quickManager
  await aid(page, 'serve', { orgEmployeeNo, buyerNo: mainManager.orgEmployeeNo })
  await signIn(page, mainManager.phone)
  const employee = { targetIdentyType: 2, targetIdentyCode: orgEmployeeNo } as const
  await openPage(page, userCardPage({ source: 3, ...employee, myIdentyType: 2, myOrgCode: orgCode }))
  let letGo = () => {}
  const held = new Promise<void>((resolve) => (letGo = resolve))
  await page.route('**/getUserProfile', (route) => held.then(() => route.fallback()))
  await top.getByRole('button', { name: '发消息' }).tap()
  await top.getByRole('button', { name: '对方名片' }).tap()
  letGo()
  // As the organisation, which the employee serves, and not as the person.
  await expect(top.getByRole('button', { name: '商家制单' })).toBeVisible()
  await expect(top.getByRole('button', { name: '发消息' })).toBeVisible()
})
