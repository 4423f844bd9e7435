import { aid, beWrittenTo, expect, holdBack, newPhone, samplePhones, signIn, test } from '../harness'

/** What it asks beside that is asked again where it is needed. */
const laterCalls = [
  'app/getAppConfig',
  'app/getAppVersionLast',
  'area/getLocalArea',
  'chat/im/getUserProfile',
  'login/checkLoginState',
  'relation/getUserBizRelation',
]

test('whichever first answer is lost, the app says so, and has it a few seconds later by itself', async ({
  page,
  top,
}) => {
  const { orgName, mainManager } = await aid(page, 'newOrganisation')
  /** What is asked once for whoever has signed in: where they look for it, and what they find there. */
  const firstCalls: [path: string, way: string[], found: string | RegExp][] = [
    ['account/getAccountBase', ['个人中心'], /Vemo号：\w+/],
    ['org/query/getUserOrg', ['切换身份'], orgName],
    ['org-apply/getMyOrgApplyList', ['切换身份'], '审核中'],
    ['account/getIdentyQrcodeList', ['更多功能', '我的二维码'], '扫一扫我的个人二维码'],
    ['message/getAllIdentyMessage', [], '请查看'],
    ['friends/getAllIdentyContacts', ['联系人'], '阿青'],
    ['chat/im/getImIdentityLoginKey', [], '阿青'],
  ]
  for (const phone of [mainManager.phone, samplePhones.applicant]) {
    await beWrittenTo(page, phone, '你好')
    await aid(page, 'notify', { phone, notices: [{ title: '提醒', content: '请查看' }] })
  }
  for (const [path, way, found] of firstCalls) {
    await test.step(path, async () => {
      await signIn(page, path.startsWith('org-apply') ? samplePhones.applicant : mainManager.phone)
      const asked: string[] = []
      let isLost = true
      await page.route('**/vemo/api/app/v1/**', (route) => {
        const call = route.request().url().split('/v1/')[1]!
        asked.push(call)
        return isLost && call === path ? route.abort() : route.fallback()
      })
      await page.goto('/')
      await expect.poll(() => asked).toContain(path)
      for (const name of way)
        await top.getByRole(name === '我的二维码' ? 'menuitem' : 'button', { name, exact: true }).tap()
      await expect(top.getByText(/^加载失败/).first()).toBeVisible()
      await expect(top.getByText(found).first()).toBeHidden()
      isLost = false
      await expect(top.getByText(found).first()).toBeVisible()
      await expect(top.getByText(/加载失败/)).toHaveCount(0)
      const known = [...firstCalls.map(([path]) => path), ...laterCalls]
      expect(asked.filter((call) => !known.includes(call))).toEqual([])
      await page.unrouteAll({ behavior: 'ignoreErrors' })
      await page.goto('/favicon.svg')
      await page.evaluate(() => localStorage.clear())
    })
  }
})

test('who writes from a page that was opened before their account had come writes as themselves', async ({
  page,
  top,
}) => {
  await signIn(page, newPhone())
  const late = await holdBack(page, 'getAccountBase')
  await page.goto('/pages/mgr/personal/about/contact-customer-service')
  await late.answered
  const tapped = top.getByRole('button', { name: '在线联系' }).tap()
  // A page that opened without the account would have taken the tap by then.
  await page.waitForTimeout(1500)
  late.letGo()
  await tapped
  await top.getByPlaceholder('说点什么').fill('在吗')
  await top.getByRole('button', { name: '发送', exact: true }).tap()
  await expect(page).toHaveURL(/myUserId=\w+/)
  await expect(top.getByText('在吗')).toBeVisible()
  await expect(top.getByText('您现在不能用此身份聊天')).toBeHidden()
})
