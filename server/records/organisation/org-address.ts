import type { AddressForm, Counterpart, OrgAddress, OrgRelationAddress } from '@contract/organisation'
import type { Flag } from '@contract/calls'
import { collection, type Collection } from '../../database'
import { refuse } from '../../refuse'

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
  if (address?.orgCode !== orgCode) throw refuse('该地址不存在')
  return address
}

type Mark = 'defaultSend' | 'defaultRefund'

/** Moves a mark to one of the organisation's addresses. */
export function markOrgAddress(orgCode: string, id: string, mark: Mark) {
  const { orgAddressId } = ownAddress(orgAddresses, orgCode, id)
  for (const before of orgAddresses.filter({ orgCode, [mark]: 1 as Flag }))
    orgAddresses.change(before.orgAddressId, { [mark]: 0 })
  orgAddresses.change(orgAddressId, { [mark]: 1 })
}

/** Makes an address the one that its owner's goods go to. */
export function markRelationAddress(orgCode: string, id: string) {
  const { orgRelationAddressId, identyType, identyCode } = ownAddress(relationAddresses, orgCode, id)
  for (const before of relationAddresses.filter({ orgCode, identyType, identyCode, defaultAddress: 1 }))
    relationAddresses.change(before.orgRelationAddressId, { defaultAddress: 0 })
  relationAddresses.change(orgRelationAddressId, { defaultAddress: 1 })
}
