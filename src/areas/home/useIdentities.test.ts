import '@/test-phone'
import type { AccountInfo } from '@contract/account'
import type { UserOrg } from '@contract/organisation'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useAppData } from '@/store/appData'
import { useIdentities } from './useIdentities'

const org = (orgEmployeeNo: string, num: number) => ({
  orgEmployeeNo,
  orgCode: `of ${orgEmployeeNo}`,
  accountNoReadSignName: 'orders',
  orgBusinessCountList: [{ type: 'orders', num }],
})
const orgs = (...list: ReturnType<typeof org>[]) => list as Partial<UserOrg>[] as UserOrg[]
const [tea, trade] = [org('E1', 3), org('E2', 120)]
const changed = vi.fn()
const start = () => effectScope().run(() => useIdentities(changed))!

beforeEach(() => {
  changed.mockClear()
  const account = {
    userAccountNo: 'U1',
    accountNoReadSignName: 'cart',
    userBusinessCountList: [{ type: 'cart', num: 7 }],
  }
  useAppData().updateAccountInfo(account as Partial<AccountInfo> as AccountInfo)
  useAppData().updateOrgList(orgs(tea, trade))
})

test('the badge counts what waits in the other identities', () => {
  const identities = start()
  expect(identities.totalNoRead).toBe(123)
  identities.changeIdentity(2, 0)
  expect(identities.totalNoRead).toBe(127)
  identities.changeIdentity(2, 1)
  expect(identities.totalNoRead).toBe(10)
  expect([
    identities.accountNoReadCount,
    ...identities.orgEmployeeList.map((org) => org.noReadTotalCount),
  ]).toEqual([7, 3, 120])
})

test('an employee stays with the organisation when its place changes, and becomes the person when it is gone', async () => {
  const appData = useAppData()
  start().changeIdentity(2, 1)
  appData.updateOrgList(orgs(trade, tea))
  await nextTick()
  expect(appData.orgInfoNow.orgEmployeeNo).toBe('E2')
  expect(changed).toHaveBeenCalledTimes(1)

  appData.updateOrgList(orgs(tea))
  await nextTick()
  expect(appData).toMatchObject({ identityType: 1, identityCode: 'U1', orgIndex: 0 })
  expect(changed).toHaveBeenCalledTimes(2)
})

test('a list that came while no home page stood is made up for', () => {
  const appData = useAppData()
  appData.changeIdentity({ identityType: 2, orgIndex: 1 })
  appData.updateOrgList(orgs(trade, tea))
  start()
  expect(appData.orgInfoNow.orgEmployeeNo).toBe('E2')
})
