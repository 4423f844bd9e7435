import type { ContactsCalls, IdentityContacts } from '@contract/contacts'
import type { Handlers } from '../call'
import { byLetter } from '../letters'
import { friendsOf } from '../records/friend'
import { receivedApplies } from '../records/friends-apply'
import { asEmployee, identitiesOf, personal, type Identity } from '../records/identity'

function contactsOf(identity: Identity): IdentityContacts {
  const applyList = receivedApplies(identity)
  return {
    ...identity,
    letterGroupFriendsList: byLetter(friendsOf(identity), (friend) => friend.showName),
    groupList: [],
    applyList,
    applyUnreadNum: applyList.filter((apply) => apply.readState === 0).length,
    serviceProviderList: [],
    serviceProviderTips: 0,
    orgServiceUseSortList: [],
    ...(identity.identyType === 2 && { orgCustomerList: [], orgCustomerGroupList: [] }),
  }
}

export const contacts: Handlers<ContactsCalls> = {
  'friends/getAllIdentyContacts': ({ caller }) => identitiesOf(caller).map(contactsOf),
  'friends/queryPersonalContacts': ({ caller }) => contactsOf(personal(caller)),
  'friends/queryEmpContacts': ({ employee }) => contactsOf(asEmployee(employee)),
  'friends-apply/queryReceiveApply': ({ identity }) => receivedApplies(identity),
}
