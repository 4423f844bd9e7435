import { command } from '../reach'
import { ownerOf, type Identity } from './identity'
import { profileOf } from './profile'

/** To be told of every change between two identities: phones keep what they know of a relation until they hear of it. */
export function relationChanged(one: Identity, other: Identity) {
  const [oneId, otherId] = [one, other].map((side) => profileOf(side.identyType, side.identyCode).imUserId)
  command(ownerOf(one), 'refreshBizRelation', { myImUserId: oneId!, targetImUserId: otherId! })
  command(ownerOf(other), 'refreshBizRelation', { myImUserId: otherId!, targetImUserId: oneId! })
}
