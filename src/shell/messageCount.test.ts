import { answer, refused, sent } from '@/test-phone'
import type { AccountInfo } from '@contract/account'
import type { IdentityContacts } from '@contract/contacts'
import type { IdentityMessage } from '@contract/message'
import type { UserOrg } from '@contract/organisation'
import { beforeEach, expect, test } from 'vitest'
import { useAppData } from '@/store/appData'
import { useChatData, type ImClient } from '@/store/chatData'
import { useContactsData } from '@/store/contactsData'
import { $messageCount } from './messageCount'

const chats = (...unread: number[]) =>
  ({ conversationList: unread.map((unreadCount) => ({ unreadCount })) }) as ImClient

beforeEach(() => {
  const appData = useAppData()
  appData.updateAccountInfo({ userBusinessCountList: [{ type: 'cart', num: 6 }] } as AccountInfo)
  appData.updateOrgList([
    { orgCode: 'A', orgEmployeeNo: 'E1', orgBusinessCountList: [{ type: 'orders', num: 4 }] },
    { orgCode: 'B', orgEmployeeNo: 'E2' },
  ] as UserOrg[])
  appData.updateIdentyMessageList([
    { identyType: 1, unreadNum: 2 },
    { identyType: 2, identyCode: 'E1', orgCode: 'A', unreadNum: 10, newApplyEmpNum: 1, myCustomerNumTip: 2 },
    { identyType: 2, identyCode: 'E2', orgCode: 'B', myServiceProviderNumTip: 3 },
  ] as IdentityMessage[])
  useContactsData().updateContactsList([
    { identyType: 1, identyCode: 'U1', orgCode: '', applyUnreadNum: 20, serviceProviderTips: 100 },
    { identyType: 2, identyCode: 'E1', orgCode: 'A', applyUnreadNum: 30 },
  ] as IdentityContacts[])
  useChatData().timList = [
    { userId: 'im1', accountNo: 'U1', platAccountType: 1, tim: chats(1, 2) },
    { userId: 'im2', accountNo: 'E1', platAccountType: 2, tim: chats(50) },
  ]
})

test.each([
  ['_chat_noRead_count,_message_noRead_count', 1, '', 5],
  ['_chat_noRead_count,_message_noRead_count', 2, 'E1', 60],
  ['_chat_noRead_count,_message_noRead_count', 2, 'E2', 0],
  ['_contacts_noRead_personal_count', 2, 'E1', 20],
  ['_contacts_noRead_employee_count', 2, 'E1', 30],
  ['_contacts_noRead_employee_count', 1, 'E1', 0],
  ['_service_provider_noRead_personal_count,_unheard_of', 2, 'E1', 100],
  ['cart', 1, '', 6],
  ['cart,orders', 2, 'E1', 4],
  ['orders,_message_noRead_count', 2, 'E9', 0],
  ['orders,orders', 2, 'E1', 8],
  ['cart, orders', 2, 'E1', 0],
  [',orders', 2, 'E1', 0],
  ['', 1, '', 0],
] as const)('the badge of %j for type %i, code %j is %i', (names, type, code, sum) => {
  expect($messageCount.getNoReadCountByNameCode(names, type, code)).toBe(sum)
})

test("organisations take their counters from the notices, and from the server's number of applications", async () => {
  const counts = (orgCode: string) =>
    ['orgEmployeeJoinApply', 'myCustomerNumTip', 'myServiceProviderNumTip'].map((name) =>
      useAppData().getOrgBusinessCountNum(orgCode, name),
    )
  $messageCount.initBizMenuTips()
  expect([counts('A'), counts('B')]).toEqual([
    [1, 2, 0],
    [0, 0, 3],
  ])
  answer({ 'mgr/org/org-employee/getJionOrgApplyCnt': 9 })
  await $messageCount.queryOrgStructureTips('A')
  answer({ 'mgr/org/org-employee/getJionOrgApplyCnt': refused })
  await expect($messageCount.queryOrgStructureTips('A')).rejects.toThrow()
  // The notices are older than that number.
  $messageCount.initBizMenuTips()
  expect(counts('A')).toEqual([9, 2, 0])
  expect(sent[0]).toBe('mgr/org/org-employee/getJionOrgApplyCnt A {}')
})
