import { readdirSync } from 'node:fs'
import { final, outdated } from '@contract/calls'
import type { OrgApplyForm } from '@contract/organisation'
import { afterAll, expect, test } from 'vitest'
import { kept } from '../files'
import { channels } from '../reach'
import { findByPhone, register } from '../records/account/account'
import { realAuths } from '../records/account/real-auth'
import { reviewApplies } from '../records/applying/org-apply'
import { notices } from '../records/identity/notice'
import { addEmployee } from '../records/organisation/employee'
import { samplePhones } from '../seed/phones'
import { takePayments } from '../records/trade/money/payment-changes'
import { refunds } from '../records/trade/money/refund'
import { shops } from '../records/trade/shop'
import { newOrganisation } from './test-organisation'
import { startServer, stopClock } from './testing'

const server = await startServer()
afterAll(() => server.app.close())
const wait = stopClock()

let phones = 13700000000
/** Somebody new who has proved their name, with their calls. */
function newPerson(truename = '王芳') {
  const phone = String(phones++)
  const { userAccountNo } = register({ phone, realAuth: 1 })
  realAuths.add({ userAccountNo, truename, idCardNo: '11010519491231002X' })
  const token = server.signIn(phone)
  const call: typeof server.call = (path, ask, options) => server.call(path, ask, { token, ...options })
  return { userAccountNo, call }
}
type Call = typeof server.call

/** As an employee of an organisation. */
function callAs({ phone, orgCode }: { phone: string; orgCode: string }): Call {
  const token = server.signIn(phone)
  return (path, ask, options) => server.call(path, ask, { token, orgCode, ...options })
}

let licences = 10
const newForm = (): OrgApplyForm => ({
  orgTypeId: '100',
  orgName: '杭州清风茶业有限公司',
  orgLicenseCode: `91330106MA2TEST${licences++}X`,
  orgShortName: '清风茶业',
  professionId: '0102',
  orgAreaId: '330106',
  orgAddress: '龙井路1号',
  personnelNum: '2',
  legalPersonName: '王芳',
  legalPersonCardNo: '11010519491231002X',
  settleBankInfoType: 1,
  openBankName: '兴业银行',
  subbranchName: '西湖支行',
  bankAccountName: '王芳',
  bankAccountNo: '6229080000000000002',
  marketId: '1',
  marketName: '',
})

async function provenFace(call: Call) {
  const { certifyId } = (await call('org-apply/getOrgApplyFaceVerifyId', { metaInfo: '' })).data
  await call('face-verify/report', { certifyId, errCode: 0 })
  return certifyId
}

function review() {
  wait(20)
  reviewApplies()
}

test('who proves face and licence becomes the main manager, after a return too', async () => {
  const { call, userAccountNo } = newPerson()
  const { call: otherCall } = newPerson()
  await call('account/uploadUserLogo', {}, { files: { file: 'face.png' } })
  const form = newForm()
  const certifyId = await provenFace(call)
  const files = { licenseImg: 'return.png' }
  const send = (fields: object, by = call) =>
    by('org-apply/applyOrgAuth', { ...form, orgApplyNo: '', certifyId, ...fields }, { files })

  for (const wrong of [
    { certifyId: '' },
    { legalPersonName: '李四' },
    { orgAreaId: '330100' },
    { professionId: '01' },
    { bankAccountName: '李四' },
    { subbranchName: '' },
    { orgShortName: ' ' },
  ])
    expect((await send(wrong)).code, JSON.stringify(wrong)).toBe(0)
  expect((await send({}, otherCall)).code).toBe(0)

  const heard: string[] = []
  const hear = (frame: string) => heard.push(JSON.parse(frame).bizSign)
  channels.add(userAccountNo, { token: '', close() {}, send: hear })
  const { orgApplyNo } = (await send({})).data
  expect(heard).toEqual(['refreshOrgApply'])
  // The answer may have been lost.
  expect((await send({})).data.orgApplyNo).toBe(orgApplyNo)
  const state = async () => (await call('org-apply/getMyOrgApplyList', {})).data.map((one) => one.state)
  expect(await state()).toEqual([0])
  for (const path of ['org-apply/getOrgApplyDetail', 'org-apply/cancleOrgApply'] as const)
    expect((await otherCall(path, { orgApplyNo })).code).toBe(0)
  wait(19)
  reviewApplies()
  expect(await state()).toEqual([0])

  review()
  expect(await state()).toEqual([-1])
  const returned = (await call('org-apply/getOrgApplyDetail', { orgApplyNo })).data
  expect(returned).toMatchObject({
    refuseReason: expect.stringMatching(/./),
    areaName: '浙江省-杭州市-西湖区',
    professionName: '批发零售-茶叶酒水',
    marketName: '城西茶叶市场',
  })
  expect(notices.newest({ identyCode: userAccountNo }, 1)[0]!.actionEvent.actionContent).toContain(orgApplyNo)
  const change = { ...form, orgApplyNo, orgShortName: '清风', certifyId: '' }
  const cards = { legalPersonFrontImg: 'front.png', legalPersonBackImg: 'back.png' }
  expect((await otherCall('org-apply/applyOrgAuth', change)).code).toBe(0)
  expect((await call('org-apply/applyOrgAuth', change, { files: cards })).code).toBe(1)
  review()

  expect(await state()).toEqual([])
  const [organisation] = (await call('org/query/getUserOrg', {})).data
  expect(organisation).toMatchObject({ orgName: form.orgName, orgShortName: '清风', mainManager: 1 })
  // Each may be replaced without the other.
  const { userLogo } = (await call('account/getAccountBase', {})).data
  expect(organisation!.employeeLogo).toMatch(/\.png$/)
  expect(organisation!.employeeLogo).not.toBe(userLogo)
  const { orgCode } = organisation!
  expect((await call('mgr/org/getMyOrgDetail', {}, { orgCode })).data).toMatchObject({
    businessAuth: 1,
    bankAuth: 1,
    personnelValue: '10-50人',
  })
  // The photos of the ID card are gone, the licence stays.
  const accepted = (await call('org-apply/getOrgApplyDetail', { orgApplyNo })).data
  expect(accepted).toMatchObject({ legalPersonFrontUrl: '', licenseUrl: expect.stringMatching(/png$/) })
  expect(readdirSync(kept).filter((file) => accepted.licenseUrl.endsWith(file))).toHaveLength(1)
  // Nobody founds the same company twice.
  const again = await provenFace(call)
  expect((await send({ certifyId: again })).code).toBe(0)
})

test('nobody founds more organisations than a person can belong to', async () => {
  const { call, userAccountNo } = newPerson()
  const joinOne = () =>
    addEmployee({ orgCode: newOrganisation().orgCode, userAccountNo, employeeName: '王芳' })
  const found = async () => {
    const certifyId = await provenFace(call)
    const ask = { ...newForm(), orgApplyNo: '', certifyId }
    return call('org-apply/applyOrgAuth', ask, { files: { licenseImg: 'licence.png' } })
  }
  for (let joined = 0; joined < 3; joined++) joinOne()
  const [{ data: first }, { data: second }] = [await found(), await found()]
  // What is under review takes a place.
  expect((await call('org-apply/getOrgApplyFaceVerifyId', { metaInfo: '' })).code).toBe(0)
  joinOne()
  review()

  const organisations = async () => (await call('org/query/getUserOrg', {})).data.length
  expect(await organisations()).toBe(5)
  const { orgApplyNo } = second
  expect((await call('org-apply/getOrgApplyDetail', first)).data.state).toBe(1)
  expect((await call('org-apply/getOrgApplyDetail', second)).data).toMatchObject({
    state: -1,
    refuseReason: expect.stringContaining('5个'),
  })
  const again = { ...newForm(), orgApplyNo, certifyId: '' }
  expect((await call('org-apply/applyOrgAuth', again)).code).toBe(0)
})

test('profile, account and addresses are changed by managers and nobody else', async () => {
  const { mainManager, subManager, shopManager, employee } = newOrganisation()
  const address = {
    linkerName: ' 许静 ',
    mobilePhone: '13800000000',
    areaId: '330106008',
    address: '龙井路1号',
  }
  const changes = (call: Call, house = 1) =>
    Promise.all([
      call('mgr/org/updateOrgDesc', { orgDesc: ' 好茶 ' }),
      call('mgr/org/address/org-address/addOrgAddress', address, { id: `${house}` }),
      call('mgr/org/business/apply/openStockBusiness', {}),
      call('mgr/org/bank/getOrgBankSettle', {}),
    ]).then((replies) => replies.map(({ code }) => code))

  // The last one had no answer, and sends it all again.
  for (const [house, manager] of [mainManager, subManager, subManager].entries())
    expect(await changes(callAs(manager), Math.min(house, 1))).toEqual([1, 1, 1, -3])
  for (const other of [shopManager, employee])
    expect(await changes(callAs(other))).toEqual([final, final, final, final])
  expect((await callAs(mainManager)('mgr/org/getMyOrgDetail', {})).data.orgDesc).toBe('好茶')

  const call = callAs(mainManager)
  const list = async () => (await call('mgr/org/address/org-address/getOrgAddressList', {})).data
  const [first, second] = await list()
  expect(first).toMatchObject({
    linkerName: '许静',
    areaName: '浙江省,杭州市,西湖区,西湖街道',
    threeLvAreaId: '330106',
  })
  for (const { orgAddressId } of [first!, second!])
    await call('mgr/org/address/org-address/setDefaultSendAddress', { orgAddressId })
  await call('mgr/org/address/org-address/setDefaultRefundAddress', first!)
  expect((await list()).map((one) => [one.defaultSend, one.defaultRefund])).toEqual([
    [0, 1],
    [1, 0],
  ])
  for (const wrong of [{ areaId: '330106' }, { mobilePhone: '23800000000' }, { linkerName: ' ' }])
    expect((await call('mgr/org/address/org-address/addOrgAddress', { ...address, ...wrong })).code).toBe(0)

  // Another organisation's manager reaches none of it.
  const stranger = callAs(newOrganisation().mainManager)
  const { orgAddressId } = first!
  expect((await stranger('mgr/org/address/org-address/deleteorgAddress', { orgAddressId })).code).toBe(0)
  expect(
    (await stranger('mgr/org/address/org-address/updateOrgAddress', { ...address, orgAddressId })).code,
  ).toBe(0)
  expect(await list()).toHaveLength(2)
})

test('what somebody sets again after no answer holds, what only their phone repeats undoes nothing', async () => {
  const { mainManager, subManager } = newOrganisation()
  const set = (by: typeof mainManager, orgDesc: string, sent: { id: string; again?: boolean }) =>
    callAs(by)('mgr/org/updateOrgDesc', { orgDesc }, sent)
  const description = async () => (await callAs(mainManager)('mgr/org/getMyOrgDetail', {})).data.orgDesc
  await set(mainManager, '好茶', { id: 'lost' })
  await set(subManager, '好酒', { id: 'other' })
  await set(mainManager, '好茶', { id: 'lost' })
  expect(await description()).toBe('好酒')
  await set(mainManager, '好茶', { id: 'lost', again: true })
  expect(await description()).toBe('好茶')
})

test('a form begun again after no answer counts as saved where others have gone on from it', async () => {
  const { mainManager, subManager } = newOrganisation()
  const folder = 'mgr/org/address/org-address'
  const place = { mobilePhone: '13800000000', areaId: '330106008', address: '龙井路1号' }
  await callAs(mainManager)(`${folder}/addOrgAddress`, { ...place, linkerName: '许静' })
  const kept = async () => {
    const { orgAddressId } = (await callAs(mainManager)(`${folder}/getOrgAddressList`, {})).data[0]!
    return (await callAs(mainManager)(`${folder}/getOrgAddressDetail`, { orgAddressId })).data
  }
  const form = (linkerName: string, { orgAddressId, seen }: Awaited<ReturnType<typeof kept>>) =>
    [`${folder}/updateOrgAddress`, { ...place, orgAddressId, seen, linkerName }] as const
  const lost = form('王芳', await kept())
  await callAs(mainManager)(...lost, { id: 'lost' })
  await callAs(subManager)(...form('方圆', await kept()), { id: 'other' })
  expect((await callAs(mainManager)(...lost, { id: 'lost', again: true })).code).toBe(1)
  expect((await kept()).linkerName).toBe('方圆')
})

test('every district has streets, and each counterpart one default address', async () => {
  const { shopManager } = newOrganisation()
  const call = callAs(shopManager)
  const person = callAs({ phone: shopManager.phone, orgCode: '' })
  const streets = async (areaId: string) => (await person('receiver-address/listStreets', { areaId })).data
  expect(await streets('330106')).toContainEqual({ areaId: '330106008', areaName: '西湖街道' })
  expect(await streets('441901')).toEqual([{ areaId: '441901000', areaName: '中堂镇' }])
  expect(await streets('330100')).toEqual([])

  const folder = 'mgr/org/address/org-relation-address'
  const { userAccountNo: identyCode } = findByPhone(shopManager.phone)!
  const address = { linkerName: '王芳', mobilePhone: '13800000000', areaId: '441901000', address: '1号' }
  const { userAccountNo: other } = findByPhone('13800000001')!
  for (const [house, counterpart] of [identyCode, identyCode, other, 'nobody'].entries())
    await call(`${folder}/addOrgRelationAddress`, {
      ...address,
      address: `${house}号`,
      identyType: 1,
      identyCode: counterpart,
    })
  const list = async (identyCode: string) =>
    (await call(`${folder}/getOrgRelationAddressList`, { identyType: 1, identyCode })).data
  for (const { orgRelationAddressId } of [...(await list(other)), ...(await list(identyCode))])
    await call(`${folder}/setDefaultAdress`, { orgRelationAddressId })
  expect((await list(identyCode)).map((one) => one.defaultAddress)).toEqual([0, 1])
  expect((await list(other)).map((one) => one.defaultAddress)).toEqual([1])
  expect(await list('nobody')).toEqual([])
})

test('each organisation asks once for a collecting code, and only the bank answers', async () => {
  const { mainManager, employee } = newOrganisation()
  const [call, banker] = [
    callAs(mainManager),
    callAs({ phone: samplePhones.banker, orgCode: '330100100003' }),
  ]
  const form = { applyName: '梁宏', mobilePhone: '13800000000', address: '', accountType: 2, source: 2 }
  const apply = async (by: Call, applyId?: string, applyName = '梁宏') =>
    applyId
      ? by('bank/open-account-apply/updateOpenAccountApply', { ...form, applyName, applyType: 2, applyId })
      : by(
          'bank/open-account-apply/addOpenAccountApply',
          { ...form, applyName, applyType: 2 },
          { id: applyName },
        )
  const read = (by: Call) => by('bank/open-account-apply/getApplyDetail', { applyType: 2 })
  const mine = async () => (await read(call)).data.applyDetail

  expect((await apply(callAs(employee))).code).toBe(0)
  expect((await read(callAs(employee))).code).toBe(0)
  expect(await mine()).toBeNull()
  // The second one had no answer, and sends it again.
  expect([(await apply(call)).code, (await apply(call)).code]).toEqual([1, 1])
  expect((await apply(call, '', '许静')).code).toBe(0)
  const { openAccountApplyId: applyId } = (await mine())!

  const look = async () => {
    const { seen } = (await banker('mgr/org/open-account-apply/getApplyDetailById', { applyId })).data
    return { applyId, seen }
  }
  const other = callAs(newOrganisation().mainManager)
  expect((await other('mgr/org/open-account-apply/agree', await look())).code).toBe(0)
  expect((await apply(other, applyId)).code).toBe(0)
  const refusal = { ...(await look()), handleNote: '电话无法接通' }
  expect((await banker('mgr/org/open-account-apply/refuse', refusal)).code).toBe(1)
  expect((await banker('mgr/org/open-account-apply/refuse', refusal)).msg).toBe('该申请已被处理')
  expect(await mine()).toMatchObject({ state: 2, handleNote: '电话无法接通' })

  expect((await apply(call, applyId)).code).toBe(1)
  expect(await mine()).toMatchObject({ state: 0, handleNote: '' })
  const before = await look()
  expect((await apply(call, applyId, '许静')).code).toBe(1)
  expect(await banker('mgr/org/open-account-apply/agree', before)).toMatchObject({
    code: outdated,
    msg: expect.stringContaining('重新查看'),
  })
  expect((await banker('mgr/org/open-account-apply/agree', await look())).code).toBe(1)
  expect((await apply(call, applyId)).code).toBe(0)
  const { data } = await banker('mgr/org/open-account-apply/queryApplyList', { state: 1 })
  expect(data.list.map((one) => one.openAccountApplyId)).toContain(applyId)
})

test('the bank reaches an organisation for which its applicant speaks no more', async () => {
  const { mainManager, subManager } = newOrganisation()
  const main = callAs(mainManager)
  const form = { applyName: '许静', mobilePhone: '13800000000', address: '', accountType: 2, source: 2 }
  await callAs(subManager)('bank/open-account-apply/addOpenAccountApply', { ...form, applyType: 2 })
  await main('mgr/org/permission/cancleOrgSubManager', subManager)

  const { applyDetail } = (await main('bank/open-account-apply/getApplyDetail', { applyType: 2 })).data
  const { openAccountApplyId: applyId, seen } = applyDetail!
  const banker = callAs({ phone: samplePhones.banker, orgCode: '330100100003' })
  const { data } = await banker('mgr/org/open-account-apply/getApplyDetailById', { applyId })
  expect(data.applyPersonImUserId).toBe(mainManager.imUserId)
  expect((await banker('mgr/org/open-account-apply/agree', { applyId, seen })).code).toBe(1)
  const { records } = (await main('emp/message/queryEmpMessage', {})).data.messageInfoPage
  expect(records).toMatchObject([{ title: '收款码申请已通过' }])
})

test('a shop opens once all its fees are paid, and nobody pays for it twice', async () => {
  const { orgCode, mainManager, subManager, employee } = newOrganisation({ openBusinesses: [] })
  const inviter = newOrganisation()
  const [main, sub] = [callAs(mainManager), callAs(subManager)]
  const calls = 'mgr/org/business/shop-apply'
  const form = {
    inviteCode: inviter.shopCode,
    shopName: '青山茶铺',
    shopIntro: '',
    categoryId: 1,
    areaId: '330106',
    address: '龙井路1号',
  }
  const apply = async (call: Call) => (await call(`${calls}/applyShop`, form)).data.orgPayOrderCodes
  const sign = async (call: Call, orgPayOrderCodes: string) =>
    (await call(`${calls}/getOrgPayOrderPaySign`, { orgPayOrderCodes, payChannelId: 10 })).data
  const resultOf = async ({ paySerialCode }: { paySerialCode: string }) =>
    (await sub(`${calls}/getPayTempData`, { paySerialCode })).data
  async function arrive({ orderPaySign }: { orderPaySign: string }) {
    await server.call('pay/report', { orderPaySign }, { token: server.signIn(mainManager.phone) })
    wait(5)
    takePayments()
  }
  expect((await callAs(employee)(`${calls}/applyShop`, form)).code).toBe(final)
  expect((await main(`${calls}/applyShop`, { ...form, areaId: '330100' })).msg).toBe('请选择所在地区')

  // Back from paying, somebody applies anew: the first fees are replaced, and money for them goes back.
  const old = await sign(main, await apply(main))
  const codes = await apply(main)
  const [first, second] = [codes.split(',')[0]!, await sign(sub, codes)]
  await arrive(old)
  expect([await resultOf(old), shops.find({ orgCode })]).toMatchObject([{ state: 3 }, undefined])

  // One fee alone opens nothing, and is not asked for again.
  await arrive(await sign(main, first))
  expect(shops.find({ orgCode })).toBeUndefined()
  const rest = await apply(sub)
  expect((await main(`${calls}/getOrgPayOrderPayInfo`, { orgPayOrderCodes: rest })).data).toMatchObject({
    orderNum: 1,
    payMoney: 1000,
  })
  await arrive(second)
  expect(await resultOf(second)).toMatchObject({ state: 3, payMoney: 1600 })
  await arrive(await sign(main, rest))
  expect(shops.filter({ orgCode })).toMatchObject([{ shopName: '青山茶铺', areaId: '330106' }])
  expect((await main(`${calls}/applyShop`, form)).code).toBe(2)
  const invited = { acvivityJoinId: inviter.shopCode }
  const tasks = 'activity/plat-activity-join/getInviteShopDetail'
  expect((await callAs(inviter.employee)(tasks, invited)).data).toMatchObject({
    taskOneInviteList: [{ shopName: '青山茶铺' }],
    taskTwoInviteList: [],
  })
  expect((await main(tasks, invited)).code).toBe(0)
  const back = [old, second].flatMap(({ paySerialCode }) => refunds.filter({ paySerialCode }))
  expect(back.map(({ money }) => money)).toEqual([600, 1000, 600, 1000])
})
