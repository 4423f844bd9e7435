import type { CustomerInvitation, ReceivedCustomerApply } from '@contract/customers'
import { now, timeText } from '../../clock'
import type { Fields } from '../../database'
import { newNo } from '../../random'
import { refuse } from '../../refuse'
import { customerCodeOf, hindrance, serve, serviceBetween } from '../contacts/customer'
import { befriend, friendshipOf } from '../contacts/friend'
import { applyAsFriend, settleApplies } from '../contacts/friends-apply'
import { isKeptOut } from '../contacts/removal'
import { answer, applies, isExpired, isInvitation, tell, type CustomerApply } from '../contacts/service-wish'
import { identityOf, type Identity } from '../identity/identity'
import { notifyAnswer } from '../identity/notice'
import { nameFor, profileOf } from '../identity/profile'
import { mayAdd } from './relation'

function add(provider: Identity, customer: Identity, receiver: Identity) {
  if (serviceBetween(provider, customer)) throw refuse('已添加，无需重复申请')
  const reason = hindrance(provider, customer)
  if (reason) throw refuse(reason)
  const sides = { providerCode: provider.identyCode, customerCode: customer.identyCode }
  // A newer wish takes the place of one that nobody has answered.
  for (const old of applies.filter({ ...sides, receiver: receiver.identyCode, state: 0 }))
    applies.remove(old.orgCustomerApplyId)
  applies.add({
    orgCustomerApplyId: newNo(),
    ...sides,
    customerType: customer.identyType,
    receiver: receiver.identyCode,
    state: 0,
    time: now(),
  })
  tell(receiver)
}

/** An unanswered invitation by anybody of an organisation. */
export const pendingInvitation = (provider: Identity, { identyCode }: Identity) =>
  applies
    .filter({ receiver: identyCode, customerCode: identyCode, state: 0 })
    .find((apply) => profileOf(2, apply.providerCode).orgCode === provider.orgCode && !isExpired(apply))

/** An employee offers somebody the services of the organisation. */
export function inviteCustomer(provider: Identity, customer: Identity) {
  if (!serviceBetween(provider, customer) && !mayAdd(provider, customer).customer)
    throw refuse('您没有添加客户的权限')
  add(provider, customer, customer)
}

/** Refuses who may not choose another service provider. */
function checkMayBeServed(customer: Identity, provider: Identity) {
  if (!serviceBetween(provider, customer) && !mayAdd(customer, provider).serviceProvider)
    throw refuse('您没有添加服务商的权限')
}

/** Asks an employee for the services of the organisation. */
export function askForService(customer: Identity, provider: Identity) {
  checkMayBeServed(customer, provider)
  add(provider, customer, provider)
}

/**
 * Adds an employee as friend, and the organisation as service provider: at once for who was `shown` the employee's code,
 * unless they were taken out before. All others ask.
 */
export function addProvider(customer: Identity, provider: Identity, shown: boolean) {
  checkMayBeServed(customer, provider)
  const out =
    isKeptOut(provider.identyCode, customer.identyCode) ||
    isKeptOut(provider.orgCode, customerCodeOf(customer))
  if (shown && !out) {
    serve(provider, customer)
    befriend(customer, provider)
    settleApplies(customer, provider)
    return true
  }
  if (friendshipOf(customer, provider)) askForService(customer, provider)
  else applyAsFriend(customer, provider, '', { addServiceProvider: 1 })
  return false
}

/** Agrees to a wish that an identity has received, or refuses it. */
export function decide({ identyCode }: Identity, orgCustomerApplyId: string, state: 1 | -1) {
  const apply = applies.get(orgCustomerApplyId)
  if (apply?.receiver !== identyCode) throw refuse('该申请不存在')
  if (apply.state === state) return
  if (apply.state !== 0) throw refuse('该申请已处理')
  if (isExpired(apply)) throw refuse('该申请已失效')
  const provider = identityOf(2, apply.providerCode)
  const customer = identityOf(apply.customerType, apply.customerCode)
  if (state === 1) serve(provider, customer)
  else answer(apply, state)
  const [asker, answerer] = isInvitation(apply) ? [provider, customer] : [customer, provider]
  const wish = isInvitation(apply) ? '客户邀请' : '服务商申请'
  if (state === 1) notifyAnswer(asker, answerer, `${wish}已通过`, `已同意您的${wish}。`)
  else notifyAnswer(asker, answerer, `${wish}被拒绝`, `没有同意您的${wish}。`)
}

const shown = (apply: CustomerApply) => ({
  orgCustomerApplyId: apply.orgCustomerApplyId,
  createTime: timeText(apply.time),
  state: apply.state,
  isExpiry: isExpired(apply) ? (1 as const) : (0 as const),
})

/** What waits for an identity, and what it has answered last, the newest first. */
function received({ identyCode: receiver }: Identity, as: 'providerCode' | 'customerCode') {
  const mine = { receiver, [as]: receiver }
  const answered: Fields<CustomerApply> = [1, -1].map((state) => ({ ...mine, state: state as 1 | -1 }))
  return [...applies.newest({ ...mine, state: 0 }, 1000), ...applies.newest(answered, 100)].sort(
    (one, other) => other.time - one.time,
  )
}

export const receivedCustomerApplies = (mine: Identity): ReceivedCustomerApply[] =>
  received(mine, 'providerCode').map((apply) => {
    const profile = profileOf(apply.customerType, apply.customerCode)
    return {
      ...shown(apply),
      customerType: apply.customerType,
      customerPersonCode: apply.customerCode,
      customerPersonName: nameFor(mine, profile),
      customerPersonLogo: profile.logo,
      customerName: profile.orgName,
    }
  })

export const receivedInvitations = (mine: Identity): CustomerInvitation[] =>
  received(mine, 'customerCode').map((apply) => {
    const profile = profileOf(2, apply.providerCode)
    return {
      ...shown(apply),
      orgName: profile.orgName,
      inviteOrgEmployeeNo: apply.providerCode,
      inviteOrgEmployeeName: nameFor(mine, profile),
      inviteOrgEmployeeLogo: profile.logo,
      inviteOrgEmployeeOutsideState: profile.outsideState,
      inviteOrgEmployeeOutsideEmployeeName: profile.outsideName,
    }
  })
