import type { Seen } from '@contract/calls'
import type { AddressForm, Counterpart } from '@contract/organisation'
import { change, read } from '@/shell/http'

/** The addresses of one organisation itself. */
export const orgAddressApi = (orgCode: string) => {
  const options = { orgCode }
  return {
    list: () => read('mgr/org/address/org-address/getOrgAddressList', {}, options),
    detail: (orgAddressId: string) =>
      read('mgr/org/address/org-address/getOrgAddressDetail', { orgAddressId }, options),
    add: (address: AddressForm) => change('mgr/org/address/org-address/addOrgAddress', address, options),
    update: (orgAddressId: string, address: AddressForm & Seen) =>
      change('mgr/org/address/org-address/updateOrgAddress', { orgAddressId, ...address }, options),
    remove: (orgAddressId: string) =>
      change('mgr/org/address/org-address/deleteorgAddress', { orgAddressId }, options),
    setDefaultSend: (orgAddressId: string) =>
      change('mgr/org/address/org-address/setDefaultSendAddress', { orgAddressId }, options),
    setDefaultRefund: (orgAddressId: string) =>
      change('mgr/org/address/org-address/setDefaultRefundAddress', { orgAddressId }, options),
  }
}

/** Those that it keeps for the people and organisations to whom it sends goods. */
export const relationAddressApi = (orgCode: string) => {
  const options = { orgCode }
  return {
    list: (of: Counterpart) =>
      read('mgr/org/address/org-relation-address/getOrgRelationAddressList', of, options),
    detail: (orgRelationAddressId: string) =>
      read(
        'mgr/org/address/org-relation-address/getOrgRelationAddressDetail',
        { orgRelationAddressId },
        options,
      ),
    add: (of: Counterpart, address: AddressForm) =>
      change('mgr/org/address/org-relation-address/addOrgRelationAddress', { ...of, ...address }, options),
    update: (orgRelationAddressId: string, address: AddressForm & Seen) =>
      change(
        'mgr/org/address/org-relation-address/updateOrgRelationAddress',
        { orgRelationAddressId, ...address },
        options,
      ),
    remove: (orgRelationAddressId: string) =>
      change(
        'mgr/org/address/org-relation-address/deleteorgRelationAddress',
        { orgRelationAddressId },
        options,
      ),
    setDefault: (orgRelationAddressId: string) =>
      change('mgr/org/address/org-relation-address/setDefaultAdress', { orgRelationAddressId }, options),
  }
}
