import '@/test-phone'
import type { AccountInfo } from '@contract/account'
import type { UserOrg } from '@contract/organisation'
import { beforeEach, expect, test } from 'vitest'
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

beforeEach(() => {
  const account = {
    userAccountNo: 'U1',
    accountNoReadSignName: 'cart',
    userBusinessCountList: [{ type: 'cart', num: 7 }],
  }
  useAppData().updateAccountInfo(account as Partial<AccountInfo> as AccountInfo)
  useAppData().updateOrgList(orgs(tea, trade))
})

test('the badge counts what waits in the other identities', () => {
  const identities = useIdentities()
  const changeIdentity = (orgIndex: number) => useAppData().changeIdentity({ identityType: 2, orgIndex })
  expect(identities.totalNoRead).toBe(123)
  changeIdentity(0)
  expect(identities.totalNoRead).toBe(127)
  changeIdentity(1)
  expect(identities.totalNoRead).toBe(10)
  expect([
    identities.accountNoReadCount,
    ...identities.orgEmployeeList.map((org) => org.noReadTotalCount),
  ]).toEqual([7, 3, 120])
})
