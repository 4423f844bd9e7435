import type { IdentityType } from './account'
import type { Flag, Nothing } from './calls'
import type { BizRelation } from './im'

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

/** Someone whom an identity of the person knows, found by name. */
export interface FoundPerson {
  myIdentyType: IdentityType
  myIdentyCode: string
  myImUserId: string
  targetIdentyType: IdentityType
  targetIdentyCode: string
  targetImUserId: string
  targetName: string
  /** The private name that the identity gave them. */
  targetNoteName: string
  targetLogo: string
  /** Empty for a person. */
  targetOrgName: string
  bizRelation: BizRelation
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

/**
 * What is grouped: 1 a person's friends, 3 an employee's friends, 4 an organisation's customers, 5 its service
 * providers, 6 an employee's own customers, 7 an employee's own service providers.
 */
export type GroupType = 1 | 3 | 4 | 5 | 6 | 7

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

/** Whom an organisation serves. */
export interface OrgCustomer {
  orgCustomerId: string
  /** 1 a person, 2 an organisation. */
  customerType: 1 | 2
  customerCode: string
  customerName: string
  customerLogo: string
  /** What the organisation calls the customer. */
  customerNoteName: string
  /** The private name that the viewing employee gave a person. */
  noteName: string
  /** The trade of an organisation. */
  professionName: string
  /** Empty for customers without a group. */
  contactsGroupId: string
  /** 1 while nobody looks after the customer: who did is suspended, or has left. */
  unassigned: Flag
}

/** An organisation that serves somebody. */
export interface OrgService {
  orgServiceId: string
  orgCode: string
  orgName: string
  orgLogo: string
  professionName: string
  /** The region as one text, and the address within it. */
  mergerName: string
  orgAddress: string
  quickOpen: Flag
  /** Its employee who looks after the customer. */
  customerManagerCode: string
  employeeImUserId: string
  /** Empty for providers without a group. */
  contactsGroupId: string
}

/** A category of an identity's favourite service providers, or a search saved below one. */
export interface OrgServiceUseSort {
  orgServiceUseSortId: string
  sortName: string
  /** 1 a category, 2 a search. */
  nlevel: 1 | 2
  children: OrgServiceUseSort[]
  /** Of a search: 1 when it stands on top. */
  toTop: Flag
  /** The conditions of a search, each empty for none; markets are separated by commas. */
  professionId: string
  areaId: string
  marketIds: string
}

/** Someone of the phone's address book who has an account. */
export interface MobileContact {
  name: string
  phone: string
  userLogo: string
  userCode: string
  /** Set when the person is a friend already. */
  friendsId?: string
  /** Set when the person is a customer of the organisation already, or invited to be one. */
  orgCustomerId?: string
  orgCustomerApplyId?: string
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

/** Someone else's profile. What only persons or only employees have is missing for the others. */
export interface UserInfo {
  imUserId: string
  /** 1 male, 2 female. */
  sex: number
  /** The region as one text. */
  mergerName: string

  userAccountNo?: string
  /** The public account number. */
  userName?: string
  nickName?: string
  userLogo?: string
  userSign?: string
  /** 1 when real-name authentication has passed. */
  realAuth?: number

  orgEmployeeNo?: string
  orgCode?: string
  orgName?: string
  orgDesc?: string
  professionName?: string
  employeeName?: string
  employeeLogo?: string
  outsideState?: Flag
  outsideEmployeeName?: string
  outsideJobName?: string
}

/** What another identity is to one's own, and what a person may do with it. */
export interface ContactRelation extends BizRelation {
  self: boolean
  isSelf: boolean
  /** Empty unless they are friends. */
  friendsId: string
  /** A friend already; a service provider already. */
  isAdd: boolean
  isCustomer: boolean
  showChat: boolean
  showAddFriends: boolean
  showAddServiceProvider: boolean
  showAddCustomer: boolean
  showCustomerManage: boolean
  showServiceManage: boolean
  /** The pages to manage the relation, empty where there is none. */
  customerManageUrl: string
  serviceManageUrl: string
}

/** The account that a number belongs to. */
export interface FoundAccount {
  userAccountNo: string
  nickName: string
  userLogo: string
  userSign: string
}

/** Someone of the phone's address book. */
export interface PhoneBookEntry {
  name: string
  numbers: string[]
}

interface Target {
  targetIdentyType: IdentityType
  targetIdentyCode: string
}
interface Relation extends Target {
  myIdentyType: IdentityType
}
interface Whose {
  identyType: IdentityType
}
interface Who {
  userIdentyType: IdentityType
  userIdentyCode: string
}

/** The acting identity is the one that the header names; `identyType` and `myIdentyType` say the same again. */
export interface ContactsCalls {
  'friends/getAllIdentyContacts': { ask: Nothing; data: IdentityContacts[] }
  'friends/queryPersonalContacts': { ask: Nothing; data: IdentityContacts }
  'friends/queryEmpContacts': { ask: Nothing; data: IdentityContacts }
  'friends/searchPerson': { ask: { keyword: string }; data: FoundPerson[] }
  'friends/updateNoteName': { ask: { friendsId: string; noteName: string }; data: null }
  'friends/moveToGroup': { ask: { friendsId: string; groupId: string | null }; data: null }
  'friends/delFriends': { ask: { friendsId: string }; data: null }

  'friends-apply/queryReceiveApply': { ask: Whose; data: FriendsApply[] }
  'friends-apply/querySendApply': { ask: Whose; data: FriendsApply[] }
  'friends-apply/setApplyRead': { ask: Whose; data: null }
  'friends-apply/getFriendsApply': {
    ask: { applyId: string }
    data: { applyInfo: FriendsApply; userInfo: UserInfo }
  }
  'friends-apply/agreeApply': {
    ask: { applyId: string; noteName: string; groupId: string | null }
    data: null
  }
  'friends-apply/delApply': { ask: { applyId: string }; data: null }
  /** By public account number or phone number; null when nobody has it. */
  'friends-apply/searchNewFriends': { ask: { keywords: string }; data: FoundAccount | null }
  /** `mobileContacts` is a list of `PhoneBookEntry` as JSON, encoded as an address is. */
  'friends-apply/listMobileContacts': {
    ask: { mobileContacts: string }
    data: LetterGroup<MobileContact>[]
  }
  /** What else the other side may be asked to become. */
  'friends-apply/getOtherApplyShow': {
    ask: Relation
    data: { showAddService: boolean; showAddCustomer: boolean }
  }
  'friends-apply/addFriendsApply': {
    ask: Relation & {
      myOrgCode?: string
      applySource: number
      note: string
      noteName: string
      addService?: Flag
      addCustomer?: Flag
    }
    data: null
  }

  'contacts-group/listGroup': { ask: { groupType: GroupType }; data: ContactsGroup[] }
  'contacts-group/addGroup': { ask: { groupName: string; groupType: GroupType }; data: ContactsGroup }
  'contacts-group/editGroupName': { ask: { groupId: string; groupName: string }; data: null }
  'contacts-group/delGroup': { ask: { groupId: string }; data: null }

  'user-info/getUserInfo': { ask: Who; data: UserInfo }
  'user-info/getIdentyContacts': { ask: Relation; data: ContactRelation }
  /** The same for each of the person's identities. */
  'user-info/getAllContacts': { ask: Who; data: ContactRelation[] }
  /** Those of the person's identities that may still become friends with someone. */
  'user-info/getAddIdenty': {
    ask: Who
    data: Pick<IdentityContacts, 'identyType' | 'identyCode' | 'orgCode'>[]
  }

  /** The private name that one identity gives another; empty for none. */
  'chat/chat-config/updateNoteName': {
    ask: Relation & { noteName: string }
    data: { myImUserId: string; targetImUserId: string }
  }
  'chat/chat-config/getChatName': { ask: Relation; data: string }

  'complaint/getComplaintReason': { ask: Nothing; data: { index: number; value: string }[] }
  /** Type 2 a complaint about someone, with pictures as proof; 1 an opinion. */
  'complaint/saveComplaint': {
    ask: Partial<Target> & {
      myIdentyType: IdentityType
      complaintType: 1 | 2
      complaintReason?: number
      notes: string
    }
    data: null
  }
}
