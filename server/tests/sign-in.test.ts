import { addressOf } from '@contract/calls'
import { afterAll, expect, test, vi } from 'vitest'
import { sql } from '../database'
import { bar, findByPhone, register } from '../records/account/account'
import { startSession } from '../records/account/session'
import { samplePhones } from '../seed/phones'
import { startServer, stopClock } from './testing'

const printed = vi.spyOn(console, 'log').mockImplementation(() => {})

const server = await startServer()
afterAll(() => server.app.close())
const wait = stopClock()
let phones = 13900000000
const newPhone = () => String(phones++)

/** Asks for a code and reads it where it is printed. */
async function getCode(phone: string, path: 'getLoginSms' | 'getRegSms' = 'getLoginSms') {
  printed.mockClear()
  const { code } = await server.call(`validate/${path}`, { phone })
  expect(code).toBe(1)
  expect(printed.mock.calls).toEqual([[expect.stringMatching(new RegExp(`^sms ${phone} \\d{6}$`))]])
  return String(printed.mock.calls[0]![0]).slice(-6)
}
const signIn = (phone: string, smsCode: string) => server.call('login/phoneLogin', { phone, smsCode })
const wrong = (code: string) => String((Number(code) + 1) % 1000000).padStart(6, '0')
const refused = expect.objectContaining({ code: 0, msg: '验证码错误' })

test('a new number is registered, a known one signs in as the same person', async () => {
  const phone = newPhone()
  const first = await signIn(phone, await getCode(phone))
  expect(first).toMatchObject({ code: 1, data: { newAccount: true } })
  const { data } = await server.call('account/getAccountBase', {}, { token: first.data.token })
  expect(data).toMatchObject({
    secretMobile: `139****${phone.slice(-4)}`,
    nickName: expect.stringContaining('用户'),
  })
  expect(data).not.toHaveProperty('phone')

  wait(60)
  const second = await signIn(phone, await getCode(phone))
  expect(second.data.newAccount).toBe(false)
  const again = await server.call('account/getAccountBase', {}, { token: second.data.token })
  expect(again.data.userAccountNo).toBe(data.userAccountNo)
})

test('a call that a browser sends twice gets the same answer, and nobody else does', async () => {
  const phone = newPhone()
  const ask = { phone, smsCode: await getCode(phone) }
  const call = (id: string) => server.call('login/phoneLogin', ask, { id })
  const first = await call('1')
  expect(first.code).toBe(1)
  expect(await call('1')).toEqual(first)
  expect(await call('2')).toEqual(refused)

  for (const phone of [samplePhones.person, samplePhones.applicant]) {
    const [token, nickName] = [server.signIn(phone), phone]
    await server.call('account/updateNickName', { nickName }, { token, id: '3' })
    expect((await server.call('account/getAccountBase', {}, { token })).data.nickName).toBe(nickName)
  }
})

test('a code holds once, for five minutes, for five wrong tries and for its purpose', async () => {
  const phone = newPhone()
  const used = await getCode(phone)
  expect((await signIn(phone, used)).code).toBe(1)
  expect(await signIn(phone, used)).toEqual(refused)
  expect(await signIn(phone, '')).toEqual(refused)

  wait(60)
  const late = await getCode(phone)
  wait(5 * 60)
  expect(await signIn(phone, late)).toEqual(refused)

  const guessed = await getCode(phone)
  for (let tries = 0; tries < 5; tries++) expect(await signIn(phone, wrong(guessed))).toEqual(refused)
  expect(await signIn(phone, guessed)).toEqual(refused)

  wait(60)
  expect(await signIn(phone, await getCode(phone, 'getRegSms'))).toEqual(refused)
})

test('codes are sent once a minute and ten times a day, and never to a barred number', async () => {
  const phone = newPhone()
  const ask = () => server.call('validate/getLoginSms', { phone })
  await getCode(phone)
  wait(20)
  expect(await ask()).toMatchObject({ code: 2, msg: expect.any(String), data: { sendSeconds: 40 } })
  for (let sent = 1; sent < 10; sent++) {
    wait(60)
    await getCode(phone)
  }
  wait(60)
  expect((await ask()).code).toBe(-100)
  wait(24 * 3600)
  expect((await ask()).code).toBe(1)

  bar(register({ phone: newPhone() }).userAccountNo)
  expect((await server.call('validate/getLoginSms', { phone: String(phones - 1) })).code).toBe(-100)
})

test('an outside account asks for a phone once and signs in by itself from then on', async () => {
  const phone = newPhone()
  const { data: outside } = await server.call('login/getWeixinAccessToken', { code: 'xiaomei' })
  const auth = (fields = {}) =>
    server.call('login/loginAuth', { authType: 'weixin', phone: '', smsmCode: '', ...outside, ...fields })
  expect((await auth()).code).toBe(3)
  expect((await auth({ openId: 'somebody-else' })).code).toBe(0)
  expect((await auth({ phone, smsmCode: await getCode(phone, 'getRegSms') })).data.newAccount).toBe(true)
  const { data } = await auth()
  const account = await server.call('account/getAccountBase', {}, { token: data.token })
  expect(account.data.userAccountNo).toBe(findByPhone(phone)!.userAccountNo)
})

test('tokens are renewed near their end, and a lost answer can be asked for again', async () => {
  const phone = samplePhones.person
  const { data: grant } = await signIn(phone, await getCode(phone))
  const check = (refreshToken: string, token: string) =>
    server.call('login/checkLoginState', { refreshToken }, { token })
  const account = async (token: string) => (await server.call('account/getAccountBase', {}, { token })).code

  expect((await check(grant.refreshToken, grant.token)).data).toEqual({
    ...grant,
    newAccount: undefined,
    tokenNew: false,
    refreshTokenNew: false,
  })
  wait(3601)
  const halfway = (await check(grant.refreshToken, grant.token)).data
  expect(halfway).toMatchObject({ tokenNew: true, refreshTokenNew: false, refreshToken: grant.refreshToken })
  expect(await account(halfway.token)).toBe(1)

  wait(16 * 24 * 3600)
  expect(await account(halfway.token)).toBe(-401)
  const renew = (refreshToken: string) => server.call('login/getTokenByRefreshToken', { refreshToken })
  const { data: lost } = await renew(grant.refreshToken)
  expect(lost).toMatchObject({ tokenNew: true, refreshTokenNew: true })
  wait(24 * 3600)
  const { data: renewed } = await renew(grant.refreshToken)
  expect((await renew(renewed.refreshToken)).code).toBe(1)
  for (const { refreshToken } of [grant, lost]) expect((await renew(refreshToken)).code).toBe(0)
  expect(await account(renewed.token)).toBe(1)

  expect((await server.call('login/loginOut', {}, { token: renewed.token })).code).toBe(1)
  expect(await account(renewed.token)).toBe(-401)
  expect((await renew(renewed.refreshToken)).code).toBe(0)
})

test('nobody can have codes sent to any number of phones', async () => {
  const codes: number[] = []
  for (let sent = 0; sent < 400; sent++)
    codes.push((await server.call('validate/getLoginSms', { phone: newPhone() })).code)
  expect(codes.lastIndexOf(1)).toBeLessThan(300)
  expect(codes.at(-1)).toBe(-100)
  wait(24 * 3600)
  await getCode(newPhone())
})

test('while the disk is full, people read it where something is to be kept, and stay signed in', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { token, refreshToken } = startSession(register({ phone: newPhone() }).userAccountNo)
  const renew = () =>
    server.app.inject({
      method: 'POST',
      url: addressOf('login/getTokenByRefreshToken'),
      payload: { refreshToken },
    })
  const addGroup = () =>
    server.call('contacts-group/addGroup', { groupName: '茶'.repeat(20), groupType: 1 }, { token })
  sql('PRAGMA max_page_count = 1')
  let group = await addGroup()
  while (group.code === 1) group = await addGroup()
  let renewed = await renew()
  while (renewed.statusCode === 200 && renewed.json().code === 1) renewed = await renew()
  sql('PRAGMA max_page_count = 1000000')
  expect(group.msg).toBe('服务器存储空间不足，请稍后再试')
  expect(renewed.statusCode).toBe(500)
  expect((await renew()).json().code).toBe(1)
})
