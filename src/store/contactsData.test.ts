import '@/test-phone'
import type { FriendsApply, IdentityContacts } from '@contract/contacts'
import { beforeEach, expect, test } from 'vitest'
import { useContactsData } from './contactsData'

const entry = (identyType: 1 | 2, orgCode: string, more: Partial<IdentityContacts> = {}) =>
  ({ identyType, orgCode, identyCode: `no-${orgCode}`, ...more }) as IdentityContacts

let contacts: ReturnType<typeof useContactsData>
beforeEach(() => {
  contacts = useContactsData()
  contacts.updateContactsList([entry(1, ''), entry(2, 'A'), entry(2, 'B')])
})

test('applications are kept with the number of unread ones, for their identity only', () => {
  const applyList = [{ readState: 0 }, { readState: 1 }, { readState: 0 }] as FriendsApply[]
  contacts.refreshContactsApply({ identyType: 2, orgCode: 'A', applyList })
  expect(contacts.getEmpApplyUnreadNum('A')).toBe(2)
  expect(contacts.getEmpApplyUnreadNumByEmpCode('no-A')).toBe(2)
  expect(contacts.getEmpApplyUnreadNum('B') + contacts.getPersonalApplyUnreadNum).toBe(0)
  contacts.updateApplyUnreadNum({ identyType: 1, orgCode: 'A', applyUnreadNum: 3 })
  expect([contacts.getPersonalApplyUnreadNum, contacts.getEmpApplyUnreadNum('A')]).toEqual([3, 2])
})

test("an identity's record is replaced in its place, and none is added", () => {
  const group = { contactsGroupId: 'g1', groupName: '同学' }
  contacts.refreshContacts({
    identyType: 2,
    orgCode: 'A',
    identyContacts: entry(2, 'A', { groupList: [group] }),
  })
  contacts.refreshContacts({ identyType: 2, orgCode: 'C', identyContacts: entry(2, 'C') })
  expect(contacts.contactsList.map(({ orgCode }) => orgCode)).toEqual(['', 'A', 'B'])
  expect(contacts.getGroupList('2', 'A')).toEqual([group])
})
