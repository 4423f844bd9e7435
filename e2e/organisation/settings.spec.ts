import {
  aid,
  call,
  cutOff,
  expect,
  holdBack,
  newPhone,
  openPage,
  samplePhones,
  signIn,
  tapInWeb,
  test,
  topScreen,
} from '../harness'

const folder = '/pages/mgr/org'

test('a manager keeps addresses down to the street', async ({ page, top }) => {
  const { mainManager, orgCode } = await aid(page, 'newOrganisation')
  const button = (name: string) => top.getByRole('button', { name, exact: true })
  await signIn(page, mainManager.phone)
  await openPage(page, `${folder}/org-setting/org-setting?orgCode=${orgCode}`)
  const openList = () => top.getByRole('button', { name: '地址设置' }).click()
  await openList()
  await expect(top.getByText('您还未设置企业收货地址')).toBeVisible()

  await button('添加地址').click()
  await top.getByPlaceholder('联系人姓名').fill('梁宏')
  await top.getByPlaceholder('请填写联系人手机号').fill('13800000000')
  await top.getByRole('textbox', { name: '详细地址' }).fill('龙井路1号')
  await top.getByRole('button', { name: '所在地区' }).click()
  for (const name of ['浙江省', '杭州市', '西湖区']) await top.getByRole('menuitemradio', { name }).click()
  await top.getByRole('button', { name: '所属街道' }).click()
  await button('西湖街道').click()
  // Another district has other streets.
  await top.getByRole('button', { name: '所在地区' }).click()
  await top.getByRole('menuitemradio', { name: '上城区' }).click()
  await button('保存并提交').click()
  await expect(page.getByText('选择所属街道')).toBeVisible()
  await top.getByRole('button', { name: '所属街道' }).click()
  await button('湖滨街道').click()
  await cutOff(page, 'addOrgAddress', 2)
  await button('保存并提交').click()
  await expect(page.getByText('操作失败')).toBeVisible()
  await button('保存并提交').click()
  await expect(top.getByText('浙江省 杭州市 上城区 湖滨街道龙井路1号')).toBeVisible()
  await expect(page.getByText('操作失败')).toBeHidden({ timeout: 2000 })

  await top.getByRole('checkbox', { name: '默认发货' }).click()
  await expect(top.getByRole('checkbox', { name: '默认发货' })).toBeChecked()
  await expect(top.getByRole('checkbox', { name: '默认退货' })).not.toBeChecked()
  await button('编辑').click()
  await expect(top.getByRole('button', { name: '所在地区' })).toContainText('浙江省-杭州市-上城区')
  // The streets come late, over the sheet that was opened meanwhile.
  const streets = await holdBack(page, 'listStreets')
  await top.getByRole('button', { name: '所属街道' }).click()
  await streets.answered
  await top.getByRole('button', { name: '所在地区' }).click()
  await expect(top.getByRole('menuitemradio', { name: '上城区' })).toBeVisible()
  streets.letGo()
  await button('清波街道').click()
  await top.getByRole('dialog', { name: '所在地区' }).getByRole('button', { name: '关闭' }).click()
  await top.getByPlaceholder('联系人姓名').fill('许静')
  await button('保存并提交').click()
  await expect(top.getByText('许静 13800000000')).toBeVisible()
  // Back leaves at once, also from the question.
  await button('删除').click()
  await page.goBack()
  await openList()
  await button('删除').click()
  await button('确定').click()
  await expect(top.getByText('您还未设置企业收货地址')).toBeVisible()
})

test('an address is chosen of those that an organisation keeps for somebody', async ({ page, top }) => {
  const { shopManager, orgCode } = await aid(page, 'newOrganisation')
  const { userAccountNo } = await call(page, newPhone(), 'account/getAccountBase', {})
  const person = { identyType: 1, identyCode: userAccountNo }
  const { token } = await aid(page, 'signIn', { phone: shopManager.phone })
  for (const linkerName of ['许静', '方圆'])
    await page.request.post('/vemo/api/app/v1/mgr/org/address/org-relation-address/addOrgRelationAddress', {
      data: { ...person, linkerName, mobilePhone: '13800000000', areaId: '330106008', address: '1号' },
      headers: { authorization: `Bearer ${token}`, orgCode },
    })
  await signIn(page, shopManager.phone)
  await openPage(
    page,
    `${folder}/address/org-address/org-address-select?orgCode=${orgCode}&identyType=1&identyCode=${userAccountNo}`,
  )
  const card = (name: string) => top.locator('section').filter({ hasText: name })
  const readAnew = page.waitForResponse('**/getOrgRelationAddressList')
  await card('方圆').getByRole('checkbox', { name: '设为默认' }).click()
  await expect(card('方圆').getByRole('checkbox', { name: '默认', exact: true })).toBeChecked()
  await readAnew
  await page.waitForTimeout(100)
  await expect(top.locator('[aria-pressed=true]')).toHaveCount(0)

  await card('许静').getByRole('button', { name: '编辑' }).click()
  await top.getByPlaceholder('收货人姓名').fill('秦月')
  await top.getByRole('button', { name: '保存并提交' }).click()
  await expect(card('秦月')).toBeVisible()
  // The list was read anew, with a default address now.
  await expect(card('方圆').locator('[aria-pressed=true]')).toBeVisible()

  await card('秦月').getByRole('button', { name: '删除' }).click()
  await page.goBack()
  await expect(top.getByText('确定删除？')).toBeHidden()
  await expect(card('秦月')).toBeVisible()
})

test('a manager describes the organisation, binds its account and opens a business', async ({
  page,
  top,
}) => {
  const { mainManager, subManager, orgCode, orgName } = await aid(page, 'newOrganisation', {
    openBusinesses: [],
  })
  const row = (name: string) => top.getByRole('button', { name })
  await signIn(page, mainManager.phone)
  await openPage(page, `${folder}/org-setting/org-setting?orgCode=${orgCode}`)
  await row('企业资料').click()
  await row('企业简介').click()
  await top.getByRole('textbox').fill(' 二十年好茶 ')
  await row('保存').click()
  await expect(row('企业简介')).toContainText('二十年好茶')
  await call(page, subManager.phone, 'mgr/org/updateOrgDesc', { orgDesc: '三十年好茶' }, orgCode)
  await expect(row('企业简介')).toContainText('三十年好茶')
  await page.goBack()

  await row('银行结算帐户').click()
  await row('开卡帮助').click()
  await expect(top).toHaveAttribute('data-route', '/pages/open/explorer_page')
  await tapInWeb(page, '返回')
  await row('绑定结算卡').click()
  await row('提交').click()
  await expect(page.getByText('请填写帐号名称')).toBeVisible()
  for (const [name, text] of [
    ['帐号名称', '别人'],
    ['银行卡号', '6229080000000000003'],
    ['开户支行', '西湖支行'],
  ] as const)
    await top.getByRole('textbox', { name }).fill(text)
  await row('提交').click()
  await expect(top.getByText('开户名称须与营业执照上的名称或法人姓名一致')).toBeVisible()
  await row('确认').click()
  await expect(top.getByRole('textbox', { name: '银行卡号' })).toHaveValue('6229080000000000003')
  await top.getByRole('textbox', { name: '帐号名称' }).fill(orgName)
  await row('提交').click()
  await expect(top.getByText('已绑定结算银行卡')).toBeVisible()

  await openPage(page, `${folder}/org-business/org-business-list?orgCode=${orgCode}`)
  await expect(row('供应')).toContainText('申请开通')
  await row('供应').click()
  await top.getByRole('button', { name: '开通', exact: true }).click()
  await expect(page.getByText('请勾选同意《供应业务开通协议》')).toBeVisible()
  await top.getByRole('checkbox').click()
  await top.getByRole('button', { name: '开通', exact: true }).click()
  await expect(row('供应')).toContainText('已开通')
})

test('the bank refuses a collecting code, and accepts the next try', async ({ page, top, openPhone }) => {
  const { mainManager, orgCode, orgName, orgShortName } = await aid(page, 'newOrganisation')
  const button = (name: string) => top.getByRole('button', { name, exact: true })
  await signIn(page, mainManager.phone)
  await openPage(page, `${folder}/collecting-code/apply/my-apply-index?orgCode=${orgCode}`)
  await top.getByRole('button', { name: /^申请收款码/ }).click()
  await button('我要申请').click()
  await top.getByPlaceholder('请填写开户人名称').fill('梁宏')
  await button('提交').click()
  await expect(top.getByText('待处理')).toBeVisible()
  // Who begins anew is led to what was sent.
  await openPage(page, `${folder}/collecting-code/apply/apply-intro?orgCode=${orgCode}`)
  await button('我要申请').click()
  await expect(top.getByText('待处理')).toBeVisible()
  // Who closes the sheet before the answer has come stays.
  await openPage(page, `${folder}/collecting-code/apply/apply-intro`)
  await button('我要申请').click()
  const late = await holdBack(page, 'getApplyDetail')
  await button('去申请').click()
  await late.answered
  await expect(button('去申请')).toBeDisabled()
  await button('关闭').click()
  const answer = page.waitForResponse('**/getApplyDetail')
  late.letGo()
  await answer
  await button('我要申请').click()
  await button('去申请').click()
  await expect(top.getByText('待处理')).toBeVisible()

  const bankPhone = await openPhone(samplePhones.banker)
  const bank = topScreen(bankPhone)
  const bankList = `${folder}/collecting-code/handle/apply-list?orgCode=330100100003`
  await openPage(bankPhone, bankList)
  const card = bank.locator('section').filter({ hasText: orgName })
  await card.getByRole('button', { name: '拒绝申请' }).click()
  await bank.getByPlaceholder('写下您拒绝的理由').fill('电话无法接通')
  await bank.getByRole('button', { name: '确定拒绝' }).click()
  await expect(card).toHaveCount(0)

  await page.reload()
  await expect(top.getByText('电话无法接通')).toBeVisible()
  await button('重新申请').click()
  await top.getByPlaceholder('请填写开户人名称').fill('梁宏')
  await top.getByPlaceholder('请填写联系电话').fill('13800000000')
  await button('提交').click()
  await expect(top.getByText('待处理')).toBeVisible()
  // While the person changes it once more, the bank accepts.
  await button('重新申请').click()

  await openPage(bankPhone, bankList)
  await card.getByRole('button', { name: orgName }).click()
  await expect(bank.getByRole('heading', { name: '申请收款码详情' })).toBeVisible()
  await bank.getByRole('button', { name: '同意申请' }).click()
  await expect(bank.getByRole('tab', { name: '已通过' })).toBeVisible()
  await bank.getByRole('tab', { name: '已通过' }).click()
  await expect(card).toContainText('梁宏')
  await button('返回').click()
  await expect(top.getByText('已处理')).toBeVisible()

  // What the person applies for on their own is another application, whoever they act as.
  await page.goto('/')
  await button('切换身份').click()
  await page.getByRole('dialog', { name: '切换身份' }).getByRole('button', { name: orgShortName }).click()
  await openPage(page, `${folder}/collecting-code/apply/my-apply-detail?orgCode=`)
  await button('我要申请').click()
  await expect(top.getByPlaceholder('请填写开户人名称')).toBeVisible()
  await expect(top.getByText('开户企业名称')).toBeHidden()
})
