import { cutOff, expect, holdBack, newPhone, openPage, pick, signIn, test } from '../harness'

const photo = {
  name: 'proof.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

test.beforeEach(({ page }) => signIn(page, newPhone()))

test('a complaint takes a reason and a proof, and outlives a lost answer', async ({ page, top }) => {
  await openPage(page, '/pages/open/info/user-relation-set?targetIdentyType=1&targetIdentyCode=1')
  await top.getByRole('button', { name: '投诉/举报' }).click()
  const submit = top.getByRole('button', { name: '提交' })

  await top.getByRole('textbox').fill('冒充客服')
  await submit.click()
  await expect(page.getByText('请选择投诉理由')).toBeVisible()
  await top.getByRole('radio', { name: '存在欺诈骗钱行为' }).click()
  await submit.click()
  await expect(page.getByText('请上传证明图片')).toBeVisible()
  await pick(page, top.getByRole('button', { name: '添加图片' }), photo)
  await expect(top.getByRole('button', { name: '图片1' })).toBeVisible()

  await cutOff(page, 'saveComplaint', 2)
  await submit.click()
  await expect(page.getByText('操作失败，请检查网络')).toBeVisible()
  await expect(top.getByRole('textbox')).toHaveValue('冒充客服')
  await submit.click()
  await expect(page.getByText('投诉/举报成功')).toBeVisible()
  await expect(top.getByText('联系人设置')).toBeVisible()
})

test('an opinion needs words but no picture, and is sent once', async ({ page, top }) => {
  await page.goto('/')
  await top.getByRole('button', { name: '个人中心' }).click()
  await top.getByRole('button', { name: '意见反馈' }).click()
  const submit = top.getByRole('button', { name: '提交' })
  await top.getByRole('textbox').fill('  ')
  await submit.click()
  await expect(page.getByText('请填写意见和建议')).toBeVisible()

  await top.getByRole('textbox').fill('希望有夜间模式')
  await page.goBack()
  await top.getByRole('button', { name: '继续填写' }).click()
  await expect(top.getByRole('textbox')).toHaveValue('希望有夜间模式')

  let sent = 0
  page.on('request', (request) => (sent += Number(request.url().endsWith('/saveComplaint'))))
  const late = await holdBack(page, 'saveComplaint')
  await submit.dblclick()
  await late.answered
  late.letGo()
  await expect(page.getByText('提交成功!')).toBeVisible()
  await expect(top.getByRole('textbox')).toBeHidden()
  expect(sent).toBe(1)
})
