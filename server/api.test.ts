import { final } from '@contract/calls'
import type { Path } from '@contract/index'
import { afterAll, expect, test, vi } from 'vitest'
import type { IdentityQrcode } from '@contract/account'
import type { ActionEvent, MenuPage } from '@contract/action'
import { areas } from './areas'
import { findByPhone } from './records/account/account'
import { employeesOf } from './records/organisation/employee'
import { samplePhones } from './seed/phones'
import { startServer } from './tests/testing'

const server = await startServer()
afterAll(() => server.app.close())

const prefix = '/vemo/api/app/v1/'

test('answers in an envelope, refuses the signed-out and does not know unknown calls', async () => {
  expect(await server.call('app/getAppConfig', {})).toMatchObject({ code: 1, data: { configVersion: 1 } })

  const post = (path: string) => server.app.inject({ method: 'POST', url: prefix + path, payload: {} })
  for (const path of ['account/getAccountBase', 'area/getLocalArea', 'login/loginOut']) {
    const refused = await post(path)
    expect(refused.statusCode).toBe(401)
    expect(refused.json()).toMatchObject({ code: -401, msg: '登录已失效' })
  }
  for (const path of ['no/such/call', 'constructor', '']) {
    const unknown = await post(path)
    expect(unknown.statusCode).toBe(404)
    expect(unknown.body).not.toContain('"code"')
  }
})

test('refuses what the contract does not say, and keeps unknown fields from the handlers', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const token = server.signIn(samplePhones.person)
  const ask = (path: Path, ask: unknown) => server.call(path, ask as never, { token })
  const wrong: [Path, unknown][] = [
    ['validate/getLoginSms', { phone: ['13800000002'] }],
    ['validate/getLoginSms', {}],
    ['validate/getLoginSms', ['13800000002']],
    ['account/updateSex', { sex: '2' }],
    ['message/getMyMessagePage', { pageNo: null }],
    ['user-biz-message-count/getUserBizMessageCount', { identityType: 3 }],
  ]
  for (const [path, given] of wrong) {
    expect(await ask(path, given), path).toMatchObject({
      code: 0,
      msg: expect.stringContaining('提交的内容有误'),
    })
    expect(warn).toHaveBeenLastCalledWith(path, expect.any(String))
  }
  expect(JSON.stringify(warn.mock.calls)).not.toContain('13800000002')

  const handler = vi.spyOn(areas, 'account/updateNickName')
  expect((await ask('account/updateNickName', { nickName: '一鸣', realAuth: 1 })).code).toBe(1)
  expect(handler.mock.calls[0]![0].ask).toEqual({ nickName: '一鸣' })
})

test('nobody holds up the others with an endless list', async () => {
  const token = server.signIn(samplePhones.manager)
  const ids = Array(1001).fill('1')
  const book = encodeURI(
    JSON.stringify(ids.map((id) => ({ name: id, numbers: Array(10).fill('13800000002') }))),
  )
  for (const reply of [
    await server.call('chat/im/getUserProfile', { imUserIds: ids }, { token }),
    await server.call('friends-apply/listMobileContacts', { mobileContacts: book }, { token }),
  ])
    expect(reply).toMatchObject({ code: 0, msg: expect.stringContaining('内容过多') })
  expect((await server.call('chat/im/getUserProfile', { imUserIds: ids.slice(1) }, { token })).code).toBe(1)
})

test("the organisation in the header must be the caller's, and management needs the role", async () => {
  const manager = server.signIn(samplePhones.manager)
  const organisations = (await server.call('org/query/getUserOrg', {}, { token: manager })).data
  const [tea, trade] = organisations.map((organisation) => organisation.orgCode)
  const notices = async (phone: string, orgCode?: string) =>
    (await server.call('emp/message/queryEmpMessage', {}, { token: server.signIn(phone), orgCode })).code
  const waiting = (phone: string, orgCode?: string) =>
    server.call('mgr/org/org-employee/getJionOrgApplyCnt', {}, { token: server.signIn(phone), orgCode })

  expect(await notices(samplePhones.manager, tea)).toBe(1)
  expect(await notices(samplePhones.manager, '')).toBe(final)
  expect(await notices(samplePhones.person, tea)).toBe(final)
  expect(await waiting(samplePhones.subManager, tea)).toMatchObject({ code: 1, data: 2 })
  for (const [phone, orgCode] of [
    [samplePhones.shopManager, tea],
    [samplePhones.manager, trade],
    [samplePhones.manager, undefined],
  ] as const)
    expect((await waiting(phone, orgCode)).code).toBe(final)
})

test('every identity has its entry, also an empty one', async () => {
  const load = async (phone: string) => {
    const token = server.signIn(phone)
    const [messages, contacts, codes] = await Promise.all([
      server.call('message/getAllIdentyMessage', {}, { token }),
      server.call('friends/getAllIdentyContacts', {}, { token }),
      server.call('account/getIdentyQrcodeList', {}, { token }),
    ])
    return [messages.data, contacts.data, codes.data].map((list) => list.map((entry) => entry.identyCode))
  }
  for (const phone of [samplePhones.manager, samplePhones.person, samplePhones.otherManager]) {
    const { userAccountNo } = findByPhone(phone)!
    const codes = [userAccountNo, ...employeesOf(userAccountNo).map((employee) => employee.orgEmployeeNo)]
    expect(await load(phone)).toEqual([codes, codes, codes])
  }
})

test('reading notices clears the count of that identity alone', async () => {
  const token = server.signIn(samplePhones.manager)
  const unread = async () =>
    (await server.call('message/getAllIdentyMessage', {}, { token })).data.map((entry) => entry.unreadNum)
  const [personal, tea, ...others] = await unread()
  expect(Math.min(personal!, tea!)).toBeGreaterThan(0)
  await server.call('message/readAccountMessage', {}, { token })
  expect(await unread()).toEqual([0, tea, ...others])
})

test('a scanned code leads to the person behind it, that of an employee to who takes customers', async () => {
  const token = server.signIn(samplePhones.manager)
  const codes = (await server.call('account/getIdentyQrcodeList', {}, { token })).data
  const [person, employee] = codes as [IdentityQrcode, IdentityQrcode]
  const scan = (qrcode: string) => server.call('qrcode/recieveQrcode', { qrcode }, { token })
  const card = `/pages/open/info/user-relation-info?source=1&targetIdentyType=1&targetIdentyCode=${person.identyCode}`
  const asProvider = `/pages/open/info/employee-biz-info?orgEmployeeNo=${employee.identyCode}`
  for (const [text, route] of [
    [person.qrcodeJson, card],
    [person.qrcodeJson.split('qrcode=')[1]!, card],
    [employee.qrcodeJson, asProvider],
  ] as const)
    expect((await scan(text)).data).toMatchObject({
      actionType: 'navigateTo',
      actionContent: expect.stringContaining(route),
    })
  expect((await scan('https://example.com/')).code).toBe(0)
})

test('every menu entry and notice opens a page that exists', async () => {
  const built = Object.keys(import.meta.glob('../src/pages/**/*.vue')).map((file) => file.slice(6, -4))
  const pages = new Set(built)
  const events: (ActionEvent | undefined)[] = []
  const visit = (menu: MenuPage[]) => {
    expect(new Set(menu.map((entry) => entry.menuPageId)).size).toBe(menu.length)
    for (const entry of menu) {
      events.push(entry.actionEvent)
      visit(entry.children ?? [])
    }
  }

  for (const phone of Object.values(samplePhones)) {
    const token = server.signIn(phone)
    const account = (await server.call('account/getAccountBase', {}, { token })).data
    visit(account.accountAppMenuPage)
    visit(account.accountOrderMenuPage)
    for (const organisation of (await server.call('org/query/getUserOrg', {}, { token })).data)
      Object.values(organisation.orgAppMenuPage).forEach(visit)
    for (const { messageInfoPage } of (await server.call('message/getAllIdentyMessage', {}, { token })).data)
      events.push(...messageInfoPage.records.map((notice) => notice.actionEvent))
  }
  const routes = events.flatMap((event) => event?.actionContent || []).map((route) => route.split('?')[0]!)
  expect(routes.length).toBeGreaterThan(100)
  expect(routes.filter((route) => !pages.has(route))).toEqual([])
  for (const event of events)
    if (event?.actionType === 'switchTab') expect(built).toContain(event.actionContent)
})

test('a panel of exactly five entries, the home page among them, and larger ones', async () => {
  const token = server.signIn(samplePhones.manager)
  const [tea, trade] = (await server.call('org/query/getUserOrg', {}, { token })).data
  expect(trade!.orgAppMenuPage.myOrgBizMenuPage).toHaveLength(4)
  expect(tea!.orgAppMenuPage.myOrgBizMenuPage.length).toBeGreaterThan(10)
})
