import { answer, answerLater, sent } from '@/test-phone'
import type { WsMessage } from '@contract/commands'
import type { UserOrg } from '@contract/organisation'
import { beforeEach, expect, test, vi } from 'vitest'
import { navigateTo, reLaunch } from '@/platform/pages/stack'
import { storage } from '@/platform/storage'
import { toast } from '@/platform/toast'
import { useAppData } from '@/store/appData'
import { $account } from './account'
import { changed, onChanged } from './changes'
import { obey } from './commands'
import { plugIn, type Plugged } from './plugged'
import { server } from './post'

vi.mock('@/platform/pages/stack')
vi.mock('@/platform/toast')

const plugged: string[] = []
const note =
  (name: string) =>
  (...values: unknown[]) =>
    void plugged.push([name, ...values.map((value) => JSON.stringify(value))].join(' '))

beforeEach(() => {
  plugged.length = 0
  vi.clearAllMocks()
  const names = ['refreshContacts', 'refreshIm', 'reloadIm', 'clearChatData', 'refreshBizRelation']
  const commands = Object.fromEntries(names.map((name) => [name, [note(name)]]))
  plugIn(async () => ({ default: { cleared: [], commands } as unknown as Plugged }))
})

const tell = (bizSign: string, bizParam?: unknown, moment?: number) =>
  obey({ bizSign, bizParam, moment } as WsMessage)
const calls = () => sent.map((call) => call.split(' ').slice(0, 2).join(' '))

const everything = [
  'org/query/getUserOrg -',
  'org-apply/getMyOrgApplyList -',
  'account/getIdentyQrcodeList -',
  'message/getAllIdentyMessage -',
]
test.each<[string, unknown, string[]]>([
  ['refreshAccount', null, ['account/getAccountBase -']],
  ['refreshOrgApply', null, ['org-apply/getMyOrgApplyList -']],
  ['refreshUserData', undefined, everything],
  ['refreshNotice', { identyType: 2, orgCode: 'A' }, ['emp/message/queryEmpMessage A']],
  ['refreshNotice', null, []],
  [
    'refreshOrgStructure',
    { orgCode: 'A' },
    // Without an answer, all organisations are read, which have the number too.
    ['mgr/org/org-employee/getJionOrgApplyCnt A', 'org/query/getUserOrg -'],
  ],
  ['refreshOrgStructure', undefined, []],
  ['execActionEvent', undefined, []],
  ['constructor', {}, []],
  ['somethingNew', {}, []],
])('%s with %j asks the server for %j', async (bizSign, bizParam, expected) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await tell(bizSign, bizParam)
  expect(calls()).toEqual(expected)
})

test('what changed elsewhere is read anew where it is shown, once however often it is told', async () => {
  vi.useFakeTimers()
  const read = vi.fn()
  const end = onChanged('shopOrder', read)
  await tell('recordChanged', { kind: 'shopOrder', id: '7' })
  await tell('recordChanged', { kind: 'shopOrder', id: '7' })
  await tell('recordChanged', { kind: 'quickOrder', id: '7' })
  await changed('shopOrder', '7')
  await vi.runAllTimersAsync()
  expect(read.mock.calls).toEqual([['7']])
  await tell('recordChanged', { kind: 'shopOrder', id: '8' })
  await changed('shopOrder')
  await vi.runAllTimersAsync()
  expect(read.mock.calls).toEqual([['7'], [undefined]])
  end()
  await changed('shopOrder', '7')
  expect(read).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

test('the word of a change that was read anew already is not followed, that of a later one is', async () => {
  vi.useFakeTimers()
  const read = vi.fn()
  const end = onChanged('customer', read)
  server.moment = 5
  await changed('customer')
  for (const moment of [4, 5, 6])
    await tell('recordChanged', { kind: 'customer', id: String(moment) }, moment)
  await vi.runAllTimersAsync()
  expect(read.mock.calls).toEqual([[undefined], ['6']])
  end()
  vi.useRealTimers()
})

test('commands for the areas reach them with what came along', async () => {
  const ids = { myImUserId: 'a', targetImUserId: 'b' }
  await tell('refreshUserData', { refreshIm: true, reloadIm: true })
  await tell('clearChatData')
  await tell('refreshBizRelation', ids)
  await tell('refreshContacts')
  await tell('refreshContacts', { types: ['REFRESH_BIZ_RELATION'], ...ids })
  expect(plugged).toEqual([
    'refreshIm',
    'reloadIm',
    'clearChatData',
    'refreshBizRelation {"myImUserId":"a","targetImUserId":"b"}',
    'refreshContacts {"types":["REFRESH_BIZ_RELATION"],"myImUserId":"a","targetImUserId":"b"}',
  ])
})

test('counters change only by what is sent', async () => {
  useAppData().updateOrgList([{ orgCode: 'A' } as UserOrg])
  const count = () => useAppData().getOrgBusinessCountNum('A', 'deal')
  await tell('updateOrgBusinessCount', { orgCode: 'A', orgBusinessCountList: [{ type: 'deal', num: 3 }] })
  expect(count()).toBe(3)
  await tell('updateOrgBusinessCount')
  await tell('updateUserBusinessCount')
  expect(count()).toBe(3)
})

test('an answer from before a counter has changed does not bring its old number back', async () => {
  const orgBusinessCountList = (num: number) => [{ type: 'deal', num }]
  const org = (num: number) => ({ orgCode: 'A', orgBusinessCountList: orgBusinessCountList(num) }) as UserOrg
  const arrive = answerLater('org/query/getUserOrg')
  const reading = $account.getMyOrgList()
  await tell('updateOrgBusinessCount', { orgCode: 'A', orgBusinessCountList: orgBusinessCountList(3) })
  answer({ 'org/query/getUserOrg': [org(3)] })
  arrive([org(2)])
  await reading
  expect(useAppData().getOrgBusinessCountNum('A', 'deal')).toBe(3)
})

test.each([['账号已在别处注销'], [undefined]])('the server signs the person out, saying %j', async (tip) => {
  storage.set('token', 't')
  await tell('loginOutApp', tip && { tip })
  expect(vi.mocked(toast).mock.calls).toEqual(tip ? [[tip]] : [])
  expect(storage.get('token')).toBe('')
  expect(reLaunch).toHaveBeenCalledWith('/pages/login/login?type=0')
})

test('the phone itself: settings, storage, its id', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('window', {})
  storage.set('pushClientId', 'phone-1')
  await tell('openSetting')
  expect(navigateTo).toHaveBeenCalledWith('/pages/mgr/personal/setting/setting')
  await tell('setStorage', { key: 'k', value: { a: 1 } })
  expect(storage.get('k')).toEqual({ a: 1 })
  await tell('getClientInfo')
  expect(toast).toHaveBeenLastCalledWith('phone-1')
  await vi.advanceTimersByTimeAsync(5000)
  expect(toast).toHaveBeenLastCalledWith('{"clientid":"phone-1","notifications":false}')
  vi.useRealTimers()
})

test('a look for updates says nothing when there is none', async () => {
  answer({ 'app/getAppVersionLast': null })
  await tell('checkAppUpdate')
  expect(storage.get('appHasNewVersion')).toBe(false)
  expect(toast).not.toHaveBeenCalled()
})
