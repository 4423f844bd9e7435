import type { IdentityType } from '@contract/account'
import type { Ask } from '@contract/index'
import type { PhoneBookEntry } from '@contract/contacts'
import { change, read } from '@/shell/http'
import { contactsSync } from '@/areas/contacts/contactsSync'
import { matchPhoneBook } from './phoneBookMatches'
import { searchUserLinkers } from '@/areas/contacts/searchUserLinkers'
import type { Sides } from '@/areas/contacts/sides'

type Application = Omit<Ask<'friends-apply/addFriendsApply'>, keyof Sides>

/** The friends of each of the person's identities, and applications to become friends. */
export const friend = {
  searchUserLinkers,

  async setApplyRead(identyType: IdentityType, orgCode: string) {
    await change('friends-apply/setApplyRead', { identyType }, { orgCode })
    contactsSync.setApplyReadSync(identyType, orgCode)
  },
  queryReceiveApply: (identyType: IdentityType, orgCode: string) =>
    read('friends-apply/queryReceiveApply', { identyType }, { orgCode }),
  querySendApply: (identyType: IdentityType, orgCode: string) =>
    read('friends-apply/querySendApply', { identyType }, { orgCode }),
  initApplyDetail: (applyId: string) => read('friends-apply/getFriendsApply', { applyId }),
  /** Without a group the new friend is in the default one. */
  async agreeApply(
    identyType: IdentityType,
    orgCode: string,
    applyId: string,
    noteName: string,
    groupId: string | null,
  ) {
    await change('friends-apply/agreeApply', { applyId, noteName, groupId })
    contactsSync.refreshIdentyContacts(identyType, orgCode)
  },
  delApply: (applyId: string) => change('friends-apply/delApply', { applyId }),

  /** What else the other side can be asked to become. */
  getOtherApplyShow: ({ myOrgCode: orgCode, ...sides }: Sides) =>
    read('friends-apply/getOtherApplyShow', sides, { orgCode }),
  applyFriends: (sides: Sides, application: Application) =>
    change('friends-apply/addFriendsApply', { ...sides, ...application }, { orgCode: sides.myOrgCode }),
  searchNewFriends: (keywords: string) => read('friends-apply/searchNewFriends', { keywords }),
  initMobileContacts: (entries: PhoneBookEntry[]) =>
    matchPhoneBook('friends-apply/listMobileContacts', entries),

  setFriendsNoteName: (friendsId: string, noteName: string) =>
    change('friends/updateNoteName', { friendsId, noteName }),
  async moveToGroup(identyType: IdentityType, orgCode: string, friendsId: string, groupId: string | null) {
    await change('friends/moveToGroup', { friendsId, groupId })
    contactsSync.moveFriendsGroupSync(identyType, orgCode, friendsId, groupId)
  },
  /** Parts friends; the chat goes with them. */
  async delFriends(identyType: IdentityType, orgCode: string, friendsId: string, targetImUserId: string) {
    await change('friends/delFriends', { friendsId })
    contactsSync.delFriendsSync(identyType, orgCode, targetImUserId)
  },
}
