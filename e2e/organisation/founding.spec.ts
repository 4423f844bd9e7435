import { readFileSync } from 'node:fs'
import {
  cutOff,
  expect,
  newPhone,
  openPage,
  pick,
  press,
  samplePhones,
  signIn,
  test,
  topScreen,
} from '../harness'

const photo = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: readFileSync('server/seed/pictures/avatar-01.png'),
})

test('a new person founds a company', async ({ page, top, openPhone }) => {
  test.setTimeout(180_000)
  const phone = newPhone()
  const name = `杭州清风${phone.slice(-8)}有限公司`
  const button = (name: string | RegExp) => top.getByRole('button', { name })
  await signIn(page, phone)

  await test.step('proves the real name', async () => {
    await page.goto('/')
    await button('更多功能').click()
    await top.getByRole('menuitem', { name: '添加企业/组织' }).click()
    await button('创建新企业/组织').click()
    await button('去认证').click()
    await pick(page, button('上传身份证正面照片'), photo('王芳 11010519491231002X.png'))
    await pick(page, button('上传身份证背面照片'), photo('back.png'))
    await expect(top.getByPlaceholder('请输入姓名')).toHaveValue('王芳')
    await button('人脸识别').click()
    await button('识别通过').click()
    await expect(top.getByText('已认证')).toBeVisible()
  })
  const otherPhone = await openPhone(phone)

  await test.step('applies', async () => {
    await button('返回').click()
    await button('创建新企业/组织').click()
    await pick(page, button('上传营业执照'), photo(`${name} 91330106MA${phone.slice(-8)}.return.png`))
    await expect(top.getByPlaceholder('请输入营业执照上的名称')).toHaveValue(name)
    await button('企业/组织类型').click()
    await top.getByRole('button', { name: '企业', exact: true }).click()
    await top.getByPlaceholder('企业/组织简称').fill('清风')
    await button('行业类型').click()
    for (const item of ['批发零售', '茶叶酒水']) await top.getByRole('menuitemradio', { name: item }).click()
    await button('人员规模').click()
    await button('10-50人').click()
    // The markets are asked for once more by the tap that needs them.
    await cutOff(page, 'getMarketList', 1)
    await button('企业/组织所在地区').click()
    for (const item of ['浙江省', '杭州市', '西湖区'])
      await top.getByRole('menuitemradio', { name: item }).click()
    await button('所在市场').click()
    await button('城西茶叶市场').click()
    await top.getByPlaceholder('请输入企业/组织详细地址').fill('龙井路1号')
    await button('法人人脸识别').click()
    await expect(page.getByText('请先同意《Vemo认证规范》和《Vemo公约》')).toBeVisible()
    await top.getByRole('checkbox').click()
    await button('法人人脸识别').click()
    await button('识别通过').click()
    await button('提交申请').click()
    await expect(top).toHaveAttribute('data-route', '/pages/open/org/apply/org-apply-detail')
    await expect(top.getByText(name)).toBeVisible()
  })

  await test.step('sees it returned, and corrects it', async () => {
    await expect(top.getByText('已退回')).toBeVisible()
    await page.goto('/')
    await button('切换身份').click()
    await button(`${name} 已退回`).click()
    await expect(top.getByText('简称与营业执照不符')).toBeVisible()
    await top.getByPlaceholder('企业/组织简称').fill(`清风${phone.slice(-4)}`)
    await top.getByRole('checkbox').click()
    await button('修改申请').click()
    await expect(top.getByText('已通过')).toBeVisible()
  })

  await test.step('manages it, on every phone', async () => {
    await page.goto('/')
    for (const screen of [topScreen(page), topScreen(otherPhone)]) {
      await screen.getByRole('button', { name: '切换身份' }).click()
      await screen.getByRole('dialog', { name: '切换身份' }).getByRole('button', { name }).click()
      await screen.getByRole('button', { name: '展开菜单' }).click()
      await screen.getByRole('button', { name: '企业设置' }).click()
      await screen.getByRole('button', { name: '企业二维码' }).click()
      await expect(screen.getByText(name)).toBeVisible()
      await expect(screen.locator('canvas')).toBeVisible()
    }
  })
})

test('a photo that cannot be read is not taken for a licence', async ({ page, top }) => {
  await signIn(page, samplePhones.otherManager)
  await openPage(page, '/pages/open/org/apply/org-apply')
  const box = top.getByRole('button', { name: '上传营业执照' })
  await pick(page, box, { name: 'broken.jpg', mimeType: 'image/jpeg', buffer: Buffer.alloc(3_000_000, 7) })
  await expect(page.getByText('图片无法读取，请重新选择')).toBeVisible()
  await expect(box.locator('img')).toHaveCount(0)
})

test('the licence of an application is shown large, and is saved as a picture', async ({ page, top }) => {
  await signIn(page, samplePhones.applicant)
  await page.goto('/')
  await top.getByRole('button', { name: '切换身份' }).click()
  await top.getByRole('button', { name: /审核中/ }).click()
  await top.getByLabel('营业执照').click()
  await press(page, top.locator('.van-image-preview img'))
  const download = page.waitForEvent('download')
  await top.getByText('保存到相册').click()
  const file = await download
  expect(file.suggestedFilename()).toMatch(/^Vemo\d+\.png$/)
  expect(readFileSync(await file.path()).toString('latin1', 1, 4)).toBe('PNG')
})

test('who belongs to five organisations fills in no form in vain', async ({ page, top }) => {
  await signIn(page, samplePhones.otherManager)
  await page.route('**/org/query/getUserOrg', async (route) => {
    const response = await route.fetch()
    const { data, ...reply } = await response.json()
    const five = [1, 2, 3, 4, 5].map((number) => ({
      ...data[0],
      orgCode: `${number}`,
      orgEmployeeNo: `${number}`,
    }))
    await route.fulfill({ response, json: { ...reply, data: five } })
  })
  await Promise.all([page.waitForResponse('**/org/query/getUserOrg'), page.goto('/')])
  await top.getByRole('button', { name: '更多功能' }).click()
  await top.getByRole('menuitem', { name: '添加企业/组织' }).click()
  await top.getByRole('button', { name: '创建新企业/组织' }).click()
  await expect(top.getByText('最多只能加入5个企业/组织')).toBeVisible()
})
