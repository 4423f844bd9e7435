import type { AsSeen, Flag } from '@contract/calls'
import type { AddressForm, Counterpart, OrgAddress, OrgRelationAddress } from '@contract/organisation'
import { collection, type Collection } from '../../database'
import { newNo } from '../../random'
import { tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { accounts } from '../account/account'
import { checkAddressRoom, checkedAddress, editedAddress, hasRoom } from '../common/address'
import { staffWith } from './employee-business'
import { business, organisations } from './organisation'

interface OfOrganisation extends AddressForm {
  orgCode: string
}

type StoredOrgAddress = OfOrganisation & Pick<OrgAddress, 'orgAddressId' | 'defaultSend' | 'defaultRefund'>
type StoredRelationAddress = OfOrganisation &
  Counterpart &
  Pick<OrgRelationAddress, 'orgRelationAddressId' | 'defaultAddress'>

/** The addresses of the organisation itself. */
export const orgAddresses = collection<StoredOrgAddress>('orgAddress', 'orgAddressId')
/** Those of the people and organisations to whom it sends goods. */
export const relationAddresses = collection<StoredRelationAddress>(
  'orgRelationAddress',
  'orgRelationAddressId',
)

/** An address that belongs to the organisation; refuses any other. */
export function ownAddress<Address extends OfOrganisation>(
  addresses: Collection<Address>,
  orgCode: string,
  id: string,
) {
  const address = addresses.get(id)
  if (address?.orgCode !== orgCode) throw refuse('该地址已被删除')
  return address
}

/** Whoever may see or use the addresses learns of every change. */
const tellAddresses = (orgCode: string) =>
  tellChange('address', undefined, staffWith(orgCode, business.shop, 'madeOrders'))

export function addOrgAddress(orgCode: string, form: AddressForm) {
  const address = { ...checkedAddress(form), orgCode }
  checkAddressRoom(orgAddresses.count({ orgCode }))
  orgAddresses.add({ ...address, orgAddressId: newNo(), defaultSend: 0, defaultRefund: 0 })
  tellAddresses(orgCode)
}

/** Keeps an address of somebody as their newest, also one that is there already. */
export function addRelationAddress(
  orgCode: string,
  { identyType, identyCode, ...form }: AddressForm & Counterpart,
) {
  if (!(identyType === 1 ? accounts : organisations).get(identyCode)) throw refuse('对方不存在')
  const address = { ...checkedAddress(form), orgCode, identyType, identyCode }
  const kept = relationAddresses.find(address)
  if (!kept) checkAddressRoom(relationAddresses.count({ orgCode, identyType, identyCode }))
  relationAddresses.add(kept ?? { ...address, orgRelationAddressId: newNo(), defaultAddress: 0 })
  tellAddresses(orgCode)
}

/** Keeps where an order goes, while there is room: staff who order for the same person next find it filled in. */
export function noteAddress(orgCode: string, address: AddressForm & Counterpart) {
  const { identyType, identyCode } = address
  if (hasRoom(relationAddresses.count({ orgCode, identyType, identyCode })))
    addRelationAddress(orgCode, address)
}

export function changeAddress<Address extends OfOrganisation>(
  addresses: Collection<Address>,
  orgCode: string,
  id: string,
  form: AddressForm & AsSeen,
) {
  const kept = ownAddress(addresses, orgCode, id)
  addresses.change(id, editedAddress(kept, form) as Partial<Address>)
  tellAddresses(orgCode)
}

export function removeAddress<Address extends OfOrganisation>(
  addresses: Collection<Address>,
  orgCode: string,
  id: string,
) {
  ownAddress(addresses, orgCode, id)
  addresses.remove(id)
  tellAddresses(orgCode)
}

type Mark = 'defaultSend' | 'defaultRefund'

/** Moves a mark to one of the organisation's addresses. */
export function markOrgAddress(orgCode: string, id: string, mark: Mark) {
  const { orgAddressId } = ownAddress(orgAddresses, orgCode, id)
  for (const before of orgAddresses.filter({ orgCode, [mark]: 1 as Flag }))
    orgAddresses.change(before.orgAddressId, { [mark]: 0 })
  orgAddresses.change(orgAddressId, { [mark]: 1 })
  tellAddresses(orgCode)
}

/** Makes an address the one that its owner's goods go to. */
export function markRelationAddress(orgCode: string, id: string) {
  const { orgRelationAddressId, identyType, identyCode } = ownAddress(relationAddresses, orgCode, id)
  for (const before of relationAddresses.filter({ orgCode, identyType, identyCode, defaultAddress: 1 }))
    relationAddresses.change(before.orgRelationAddressId, { defaultAddress: 0 })
  relationAddresses.change(orgRelationAddressId, { defaultAddress: 1 })
  tellAddresses(orgCode)
}
