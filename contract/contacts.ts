import type { IdentityType } from './account'

export interface ContactFriend {
  friendsId: string
  /** Empty for friends without a group. */
  contactsGroupId?: string
}

/** Entries below an index letter; "Z1" is shown as "#". */
export interface LetterGroup<Entry> {
  letter: string
  list: Entry[]
}

export interface ContactsGroup {
  contactsGroupId: string
  groupName: string
}

/** An application to become friends. `readState` is 0 until the receiver has seen it. */
export interface FriendsApply {
  friendsApplyId: string
  readState: 0 | 1
}

export interface OrgCustomer {
  orgCustomerId: string
  contactsGroupId?: string
}

export interface OrgService {
  orgServiceId: string
  contactsGroupId?: string
}

/** A category of an identity's favourite service providers, with the searches saved below it. */
export interface OrgServiceUseSort {
  orgServiceUseSortId: string
  sortName: string
  children?: OrgServiceUseSort[]
}

/** Someone of the phone's address book who has an account. */
export interface MobileContact {
  name: string
  phone: string
  userLogo: string
  userCode: string
  /** Set when the person is a friend already. */
  friendsId?: string
}

/** Everyone whom one identity knows. */
export interface IdentityContacts {
  identyType: IdentityType
  identyCode: string
  /** Empty for the personal identity. */
  orgCode: string
  letterGroupFriendsList: LetterGroup<ContactFriend>[]
  groupList: ContactsGroup[]
  applyList: FriendsApply[]
  applyUnreadNum: number
  serviceProviderList: OrgService[]
  serviceProviderTips: number
  /** Employees only, as is the next one. */
  orgCustomerList?: OrgCustomer[]
  orgCustomerGroupList?: ContactsGroup[]
  orgServiceUseSortList: OrgServiceUseSort[]
}
