import type { Seen } from '@contract/calls'
import type { ReceiverAddress } from '@contract/mall'
import type { AddressForm } from '@contract/organisation'
import { change, read } from '@/shell/http'

/** An address as the pages for addresses have it. */
const shown = (address: ReceiverAddress) => ({
  ...address,
  linkerName: address.truename,
  threeLvAreaId: address.lv3_areaId,
  threeLvAreaName: address.lv3_areaName,
  streetName: address.street,
})

const sent = <Form extends AddressForm>({ linkerName: truename, ...form }: Form) => ({ truename, ...form })

/** Where the person has goods sent. */
export const receiverAddressApi = {
  initRecAddressList: async () => (await read('receiver-address/listReceiverAddress', {})).map(shown),
  getRecAddress: async (receiverAddressId: string) =>
    shown(await read('receiver-address/getReceiverAddress', { receiverAddressId })),
  saveRecAddress: (address: AddressForm) => change('receiver-address/saveReceiverAddress', sent(address)),
  updateRecAddress: (receiverAddressId: string, address: AddressForm & Seen) =>
    change('receiver-address/updateReceiverAddress', { receiverAddressId, ...sent(address) }),
  delRecAddress: (receiverAddressId: string) =>
    change('receiver-address/deleteReceiverAddress', { receiverAddressId }),
  setDeault: (receiverAddressId: string) =>
    change('receiver-address/setDefaultAdress', { receiverAddressId }),
}
