import { restart } from '@/test-phone'
import type { AccountInfo } from '@contract/account'
import type { IdentityMessage } from '@contract/message'
import type { UserOrg } from '@contract/organisation'
import { beforeEach, describe, expect, test } from 'vitest'
import { storage } from '@/platform/storage'
import { useAppData } from './appData'

const account = { userAccountNo: 'U1', nickName: '林小满', imUserId: 'im-U1' } as AccountInfo
const org = (name: string, more: Partial<UserOrg> = {}) =>
  ({ orgCode: `org-${name}`, orgName: name, orgEmployeeNo: `emp-${name}`, ...more }) as UserOrg

let appData: ReturnType<typeof useAppData>
beforeEach(() => {
  appData = useAppData()
  appData.updateAccountInfo({ ...account })
  appData.updateOrgList([org('A'), org('B')])
})

const personal = {
  accountType: 1,
  identityName: '林小满',
  identityNo: 'U1',
  orgName: '个人身份',
  orgCode: '',
}
const unknown = { accountType: 1, identityName: '--', identityNo: '', orgName: '个人身份', orgCode: '' }
test.each([
  ['', personal],
  ['  ', personal],
  ['null', personal],
  [undefined, personal],
  ['org-B', { accountType: 2, identityNo: 'emp-B', orgName: 'B', orgCode: 'org-B' }],
  ['org-C', unknown],
])('the identity of the organisation code %j', (orgCode, identity) => {
  expect(appData.getIdentityByOrgCode(orgCode)).toMatchObject(identity)
})

test('all identities, the personal one first', () => {
  expect(appData.getMyAccountIdentity.map((identity) => identity.identityNo)).toEqual([
    'U1',
    'emp-A',
    'emp-B',
  ])
})

describe('the current identity', () => {
  const current = () => [appData.identityType, appData.identityCode, appData.orgIndex, appData.orgCode]
  const remembered = () =>
    ['_identityType', '_identityCode', '_orgIndex', '_orgCode'].map((key) => storage.get(key))

  test('is changed and remembered', () => {
    appData.changeIdentity({ identityType: 2, orgIndex: 1 })
    expect(current()).toEqual([2, 'emp-B', 1, 'org-B'])
    expect(remembered()).toEqual(current())
    appData.changeIdentity({ identityType: 2, orgIndex: 2 })
    expect(current()).toEqual([2, 'emp-B', 1, 'org-B'])
    appData.changeIdentity({ identityType: 1 })
    expect(current()).toEqual([1, 'U1', 0, ''])
    expect(remembered()).toEqual(current())
  })

  test('stays with its organisation, wherever that comes to stand in the list', () => {
    appData.changeIdentity({ identityType: 2, orgIndex: 1 })
    appData.updateOrgList([org('B'), org('C')])
    expect(current()).toEqual([2, 'emp-B', 0, 'org-B'])
    expect(appData.orgInfoNow.orgName).toBe('B')
  })

  test.each([
    ['stands where its organisation stands now', [org('B'), org('A')], [2, 'emp-B', 0, 'org-B']],
    ['is the personal one once the person has left', [org('A')], [1, '', 0, '']],
  ])('after a restart it %s', (_, list, expected) => {
    appData.changeIdentity({ identityType: 2, orgIndex: 1 })
    restart()
    appData = useAppData()
    appData.updateOrgList(list)
    appData.initIdentityLocalData()
    expect(current()).toEqual(expected)
  })
})

test('merged counters keep their place, and none is lost', () => {
  const counts = [
    { type: 'b', num: 5 },
    { type: 'c', num: 1 },
  ]
  appData.updateOrgList([org('A', { orgBusinessCountList: counts }), org('B')])
  const orgBusinessCountList = [
    { type: 'a', num: 3 },
    { type: 'b', num: 0 },
  ]
  for (const orgCode of ['org-A', 'org-C'])
    appData.updateOrgBusinessCountList({ orgCode, orgBusinessCountList })
  const shown = appData.getOrgBusinessCountList('org-A').map(({ type, num }) => `${type}${num}`)
  expect(shown).toEqual(['b0', 'c1', 'a3'])
  expect(appData.getOrgBusinessCountList('org-B')).toEqual([])

  appData.updateShoppingcartNum(2)
  appData.updateShoppingcartNum(4)
  expect(appData.getUserBusinessCountList).toEqual([{ type: 'userShoppingcartNum', num: 4 }])
})

test.each([
  ['a main manager', { mainManager: 1, permissionIdList: [] }, true, true],
  ['someone with one of them', { permissionIdList: ['7'] }, true, false],
  ['someone with another one', { permissionIdList: ['8'] }, false, false],
  ['someone without any', {}, false, false],
] as const)('what %s may do', (_, rights, some, none) => {
  appData.updateOrgList([org('A', rights as Partial<UserOrg>)])
  expect(appData.checkPermissions('org-A', ['6', '7'])).toBe(some)
  expect(appData.checkPermissions('org-A', [])).toBe(none)
  expect(appData.checkPermission('org-A', '7')).toBe(some)
  expect(appData.checkPermission('org-B', '7')).toBe(false)
})

test('notices are found by identity, with the type as number or text', () => {
  appData.updateIdentyMessageList([
    { identyType: 1, unreadNum: 1 },
    { identyType: 2, identyCode: 'emp-A', orgCode: 'org-A', unreadNum: 2 },
  ] as IdentityMessage[])
  appData.updateMessageRead({ identyType: '1', orgCode: 'org-A', unreadNum: 7 })
  appData.updateMessageRead({ identyType: '2', orgCode: 'org-A', unreadNum: 8 })
  appData.updateMessageRead({ identyType: 2, orgCode: 'org-B', unreadNum: 9 })
  expect(appData.identyMessageList.map((entry) => entry.unreadNum)).toEqual([7, 8])
  expect(appData.getIdentyMessageUnreadCnt(2, 'emp-A')).toBe(8)
  expect(appData.getIdentyMessageUnreadCnt(2, 'emp-B')).toBe(0)
})
