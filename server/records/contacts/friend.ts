import type { IdentityType } from '@contract/account'
import type { ContactFriend } from '@contract/contacts'
import { collection } from '../../database'
import { newNo } from '../../random'
import { tellChange } from '../../reach'
import { readersOf } from '../../readers'
import { checkActive, identityOf, type Identity } from '../identity/identity'
import { noteNameOf } from '../identity/note-name'
import { isColleague, nameFor, profileOf } from '../identity/profile'
import { colleaguesChanged, contactsChanged, relationChanged, tellPeers } from '../identity/relation-change'
import { employees } from '../organisation/employee'
import { staffShownAnew } from '../organisation/team'
import { customerChanged, serviceBetween, staffChanged } from './customer'
import { keepOut, letIn } from './removal'

/** A friend of one identity; two friends have such a record each. */
interface Friend {
  friendsId: string
  myIdentyType: IdentityType
  myIdentyCode: string
  targetIdentyType: IdentityType
  targetIdentyCode: string
  contactsGroupId: string
}

export const friends = collection<Friend>('friend', 'friendsId')

export const friendshipOf = (mine: Identity, target: Identity) =>
  friends.find({ myIdentyCode: mine.identyCode, targetIdentyCode: target.identyCode })

/** Makes friends of two identities; both see it at once. The first may put the other one into a group. */
export function befriend(one: Identity, other: Identity, contactsGroupId = '') {
  checkActive(one, other)
  if (friendshipOf(one, other)) return
  for (const [mine, target] of [
    [one, other],
    [other, one],
  ] as const) {
    letIn(mine.identyCode, target.identyCode)
    friends.add({
      friendsId: newNo(),
      myIdentyType: mine.identyType,
      myIdentyCode: mine.identyCode,
      targetIdentyType: target.identyType,
      targetIdentyCode: target.identyCode,
      contactsGroupId: mine === one ? contactsGroupId : '',
    })
  }
  tellBoth(one, other)
}

/** Takes somebody out of the contacts of an identity, and the identity out of theirs. */
export function part(one: Identity, other: Identity) {
  keepOut(one.identyCode, other.identyCode)
  for (const friendship of [friendshipOf(one, other), friendshipOf(other, one)])
    if (friendship) friends.remove(friendship.friendsId)
  tellBoth(one, other)
}

function tellBoth(one: Identity, other: Identity) {
  contactsChanged(one)
  contactsChanged(other)
  relationChanged(one, other)
}

/**
 * To be called when the name, the picture or the state of an identity has changed. Contacts, customers, colleagues and
 * everybody who chats with it or looks at its card see that at once.
 */
export function appearanceChanged(identity: Identity) {
  for (const { myIdentyType, myIdentyCode } of friends.filter({ targetIdentyCode: identity.identyCode }))
    contactsChanged(identityOf(myIdentyType, myIdentyCode))
  tellPeers(identity)
  tellChange('contact', undefined, readersOf('contact', identity.identyCode))
  colleaguesChanged(identity)
  if (!identity.orgCode) return customerChanged(identity.identyCode)
  staffChanged(identity)
  staffShownAnew(employees.get(identity.identyCode)!)
}

/** Who works with an employee, and is no friend yet: everybody may write to them at once. */
function colleaguesOf({ identyCode, orgCode }: Identity, known: readonly Friend[]): Friend[] {
  const codes = new Set([identyCode, ...known.map(({ targetIdentyCode }) => targetIdentyCode)])
  const colleagues = orgCode ? employees.filter({ orgCode, state: 1 }) : []
  return colleagues
    .filter(({ orgEmployeeNo }) => !codes.has(orgEmployeeNo))
    .map(({ orgEmployeeNo: targetIdentyCode }) => ({
      friendsId: '',
      myIdentyType: 2,
      myIdentyCode: identyCode,
      targetIdentyType: 2,
      targetIdentyCode,
      contactsGroupId: '',
    }))
}

/** Whom an identity has among its contacts: its friends, and an employee the colleagues. */
export function contactsOf(mine: Identity): ContactFriend[] {
  const own = friends.filter({ myIdentyCode: mine.identyCode })
  return [...own, ...colleaguesOf(mine, own)].map(({ myIdentyCode, ...friend }) => {
    const { targetIdentyType: identyType, targetIdentyCode: identyCode } = friend
    const profile = profileOf(identyType, identyCode)
    const target = { identyType, identyCode, orgCode: profile.orgCode }
    const noteName = noteNameOf(mine, target)
    return {
      ...friend,
      noteName,
      targetImUserId: profile.imUserId,
      showName: noteName || nameFor(mine, profile),
      targetLogo: profile.logo,
      targetOrgName: profile.orgName,
      orgServiceState: serviceBetween(target, mine) ? 1 : 0,
      orgCustomerState: serviceBetween(mine, target) ? 1 : 0,
      teamState: isColleague(mine, profile) ? 1 : 0,
    }
  })
}
