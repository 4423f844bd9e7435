import type { ContactsGroup, GroupType } from '@contract/contacts'
import { collection } from '../../database'
import { newNo } from '../../random'
import { refuse } from '../../refuse'
import { requiredText } from '../../texts'
import type { Identity } from '../identity/identity'
import { leaveGroup, services, type Service } from './customer'
import { friends } from './friend'

interface Group extends ContactsGroup {
  groupType: GroupType
  /** The code of the identity, or of the organisation, whose group it is. */
  owner: string
}

const groups = collection<Group>('contactsGroup', 'contactsGroupId')

export const groupsOf = (owner: string, groupType: GroupType): ContactsGroup[] =>
  groups
    .filter({ owner, groupType })
    .map(({ contactsGroupId, groupName }) => ({ contactsGroupId, groupName }))

const checkedName = (groupName: string) => requiredText(groupName, '组名', 20)

export function addGroup(owner: string, groupType: GroupType, groupName: string): ContactsGroup {
  const group = { contactsGroupId: newNo(), groupName: checkedName(groupName) }
  groups.add({ ...group, groupType, owner })
  return group
}

/** A group of one of these owners; refuses any other. */
export function findGroup(owners: string[], contactsGroupId: string) {
  const group = groups.get(contactsGroupId)
  if (!group || !owners.includes(group.owner)) throw refuse('分组不存在')
  return group
}

export const renameGroup = ({ contactsGroupId }: ContactsGroup, groupName: string) =>
  groups.change(contactsGroupId, { groupName: checkedName(groupName) })

/** Whoever is in it has no group then. */
export function removeGroup({ contactsGroupId, owner }: Readonly<Group>) {
  groups.remove(contactsGroupId)
  for (const { friendsId } of friends.filter({ myIdentyCode: owner, contactsGroupId }))
    friends.change(friendsId, { contactsGroupId: '' })
  leaveGroup(owner, contactsGroupId)
}

/** Puts a relation into a group of a book, or into none. */
export const regroup = (service: Readonly<Service>, owner: string, groupId: string | null) =>
  services.change(service.serviceId, {
    groups: { ...service.groups, [owner]: groupId ? findGroup([owner], groupId).contactsGroupId : '' },
  })

/** The group to put somebody in, checked to be the owner's own; empty for none. */
export const chosenGroup = ({ identyCode }: Identity, groupId: string | null) =>
  groupId ? findGroup([identyCode], groupId).contactsGroupId : ''
