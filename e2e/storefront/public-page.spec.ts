import { aid, call, expect, fingers, newPhone, openPage, signIn, test } from '../harness'

/** With three people at its front desk. */
const company = '330100100201'

test('somebody asks the front desk of an organisation, and asks it to serve them', async ({ page, top }) => {
  const phone = newPhone()
  await signIn(page, phone)
  await openPage(page, `/pages/open/org/org-info?orgCode=${company}`)
  await expect(top.getByRole('heading', { name: '椒香源' })).toBeVisible()
  // Its code leads to the same page, with a way to join.
  const join = top.getByRole('button', { name: '申请加入组织' })
  await expect(join).toBeHidden()
  const { qrcodeJson } = await call(page, phone, 'org/getOrgQrcode', { orgCode: company })
  await page.goto(qrcodeJson)
  await join.click()
  await expect(top.getByRole('button', { name: '申请加入' })).toBeVisible()
  await page.goBack()
  const ask = async (name: string) => {
    await top.getByRole('button', { name: '客服' }).click()
    await top.getByRole('button', { name: '聊一聊' }).click()
    await expect(page.getByText('请选择客服')).toBeVisible()
    await top.getByRole('radio', { name }).click()
    await top.getByRole('button', { name: '聊一聊' }).click()
  }
  await top.getByRole('button', { name: '客服' }).click()
  await page.goBack()
  await ask('韩志远')
  await expect(top.getByPlaceholder('说点什么')).toBeVisible()
  await expect(top.getByText('韩志远')).toBeVisible()
  await page.goBack()

  await top.getByRole('button', { name: '添加为服务商' }).click()
  await expect(page.getByText('已发送添加申请')).toBeVisible()
  await top.getByRole('button', { name: '企业简介' }).click()
  await expect(top.getByText('汉源花椒、海南白胡椒产地直采')).toBeVisible()

  await openPage(page, `/pages/open/org/reception/org-reception?orgCode=${company}`)
  await top.getByRole('button', { name: '韩志远' }).click()
  await expect(top).toHaveAttribute('data-route', '/pages/open/info/user-relation-info')
})

test('a person shows the code of each identity, and an employee that of the organisation', async ({
  page,
  top,
}) => {
  const { mainManager, orgName } = await aid(page, 'newOrganisation')
  await signIn(page, mainManager.phone)
  await page.goto('/')
  await top.getByRole('button', { name: '更多功能' }).click()
  await top.getByText('我的二维码').click()
  await expect(top.getByText('扫一扫我的个人二维码')).toBeInViewport()
  const touch = await fingers(page)
  await touch('touchStart', [{ x: 300, y: 300 }])
  for (const x of [250, 150, 50]) await touch('touchMove', [{ x, y: 300 }])
  await touch('touchEnd')
  await expect(top.getByText(orgName)).toBeInViewport()
  await expect(top.getByText('出示二维码,添加客户')).toBeInViewport()
})

test('an organisation without a shop is led to open one by its main manager', async ({ page, top }) => {
  const { mainManager, employee, orgCode } = await aid(page, 'newOrganisation', { openBusinesses: [] })
  for (const { phone } of [employee, mainManager]) {
    await signIn(page, phone)
    await openPage(page, `/pages/open/activity/activity-list?orgCode=${orgCode}`)
    await top.getByRole('button', { name: '邀请企业开店' }).click()
    await top.getByRole('button', { name: '开通店铺，参加活动' }).click()
    if (phone === employee.phone) await expect(page.getByText('只有主管理员才能开店')).toBeVisible()
  }
  await expect(top).toHaveAttribute(
    'data-route',
    '/pages/mgr/org/org-business/apply/shop/org-shop-apply-protocol',
  )
})
