import type { IdentityType } from './account'
import type { Flag, Nothing } from './calls'

/** A friend as one identity sees them. */
export interface ContactFriend {
  friendsId: string
  myIdentyType: IdentityType
  targetIdentyType: IdentityType
  targetIdentyCode: string
  targetImUserId: string
  showName: string
  /** The private name that the identity gave the friend. */
  noteName: string
  targetLogo: string
  /** Empty for a person. */
  targetOrgName: string
  /** 1 when the friend is also a service provider, or a customer. */
  orgServiceState?: Flag
  orgCustomerState?: Flag
  /** 1 for a colleague. */
  teamState: Flag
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
  applyIdentyType: IdentityType
  applyIdentyCode: string
  applyName: string
  applyLogo: string
  applyOrgName: string
  /** 1 when the applicant is shown under the outside name. */
  outsideState: Flag
  outsideEmployeeName: string
  targetIdentyType: IdentityType
  targetIdentyCode: string
  targetName: string
  targetLogo: string
  targetOrgName: string
  note: string
  /** 0 pending, 1 accepted. */
  state: Flag
  isExpiry: Flag
  readState: Flag
  /** 1 when the applicant also adds the receiver as customer, or as service provider. */
  addCustomer: Flag
  addServiceProvider: Flag
  /** When it was made, as text for the receiver and for the applicant. */
  createTime: string
  applyDate: string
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

export interface ContactsCalls {
  'friends/getAllIdentyContacts': { ask: Nothing; data: IdentityContacts[] }
  'friends/queryPersonalContacts': { ask: Nothing; data: IdentityContacts }
  'friends/queryEmpContacts': { ask: Nothing; data: IdentityContacts }
  'friends-apply/queryReceiveApply': { ask: { identyType: IdentityType }; data: FriendsApply[] }
}
