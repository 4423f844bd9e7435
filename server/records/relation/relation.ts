import type { ContactRelation } from '@contract/contacts'
import type { BizRelation, RelationSide } from '@contract/im'
import { frontDesk } from '@rules/businesses'
import { staffName } from '@rules/names'
import { customerPage, providerPage } from '@rules/pages'
import { hasChat } from '../../im/conversations'
import { hasSignedIn } from '../../im/events'
import { customerServiceNo } from '../account/account'
import { appliesAt } from '../applying/code-apply'
import { contactOf, customerCodeOf, serviceBetween, type Service } from '../contacts/customer'
import { friendshipOf } from '../contacts/friend'
import { refuses } from '../contacts/refusal'
import { isKeptOut } from '../contacts/removal'
import { isActive, ownerOf, type Identity } from '../identity/identity'
import { noteNameOf } from '../identity/note-name'
import { nameFor, profileOf } from '../identity/profile'
import { employees, isManager } from '../organisation/employee'
import { receptionOf, worksIn } from '../organisation/employee-business'
import { business, isOpen, organisations } from '../organisation/organisation'
import { mayCall } from '../organisation/role'
import { hasOrdered } from '../trade/quick/quick-order'
import { isQuickContact } from '../trade/quick/quick-setting'
import { isShopContact, shops, shopServiceOf } from '../trade/shop'
import { hasBought } from '../trade/mall/shop-order'

const isPlatform = ({ identyCode }: Identity) => identyCode === customerServiceNo

/** Whom everybody may ask about an organisation: its front desk, who answers its buyers, and who runs it. */
function isContact({ identyCode }: Identity) {
  const employee = employees.get(identyCode)
  if (!employee) return false
  const isAsked = worksIn(employee, frontDesk) || isShopContact(employee) || isQuickContact(employee)
  return employee.mainManager === 1 || isAsked
}

const imUserIdOf = ({ identyType, identyCode }: Identity) => profileOf(identyType, identyCode).imUserId

/** Whether one of them has ordered from the other one's organisation. */
const haveTraded = (mine: Identity, target: Identity) =>
  hasOrdered(mine, target.orgCode) || hasOrdered(target, mine.orgCode)

/** Whether an employee reads the orders of the shop, and somebody has ordered there. */
const hasSold = ({ identyCode, orgCode }: Identity, buyer: Identity) =>
  mayCall(employees.get(identyCode), 'emp/shop/goods/getShopOrder') && hasBought(buyer.identyCode, orgCode)

/**
 * Whether two who don't know each other may write. Who can be asked may also answer, and who has sold something may ask the
 * buyer.
 */
const mayTalk = (mine: Identity, target: Identity) =>
  [mine, target].some(isPlatform) ||
  appliesAt(mine, target) ||
  appliesAt(target, mine) ||
  haveTraded(mine, target) ||
  hasSold(mine, target) ||
  hasSold(target, mine) ||
  isContact(target) ||
  (isContact(mine) && hasChat(imUserIdOf(mine), imUserIdOf(target)))

/** What `target` is to `mine`. Each kind of relation has its line here; whoever has one may chat. */
function kindsOf(mine: Identity, target: Identity) {
  const provider = serviceBetween(target, mine)
  const kinds = {
    friendRelation: friendshipOf(mine, target) !== undefined,
    teamRelation: mine.orgCode !== '' && mine.orgCode === target.orgCode,
    customer: serviceBetween(mine, target) !== undefined,
    customerManager: provider?.manager === target.identyCode,
    customerService: provider?.waiters.includes(target.identyCode) ?? false,
    serviceProvider: provider !== undefined,
  }
  const known = Object.values(kinds).includes(true)
  return { ...kinds, tempChat: !known && mayTalk(mine, target) }
}

/** What a party may do in quick trade. */
function quickTrade({ identyCode, orgCode }: Identity) {
  const employee = employees.get(identyCode)
  if (!employee) return { quickShowBuy: true, quickShowSell: false, quickShowSold: false }
  const organisation = organisations.get(orgCode)
  const sells = !!organisation && isOpen(organisation, business.quick)
  return {
    quickShowBuy: mayCall(employee, 'quickTrade/quickOrder/pageBuyerQuickOrder'),
    quickShowSell: sells && mayCall(employee, 'mgr/quickTrade/preselection/saveQuickPreselection'),
    quickShowSold: sells && mayCall(employee, 'quickTrade/quickOrder/pageSellerQuickOrder'),
  }
}

/** What the other one's organisation calls a person whom it serves. */
const customerNoteOf = (person: Identity, other: Identity) =>
  person.identyType === 1 ? (serviceBetween(other, person)?.customerNoteName ?? '') : ''

/** One side as the other one sees it. `names` adds what the other one calls it, which nobody else may learn. */
function sideOf(side: Identity, other: Identity, names: boolean): RelationSide {
  const profile = profileOf(side.identyType, side.identyCode)
  const nickName = nameFor(other, profile)
  const noteName = names ? noteNameOf(other, side) : ''
  const customerNoteName = names ? customerNoteOf(side, other) : ''
  return {
    identityType: side.identyType,
    identityCode: side.identyCode,
    imUserId: profile.imUserId,
    orgCode: side.orgCode,
    nickName,
    noteName,
    customerNoteName,
    showName: noteName || customerNoteName || nickName,
    refuseChatState: refuses(side, other) ? 1 : 0,
    ...quickTrade(side),
    loginApp: hasSignedIn(profileOf(1, ownerOf(side)).imUserId),
  }
}

/** What one identity calls another in chats. */
export const chatNameFor = (mine: Identity, target: Identity) => sideOf(target, mine, true).showName

/**
 * Whether one of them has taken the other one out of the contacts, where nobody takes a friend's place, or the employee's
 * organisation the other one out of its customers.
 */
const haveParted = (customer: Identity, { identyCode, orgCode }: Identity) =>
  isKeptOut(customer.identyCode, identyCode) ||
  isKeptOut(identyCode, customer.identyCode) ||
  isKeptOut(orgCode, customerCodeOf(customer))

/** Who serves a customer, or answers somebody who has asked, in place of an employee who no longer does. */
function standInFor(target: Identity, customer: Identity) {
  const service = serviceBetween(target, customer)
  if (service) return staffName(employees.get(contactOf(service))!)
  const { orgCode } = target
  if (!orgCode || customer.orgCode || haveParted(customer, target)) return ''
  if (!hasChat(imUserIdOf(customer), imUserIdOf(target))) return ''
  const shop = shops.find({ orgCode })
  return (shop ? shopServiceOf(shop) : receptionOf(orgCode))[0]?.employeeName ?? ''
}

export function relationOf(mine: Identity, target: Identity): BizRelation {
  const kinds = kindsOf(mine, target)
  const chat = chatBetween(mine, target, kinds)
  return {
    ...kinds,
    ...chat,
    ...(isActive(target)
      ? !chat.canChat && { contact: standInFor(target, mine) }
      : { standIn: standInFor(target, mine) }),
    myIdentityInfo: sideOf(mine, target, false),
    targetIdentityInfo: sideOf(target, mine, true),
  }
}

/** Whether two identities may exchange messages, and whether one of them does not want to. */
export const chatBetween = (mine: Identity, target: Identity, kinds = kindsOf(mine, target)) => ({
  canChat:
    mine.identyCode !== target.identyCode &&
    [mine, target].every(isActive) &&
    Object.values(kinds).includes(true),
  hasRefuseChat: refuses(mine, target) || refuses(target, mine),
})

/** Whether both are the same person, perhaps as somebody else. */
export const isOne = (mine: Identity, target: Identity) => ownerOf(mine) === ownerOf(target)

/** What an identity may ask another one to become: its service provider, its organisation's customer. */
export function mayAdd(mine: Identity, target: Identity) {
  const employee = employees.get(mine.identyCode)
  const others = !isOne(mine, target) && !kindsOf(mine, target).teamRelation && isActive(target)
  return {
    serviceProvider:
      others && target.orgCode !== '' && employee?.addServiceProvider !== 0 && !serviceBetween(target, mine),
    customer: others && employee?.addCustomer === 1 && !serviceBetween(mine, target),
  }
}

/** The page on which an identity manages a customer. */
function managePage(
  { identyCode, orgCode }: Identity,
  { serviceId: orgCustomerId, customerType, manager, waiters }: Service,
) {
  const managed = isManager(employees.get(identyCode)!)
  if (!managed && manager !== identyCode && !waiters.includes(identyCode)) return ''
  return customerPage({ orgCustomerId, customerType }, orgCode, managed)
}

/** The page on which an identity manages a service provider. */
function providerManagePage({ identyCode, orgCode }: Identity, { serviceId, buyers }: Service) {
  const managed = orgCode !== '' && isManager(employees.get(identyCode)!)
  return orgCode && !managed && !buyers.includes(identyCode) ? '' : providerPage(serviceId, orgCode, managed)
}

/** What another identity is to an own one, and what a person may do with it. */
export function contactRelation(mine: Identity, target: Identity): ContactRelation {
  const relation = relationOf(mine, target)
  const self = mine.identyCode === target.identyCode
  const may = mayAdd(mine, target)
  const [customer, provider] = [serviceBetween(mine, target), serviceBetween(target, mine)]
  const customerManageUrl = customer ? managePage(mine, customer) : ''
  const serviceManageUrl = provider ? providerManagePage(mine, provider) : ''
  return {
    ...relation,
    self,
    isSelf: isOne(mine, target),
    friendsId: friendshipOf(mine, target)?.friendsId ?? '',
    isAdd: relation.friendRelation,
    isCustomer: relation.serviceProvider,
    showChat: relation.canChat,
    // Colleagues are among the contacts already.
    showAddFriends:
      !isOne(mine, target) && !relation.friendRelation && !relation.teamRelation && isActive(target),
    showAddServiceProvider: may.serviceProvider,
    showAddCustomer: may.customer,
    showCustomerManage: customerManageUrl !== '',
    showServiceManage: serviceManageUrl !== '',
    customerManageUrl,
    serviceManageUrl,
  }
}
