import type { OrgCustomer, OrgService } from '@contract/contacts'
import type { OrganisationCustomer, OrgProfile, PersonalCustomer } from '@contract/customers'
import type { FriendsCustomer } from '@contract/quick-trade/offer'
import { passes } from '@rules/search'
import { refuse } from '../../refuse'
import { accounts } from '../account/account'
import { contactOf, customersOf, services, type Service } from '../contacts/customer'
import { buyersOf, waitersOf } from '../contacts/relation-staff'
import { identityOf, isActive, personal, type Identity } from '../identity/identity'
import { noteNameOf } from '../identity/note-name'
import { nameFor, profileOf } from '../identity/profile'
import { userInfoOf } from '../identity/user-info'
import { employees, isManager } from '../organisation/employee'
import { business, isOpen, organisations } from '../organisation/organisation'
import { contactRelation } from './relation'

// The books of customers and service providers. Each belongs to an organisation or to one employee; `owner` is its code.

const quickOpen = (orgCode: string) => (isOpen(organisations.get(orgCode)!, business.quick) ? 1 : 0)

export function orgProfile(orgCode: string): OrgProfile {
  const { orgName, orgLogo, orgDesc, professionName, mergerName } = organisations.get(orgCode)!
  return { orgCode, orgName, orgLogo, orgDesc, professionName, mergerName, quickOpen: quickOpen(orgCode) }
}

export function customerRow(service: Service, viewer: Identity, owner = viewer.identyCode): OrgCustomer {
  const { serviceId: orgCustomerId, customerType, customerCode, customerNoteName, groups } = service
  const common = {
    orgCustomerId,
    customerType,
    customerCode,
    customerNoteName,
    contactsGroupId: groups[owner] ?? '',
    unassigned: isActive({ identyCode: service.manager }) ? (0 as const) : (1 as const),
  }
  if (customerType === 1) {
    const { nickName, userLogo } = accounts.get(customerCode)!
    const noteName = noteNameOf(viewer, { identyCode: customerCode })
    return { ...common, customerName: nickName, customerLogo: userLogo, noteName, professionName: '' }
  }
  const { orgName, orgLogo, professionName } = organisations.get(customerCode)!
  return { ...common, customerName: orgName, customerLogo: orgLogo, noteName: '', professionName }
}

export function providerRow(service: Service, owner: string): OrgService {
  const { serviceId, orgCode, groups } = service
  const contact = contactOf(service)
  const { orgName, orgLogo, professionName, mergerName, orgAddress } = organisations.get(orgCode)!
  return {
    orgServiceId: serviceId,
    orgCode,
    orgName,
    orgLogo,
    professionName,
    mergerName,
    orgAddress,
    quickOpen: quickOpen(orgCode),
    customerManagerCode: contact,
    employeeImUserId: profileOf(2, contact).imUserId,
    contactsGroupId: groups[owner] ?? '',
  }
}

interface Search {
  keywords: string
  groupId: string | null
  customerType: 1 | 2 | null
}

/** Those whose names hold the words, of one group or type where that is asked for. */
export const searchCustomers = (rows: OrgCustomer[], { keywords, groupId, customerType }: Search) =>
  rows.filter(
    ({ customerName, customerNoteName, noteName, ...row }) =>
      [customerName, customerNoteName, noteName].some((name) => passes(name, keywords)) &&
      (groupId === null || row.contactsGroupId === groupId) &&
      (customerType === null || row.customerType === customerType),
  )

/** The people whom an employee serves: persons, and those who buy for organisations. */
export function peopleServedBy(mine: Identity, words: string): FriendsCustomer[] {
  const people = customersOf(mine).flatMap(({ customerType, customerCode, buyers }) =>
    customerType === 1 ? [identityOf(1, customerCode)] : buyers.map((buyer) => identityOf(2, buyer)),
  )
  return people
    .filter(isActive)
    .map(({ identyType, identyCode }) => {
      const profile = profileOf(identyType, identyCode)
      return {
        customerType: identyType,
        customerPersonCode: identyCode,
        customerName: nameFor(mine, profile),
        customerLogo: profile.logo,
        customerOrgName: profile.orgName,
        customerImUserId: profile.imUserId,
      }
    })
    .filter(({ customerName, customerOrgName }) => passes(customerName + customerOrgName, words))
}

export const searchProviders = (rows: OrgService[], keywords = '') =>
  rows.filter(({ orgName, professionName }) => passes(orgName + professionName, keywords))

/** A customer of the employee's organisation: managers reach all, others those whom they serve. */
export function customerOf({ identyCode, orgCode }: Identity, orgCustomerId: string) {
  const service = services.get(orgCustomerId)
  if (service?.orgCode !== orgCode) throw refuse('该客户不存在')
  const serves = [service.manager, ...service.waiters].includes(identyCode)
  if (!serves && !isManager(employees.get(identyCode)!)) throw refuse('该客户由其他同事负责')
  return service
}

/** A service provider of the person, or of the employee's organisation. */
export function providerOf({ identyCode, orgCode }: Identity, orgServiceId: string) {
  const service = services.get(orgServiceId)
  if (service?.customerCode !== (orgCode || identyCode)) throw refuse('该服务商不存在')
  return service
}

export function personalCustomer(mine: Identity, service: Readonly<Service>): PersonalCustomer {
  const account = service.customerType === 1 && accounts.get(service.customerCode)
  if (!account) throw refuse('该客户不存在')
  const person = personal(account)
  const relation = contactRelation(mine, person)
  return {
    userInfo: userInfoOf(person),
    serviceEmpList: waitersOf(mine, service),
    myIMUserId: relation.myIdentityInfo.imUserId,
    targetIMUserId: account.imUserId,
    relation: { ...relation, orgCustomerId: service.serviceId },
  }
}

export function organisationCustomer(mine: Identity, service: Readonly<Service>): OrganisationCustomer {
  if (service.customerType !== 2) throw refuse('该客户不存在')
  return {
    orgInfo: orgProfile(service.customerCode),
    empListOfCus: waitersOf(mine, service),
    empListOfServ: buyersOf(mine, service),
  }
}
