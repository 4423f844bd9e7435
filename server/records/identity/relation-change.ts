import { peersOf } from '../../im/conversations'
import { command } from '../../reach'
import { employees } from '../organisation/employee'
import { asEmployee, findIdentity, ownerOf, type Identity } from './identity'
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

/** Tells all who chat with somebody that they reach them no more, or again, or that they are called otherwise. */
export function tellPeers(identity: Identity) {
  const { imUserId } = profileOf(identity.identyType, identity.identyCode)
  for (const peer of peersOf(imUserId).map(findIdentity)) if (peer) relationChangedFor(peer, identity)
}

/** To be told of every change to those whom an identity knows. */
export const contactsChanged = (identity: Identity) =>
  command(ownerOf(identity), 'refreshContacts', {
    types: ['REFRESH_IDENTY_CONTACTS'],
    identyType: identity.identyType,
    orgCode: identity.orgCode,
  })

/** To be told when somebody comes to an organisation, leaves it or is called otherwise: colleagues know each other. */
export function colleaguesChanged({ identyCode, orgCode }: Identity) {
  for (const employee of orgCode ? employees.filter({ orgCode, state: 1 }) : [])
    if (employee.orgEmployeeNo !== identyCode) contactsChanged(asEmployee(employee))
}
