import { readdirSync } from 'node:fs'
import { chinaTime } from '@rules/dates'
import { afterAll, expect, test, vi } from 'vitest'
import { kept } from '../files'
import { findByPhone, register } from '../records/account/account'
import { askShopWebLogin } from '../records/account/shop-web-login'
import { smsCodes, type SmsPurpose } from '../records/account/sms-code'
import { endCancelledAccounts } from '../records/contacts/account-cancel'
import { samplePhones } from '../seed/phones'
import { startServer, stopClock } from './testing'

vi.spyOn(console, 'log').mockImplementation(() => {})

const server = await startServer()
afterAll(() => server.app.close())
const wait = stopClock()
const sentCode = (purpose: SmsPurpose, phone: string) => smsCodes.get(`${purpose} ${phone}`)!.code

let phones = 13700000000
/** Somebody new, with their calls. */
function newPerson() {
  const phone = String(phones++)
  register({ phone })
  const token = server.signIn(phone)
  const call: typeof server.call = (path, ask, options) => server.call(path, ask, { token, ...options })
  const account = async () => (await call('account/getAccountBase', {})).data
  return { phone, call, account }
}

const wang = { truename: '王芳', idCardNo: '11010519491231002X' }
const photos = { frontFile: 'front.jpg', backFile: 'back.jpg' }

test('a real name counts only with a face verification passed for exactly this name and number', async () => {
  const { call, account } = newPerson()
  const { call: otherCall } = newPerson()
  const issue = async () =>
    (await call('user-real-auth/getUserRealAuthFaceVerifyId', { ...wang, metaInfo: '' })).data.certifyId
  const save = async (certifyId: string, fields = {}, by = call, files = photos) =>
    (await by('user-real-auth/saveUserRealAuth', { ...wang, certifyId, ...fields }, { files })).code

  const replaced = await issue()
  const certifyId = await issue()
  expect((await call('face-verify/report', { certifyId: replaced, errCode: 0 })).code).toBe(0)
  expect((await otherCall('face-verify/report', { certifyId, errCode: 0 })).code).toBe(0)
  expect(await save(certifyId)).toBe(0)
  await call('face-verify/report', { certifyId, errCode: 10013 })
  expect(await save(certifyId)).toBe(0)

  await call('face-verify/report', { certifyId, errCode: 0 })
  expect(await save(certifyId, { truename: '王方' })).toBe(0)
  expect(await save(certifyId, { idCardNo: '440524188001010014' })).toBe(0)
  expect(await save(certifyId, {}, otherCall)).toBe(0)
  expect(await save(certifyId, {}, call, { ...photos, backFile: 'fail.jpg' })).toBe(0)
  expect((await account()).realAuth).toBe(0)
  expect((await call('user-real-auth/getUserRealAuth', {})).code).toBe(0)

  expect(await save(certifyId)).toBe(1)
  expect((await account()).realAuth).toBe(1)
  expect((await call('user-real-auth/getUserRealAuth', {})).data).toEqual(wang)
  // The answer may have been lost; the id is used up all the same.
  expect(await save(certifyId)).toBe(1)
  expect(await save(certifyId, { truename: '王方' })).toBe(0)
  const other = { truename: '李雷', idCardNo: '440524188001010014', metaInfo: '' }
  expect((await call('user-real-auth/getUserRealAuthFaceVerifyId', other)).msg).toBe('您已通过实名认证')
})

test('an ID card tells the sex of who has not chosen another one', async () => {
  const man = { truename: '李雷', idCardNo: '440524188001010014' }
  for (const [card, chosen, sex] of [
    [wang, 1, 2],
    [man, 1, 1],
    [man, 2, 2],
  ] as const) {
    const { call, account } = newPerson()
    await call('account/updateSex', { sex: chosen })
    const issued = await call('user-real-auth/getUserRealAuthFaceVerifyId', { ...card, metaInfo: '' })
    const { certifyId } = issued.data
    await call('face-verify/report', { certifyId, errCode: 0 })
    await call('user-real-auth/saveUserRealAuth', { ...card, certifyId }, { files: photos })
    expect(await account()).toMatchObject({ realAuth: 1, sex })
  }
})

test('photos of ID cards are read and not kept', async () => {
  const { call } = newPerson()
  const files = { ...photos, frontFile: '王芳 11010519491231002X.jpg' }
  const { data } = await call('user-real-auth/idCardOcr', {}, { files })
  expect(data).toEqual({ ...wang, frontIdCardResult: 1, backIdCardResult: 1 })
  files.frontFile = '微信图片_20260504100000123456.jpg'
  expect((await call('user-real-auth/idCardOcr', {}, { files })).data).toMatchObject({
    truename: '',
    idCardNo: '',
  })
  expect(readdirSync(kept)).toEqual([])
})

test('a phone number changes with a code from the old and one from the new phone', async () => {
  const { phone, call, account } = newPerson()
  const other = newPerson().phone
  const next = String(phones++)
  await call('validate/getUnBundlingPhoneSms', {})
  const oldCode = sentCode('unbind', phone)
  expect((await call('validate/checkUnBundlingPhoneSms', { code: oldCode })).code).toBe(1)
  expect((await call('validate/getBundlingPhoneSms', { phone: other })).code).toBe(-200)
  await call('validate/getBundlingPhoneSms', { phone: next })
  const code = sentCode('rebind', next)
  const bind = async (fields: object) =>
    (await call('account/updateBundlingPhone', { phone: next, code, oldCode, ...fields })).code

  expect(await bind({ oldCode: '' })).toBe(0)
  expect(await bind({ code: oldCode })).toBe(0)
  expect(await bind({ phone: other })).toBe(-200)
  expect(await bind({})).toBe(1)
  expect(await bind({})).toBe(-200)
  expect((await account()).secretMobile).toBe(`137****${next.slice(-4)}`)
  expect(findByPhone(phone)).toBeUndefined()
})

test('a signature counts as on the phone, where an emoji is one', async () => {
  const { call } = newPerson()
  const sign = async (length: number) =>
    (await call('account/updateUserSign', { userSign: '🍵'.repeat(length) })).code
  expect([await sign(50), await sign(51)]).toEqual([1, 0])
})

test('an account ends a week after a cancellation that was not withdrawn', async () => {
  const { phone, call, account } = newPerson()
  await call('account/uploadUserLogo', {}, { files: { file: 'face.png' } })
  const apply = async () => (await call('user-account-cancel/applyCancelAccount', {})).code
  const prove = async () => {
    await call('validate/getUserAccountCancelPhoneSms', {})
    const code = sentCode('cancel', phone)
    return (await call('validate/checkUserAccountCancelPhoneSms', { code })).code
  }
  expect(await apply()).toBe(0)
  await prove()
  expect(await apply()).toBe(1)
  expect((await account()).cancelState).toBe(1)
  wait(60)
  expect([await prove(), await apply()]).toEqual([1, 1])
  expect((await call('user-account-cancel/getAccountCancelDetail', {})).data).toEqual({
    excuteBetween: chinaTime(new Date('2026-05-11T10:00')),
  })
  expect((await call('user-account-cancel/cancelApply', {})).code).toBe(1)
  expect((await account()).cancelState).toBe(0)
  expect(await apply()).toBe(0)

  wait(60)
  await prove()
  await apply()
  wait(7 * 24 * 3600 - 1)
  endCancelledAccounts()
  expect(findByPhone(phone)).toBeDefined()
  const token = server.signIn(phone)
  wait(1)
  endCancelledAccounts()
  expect(findByPhone(phone)).toBeUndefined()
  expect(readdirSync(kept)).toEqual([])
  expect((await server.call('account/getAccountBase', {}, { token })).code).toBe(-401)
})

test('who runs an organisation cannot leave before handing it over', async () => {
  const token = server.signIn(samplePhones.manager)
  const { data } = await server.call('user-account-cancel/checkCancelItem', {}, { token })
  expect(data.map((item) => item.complete)).toEqual([0, 1, 0])
  await server.call('validate/getUserAccountCancelPhoneSms', {}, { token })
  const code = sentCode('cancel', samplePhones.manager)
  expect((await server.call('validate/checkUserAccountCancelPhoneSms', { code }, { token })).code).toBe(1)
  expect((await server.call('user-account-cancel/applyCancelAccount', {}, { token })).code).toBe(0)
})

test("a shop's web console is confirmed by who scanned its code, once and in time", async () => {
  const [{ call }, { call: otherCall }] = [newPerson(), newPerson()]
  const qrCodeToken = askShopWebLogin()
  const scan = async (by = call) => (await by('qrcode/scanShopwebQrcode', { qrCodeToken })).code
  const confirm = async (by = call) => (await by('qrcode/authLoginShopweb', { qrCodeToken })).code
  expect(await confirm()).toBe(0)
  expect(await scan()).toBe(1)
  expect([await scan(otherCall), await confirm(otherCall)]).toEqual([0, 0])
  expect([await confirm(), await confirm(), await confirm(otherCall), await scan(otherCall)]).toEqual([
    1, 1, 0, 0,
  ])
  expect((await call('qrcode/scanShopwebQrcode', { qrCodeToken })).data).toEqual({ confirmed: true })

  const late = askShopWebLogin()
  wait(5 * 60)
  expect((await call('qrcode/scanShopwebQrcode', { qrCodeToken: late })).code).toBe(0)
})
