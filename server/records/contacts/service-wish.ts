import type { IdentityType } from '@contract/account'
import { now } from '../../clock'
import { collection } from '../../database'
import { command } from '../../reach'
import { identityOf, ownerOf, type Identity } from '../identity/identity'

/** A wish that an organisation serves a customer. Either side may have it; the other one decides. */
export interface CustomerApply {
  orgCustomerApplyId: string
  /** The employee through whom the organisation would serve. */
  providerCode: string
  customerType: IdentityType
  customerCode: string
  /** The identity that decides. */
  receiver: string
  state: 0 | 1 | -1
  time: number
}

const lifetime = 7 * 24 * 3600

export const applies = collection<CustomerApply>('customerApply', 'orgCustomerApplyId')

export const isExpired = ({ state, time }: CustomerApply) => state === 0 && time + lifetime < now()
export const isInvitation = ({ receiver, customerCode }: CustomerApply) => receiver === customerCode

const countPending = (receiver: string, invitations: boolean) =>
  applies
    .filter({ receiver, state: 0 })
    .filter((apply) => isInvitation(apply) === invitations && !isExpired(apply)).length

/** Who waits to become a customer through an employee, and which organisations offer themselves to an identity. */
export const countNewCustomers = (orgEmployeeNo: string) => countPending(orgEmployeeNo, false)
export const countNewProviders = (identyCode: string) => countPending(identyCode, true)

/** Tells an identity how many wait for its decision. */
export function tell(receiver: Identity) {
  const { identyType, identyCode, orgCode } = receiver
  const serviceProviderTips = countNewProviders(identyCode)
  command(ownerOf(receiver), 'refreshContacts', {
    types: ['REFRESH_IDENTY_SERVICE_PROVIDER_MESSAGE'],
    identyType,
    orgCode,
    serviceProviderTips,
  })
  if (identyType === 2)
    command(ownerOf(receiver), 'updateOrgBusinessCount', {
      orgCode,
      orgBusinessCountList: [
        { type: 'myCustomerNumTip', num: countNewCustomers(identyCode) },
        { type: 'myServiceProviderNumTip', num: serviceProviderTips },
      ],
    })
}

const receiverOf = (apply: Readonly<CustomerApply>) =>
  identityOf(isInvitation(apply) ? apply.customerType : 2, apply.receiver)

/** Notes how a wish was answered. */
export function answer(apply: Readonly<CustomerApply>, state: 1 | -1) {
  applies.change(apply.orgCustomerApplyId, { state })
  tell(receiverOf(apply))
}

/**
 * An employee is gone: another one (`to`) decides what they were asked for, and stands by what they have asked, but nobody
 * answers themselves.
 */
export function passOn({ identyCode: gone }: Identity, to: Identity) {
  const isOwn = ({ providerCode, customerType, customerCode }: CustomerApply) =>
    [identityOf(2, providerCode), identityOf(customerType, customerCode)].some(
      (side) => side.identyCode !== gone && ownerOf(side) === ownerOf(to),
    )
  const heirOf = (code: string) => (code === gone ? to.identyCode : code)
  const left = [{ providerCode: gone }, { customerCode: gone }]
    .flatMap((side) => applies.filter({ ...side, state: 0 }))
    .filter((apply) => !isExpired(apply) && !isOwn(apply))
  for (const { orgCustomerApplyId, providerCode, customerCode, receiver } of left) {
    const apply = applies.change(orgCustomerApplyId, {
      providerCode: heirOf(providerCode),
      customerCode: heirOf(customerCode),
      receiver: heirOf(receiver),
    })
    tell(receiverOf(apply))
  }
}

/** Once an employee's organisation serves somebody, what the two have asked each other for is settled. */
export function settleWishes(provider: Identity, customer: Identity) {
  const sides = { providerCode: provider.identyCode, customerCode: customer.identyCode }
  for (const apply of applies.filter({ ...sides, state: 0 })) answer(apply, 1)
}
