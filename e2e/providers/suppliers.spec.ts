import { aid, call, expect, newPhone, openPage, press, signIn, test } from '../harness'

test('managers find a supplier by what it supplies, give it buyers, and see it with its staff', async ({
  page,
  top,
}) => {
  const mine = await aid(page, 'newOrganisation')
  const { orgCode } = mine
  const [tea, chairs] = [await aid(page, 'newOrganisation'), await aid(page, 'newOrganisation')]
  for (const [seller, ...goods] of [
    [tea, '明前龙井', '绿茶'],
    [chairs, '布艺餐椅', '椅凳'],
  ] as const) {
    await aid(page, 'offer', { orgCode: seller.orgCode, goods: [[...goods, 'goods-01', 88, 128, 20]] })
    const orgEmployeeNo = seller.employee.orgEmployeeNo
    await aid(
      page,
      'supply',
      await aid(page, 'serve', { orgEmployeeNo, buyerNo: mine.employee.orgEmployeeNo }),
    )
  }
  const button = (name: string | RegExp) => top.getByRole('button', { name })
  await signIn(page, mine.subManager.phone)
  await openPage(page, `/pages/mgr/org/supplier-manage/supplier-manage?orgCode=${orgCode}`)
  await expect(top.getByText('供应商管理 共 2 位')).toBeVisible()
  await button('全部供应商 (2)').tap()

  await button('供应分类').tap()
  await button('茶叶 1').tap()
  await button('显示结果 1').tap()
  await expect(button(chairs.orgName)).toBeHidden()
  await press(page, button(tea.orgName))
  await button('分配采购人员').tap()
  await top.getByRole('checkbox', { name: '叶青' }).tap()
  await button('确定').tap()
  await expect(button(tea.orgName)).toContainText('未分配')
  await button('筛选').tap()
  await top.getByRole('radio', { name: '已分配采购人员' }).tap()
  await expect(top.getByRole('radio', { name: '已分配采购人员' })).toBeChecked()
  await page.goBack()
  await expect(top.getByText('没有符合条件的供应商')).toBeVisible()
  await button('筛选').tap()
  await top.getByRole('radio', { name: '已分配采购人员' }).tap()
  await button('确认筛选').tap()

  await press(page, button(tea.orgName))
  await button('分配采购人员').tap()
  for (const name of ['梁宏', '许静', '秦月']) await top.getByRole('checkbox', { name }).tap()
  await button('确定').tap()
  await expect(button(tea.orgName)).toContainText('+1')

  await button(tea.orgName).tap()
  await button(/供应信息.*1/).tap()
  await expect(button(/明前龙井/)).toContainText('¥88-128')
  await page.goBack()
  await button(/供应商联系人.*1/).tap()
  await button(/叶青.*\+1/).tap()
  await button(/采购人员.*\+1/).tap()
  await expect(top.getByText('客户服务人员(3)')).toBeVisible()
  await expect(button('秦月')).toBeVisible()
})

test('a person sees what a provider supplies to them, and its shop', async ({ page, top }) => {
  const { orgCode, shopCode, employee } = await aid(page, 'newOrganisation')
  const phone = newPhone()
  await signIn(page, phone)
  const { serviceId } = await aid(page, 'serve', { orgEmployeeNo: employee.orgEmployeeNo, phone })
  const detail = '/pages/mgr/personal/service-provider/service-provider-detail'
  await openPage(page, `${detail}?orgServiceId=${serviceId}`)
  const button = (name: string | RegExp) => top.getByRole('button', { name })

  await button('店铺业务').tap()
  await button('店铺订单').tap()
  await expect(page).toHaveURL(new RegExp(`shop-order-list\\?orgCode=${orgCode}$`))
  await page.goBack()
  await button('进入店铺').tap()
  await expect(page).toHaveURL(new RegExp(`shop-index\\?shopCode=${shopCode}$`))

  await aid(page, 'offer', { orgCode, goods: [['明前龙井', '绿茶', 'goods-01', 158.5, 158.5, 3]] })
  await openPage(page, `${detail}?orgServiceId=${serviceId}`)
  await expect(button('店铺业务')).toBeVisible()
  await expect(button('供应商品')).toBeHidden()
  await aid(page, 'supply', { serviceId })
  await button('供应商品').tap()
  await expect(button(/明前龙井/)).toContainText('¥158.5')
  await call(page, phone, 'serviceProvider/personalServiceProvider/deleteOrgService', {
    orgServiceId: serviceId,
  })
  await expect(top.getByText('暂时没有供应商品！')).toBeVisible()
})
