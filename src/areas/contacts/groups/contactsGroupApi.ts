import type { GroupType } from '@contract/contacts'
import { changed } from '@/shell/changes'
import { change, read } from '@/shell/http'
import { contactsSync } from '@/areas/contacts/contactsSync'

const addGroup = (groupName: string, groupType: GroupType, orgCode: string) =>
  change('contacts-group/addGroup', { groupName, groupType }, { orgCode })
const editGroupName = (groupId: string, groupName: string, orgCode: string) =>
  change('contacts-group/editGroupName', { groupId, groupName }, { orgCode })
const delGroup = (groupId: string, orgCode: string) =>
  change('contacts-group/delGroup', { groupId }, { orgCode })

/** Groups of every kind. Those below change the identity's contacts on the phone, too. */
export const contactsGroupApi = {
  initGroup: (groupType: GroupType, orgCode: string) =>
    read('contacts-group/listGroup', { groupType }, { orgCode }),
  addGroup,
  editGroupName,
  delGroup,

  async addAccountGroup(groupName: string) {
    contactsSync.addContactsGroupSync(1, '', await addGroup(groupName, 1, ''))
  },
  async addEmpGroup(groupName: string, orgCode: string) {
    contactsSync.addContactsGroupSync(2, orgCode, await addGroup(groupName, 3, orgCode))
  },
  async addEmpCustomerGroup(groupName: string, orgCode: string) {
    contactsSync.addEmpCustomerGroupSync(orgCode, await addGroup(groupName, 6, orgCode))
  },
  async editAccountGroupName(groupId: string, groupName: string) {
    await editGroupName(groupId, groupName, '')
    contactsSync.updateGroupNameSync(1, '', groupId, groupName)
  },
  async editEmpGroupName(groupId: string, groupName: string, orgCode: string) {
    await editGroupName(groupId, groupName, orgCode)
    contactsSync.updateGroupNameSync(2, orgCode, groupId, groupName)
  },
  async editEmpCustomerGroupName(groupId: string, groupName: string, orgCode: string) {
    await editGroupName(groupId, groupName, orgCode)
    contactsSync.updateEmpCustomerGroupNameSync(orgCode, groupId, groupName)
  },
  async delAccountGroup(groupId: string) {
    await delGroup(groupId, '')
    contactsSync.deleteGroupSync(1, '', groupId)
  },
  async delEmpGroup(groupId: string, orgCode: string) {
    await delGroup(groupId, orgCode)
    contactsSync.deleteGroupSync(2, orgCode, groupId)
  },
  async delEmpCustomerGroup(groupId: string, orgCode: string) {
    await delGroup(groupId, orgCode)
    contactsSync.deleteEmpCustomerGroupSync(orgCode, groupId)
  },
}

/** How the managers change the groups of an organisation's book: 4 of its customers, 5 of its service providers. */
export function bookGroups(groupType: 4 | 5, orgCode: string) {
  const then = async (done: Promise<unknown>) => {
    await done
    await changed(groupType === 4 ? 'customer' : 'provider')
  }
  return {
    add: (groupName: string) => then(addGroup(groupName, groupType, orgCode)),
    rename: (groupId: string, groupName: string) => then(editGroupName(groupId, groupName, orgCode)),
    remove: (groupId: string) => then(delGroup(groupId, orgCode)),
  }
}
