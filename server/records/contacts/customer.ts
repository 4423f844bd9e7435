import type { Flag } from '@contract/calls'
import { collection } from '../../database'
import { newNo } from '../../random'
import { tellChange } from '../../reach'
import { readersOf } from '../../readers'
import { refuse } from '../../refuse'
import { checkActive, identityOf, isActive, type Identity } from '../identity/identity'
import { chatPeersOf, contactsChanged, relationChanged } from '../identity/relation-change'
import { employees, managersOf } from '../organisation/employee'
import { staffWith } from '../organisation/employee-business'
import { business } from '../organisation/organisation'
import { letIn } from './removal'
import { settleWishes } from './service-wish'

/** An organisation serves a customer: the one sees a customer in it, the other a service provider. */
export interface Service {
  serviceId: string
  /** The organisation that serves. */
  orgCode: string
  /** 1 a person, 2 an organisation. */
  customerType: 1 | 2
  customerCode: string
  /** The employee who looks after the customer, and those who help. */
  manager: string
  waiters: string[]
  /** The customer organisation's employees who deal with the other one. */
  buyers: string[]
  /** What the organisation calls the customer. */
  customerNoteName: string
  /** The group that it has in each book, by the code of the book's owner. */
  groups: Record<string, string>
  /** 1 once the customer may see and order goods, and the categories of which. */
  supplyState: Flag
  supplySorts: number[]
}

const blank: Pick<Service, 'supplyState' | 'supplySorts'> = { supplyState: 0, supplySorts: [] }

export const services = collection<Service, typeof blank>('service', 'serviceId', blank)

/** As whom an identity is served: an employee stands for the organisation. */
export const customerCodeOf = ({ identyCode, orgCode }: Identity) => orgCode || identyCode

export const serviceBetween = (provider: Pick<Identity, 'orgCode'>, customer: Identity) =>
  provider.orgCode
    ? services.find({ orgCode: provider.orgCode, customerCode: customerCodeOf(customer) })
    : undefined

/** An employee's own customers: those whom the employee looks after, or helps to. */
export const customersOf = ({ identyCode, orgCode }: Identity) =>
  services
    .filter({ orgCode })
    .filter(({ manager, waiters }) => manager === identyCode || waiters.includes(identyCode))

/** A person's service providers, or those with whom an employee deals. */
export const providersOf = ({ identyCode, orgCode }: Identity) =>
  services
    .filter({ customerCode: orgCode || identyCode })
    .filter(({ buyers }) => !orgCode || buyers.includes(identyCode))

/** Whom a customer writes to: who looks after it, and where they have left who helps, or who runs the organisation. */
export const contactOf = ({ orgCode, manager, waiters }: Readonly<Service>) =>
  [manager, ...waiters].find((identyCode) => isActive({ identyCode })) ??
  employees.find({ orgCode, mainManager: 1 })?.orgEmployeeNo ??
  manager

/** All whom a customer may ask there, whom it writes to first. */
export const providerContactsOf = (service: Readonly<Service>) => [
  ...new Set([contactOf(service), service.manager, ...service.waiters]),
]

/** Why an employee's organisation cannot come to serve a customer by what these two agree on. */
export function hindrance(provider: Identity, customer: Identity) {
  if (!provider.orgCode || provider.orgCode === customer.orgCode) return '同一组织不能添加为服务商'
  if (employees.get(provider.identyCode)!.addCustomer !== 1) return '服务商的员工没有添加客户的权限'
  if (employees.get(customer.identyCode)?.addServiceProvider === 0) return '客户的员工没有添加服务商的权限'
}

/** A relation stands in the books of both organisations, which their managers see, and who supplies the customer. */
function booksChanged({ orgCode, customerType, customerCode }: Readonly<Service>) {
  tellChange('customer', undefined, staffWith(orgCode, business.supply))
  const managers = managersOf(customerCode).map(({ userAccountNo }) => userAccountNo)
  if (customerType === 2) tellChange('provider', undefined, managers)
}

const withOne = (codes: string[], code: string) => (codes.includes(code) ? codes : [...codes, code])

/** Lets an employee's organisation serve a customer from now on; each side deals with the one who agreed. */
export function serve(provider: Identity, customer: Identity) {
  checkActive(provider, customer)
  const reason = hindrance(provider, customer)
  if (reason) throw refuse(reason)
  letIn(provider.orgCode, customerCodeOf(customer))
  const service = serviceBetween(provider, customer) ?? {
    serviceId: newNo(),
    orgCode: provider.orgCode,
    customerType: customer.identyType,
    customerCode: customerCodeOf(customer),
    manager: provider.identyCode,
    waiters: [],
    buyers: [],
    customerNoteName: '',
    groups: {},
  }
  const { manager, waiters, buyers } = service
  const made = services.add({
    ...service,
    waiters: manager === provider.identyCode ? waiters : withOne(waiters, provider.identyCode),
    buyers: customer.orgCode ? withOne(buyers, customer.identyCode) : [],
  })
  tellOfChange(made)
  settleWishes(provider, customer)
  return made
}

/** Whom a change of a relation concerns. */
const partiesOf = ({ manager, waiters, buyers, customerType, customerCode }: Service) => [
  ...[manager, ...waiters, ...buyers].map((code) => identityOf(2, code)),
  ...(customerType === 1 ? [identityOf(1, customerCode)] : []),
]

/** All who have a part in a relation, or had one, learn that it is another one now. */
function tellOfChange(...states: Readonly<Service>[]) {
  const parties = [...new Map(states.flatMap(partiesOf).map((one) => [one.identyCode, one])).values()]
  booksChanged(states[0]!)
  parties.forEach(contactsChanged)
  const isCustomer = ({ orgCode }: Identity) => orgCode !== states[0]!.orgCode
  // Colleagues without a part in it may chat with the customer, too.
  for (const customer of parties.filter(isCustomer))
    for (const provider of [...parties, ...chatPeersOf(customer)])
      if (!isCustomer(provider)) relationChanged(provider, customer)
}

/** A person has another name or picture: those who serve them see it. */
export const customerChanged = (customerCode: string) =>
  services.filter({ customerCode }).forEach((service) => tellOfChange(service))

/** The same for an employee. Where they have left, others stand in for them now. */
export function staffChanged({ identyCode, orgCode }: Identity) {
  for (const service of [...services.filter({ orgCode }), ...services.filter({ customerCode: orgCode })])
    if ([service.manager, ...service.waiters, ...service.buyers].includes(identyCode)) tellOfChange(service)
}

/** Changes who has a part in a relation, or how the customer is called. */
export const changeService = (service: Readonly<Service>, fields: Partial<Service>) =>
  tellOfChange(service, services.change(service.serviceId, fields))

/** All who buy for a customer, or look at what it is supplied with, learn that this is something else now. */
export const tellBuyers = ({ serviceId, customerCode }: Readonly<Service>) =>
  tellChange('provider', serviceId, [
    ...staffWith(customerCode, business.purchase, 'sourcing', 'cart'),
    ...readersOf('provider', serviceId),
  ])

/** Ends a relation, on both sides. */
export function endService(service: Readonly<Service>) {
  services.remove(service.serviceId)
  tellOfChange(service)
  tellBuyers(service)
}

/** Takes everyone out of a group of a book. */
export function leaveGroup(owner: string, contactsGroupId: string) {
  const orgCode = employees.get(owner)?.orgCode ?? owner
  for (const { serviceId, groups } of [
    ...services.filter({ orgCode }),
    ...services.filter({ customerCode: orgCode }),
  ])
    if (groups[owner] === contactsGroupId) services.change(serviceId, { groups: { ...groups, [owner]: '' } })
}
