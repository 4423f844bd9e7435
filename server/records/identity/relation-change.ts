import { peersOf } from '../../im/conversations'
import { command } from '../../reach'
import { employees } from '../organisation/employee'
import { asEmployee, findIdentity, ownerOf, type Identity } from './identity'
import { profileOf } from './profile'

/** Tells the phones of `mine` to read anew what `other` is to it. */
export function relationChangedFor(mine: Identity, other: Identity) {
  const [myImUserId, targetImUserId] = [mine, other].map(
    (side) => profileOf(side.identyType, side.identyCode).imUserId,
  ) as [string, string]
  command(ownerOf(mine), 'refreshBizRelation', { myImUserId, targetImUserId })
}

/** To be called at every change between two identities. */
export function relationChanged(one: Identity, other: Identity) {
  relationChangedFor(one, other)
  relationChangedFor(other, one)
}

/** All who chat with an identity. */
export const chatPeersOf = ({ identyType, identyCode }: Identity) =>
  peersOf(profileOf(identyType, identyCode).imUserId).flatMap((peer) => findIdentity(peer) ?? [])

/** Tells them that its name has changed, or whether they may write to it. */
export const tellPeers = (identity: Identity) =>
  chatPeersOf(identity).forEach((peer) => relationChangedFor(peer, identity))

/** To be called at every change to the contacts of an identity. */
export const contactsChanged = (identity: Identity) =>
  command(ownerOf(identity), 'refreshContacts', {
    types: ['REFRESH_IDENTY_CONTACTS'],
    identyType: identity.identyType,
    orgCode: identity.orgCode,
  })

/** With more colleagues, phones learn of a change at their next start: each would read all of them for one new name. */
const mostTold = 100

/** To be called when somebody joins or leaves an organisation or has another name: colleagues are contacts of each other. */
export function colleaguesChanged({ identyCode, orgCode }: Identity) {
  const working = { orgCode, state: 1 } as const
  if (!orgCode || employees.count(working, mostTold + 1) > mostTold) return
  for (const employee of employees.filter(working))
    if (employee.orgEmployeeNo !== identyCode) contactsChanged(asEmployee(employee))
}
