import type { AsSeen } from '@contract/calls'
import type { AddressForm, PlacedAddress } from '@contract/organisation'
import { isPhoneNumber } from '@rules/validate'
import { refuse } from '../../refuse'
import { checkSeen, signOf } from '../../seen'
import { requiredText } from '../../texts'
import { regionNames, streetsOf } from './region'

const districtOf = (streetId: string) => streetId.slice(0, 6)
const streetName = (areaId: string) =>
  streetsOf(districtOf(areaId)).find((street) => street.areaId === areaId)?.areaName

const most = 100

export const hasRoom = (count: number) => count < most

/** Refuses one more address where there are so many already. */
export function checkAddressRoom(count: number) {
  if (!hasRoom(count)) throw refuse(`最多保存${most}个收货地址，请先删除不用的地址`)
}

/** An address as it is kept; refuses one that leads nowhere. */
export function checkedAddress(form: AddressForm): AddressForm {
  const linkerName = requiredText(form.linkerName, '姓名', 15)
  const mobilePhone = form.mobilePhone.trim()
  if (!isPhoneNumber(mobilePhone)) throw refuse('手机号码有误，请重填')
  if (!streetName(form.areaId)) throw refuse('选择所属街道')
  const address = requiredText(form.address, '详细地址', 50)
  return { linkerName, mobilePhone, areaId: form.areaId, address }
}

const told = ({ linkerName, mobilePhone, areaId, address }: AddressForm) => [
  linkerName,
  mobilePhone,
  areaId,
  address,
]

/** The same for one that is kept already: refuses a form that was made of what it said before. */
export function editedAddress(kept: AddressForm, form: AddressForm & AsSeen) {
  checkSeen(told(kept), form)
  return checkedAddress(form)
}

/** Adds the names of the region. */
export function placed<Address extends AddressForm>(address: Address): Address & PlacedAddress {
  const threeLvAreaId = districtOf(address.areaId)
  const names = regionNames(threeLvAreaId) ?? []
  const street = streetName(address.areaId) ?? ''
  return {
    ...address,
    threeLvAreaId,
    threeLvAreaName: names.join(),
    streetName: street,
    areaName: [...names, street].join(),
    ...signOf(told(address)),
  }
}
