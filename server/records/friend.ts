import type { IdentityType } from '@contract/account'
import type { ContactFriend } from '@contract/contacts'
import { collection } from '../database'
import { newNo } from '../random'
import { command } from '../reach'
import { ownerOf, type Identity } from './identity'
import { isColleague, nameFor, profileOf } from './profile'
import { relationChanged } from './relation-change'

/** A friend of one identity. Who are friends have such a record each. */
interface Friend {
  friendsId: string
  myIdentyType: IdentityType
  myIdentyCode: string
  targetIdentyType: IdentityType
  targetIdentyCode: string
  noteName: string
  contactsGroupId: string
}

export const friends = collection<Friend>('friend', 'friendsId')

/** Makes friends of two identities; both see it at once. */
export function befriend(one: Identity, other: Identity) {
  for (const [mine, target] of [
    [one, other],
    [other, one],
  ] as const) {
    friends.add({
      friendsId: newNo(),
      myIdentyType: mine.identyType,
      myIdentyCode: mine.identyCode,
      targetIdentyType: target.identyType,
      targetIdentyCode: target.identyCode,
      noteName: '',
      contactsGroupId: '',
    })
    command(ownerOf(mine), 'refreshContacts', {
      types: ['REFRESH_IDENTY_CONTACTS'],
      identyType: mine.identyType,
      orgCode: mine.orgCode,
    })
  }
  relationChanged(one, other)
}

export const friendsOf = (identity: Identity): ContactFriend[] =>
  friends.filter({ myIdentyCode: identity.identyCode }).map(({ myIdentyCode, ...friend }) => {
    const target = profileOf(friend.targetIdentyType, friend.targetIdentyCode)
    return {
      ...friend,
      targetImUserId: target.imUserId,
      showName: friend.noteName || nameFor(identity, target),
      targetLogo: target.logo,
      targetOrgName: target.orgName,
      teamState: isColleague(identity, target) ? 1 : 0,
    }
  })
