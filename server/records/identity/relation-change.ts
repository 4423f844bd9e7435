import { peersOf } from '../../im/conversations'
import { command } from '../../reach'
import { findIdentity, ownerOf, type Identity } from './identity'
import { profileOf } from './profile'

/** Phones keep what an identity knows of another one until they hear that it has changed. */
export function relationChangedFor(mine: Identity, other: Identity) {
  const [myImUserId, targetImUserId] = [mine, other].map(
    (side) => profileOf(side.identyType, side.identyCode).imUserId,
  ) as [string, string]
  command(ownerOf(mine), 'refreshBizRelation', { myImUserId, targetImUserId })
}

/** To be told of every change between two identities. */
export function relationChanged(one: Identity, other: Identity) {
  relationChangedFor(one, other)
  relationChangedFor(other, one)
}

/** Who has a chat with an identity. */
export const chatPeersOf = ({ identyType, identyCode }: Identity) =>
  peersOf(profileOf(identyType, identyCode).imUserId).flatMap((imUserId) => findIdentity(imUserId) ?? [])

/** Tells all who chat with somebody that they reach them no more, or again. */
export const reachChanged = (identity: Identity) =>
  chatPeersOf(identity).forEach((peer) => relationChanged(identity, peer))

/** To be told of every change to those whom an identity knows. */
export const contactsChanged = (identity: Identity) =>
  command(ownerOf(identity), 'refreshContacts', {
    types: ['REFRESH_IDENTY_CONTACTS'],
    identyType: identity.identyType,
    orgCode: identity.orgCode,
  })
