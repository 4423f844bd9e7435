import type { IdentityType } from '@contract/account'
import type { ContactFriend } from '@contract/contacts'
import { collection } from '../database'
import { newNo } from '../random'
import { command } from '../reach'
import { ownerOf, type Identity } from './identity'
import { profileOf } from './profile'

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
      types: ['REFRESH_IDENTY_CONTACTS', 'REFRESH_BIZ_RELATION'],
      identyType: mine.identyType,
      orgCode: mine.orgCode,
      myImUserId: profileOf(mine.identyType, mine.identyCode).imUserId,
      targetImUserId: profileOf(target.identyType, target.identyCode).imUserId,
    })
  }
}

export const friendsOf = ({ identyCode, orgCode }: Identity): ContactFriend[] =>
  friends.filter({ myIdentyCode: identyCode }).map(({ myIdentyCode, ...friend }) => {
    const target = profileOf(friend.targetIdentyType, friend.targetIdentyCode)
    const teamState = orgCode && orgCode === target.orgCode ? 1 : 0
    return {
      ...friend,
      targetImUserId: target.imUserId,
      showName: friend.noteName || (teamState ? target.name : target.outsideName || target.name),
      targetLogo: target.logo,
      targetOrgName: target.orgName,
      teamState,
    }
  })
