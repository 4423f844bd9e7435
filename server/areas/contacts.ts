import type { ContactsCalls, GroupType, IdentityContacts } from '@contract/contacts'
import { pick } from '@rules/pick'
import type { Call, Handlers } from '../call'
import { byLetter } from '../letters'
import { noteReader } from '../readers'
import { findAccount, type Account } from '../records/account/account'
import { findInPhoneBook } from '../records/account/phone-book'
import { addComplaint, complaintReasons } from '../records/contacts/complaint'
import { customersOf, providersOf } from '../records/contacts/customer'
import { contactsOf, friends, friendshipOf, part } from '../records/contacts/friend'
import {
  agreeToApply,
  applyAsFriend,
  friendsApplies,
  readApplies,
  receivedApplies,
  removeApply,
  sentApplies,
  shown,
} from '../records/contacts/friends-apply'
import {
  addGroup,
  chosenGroup,
  findGroup,
  groupsOf,
  regroupFriend,
  removeGroup,
  renameGroup,
} from '../records/contacts/group'
import { countNewProviders } from '../records/contacts/service-wish'
import {
  activeIdentity,
  asEmployee,
  identitiesOf,
  identityOf,
  personal,
  type Identity,
} from '../records/identity/identity'
import { setNoteName } from '../records/identity/note-name'
import { profileOf } from '../records/identity/profile'
import { contactsChanged, relationChangedFor } from '../records/identity/relation-change'
import { userInfoOf } from '../records/identity/user-info'
import { isManager } from '../records/organisation/employee'
import { findPeople } from '../records/relation/acquaintance'
import { contactRelation, isOne, mayAdd, relationOf } from '../records/relation/relation'
import { customerRow, providerRow } from '../records/relation/relation-books'
import { useSortsOf } from '../records/relation/use-sort'
import { noRight, refuse } from '../refuse'
import { checkedText } from '../texts'

function bookOf(identity: Identity): IdentityContacts {
  const applyList = receivedApplies(identity)
  const { identyType, identyCode } = identity
  return {
    ...identity,
    letterGroupFriendsList: byLetter(contactsOf(identity), (friend) => friend.showName),
    groupList: groupsOf(identyCode, identyType === 1 ? 1 : 3),
    applyList,
    applyUnreadNum: applyList.filter((apply) => apply.readState === 0).length,
    serviceProviderList: providersOf(identity).map((service) => providerRow(service, identyCode)),
    serviceProviderTips: countNewProviders(identyCode),
    orgServiceUseSortList: useSortsOf(identity),
    ...(identyType === 2 && {
      orgCustomerList: customersOf(identity).map((service) => customerRow(service, identity)),
      orgCustomerGroupList: groupsOf(identyCode, 6),
    }),
  }
}

const owns = (caller: Readonly<Account>, identyCode: string) =>
  identitiesOf(caller).some((own) => own.identyCode === identyCode)

/** A friendship of the caller, in whichever identity, with both sides of it. */
function ownFriendship(caller: Readonly<Account>, friendsId: string) {
  const friendship = friends.get(friendsId)
  if (!friendship || !owns(caller, friendship.myIdentyCode)) throw refuse('该好友不存在')
  const { myIdentyType, myIdentyCode, targetIdentyType, targetIdentyCode } = friendship
  return {
    mine: identityOf(myIdentyType, myIdentyCode),
    target: identityOf(targetIdentyType, targetIdentyCode),
  }
}

/** An application that one of the caller's identities has received. */
function receivedApply(caller: Readonly<Account>, applyId: string) {
  const apply = friendsApplies.get(applyId)
  if (!apply || !owns(caller, apply.targetIdentyCode)) throw refuse('该申请不存在')
  return apply
}

/** Groups belong to the identity, or to the organisation that the caller manages. */
function groupOwner(call: Call<unknown>, groupType: GroupType) {
  if (groupType === 1) return call.caller.userAccountNo
  const { orgEmployeeNo, orgCode } = call.employee
  if (groupType !== 4 && groupType !== 5) return orgEmployeeNo
  if (!isManager(call.employee)) throw noRight()
  return orgCode
}

function ownGroup(call: Call<unknown>, groupId: string) {
  const { identyCode, orgCode } = call.identity
  return findGroup(orgCode && isManager(call.employee) ? [identyCode, orgCode] : [identyCode], groupId)
}

const targetOf = (ask: { targetIdentyType: 1 | 2; targetIdentyCode: string }) =>
  identityOf(ask.targetIdentyType, ask.targetIdentyCode)

function nameTarget(mine: Identity, target: Identity, noteName: string) {
  setNoteName(mine, target, checkedText(noteName, '备注名', 20))
  relationChangedFor(mine, target)
  contactsChanged(mine)
}

export const contacts: Handlers<ContactsCalls> = {
  'friends/getAllIdentyContacts': ({ caller }) => identitiesOf(caller).map(bookOf),
  'friends/queryPersonalContacts': ({ caller }) => bookOf(personal(caller)),
  'friends/queryEmpContacts': ({ employee }) => bookOf(asEmployee(employee)),
  'friends/searchPerson': ({ ask, caller }) =>
    identitiesOf(caller).flatMap((identity) => findPeople(identity, ask.keyword)),

  'friends/updateNoteName'({ ask, caller }) {
    const { mine, target } = ownFriendship(caller, ask.friendsId)
    nameTarget(mine, target, ask.noteName)
  },
  'friends/moveToGroup'({ ask, caller }) {
    const { mine } = ownFriendship(caller, ask.friendsId)
    regroupFriend(ask.friendsId, mine, ask.groupId)
  },
  'friends/delFriends'({ ask, caller }) {
    const { mine, target } = ownFriendship(caller, ask.friendsId)
    part(mine, target)
  },

  'friends-apply/queryReceiveApply': ({ identity }) => receivedApplies(identity),
  'friends-apply/querySendApply': ({ identity }) => sentApplies(identity),
  'friends-apply/setApplyRead'({ identity }) {
    readApplies(identity)
  },
  'friends-apply/getFriendsApply'({ ask, caller }) {
    const apply = receivedApply(caller, ask.applyId)
    return {
      applyInfo: shown(apply),
      userInfo: userInfoOf(identityOf(apply.applyIdentyType, apply.applyIdentyCode)),
    }
  },
  'friends-apply/agreeApply'({ ask, caller }) {
    const apply = receivedApply(caller, ask.applyId)
    const mine = identityOf(apply.targetIdentyType, apply.targetIdentyCode)
    agreeToApply(apply, chosenGroup(mine, ask.groupId))
    if (ask.noteName.trim())
      nameTarget(mine, identityOf(apply.applyIdentyType, apply.applyIdentyCode), ask.noteName)
  },
  'friends-apply/delApply'({ ask, caller }) {
    removeApply(receivedApply(caller, ask.applyId))
  },

  'friends-apply/searchNewFriends'({ ask }) {
    const account = findAccount(ask.keywords)
    return account ? pick(account, 'userAccountNo', 'nickName', 'userLogo', 'userSign') : null
  },
  'friends-apply/listMobileContacts': ({ ask, caller }) =>
    findInPhoneBook(ask.mobileContacts, caller, (account) => {
      const friendsId = friendshipOf(personal(caller), personal(account))?.friendsId
      return friendsId ? { friendsId } : {}
    }),

  'friends-apply/getOtherApplyShow'({ ask, identity }) {
    const may = mayAdd(identity, targetOf(ask))
    return { showAddService: may.serviceProvider, showAddCustomer: may.customer }
  },
  'friends-apply/addFriendsApply'({ ask, identity }) {
    const target = activeIdentity(ask.targetIdentyType, ask.targetIdentyCode)
    if (isOne(identity, target)) throw refuse('不能添加自己')
    if (friendshipOf(identity, target)) throw refuse('对方已是您的联系人')
    const may = mayAdd(identity, target)
    if (ask.noteName.trim()) nameTarget(identity, target, ask.noteName)
    applyAsFriend(identity, target, checkedText(ask.note, '申请备注', 50), {
      addServiceProvider: ask.addService && may.serviceProvider ? 1 : 0,
      addCustomer: ask.addCustomer && may.customer ? 1 : 0,
    })
  },

  'contacts-group/listGroup': (call) => {
    const { groupType } = call.ask
    return groupsOf(groupOwner(call, groupType), groupType)
  },
  'contacts-group/addGroup': (call) => {
    const { groupType, groupName } = call.ask
    return addGroup(groupOwner(call, groupType), groupType, groupName)
  },
  'contacts-group/editGroupName': (call) => {
    renameGroup(ownGroup(call, call.ask.groupId), call.ask.groupName)
  },
  'contacts-group/delGroup': (call) => {
    removeGroup(ownGroup(call, call.ask.groupId))
  },

  'user-info/getUserInfo'({ ask, caller }) {
    const info = userInfoOf(identityOf(ask.userIdentyType, ask.userIdentyCode))
    noteReader(caller.userAccountNo, 'contact', ask.userIdentyCode)
    return info
  },
  'user-info/getIdentyContacts': ({ ask, identity }) => contactRelation(identity, targetOf(ask)),
  'user-info/getAllContacts'({ ask, caller }) {
    const target = identityOf(ask.userIdentyType, ask.userIdentyCode)
    return identitiesOf(caller).map((mine) => contactRelation(mine, target))
  },
  'user-info/getAddIdenty'({ ask, caller }) {
    const target = identityOf(ask.userIdentyType, ask.userIdentyCode)
    return identitiesOf(caller).filter((mine) => contactRelation(mine, target).showAddFriends)
  },

  'chat/chat-config/updateNoteName'({ ask, identity }) {
    const target = targetOf(ask)
    nameTarget(identity, target, ask.noteName)
    const [mine, other] = [identity, target].map((side) => profileOf(side.identyType, side.identyCode))
    return { myImUserId: mine!.imUserId, targetImUserId: other!.imUserId }
  },
  'chat/chat-config/getChatName': ({ ask, identity }) =>
    relationOf(identity, targetOf(ask)).targetIdentityInfo.showName,

  'complaint/getComplaintReason': () => complaintReasons,
  'complaint/saveComplaint'({ ask, identity, files }) {
    addComplaint(identity, ask, files)
  },
}
