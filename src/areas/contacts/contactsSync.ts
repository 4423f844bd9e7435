import type { IdentityType } from '@contract/account'
import type { Commands, ContactsRefresh } from '@contract/commands'
import type { ContactsGroup, IdentityContacts } from '@contract/contacts'
import { same } from '@rules/addresses'
import { $bizInfo } from '@/areas/im/bizInfo'
import { $timConversation } from '@/areas/im/timConversation'
import { $timUtil } from '@/areas/im/timUtil'
import { read } from '@/shell/http'
import { loader } from '@/shell/loader'
import { $localCache } from '@/shell/localCache'
import { messageSync } from '@/shell/notices'
import { questions } from '@/shell/session'
import { useAppData } from '@/store/appData'
import { useChatData } from '@/store/chatData'
import { useContactsData } from '@/store/contactsData'

const asked = questions()

function save() {
  asked.changed()
  $localCache.saveContactsList(useContactsData().contactsList)
}

/** Reads contacts; only the newest reading of the same ones counts. */
async function load<Answer>(about: string, ask: () => Promise<Answer>, take: (answer: Answer) => void) {
  const isNewest = asked.begin(about)
  const answer = await asked.upToDate(ask, isNewest)
  if (!isNewest()) return
  take(answer)
  save()
}

/** Reads some of them. Where that fails all are read, for that is tried until they come. */
const loadSome: typeof load = (about, ask, take) =>
  load(about, ask, take).catch(contactsSync.initAllIdentyContacts)

const friendsOf = (identyType: IdentityType, orgCode: string) =>
  useContactsData()
    .getFriendsList(identyType, orgCode)
    .flatMap(({ list }) => list)

interface Grouped {
  contactsGroupId?: string
}

function addTo(groups: ContactsGroup[], group: ContactsGroup) {
  if (!groups.some(({ contactsGroupId }) => same(contactsGroupId, group.contactsGroupId))) groups.push(group)
  save()
}

function rename(groups: ContactsGroup[], groupId: string, groupName: string) {
  const group = groups.find(({ contactsGroupId }) => same(contactsGroupId, groupId))
  if (group) group.groupName = groupName.trim()
  save()
}

function removeFrom(groups: ContactsGroup[], members: Grouped[], groupId: string) {
  const index = groups.findIndex(({ contactsGroupId }) => same(contactsGroupId, groupId))
  if (index >= 0) groups.splice(index, 1)
  for (const member of members) if (same(member.contactsGroupId, groupId)) member.contactsGroupId = ''
  save()
}

function move(member: Grouped | undefined, groupId: string | null) {
  if (member) member.contactsGroupId = groupId ?? ''
  save()
}

/** Keeps the contacts of every identity, in the store and on the phone, as the server has them. */
export const contactsSync = {
  /** What the server says has changed. */
  refreshContacts(param: Partial<Commands['refreshContacts']>) {
    const { types, identyType = 1, orgCode = '', serviceProviderTips = 0 } = param
    const { myImUserId = '', targetImUserId = '' } = param
    const does: Record<ContactsRefresh, () => unknown> = {
      REFRESH_BIZ_RELATION: () => $bizInfo.syncBizRelation(myImUserId, [targetImUserId], true),
      REFRESH_IDENTY_CONTACTS: () => contactsSync.refreshIdentyContacts(identyType, orgCode),
      REFRESH_IDENTY_CONTACTS_APPLY: () => contactsSync.refreshIdentyFriendsApply(identyType, orgCode),
      REFRESH_IDENTY_SYSTEM_MESSAGE: () => messageSync.refreshMessageSync(identyType, orgCode),
      REFRESH_IDENTY_SERVICE_PROVIDER_MESSAGE() {
        useContactsData().updateMyServiceProviderTips({ identyType, orgCode, serviceProviderTips })
        save()
      },
      REFRESH_IDENTY_SERVICE_SORTS: () => contactsSync.orgServiceUseSortSync(orgCode),
    }
    for (const [type, refresh] of Object.entries(does))
      if (types?.includes(type as ContactsRefresh)) refresh()
  },

  /** Reads the contacts of all identities. */
  initAllIdentyContacts: loader(
    () => load('all', () => read('friends/getAllIdentyContacts', {}), useContactsData().updateContactsList),
    () => {},
  ),

  refreshIdentyContacts: (identyType: IdentityType, orgCode: string) =>
    loadSome<IdentityContacts>(
      `${identyType} ${orgCode}`,
      () =>
        identyType === 1
          ? read('friends/queryPersonalContacts', {})
          : read('friends/queryEmpContacts', {}, { orgCode }),
      (identyContacts) => useContactsData().refreshContacts({ identyType, orgCode, identyContacts }),
    ),

  refreshIdentyFriendsApply: (identyType: IdentityType, orgCode: string) =>
    loadSome(
      `apply ${identyType} ${orgCode}`,
      () => read('friends-apply/queryReceiveApply', { identyType }, { orgCode }),
      (applyList) => useContactsData().refreshContactsApply({ identyType, orgCode, applyList }),
    ),

  addContactsGroupSync: (identyType: IdentityType, orgCode: string, group: ContactsGroup) =>
    addTo(useContactsData().getGroupList(identyType, orgCode), group),
  addEmpCustomerGroupSync: (orgCode: string, group: ContactsGroup) =>
    addTo(useContactsData().getOrgCustomerGroupList(orgCode), group),

  updateGroupNameSync: (identyType: IdentityType, orgCode: string, groupId: string, groupName: string) =>
    rename(useContactsData().getGroupList(identyType, orgCode), groupId, groupName),
  updateEmpCustomerGroupNameSync: (orgCode: string, groupId: string, groupName: string) =>
    rename(useContactsData().getOrgCustomerGroupList(orgCode), groupId, groupName),

  /** Who was in the group has none then. */
  deleteGroupSync: (identyType: IdentityType, orgCode: string, groupId: string) =>
    removeFrom(useContactsData().getGroupList(identyType, orgCode), friendsOf(identyType, orgCode), groupId),
  deleteEmpCustomerGroupSync(orgCode: string, groupId: string) {
    const { getOrgCustomerGroupList, getOrgCustomerList } = useContactsData()
    removeFrom(getOrgCustomerGroupList(orgCode), getOrgCustomerList(orgCode), groupId)
  },

  moveFriendsGroupSync: (
    identyType: IdentityType,
    orgCode: string,
    friendsId: string,
    groupId: string | null,
  ) =>
    move(
      friendsOf(identyType, orgCode).find((friend) => same(friend.friendsId, friendsId)),
      groupId,
    ),
  moveEmpCustomerGroupSync: (orgCode: string, orgCustomerId: string, groupId: string | null) =>
    move(
      useContactsData()
        .getOrgCustomerList(orgCode)
        .find((customer) => same(customer.orgCustomerId, orgCustomerId)),
      groupId,
    ),

  /** The person has another service provider. */
  refreshServiceProvider: () =>
    loadSome(
      'providers',
      () => read('serviceProvider/personalServiceProvider/queryOrgServiceOfAccount', {}),
      (serviceProviderList) =>
        useContactsData().refreshServiceProvider({ identyType: 1, serviceProviderList }),
    ),
  delServiceProviderSync(orgServiceId: string) {
    const list = useContactsData().getPersonalServiceProviderList
    const serviceProviderList = list.filter((provider) => !same(provider.orgServiceId, orgServiceId))
    useContactsData().refreshServiceProvider({ identyType: 1, serviceProviderList })
    save()
  },

  /** The favourite providers of the person, or of an employee, have changed. */
  orgServiceUseSortSync: (orgCode: string) =>
    loadSome(
      `sorts ${orgCode}`,
      () =>
        orgCode
          ? read('emp/empServiceSort/listOrgServiceUseSort', {}, { orgCode })
          : read('serviceProvider/personalServiceProviderSort/listOrgServiceUseSort', {}),
      (orgServiceUseSortList) =>
        useContactsData().refreshServiceUseSortList({
          identyType: orgCode ? 2 : 1,
          orgCode,
          orgServiceUseSortList,
        }),
    ),

  /** Somebody has another private name. */
  updateNoteNameSync(changed: {
    myIdentyType: IdentityType
    orgCode: string
    myImUserId: string
    targetImUserId: string
  }) {
    contactsSync.refreshIdentyContacts(changed.myIdentyType, changed.orgCode)
    $bizInfo.syncBizRelation(changed.myImUserId, [changed.targetImUserId], true)
  },

  /** A friend is gone, and the chat with them goes, too. */
  async delFriendsSync(identyType: IdentityType, orgCode: string, targetImUserId: string) {
    contactsSync.refreshIdentyContacts(identyType, orgCode)
    const own = useChatData().getImUserId(identyType, useAppData().getOrgInfo(orgCode).orgEmployeeNo)
    await $bizInfo.syncBizRelation(own, [targetImUserId], true)
    await $timConversation.deleteConversation(own, $timUtil.conversationOf(targetImUserId))
  },

  setApplyReadSync(identyType: IdentityType, orgCode: string) {
    useContactsData().updateApplyUnreadNum({ identyType, orgCode, applyUnreadNum: 0 })
    save()
  },
}
