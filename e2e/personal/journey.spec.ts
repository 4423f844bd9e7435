import path from 'node:path'
import type { Page } from '@playwright/test'
import { aid, expect, newPhone, pick, test, topScreen } from '../harness'
import type { SmsPurpose } from '../../server/records/account/sms-code'

const folder = '/pages/mgr/personal'
const picture = (name: string) => path.join('server/seed/pictures', `${name}.png`)

/** Asks for an SMS code and types it. */
async function fillCode(page: Page, purpose: SmsPurpose, phone: string) {
  const top = topScreen(page)
  await top.getByRole('button', { name: '获取验证码' }).click()
  await expect(top.getByRole('button', { name: /重新获取/ })).toBeVisible()
  const { code } = await aid(page, 'smsCode', { phone, purpose })
  await top.getByPlaceholder('验证码').fill(code)
}

async function signInByPhone(page: Page, phone: string) {
  const top = topScreen(page)
  await top.getByText('同意', { exact: true }).click()
  await top.getByPlaceholder('手机号码').fill(phone)
  await fillCode(page, 'login', phone)
  await top.getByRole('button', { name: '登 录' }).click()
  await expect(top).toHaveAttribute('data-route', '/pages/index/index')
}

test('from the first sign-in to the last', async ({ page, top }) => {
  test.setTimeout(120_000)
  const [phone, nextPhone] = [newPhone(), newPhone()]
  const button = (name: string) => top.getByRole('button', { name })

  await test.step('reads the agreement and signs in', async () => {
    await page.goto('/')
    await button('《Vemo服务协议》').click()
    await expect(top.getByText('Vemo用户服务条款').first()).toBeVisible()
    await button('返回').click()
    await signInByPhone(page, phone)
  })

  await test.step('fills in the profile', async () => {
    await page.goto(`${folder}/person-info/person-info`)
    const portrait = () => button('个人头像').locator('img').getAttribute('src')
    const before = await portrait()
    await pick(page, button('个人头像'), picture('avatar-03'))
    await expect(top).toHaveAttribute('data-route', '/pages/components/cropper')
    await button('完成').click()
    await expect.poll(portrait).not.toBe(before)

    await button('昵称').click()
    await top.getByRole('textbox').fill('小满')
    await button('确 定').click()
    await button('所在地区').click()
    for (const name of ['浙江省', '杭州市', '西湖区']) await top.getByRole('menuitemradio', { name }).click()
    await button('个性签名').click()
    await top.getByRole('textbox').fill('一期一会')
    await button('保存').click()
    for (const text of ['小满', '浙江省-杭州市-西湖区', '一期一会'])
      await expect(top.getByText(text)).toBeVisible()
  })

  await test.step('proves the real name', async () => {
    await button('实名认证').click()
    await pick(page, button('上传身份证正面照片'), picture('avatar-01'))
    await pick(page, button('上传身份证背面照片'), picture('avatar-02'))
    await top.getByPlaceholder('请输入姓名').fill('王芳')
    await top.getByPlaceholder('请输入身份证号').fill('11010519491231002x')
    await button('人脸识别').click()
    await button('识别通过').click()
    await expect(top.getByText('已认证')).toBeVisible()
    await expect(top.getByText('王芳')).toBeVisible()
    await button('返回').click()
    await expect(button('实名认证')).toContainText('已认证')
  })

  await test.step('changes the phone number', async () => {
    await page.goto(`${folder}/setting/setting`)
    await button('账户与安全').click()
    await button('修改手机号码').click()
    await fillCode(page, 'unbind', phone)
    await button('下一步').click()
    await top.getByPlaceholder('请输入手机号码').fill(nextPhone)
    await fillCode(page, 'rebind', nextPhone)
    await button('确认提交').click()
    await expect(button('修改手机号码')).toContainText(nextPhone.slice(-4))
  })

  await test.step('signs out, and in with the new number', async () => {
    await button('返回').click()
    await button('退出登录').click()
    await expect(top.getByPlaceholder('手机号码')).toHaveValue(nextPhone)
    await signInByPhone(page, nextPhone)
  })

  await test.step('asks for the end of the account, and thinks again', async () => {
    await page.goto(`${folder}/setting/accounts-and-security/accounts-and-security`)
    await button('账号注销').click()
    await expect(button('下一步')).toBeDisabled()
    await top.getByText('同意《Vemo账号注销协议》').click()
    await button('下一步').click()
    await fillCode(page, 'cancel', nextPhone)
    await button('确认注销').click()
    await expect(top.getByText(/\d{4}-\d\d-\d\d \d\d:\d\d后执行注销/)).toBeVisible()

    await page.goBack()
    await button('账号注销').click()
    await button('取消注销').click()
    await expect(page.getByText('成功取消')).toBeVisible()
    await button('账号注销').click()
    await expect(top.getByText('同意《Vemo账号注销协议》')).toBeVisible()
  })
})
