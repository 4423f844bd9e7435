import { final, type AsSeen, type Flag } from '@contract/calls'
import type { ReceiverAddress, ReceiverForm } from '@contract/mall'
import type { AddressForm } from '@contract/organisation'
import { collection } from '../../database'
import { newNo } from '../../random'
import { tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { checkAddressRoom, checkedAddress, editedAddress, placed } from '../common/address'

interface StoredAddress extends AddressForm {
  receiverAddressId: string
  userAccountNo: string
  defaultAddress: Flag
}

/** Where people have goods sent. */
const addresses = collection<StoredAddress>('receiverAddress', 'receiverAddressId')

const tellAddress = (userAccountNo: string) => tellChange('address', undefined, [userAccountNo])

function shown(stored: Readonly<StoredAddress>): ReceiverAddress {
  const { receiverAddressId, mobilePhone, areaId, address, defaultAddress } = stored
  const { linkerName, areaName, threeLvAreaId, threeLvAreaName, streetName, seen } = placed(stored)
  return {
    receiverAddressId,
    truename: linkerName,
    mobilePhone,
    areaId,
    areaName,
    address,
    defaultAddress,
    lv3_areaId: threeLvAreaId,
    lv3_areaName: threeLvAreaName,
    street: streetName,
    seen,
  }
}

/** How an order keeps where it goes. */
export const receiverOf = ({
  truename,
  mobilePhone,
  areaName,
  address,
}: Pick<ReceiverAddress, 'truename' | 'mobilePhone' | 'areaName' | 'address'>) => ({
  receiver: truename,
  phone: mobilePhone,
  receiveAddr: `${areaName.replaceAll(',', '')}${address}`,
})

const formOf = <Form extends ReceiverForm>(form: Form) => ({ ...form, linkerName: form.truename })

/** One of the person's own addresses; refuses any other. */
function own(userAccountNo: string, receiverAddressId: string) {
  const address = addresses.get(receiverAddressId)
  if (address?.userAccountNo !== userAccountNo)
    throw receiverAddressId ? refuse('该收货地址已被删除', final) : refuse('请选择收货地址')
  return address
}

export const receiverAddressOf = (userAccountNo: string, receiverAddressId: string) =>
  shown(own(userAccountNo, receiverAddressId))

export const receiverAddressesOf = (userAccountNo: string) => addresses.filter({ userAccountNo }).map(shown)

export function defaultAddressOf(userAccountNo: string) {
  const address = addresses.find({ userAccountNo, defaultAddress: 1 })
  return address ? shown(address) : null
}

/** The first address is the one that goods go to. */
export function addReceiverAddress(userAccountNo: string, form: ReceiverForm) {
  const address = { ...checkedAddress(formOf(form)), userAccountNo }
  if (addresses.find(address)) return
  const count = addresses.count({ userAccountNo })
  checkAddressRoom(count)
  addresses.add({ ...address, receiverAddressId: newNo(), defaultAddress: count ? 0 : 1 })
  tellAddress(userAccountNo)
}

export function changeReceiverAddress(userAccountNo: string, id: string, form: ReceiverForm & AsSeen) {
  addresses.change(id, editedAddress(own(userAccountNo, id), formOf(form)))
  tellAddress(userAccountNo)
}

/** In place of the one that goods went to, they go to the newest of the others. */
export function removeReceiverAddress(userAccountNo: string, id: string) {
  const { receiverAddressId, defaultAddress } = own(userAccountNo, id)
  addresses.remove(receiverAddressId)
  const [newest] = addresses.newest({ userAccountNo }, 1)
  if (defaultAddress && newest) addresses.change(newest.receiverAddressId, { defaultAddress })
  tellAddress(userAccountNo)
}

export function removeReceiverAddresses(userAccountNo: string) {
  for (const { receiverAddressId } of addresses.filter({ userAccountNo })) addresses.remove(receiverAddressId)
}

/** Goods go there from now on, and to no other address. */
export function setDefaultAddress(userAccountNo: string, id: string) {
  const { receiverAddressId } = own(userAccountNo, id)
  for (const before of addresses.filter({ userAccountNo, defaultAddress: 1 }))
    addresses.change(before.receiverAddressId, { defaultAddress: 0 })
  addresses.change(receiverAddressId, { defaultAddress: 1 })
  tellAddress(userAccountNo)
}
