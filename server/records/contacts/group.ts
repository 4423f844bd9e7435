import type { ContactsGroup, GroupType } from '@contract/contacts'
import { collection } from '../../database'
import { newNo } from '../../random'
import { refuse } from '../../refuse'
import { requiredText } from '../../texts'
import { accounts } from '../account/account'
import { asEmployee, personal, type Identity } from '../identity/identity'
import { contactsChanged } from '../identity/relation-change'
import { employees, managersOf } from '../organisation/employee'
import { leaveGroup, services, type Service } from './customer'
import { friends } from './friend'

interface Group extends ContactsGroup {
  groupType: GroupType
  /** The code of the identity, or of the organisation, whose group it is. */
  owner: string
}

const groups = collection<Group>('contactsGroup', 'contactsGroupId')

/** The phones of all who see the groups of an owner read them anew. */
function groupsChanged(owner: string) {
  const employee = employees.get(owner)
  const account = accounts.get(owner)
  if (account) contactsChanged(personal(account))
  else for (const one of employee ? [employee] : managersOf(owner)) contactsChanged(asEmployee(one))
}

export const groupsOf = (owner: string, groupType: GroupType): ContactsGroup[] =>
  groups
    .filter({ owner, groupType })
    .map(({ contactsGroupId, groupName }) => ({ contactsGroupId, groupName }))

const checkedName = (groupName: string) => requiredText(groupName, '组名', 20)

export function addGroup(owner: string, groupType: GroupType, groupName: string): ContactsGroup {
  const group = { contactsGroupId: newNo(), groupName: checkedName(groupName) }
  groups.add({ ...group, groupType, owner })
  groupsChanged(owner)
  return group
}

/** A group of one of these owners; refuses any other. */
export function findGroup(owners: string[], contactsGroupId: string) {
  const group = groups.get(contactsGroupId)
  if (!group || !owners.includes(group.owner)) throw refuse('分组不存在')
  return group
}

export function renameGroup({ contactsGroupId, owner }: Readonly<Group>, groupName: string) {
  groups.change(contactsGroupId, { groupName: checkedName(groupName) })
  groupsChanged(owner)
}

/** Whoever is in it has no group then. */
export function removeGroup({ contactsGroupId, owner }: Readonly<Group>) {
  groups.remove(contactsGroupId)
  for (const { friendsId } of friends.filter({ myIdentyCode: owner, contactsGroupId }))
    friends.change(friendsId, { contactsGroupId: '' })
  leaveGroup(owner, contactsGroupId)
  groupsChanged(owner)
}

/** Puts a relation into a group of a book, or into none. */
export function regroup(service: Readonly<Service>, owner: string, groupId: string | null) {
  services.change(service.serviceId, {
    groups: { ...service.groups, [owner]: groupId ? findGroup([owner], groupId).contactsGroupId : '' },
  })
  groupsChanged(owner)
}

/** The same with a contact. */
export function regroupFriend(friendsId: string, mine: Identity, groupId: string | null) {
  friends.change(friendsId, { contactsGroupId: chosenGroup(mine, groupId) })
  groupsChanged(mine.identyCode)
}

/** The group to put somebody in, checked to be the owner's own; empty for none. */
export const chosenGroup = ({ identyCode }: Identity, groupId: string | null) =>
  groupId ? findGroup([identyCode], groupId).contactsGroupId : ''
