import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import {
  aid,
  call,
  cutOff,
  expect,
  holdBack,
  largePhoto,
  newPhone,
  openPage,
  pick,
  signIn,
  test,
  topScreen,
} from '../harness'

const folder = '/pages/mgr/personal'
const picture = readFileSync('server/seed/pictures/avatar-01.png')
const photo = (name: string) => ({ name, mimeType: 'image/png', buffer: picture })

/** The server refuses a call from now on. */
const refuse = (page: Page, path: string, code: number, msg: string, data: object | null = null) =>
  page.route(`**/${path}`, (route) => route.fulfill({ json: { code, msg, data } }))

test('a face verification holds over a refused save, ends with another name, and counts once', async ({
  page,
  top,
  openPhone,
}) => {
  const phone = newPhone()
  const form = `${folder}/setting/real-auth/real-auth`
  const other = await openPhone(phone, form)
  await expect(topScreen(other).getByText('请上传您的身份证照片')).toBeVisible()
  await signIn(page, phone)
  await page.goto(form)
  const button = (name: string) => top.getByRole('button', { name })
  const dialog = top.getByRole('dialog')
  const verify = button('人脸识别')
  const close = () => dialog.getByRole('button', { name: '知道了' }).click()

  await pick(page, button('上传身份证正面照片'), photo('fail.png'))
  await verify.click()
  await expect(page.getByText('请上传身份证背面照片')).toBeVisible()
  await pick(page, button('上传身份证背面照片'), photo('back.png'))
  await expect(dialog).toContainText('未识别出证件有效身份信息')
  await close()
  await verify.click()
  await expect(dialog).toContainText('请重新上传正面照')
  await close()
  await pick(page, button('上传身份证正面照片'), photo('王芳 110105194912310021.png'))
  await expect(top.getByPlaceholder('请输入姓名')).toHaveValue('王芳')
  await verify.click()
  await expect(page.getByText('身份证号码格式不合法')).toBeVisible()
  await top.getByPlaceholder('请输入身份证号').fill('11010519491231002X')

  await verify.click()
  await button('10013').click()
  await expect(dialog).toContainText('人脸识别失败:10013')
  await close()
  await verify.click()
  await expect(button('识别通过')).toBeVisible()
  await page.goBack()
  await expect(dialog).toContainText('验证中断')
  await close()

  await refuse(page, 'user-real-auth/saveUserRealAuth', 0, '认证服务繁忙')
  await verify.click()
  await button('识别通过').click()
  await expect(dialog).toContainText('认证服务繁忙')
  await close()
  await expect(top.getByRole('alert')).toContainText('认证服务繁忙')
  await verify.click()
  await expect(dialog).toContainText('实名认证失败')
  await close()

  await page.route('**/user-real-auth/saveUserRealAuth', (route) => route.continue())
  await top.getByPlaceholder('请输入姓名').fill('王方')
  await verify.click()
  await button('识别通过').click()
  await expect(top.getByText('已认证')).toBeVisible()
  await expect(top.getByText('王方')).toBeVisible()
  await expect(topScreen(other).getByText('王方')).toBeVisible()
})

test('a large photo of an ID card is read; another photo in its place drops what was read, not what was typed', async ({
  page,
  top,
}) => {
  await signIn(page, newPhone())
  await page.goto(`${folder}/setting/real-auth/real-auth`)
  const front = top.getByRole('button', { name: '上传身份证正面照片' })
  const [name, number] = [top.getByPlaceholder('请输入姓名'), top.getByPlaceholder('请输入身份证号')]
  await pick(page, top.getByRole('button', { name: '上传身份证背面照片' }), photo('back.png'))
  await pick(page, front, largePhoto('王芳 11010519491231002X.jpg'))
  await expect(name).toHaveValue('王芳')
  await expect(number).toHaveValue('11010519491231002X')
  await number.fill('440524188001010014')
  await pick(page, front, photo('front.png'))
  await expect(name).toHaveValue('')
  await expect(number).toHaveValue('440524188001010014')
})

test('the keyboard leaves in sight what is being typed', async ({ page, top }) => {
  await signIn(page, newPhone())
  await page.goto(`${folder}/setting/real-auth/real-auth`)
  const [field, button] = [
    top.getByPlaceholder('请输入身份证号'),
    top.getByRole('button', { name: '人脸识别' }),
  ]
  await field.tap()
  await expect(field).toBeFocused()
  await page.evaluate(() => {
    Object.defineProperty(visualViewport, 'height', { value: innerHeight - 340 })
    visualViewport!.dispatchEvent(new Event('resize'))
  })
  const [typed, below] = [(await field.boundingBox())!, (await button.boundingBox())!]
  expect(below.y + below.height).toBeLessThan(812 - 340)
  expect(typed.y + typed.height).toBeLessThan(below.y)
})

test('each refusal of a new phone number stands where it belongs', async ({ page, top }) => {
  await signIn(page, newPhone())
  await openPage(page, `${folder}/setting/accounts-and-security/revise-phone/revise-phone-two?oldCode=123456`)
  await expect(top.getByText('绑定新号码')).toBeVisible()
  expect(page.url()).not.toContain('123456')
  const ask = top.getByRole('button', { name: '获取验证码' })
  const submit = top.getByRole('button', { name: '确认提交' })

  await ask.click()
  await expect(top.getByText('请输入手机号', { exact: true })).toBeVisible()
  await expect(top.getByPlaceholder('请输入手机号码')).toBeFocused()
  await top.getByPlaceholder('请输入手机号码').fill('1380000')
  await submit.click()
  await expect(top.getByText('手机号格式不对')).toBeVisible()
  await top.getByPlaceholder('请输入手机号码').fill('13800000001')
  await ask.click()
  await expect(top.getByText('该手机号已绑定账号')).toBeVisible()
  await expect(top.getByPlaceholder('请输入短信验证码')).toBeFocused()
  await expect(ask).toBeEnabled()

  await top.getByPlaceholder('请输入手机号码').fill(newPhone())
  await refuse(page, 'validate/getBundlingPhoneSms', 2, '发送过于频繁', { sendSeconds: 3 })
  await ask.click()
  await expect(top.getByRole('button', { name: /重新获取\([123]\)/ })).toBeDisabled()
  await expect(top.getByText('发送过于频繁')).toBeVisible()
  await expect(ask).toBeEnabled()

  await submit.click()
  await expect(top.getByText('请输入验证码', { exact: true })).toBeVisible()
  await top.getByPlaceholder('请输入短信验证码').fill('654321')
  await submit.click()
  await expect(top.getByText('原手机号的验证已失效')).toBeVisible()
})

test('who goes back before the account is cancelled keeps it, and later reads that it was', async ({
  page,
  top,
}) => {
  const phone = newPhone()
  await signIn(page, phone)
  const cancelState = async () => (await call(page, phone, 'account/getAccountBase', {})).cancelState
  const conditions = `${folder}/setting/accounts-and-security/account-cancel/account-cancel-condition`
  await openPage(page, conditions)
  await top.getByRole('button', { name: '获取验证码' }).click()
  await expect(top.getByRole('button', { name: /重新获取/ })).toBeVisible()
  const { code } = await aid(page, 'smsCode', { phone, purpose: 'cancel' })

  async function leaveDuring(path: string) {
    await top.getByPlaceholder('请输入短信验证码').fill(code)
    const late = await holdBack(page, path)
    await top.getByRole('button', { name: '确认注销' }).click()
    await late.answered
    await page.goBack()
    await expect(page.locator('[data-route$="account-cancel-condition"]')).toHaveCount(0)
    const arrived = page.waitForResponse(`**/${path}`)
    late.letGo()
    await arrived
  }
  await leaveDuring('checkUserAccountCancelPhoneSms')
  await page.waitForTimeout(200)
  expect(await cancelState()).toBe(0)

  await openPage(page, conditions)
  await leaveDuring('applyCancelAccount')
  await expect(page.getByText('注销申请已提交')).toBeVisible()
  expect(await cancelState()).toBe(1)
})

test('pages about the end of an account follow it on all phones', async ({ page, top, openPhone }) => {
  const phone = newPhone()
  const pages = `${folder}/setting/accounts-and-security/account-cancel/account-cancel`
  const other = await openPhone(phone)
  await openPage(other, `${pages}-condition`)
  await expect(topScreen(other).getByRole('button', { name: '确认注销' })).toBeVisible()
  await signIn(page, phone)
  await openPage(page, `${pages}-condition`)
  await top.getByRole('button', { name: '获取验证码' }).click()
  await expect(top.getByRole('button', { name: /重新获取/ })).toBeVisible()
  const { code } = await aid(page, 'smsCode', { phone, purpose: 'cancel' })
  await top.getByPlaceholder('请输入短信验证码').fill(code)
  await top.getByRole('button', { name: '确认注销' }).click()
  await expect(topScreen(other).getByText('注销申请已提交')).toBeVisible()

  await openPage(other, `${pages}-detail`)
  await expect(topScreen(other).getByText('后执行注销')).toBeVisible()
  await top.getByRole('button', { name: '取消注销' }).click()
  await expect(topScreen(other).getByText('没有进行中的注销申请')).toBeVisible()
})

test("a shop's web console is signed in once, and its token leaves the address", async ({ page, top }) => {
  await signIn(page, newPhone())
  const { qrCodeToken } = await aid(page, 'askShopWebLogin')
  await openPage(page, `${folder}/auth_shopweb_login?qrCodeToken=${qrCodeToken}`)
  await expect(top.getByText('扫码成功,请确认登录')).toBeVisible()
  expect(page.url()).not.toContain(qrCodeToken)
  await top.getByRole('button', { name: '确认登录' }).click()
  await expect(top.getByText('授权登录成功')).toBeVisible()
  await expect(top.getByRole('button', { name: '确认登录' })).toBeHidden()
  await page.reload()
  await expect(top.getByText('授权登录成功')).toBeVisible()
})

test("a new name shows on the person's other phone, and in the chats and contacts of a friend", async ({
  page,
  top,
  openPhone,
}) => {
  const [phone, friend] = [newPhone(), newPhone()]
  const friends = await openPhone(friend)
  await aid(page, 'signIn', { phone })
  await aid(page, 'befriend', { phones: [phone, friend] })
  await aid(page, 'say', { from: phone, to: friend, text: '周五见' })
  const chat = topScreen(friends).locator('.conversations').getByRole('button', { name: '周五见' })
  await expect(chat).toContainText(`用户${phone.slice(-4)}`)
  const profile = `${folder}/person-info/person-info`
  const other = await openPhone(phone, profile)
  await signIn(page, phone)
  await page.goto(profile)
  const nickname = (on: Page) => topScreen(on).getByRole('button', { name: '昵称' })
  await nickname(page).click()
  await top.getByRole('textbox').fill('小满')
  await top.getByRole('button', { name: '确 定' }).click()
  for (const phone of [page, other]) await expect(nickname(phone)).toContainText('小满')
  await expect(chat).toContainText('小满')
  await topScreen(friends).getByRole('navigation').getByText('联系人', { exact: true }).tap()
  await expect(topScreen(friends).getByRole('button', { name: '小满' })).toBeVisible()
})

test('a record that does not come is asked for again, and nothing is claimed before', async ({
  page,
  top,
}) => {
  await signIn(page, newPhone())
  const path = 'user-real-auth/getUserRealAuth'
  await cutOff(page, path, 1)
  await page.goto(`${folder}/setting/real-auth/real-auth-over`)
  await expect(top.getByText('加载失败，请检查网络')).toBeVisible()
  await expect(top.getByText('已认证')).toBeHidden()
  await refuse(page, path, 0, '认证服务繁忙')
  await top.getByRole('button', { name: '重试' }).click()
  await expect(top.getByText('认证服务繁忙')).toBeVisible()

  const data = { truename: '王芳', idCardNo: '1101**********002X' }
  await page.route(`**/${path}`, (route) => route.fulfill({ json: { code: 1, msg: '', data } }))
  await top.getByRole('button', { name: '重试' }).click()
  await expect(top.getByText('王芳')).toBeVisible()
  await expect(top.getByText('已认证')).toBeVisible()
})
