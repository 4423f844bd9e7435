import type { CustomersCalls } from '@contract/customers'
import { pick } from '@rules/pick'
import type { Call, Handlers } from '../call'
import { noteReader } from '../readers'
import { findAccount } from '../records/account/account'
import { findInPhoneBook } from '../records/account/phone-book'
import {
  changeService,
  customersOf,
  endService,
  serviceBetween,
  services,
} from '../records/contacts/customer'
import { groupsOf, regroup } from '../records/contacts/group'
import { changedStaff, staffChoice, waitersOf } from '../records/contacts/relation-staff'
import { keepOut } from '../records/contacts/removal'
import { activeIdentity, asEmployee, personal } from '../records/identity/identity'
import { isManager, workingMember, type Employee } from '../records/organisation/employee'
import {
  askForService,
  decide,
  inviteCustomer,
  pendingInvitation,
  receivedCustomerApplies,
  receivedInvitations,
} from '../records/relation/customer-apply'
import {
  customerOf,
  customerRow,
  organisationCustomer,
  personalCustomer,
  searchCustomers,
} from '../records/relation/relation-books'
import { changeSupply, changeSupplySorts, supplySetting, supplySorts } from '../records/trade/goods/supply'
import { refuse } from '../refuse'
import { checkedText } from '../texts'

/** The handlers that managers and employees share: each is told by its call whom the caller may ask about. */
const own = ({ employee, ask }: { employee: Readonly<Employee>; ask: { orgCustomerId: string } }) => {
  const mine = asEmployee(employee)
  return { mine, service: customerOf(mine, ask.orgCustomerId) }
}
type OfCustomer<More = unknown> = Call<{ orgCustomerId: string } & More>

const getPersonalCustomer = (call: OfCustomer) => {
  const { mine, service } = own(call)
  return personalCustomer(mine, service)
}
const getOrgCustomer = (call: OfCustomer) => {
  const { mine, service } = own(call)
  noteReader(call.caller.userAccountNo, 'organisation', service.customerCode)
  return organisationCustomer(mine, service)
}
const listServiceEmployee = (call: OfCustomer) => {
  const { mine, service } = own(call)
  return staffChoice(mine, service, waitersOf(mine, service))
}
/** Puts a customer into a group of the organisation's book, or of the employee's own. */
const moveToGroup =
  (owner: 'orgCode' | 'identyCode') =>
  (call: OfCustomer<{ groupId: string | null }>): undefined => {
    const { mine, service } = own(call)
    regroup(service, mine[owner], call.ask.groupId)
  }

/** A customer by its kind and code, as those pages know it that set what is supplied to it. */
function supplied({ employee: { orgCode }, ask }: Call<{ customerType: 1 | 2; customerCode: string }>) {
  const { customerType, customerCode } = ask
  const service = services.find({ orgCode, customerType, customerCode })
  if (!service) throw refuse('该客户不存在')
  return service
}

/** All customers of the organisation, as its managers see them. Who only supplies them is told who they are. */
function book(employee: Readonly<Employee>) {
  const mine = asEmployee(employee)
  const rows = services
    .filter({ orgCode: mine.orgCode })
    .map((service) => customerRow(service, mine, mine.orgCode))
  if (isManager(employee)) return rows
  return rows.map((row) => ({ ...row, customerNoteName: '', contactsGroupId: '', unassigned: 0 as const }))
}

export const customers: Handlers<CustomersCalls> = {
  'mgr/org/org-customer/listOrgCustomer': ({ employee }) => ({
    customerList: book(employee),
    group: groupsOf(employee.orgCode, 4),
  }),
  'mgr/org/org-customer/queryOrgCustomer': ({ ask, employee }) => searchCustomers(book(employee), ask),
  'mgr/org/org-customer/getPersonalCustomer': getPersonalCustomer,
  'mgr/org/org-customer/getOrgCustomer': getOrgCustomer,
  'mgr/org/org-customer/setCustomerNoteName'(call) {
    const customerNoteName = checkedText(call.ask.noteName, '备注名', 20)
    changeService(own(call).service, { customerNoteName })
  },
  'mgr/org/org-customer/moveToGroup': moveToGroup('orgCode'),
  'mgr/org/org-customer/deleteCustomer'(call) {
    const { service } = own(call)
    endService(service)
    keepOut(service.orgCode, service.customerCode)
  },
  'mgr/org/org-customer/listServiceEmployee': listServiceEmployee,
  'mgr/org/org-customer/setCustomerManager'(call) {
    const { service } = own(call)
    const manager = workingMember(service.orgCode, call.ask.orgEmployeeCode).orgEmployeeNo
    changeService(service, { manager, waiters: service.waiters.filter((code) => code !== manager) })
  },
  'mgr/org/org-customer/setCustomerService'(call) {
    const { service } = own(call)
    const waiters = changedStaff(service.orgCode, service.waiters, call.ask.orgEmployeeJson)
    changeService(service, { waiters: waiters.filter((code) => code !== service.manager) })
  },

  'mgr/org/org-customer-category/getSupplySetting': (call) => supplySetting(supplied(call)),
  'mgr/org/org-customer-category/updateSupplySetting'(call) {
    changeSupply(supplied(call), { supplyState: call.ask.supplyState })
  },
  'mgr/org/org-customer-category/listSupplySorts': (call) => supplySorts(supplied(call)),
  'mgr/org/org-customer-category/updateSupplySorts'(call) {
    changeSupplySorts(supplied(call), call.ask.addSorts, call.ask.delSorts)
  },

  'mgr/org/org-customer-apply/searchNewCustomer'({ ask, employee }) {
    const account = findAccount(ask.keywords)
    if (!account) return { isCustomer: false }
    return {
      userInfo: pick(account, 'userAccountNo', 'userName', 'nickName', 'userLogo', 'userSign'),
      isCustomer: serviceBetween(asEmployee(employee), personal(account)) !== undefined,
    }
  },
  'mgr/org/org-customer-apply/invitePersonalCustomer'({ ask, employee }) {
    inviteCustomer(asEmployee(employee), activeIdentity(1, ask.userAccountNo))
  },
  'mgr/org/org-customer-apply/listMobileContacts': ({ ask, caller, employee }) =>
    findInPhoneBook(ask.mobileContacts, caller, (account) => {
      const [mine, person] = [asEmployee(employee), personal(account)]
      const orgCustomerId = serviceBetween(mine, person)?.serviceId
      const orgCustomerApplyId = pendingInvitation(mine, person)?.orgCustomerApplyId
      return { ...(orgCustomerId && { orgCustomerId }), ...(orgCustomerApplyId && { orgCustomerApplyId }) }
    }),

  'emp/customer/queryCustomerOfEmp'({ ask, employee }) {
    const mine = asEmployee(employee)
    return searchCustomers(
      customersOf(mine).map((service) => customerRow(service, mine)),
      ask,
    )
  },
  'emp/customer/moveToGroup': moveToGroup('identyCode'),
  'emp/customer/getPersonalCustomer': getPersonalCustomer,
  'emp/customer/getOrgCustomer': getOrgCustomer,
  'emp/customer/listServiceEmployee': listServiceEmployee,

  'emp/customer/addCustomerApply'({ ask, employee }) {
    inviteCustomer(asEmployee(employee), activeIdentity(ask.customerType, ask.customerPersonCode))
  },
  'customer-apply/listUnHandleCustomerApplyOfPersonal': ({ caller }) => receivedInvitations(personal(caller)),
  'customer-apply/agreePersonalCustomerApply'({ ask, caller }) {
    decide(personal(caller), ask.applyId, 1)
  },
  'customer-apply/refusePersonalCustomerApply'({ ask, caller }) {
    decide(personal(caller), ask.applyId, -1)
  },

  'customer-apply/addServiceProviderApplyByPerson'({ ask, caller }) {
    askForService(personal(caller), activeIdentity(2, ask.spEmpCode))
  },
  'emp/customer/listApplyCustomer': ({ employee }) => receivedCustomerApplies(asEmployee(employee)),
  'emp/customer/agreeCustomerApply'({ ask, employee }) {
    decide(asEmployee(employee), ask.customerApplyId, 1)
  },
  'emp/customer/refuseCustomerApply'({ ask, employee }) {
    decide(asEmployee(employee), ask.customerApplyId, -1)
  },
}
