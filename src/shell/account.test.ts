import { answer, answerLater, refused, restart, sent } from '@/test-phone'
import type { AccountInfo, IdentityQrcode } from '@contract/account'
import type { IdentityMessage } from '@contract/message'
import type { OrgApply, UserOrg } from '@contract/organisation'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/platform/storage'
import { shownToast } from '@/platform/toast'
import { useAppData } from '@/store/appData'
import { $account } from './account'
import { $localCache } from './localCache'
import { clearLoginData } from './loginData'
import { plugIn, type Plugged } from './plugged'
import { session } from './session'

const everything = {
  'account/getAccountBase': { userAccountNo: 'U1' } as AccountInfo,
  'org/query/getUserOrg': [{ orgCode: 'A', orgEmployeeNo: 'E1' } as UserOrg],
  'org-apply/getMyOrgApplyList': [{ orgApplyNo: 'P1' } as OrgApply],
  'account/getIdentyQrcodeList': [{ qrcodeJson: 'q' } as IdentityQrcode],
  'message/getAllIdentyMessage': [
    { identyType: 2, identyCode: 'E1', orgCode: 'A', newApplyEmpNum: 5 } as IdentityMessage,
  ],
}
const known = () => {
  const { accountInfo, orgList, orgApplyList, identyQrcodeList, identyMessageList } = useAppData()
  return [accountInfo.userAccountNo, orgList, orgApplyList, identyQrcodeList, identyMessageList].map(
    (list) => list?.length ?? 0,
  )
}
const accountLoad = vi.fn()

beforeEach(() => {
  $account.forget()
  vi.useFakeTimers()
  const lists: Partial<Plugged> = { accountLoads: [accountLoad], identitiesLoad: [] }
  plugIn(async () => ({ default: lists as Plugged }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('the whole account is loaded, kept for the next start, and its counters follow', async () => {
  answer(everything)
  $account.initAccountInfo()
  await vi.advanceTimersByTimeAsync(1999)
  expect(known()).toEqual([2, 1, 1, 1, 1])
  expect(useAppData().accountState && useAppData().loadData).toBe(true)
  expect(accountLoad).toHaveBeenCalledOnce()
  expect(useAppData().getOrgBusinessCountNum('A', 'orgEmployeeJoinApply')).toBe(0)
  await vi.advanceTimersByTimeAsync(1)
  expect(useAppData().getOrgBusinessCountNum('A', 'orgEmployeeJoinApply')).toBe(5)

  restart()
  $localCache.loadLocalToStore()
  expect(known()).toEqual([2, 1, 1, 1, 1])
})

test.each(['offline', 'refused'])('what was known stays when the server is %s', async (state) => {
  answer(everything)
  $account.initAccountInfo()
  await vi.advanceTimersByTimeAsync(0)
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const paths = Object.keys(everything)
  answer(Object.fromEntries(paths.map((path) => [path, state === 'refused' ? refused : undefined])))
  $account.initAccountInfo()
  await vi.advanceTimersByTimeAsync(0)
  expect(known()).toEqual([2, 1, 1, 1, 1])
  expect(log.mock.calls.map(([text]) => text).sort()).toEqual([
    '加载用户信息失败',
    '加载组织信息失败',
    '加载组织信息失败',
  ])
})

test('an answer that is late brings nothing old back, and who waits for it gets the newest', async () => {
  const account = (nickName: string) => ({ userAccountNo: 'U1', nickName }) as AccountInfo
  const answerLate = answerLater('account/getAccountBase')
  const first = $account.getAccountBase()
  const answerNewest = answerLater('account/getAccountBase')
  $account.getAccountBase()
  answerLate(account('旧名'))
  await vi.advanceTimersByTimeAsync(0)
  expect(useAppData().accountInfo).toEqual({})
  answerNewest(account('新名'))
  await first
  expect(useAppData().accountInfo.nickName).toBe('新名')
})

test('what could not be loaded is asked for again, and only that: by itself with longer pauses, or at once', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { getMyOrgList, getAccountBase } = $account
  answer({ ...everything, 'org/query/getUserOrg': refused })
  $account.initAccountInfo()
  await vi.advanceTimersByTimeAsync(0)
  expect([$account.isMissing(getAccountBase), $account.isMissing(getAccountBase, getMyOrgList)]).toEqual([
    false,
    true,
  ])
  for (const pause of [3000, 6000, 12_000]) {
    sent.length = 0
    await vi.advanceTimersByTimeAsync(pause - 1)
    expect(sent).toEqual([])
    await vi.advanceTimersByTimeAsync(1)
    expect(sent).toEqual(['org/query/getUserOrg - {}'])
  }
  expect($account.isKnown(getMyOrgList)).toBe(false)

  answer(everything)
  sent.length = 0
  $account.loadMissing()
  await vi.advanceTimersByTimeAsync(100_000)
  expect(sent).toEqual(['org/query/getUserOrg - {}'])
  expect($account.isMissing(getMyOrgList)).toBe(false)
  expect($account.isKnown(getMyOrgList)).toBe(true)
})

test('who acts on the account waits until it is there, or hears that it cannot be had', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { getAccountBase, need } = $account
  await expect(need(getAccountBase)).rejects.toThrow('no answer')
  const arrive = answerLater('account/getAccountBase')
  const known = need(getAccountBase).then(() => useAppData().accountInfo.userAccountNo)
  arrive({ userAccountNo: 'U1' } as AccountInfo)
  expect(await known).toBe('U1')
  sent.length = 0
  await need(getAccountBase)
  expect(sent).toEqual([])
})

test('nothing is asked any more for whoever has signed out, nor known to the next one', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  answer({ ...everything, 'org/query/getUserOrg': refused })
  $account.initAccountInfo()
  await vi.advanceTimersByTimeAsync(0)
  sent.length = 0
  await clearLoginData()
  await vi.advanceTimersByTimeAsync(100_000)
  expect(sent).toEqual([])
  expect($account.isKnown($account.getAccountBase)).toBe(false)
})

test('who is no longer a member of the organisation is told so, and acts as a person again', async () => {
  const appData = useAppData()
  appData.updateOrgList([{ orgCode: 'A', orgName: '青山', orgEmployeeNo: 'E1' }] as UserOrg[])
  appData.changeIdentity({ identityType: 2, orgIndex: 0 })
  answer({ 'org/query/getUserOrg': [{ orgCode: 'B', orgEmployeeNo: 'E2' } as UserOrg] })
  await $account.getMyOrgList()
  expect(appData).toMatchObject({ identityType: 1, orgCode: '' })
  expect(shownToast.value?.title).toBe('您暂时不能使用青山的身份')
})

test('answers that come after signing out write nothing', async () => {
  answer(everything)
  $account.initAccountInfo()
  session.end()
  useAppData().clearAccountData()
  await vi.advanceTimersByTimeAsync(2000)
  expect(known()).toEqual([0, 0, 0, 0, 0])
  restart()
  $localCache.loadLocalToStore()
  expect(known()).toEqual([0, 0, 0, 0, 0])
})

test.each([
  ['138****0002', '13800000002'],
  ['139****2222', ''],
])('with the number %s the next sign-in offers "%s"', async (secretMobile, offered) => {
  storage.set('loginPhone', '13800000002')
  answer({ 'account/getAccountBase': { userAccountNo: 'U1', secretMobile } as AccountInfo })
  await $account.getAccountBase()
  expect(storage.get('loginPhone')).toBe(offered)
})

test('the counters of every identity are asked for one by one', async () => {
  useAppData().updateOrgList([
    { orgCode: 'A', orgEmployeeNo: 'E1' },
    { orgCode: 'B', orgEmployeeNo: 'E2' },
  ] as UserOrg[])
  answer({ 'user-biz-message-count/getUserBizMessageCount': [{ type: 'orders', num: 3 }] })
  $account.refreshUserBizMessageCount()
  await vi.advanceTimersByTimeAsync(0)
  const path = 'user-biz-message-count/getUserBizMessageCount -'
  expect(sent).toEqual([
    `${path} {"identityType":1}`,
    `${path} {"identityType":2,"identityCode":"E1"}`,
    `${path} {"identityType":2,"identityCode":"E2"}`,
  ])
  expect(useAppData().getUserBusinessCountList).toEqual([{ type: 'orders', num: 3 }])
  expect(useAppData().getOrgBusinessCountNum('B', 'orders')).toBe(3)
})
