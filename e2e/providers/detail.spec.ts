import { userCardPage } from '@rules/pages'
import { aid, expect, leave, newPhone, openPage, signIn, test } from '../harness'

test('a person buys from a provider through who serves them, and names them', async ({ page, top }) => {
  const { orgCode, quickManager } = await aid(page, 'newOrganisation', { orgDesc: '专注高山绿茶二十年' })
  const phone = newPhone()
  await signIn(page, phone)
  const { orgEmployeeNo } = quickManager
  const { serviceId } = await aid(page, 'serve', { orgEmployeeNo, phone })
  const folder = '/pages/mgr/personal/service-provider'
  await openPage(page, `${folder}/service-provider-detail?orgServiceId=${serviceId}`)
  const button = (name: string) => top.getByRole('button', { name })
  await expect(top.getByText('专注高山绿茶二十年')).toBeVisible()

  await button('商品交易业务').click()
  await expect(top).toHaveAttribute('data-route', '/pages/mgr/quick-trade/buy/quick-goods-buy')
  expect(Object.fromEntries(new URL(page.url()).searchParams)).toEqual({
    orgCode,
    buyerType: '1',
    buyerOrgCode: '',
    sellerEmpNo: orgEmployeeNo,
  })
  await page.goBack()

  await button('联系人(1)').click()
  await button('唐捷').click()
  await button('设置备注').click()
  await top.getByPlaceholder('请输入备注名').fill('老唐')
  await button('确 定').click()
  await expect(top.getByRole('heading', { name: '老唐' })).toBeVisible()
  await leave(page)
  await expect(button('老唐')).toContainText('唐捷')
})

test('managers say who deals with a provider, also while they act as somebody else', async ({
  page,
  top,
}) => {
  const [seller, buyer] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  await aid(page, 'serve', {
    orgEmployeeNo: seller.employee.orgEmployeeNo,
    buyerNo: buyer.employee.orgEmployeeNo,
  })
  await signIn(page, buyer.subManager.phone)
  const target = { targetIdentyType: 2, targetIdentyCode: seller.employee.orgEmployeeNo } as const
  await openPage(page, userCardPage({ source: 4, ...target, myIdentyType: 2, myOrgCode: buyer.orgCode }))
  const button = (name: string) => top.getByRole('button', { name })

  await button('服务商管理').click()
  await button('我方对接人员 (1)').click()
  for (const helper of ['秦月', '许静']) await top.getByRole('checkbox', { name: helper }).click()
  await button('确定').click()
  await button('我方对接人员 (3)').click()
  for (const helper of ['叶青', '秦月', '许静']) await top.getByRole('checkbox', { name: helper }).click()
  await button('确定').click()
  await expect(button('我方对接人员 (0)')).toBeVisible()

  await button('服务商联系人 (1)').click()
  await expect(button('叶青')).toContainText('客户经理')
})
