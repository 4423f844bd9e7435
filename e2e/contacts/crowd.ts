import type { ContactFriend, IdentityContacts } from '@contract/contacts'

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ', 'Z1']

/** The contacts of somebody with so many friends below each letter. */
export const crowd = (below: number): IdentityContacts => ({
  identyType: 1,
  identyCode: '1',
  orgCode: '',
  groupList: [],
  applyList: [],
  applyUnreadNum: 0,
  serviceProviderList: [],
  serviceProviderTips: 0,
  orgServiceUseSortList: [],
  letterGroupFriendsList: letters.map((letter) => ({
    letter,
    list: Array.from({ length: below }, (_, index): ContactFriend => ({
      friendsId: `${letter}${index}`,
      myIdentyType: 1,
      targetIdentyType: 1,
      targetIdentyCode: '2',
      targetImUserId: 'im2',
      showName: `${letter}-${index}`,
      noteName: '',
      targetLogo: '',
      targetOrgName: '',
      teamState: 0,
    })),
  })),
})
