import { answer, answerLater, refused, sent } from '@/test-phone'
import type { ContactFriend, IdentityContacts } from '@contract/contacts'
import { expect, test, vi } from 'vitest'
import { storage } from '@/platform/storage'
import { useContactsData } from '@/store/contactsData'
import { contactsGroupApi } from './groups/contactsGroupApi'
import { contactsSync } from './contactsSync'
import { friend } from './applying/friend'

const contacts = (orgCode: string, fields: Partial<IdentityContacts> = {}) =>
  ({
    identyType: orgCode ? 2 : 1,
    identyCode: `of ${orgCode}`,
    orgCode,
    applyUnreadNum: 2,
    groupList: [],
    letterGroupFriendsList: [],
    applyList: [],
    ...fields,
  }) as unknown as IdentityContacts
const teaFriends = { contactsGroupId: '7', groupName: '茶友' }
const calls = () => sent.map((call) => call.split(' ').slice(0, 2).join(' '))

test('a change made while contacts are read is not undone by the older answer', async () => {
  useContactsData().updateContactsList([contacts(''), contacts('tea')])
  const arrive = answerLater('friends/queryEmpContacts')
  const read = contactsSync.refreshIdentyContacts(2, 'tea')
  answer({ 'contacts-group/addGroup': teaFriends })
  await contactsGroupApi.addEmpGroup('茶友', 'tea')
  answer({ 'friends/queryEmpContacts': contacts('tea', { groupList: [teaFriends] }) })
  arrive(contacts('tea'))
  await read
  expect(useContactsData().getEmpGroupList('tea')).toEqual([teaFriends])
  expect(useContactsData().getPersonalGroupList).toEqual([])
  expect(storage.get('contactsListLocal')).toMatchObject([{}, { groupList: [teaFriends] }])
})

test('where some contacts cannot be read, all are', async () => {
  answer({ 'friends/getAllIdentyContacts': [contacts('', { groupList: [teaFriends] })] })
  await contactsSync.refreshIdentyContacts(1, '')
  expect(useContactsData().getPersonalGroupList).toEqual([teaFriends])
})

test('with a group its friends go into none; a refused change leaves all as it was', async () => {
  const friends = ['7', '8'].map((contactsGroupId) => ({ contactsGroupId }) as ContactFriend)
  const letterGroupFriendsList = [{ letter: 'A', list: friends }]
  useContactsData().updateContactsList([contacts('', { groupList: [teaFriends], letterGroupFriendsList })])
  const groupsOfFriends = () =>
    useContactsData().getPersonalFriends[0]!.list.map(({ contactsGroupId }) => contactsGroupId)

  answer({ 'contacts-group/delGroup': refused })
  await expect(contactsGroupApi.delAccountGroup('7')).rejects.toThrow('没有权限')
  expect(groupsOfFriends()).toEqual(['7', '8'])
  answer({ 'contacts-group/delGroup': null })
  await contactsGroupApi.delAccountGroup('7')
  expect(groupsOfFriends()).toEqual(['', '8'])
  expect(useContactsData().getPersonalGroupList).toEqual([])
})

test('only the identity whose applications were seen loses its badge', async () => {
  useContactsData().updateContactsList([contacts(''), contacts('tea')])
  answer({ 'friends-apply/setApplyRead': null })
  await friend.setApplyRead(2, 'tea')
  const { getPersonalApplyUnreadNum, getEmpApplyUnreadNum } = useContactsData()
  expect([getPersonalApplyUnreadNum, getEmpApplyUnreadNum('tea')]).toEqual([2, 0])
})

test('the server says what has changed', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  contactsSync.refreshContacts({})
  expect(calls()).toEqual([])
  contactsSync.refreshContacts({
    types: ['REFRESH_IDENTY_CONTACTS', 'REFRESH_IDENTY_CONTACTS_APPLY'],
    identyType: 2,
    orgCode: 'tea',
  })
  expect(calls()).toEqual(['friends/queryEmpContacts tea', 'friends-apply/queryReceiveApply tea'])
  sent.length = 0
  contactsSync.refreshContacts({ types: ['REFRESH_IDENTY_CONTACTS_APPLY'], identyType: 1, orgCode: '' })
  expect(calls()).toEqual(['friends-apply/queryReceiveApply '])
})
