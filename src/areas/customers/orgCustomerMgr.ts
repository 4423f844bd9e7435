import type { Flag } from '@contract/calls'
import type { Ask } from '@contract/index'
import type { PhoneBookEntry } from '@contract/contacts'
import type { StaffChange, SuppliedCustomer } from '@contract/customers'
import { contactsSync } from '@/areas/contacts/contactsSync'
import { matchPhoneBook } from '@/areas/contacts/applying/phoneBookMatches'
import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'
import { useCustomerData } from '@/store/customerData'

const change = changeOf('customer')

type Search = Ask<'mgr/org/org-customer/queryOrgCustomer'>

/** An organisation's customers as its managers run them, and an employee's own ones. */
export const orgCustomerMgr = {
  /** Shows the organisation's book in the store. */
  async listOrgCustomer(orgCode: string) {
    const book = await read('mgr/org/org-customer/listOrgCustomer', {}, { orgCode })
    useCustomerData().updateOrgCustomer(book.customerList, orgCode)
    useCustomerData().updateCustomerGroup(book.group)
    return book
  },
  queryOrgCustomer: (orgCode: string, search: Search) =>
    read('mgr/org/org-customer/queryOrgCustomer', search, { orgCode }),
  getPersonalCustomer: (orgCustomerId: string, orgCode: string) =>
    read('mgr/org/org-customer/getPersonalCustomer', { orgCustomerId }, { orgCode }),
  getOrgCustomer: (orgCustomerId: string, orgCode: string) =>
    read('mgr/org/org-customer/getOrgCustomer', { orgCustomerId }, { orgCode }),
  setCustomerNoteName: (orgCode: string, orgCustomerId: string, noteName: string) =>
    change('mgr/org/org-customer/setCustomerNoteName', { orgCustomerId, noteName }, { orgCode }),
  moveToGroup: (orgCode: string, orgCustomerId: string, groupId: string | null) =>
    change('mgr/org/org-customer/moveToGroup', { orgCustomerId, groupId }, { orgCode }),
  deleteCustomer: (orgCode: string, orgCustomerId: string) =>
    change('mgr/org/org-customer/deleteCustomer', { orgCustomerId }, { orgCode }),

  listServiceEmployee: (orgCode: string, orgCustomerId: string) =>
    read('mgr/org/org-customer/listServiceEmployee', { orgCustomerId }, { orgCode }),
  setCustomerManager: (orgCode: string, orgCustomerId: string, orgEmployeeCode: string) =>
    change('mgr/org/org-customer/setCustomerManager', { orgCustomerId, orgEmployeeCode }, { orgCode }),
  setCustomerService: (orgCode: string, orgCustomerId: string, changes: StaffChange[]) =>
    change(
      'mgr/org/org-customer/setCustomerService',
      { orgCustomerId, orgEmployeeJson: JSON.stringify(changes) },
      { orgCode },
    ),

  getSupplySetting: (orgCode: string, customer: SuppliedCustomer) =>
    read('mgr/org/org-customer-category/getSupplySetting', customer, { orgCode }),
  updateSupplySetting: (orgCode: string, customer: SuppliedCustomer, supplyState: Flag) =>
    change('mgr/org/org-customer-category/updateSupplySetting', { ...customer, supplyState }, { orgCode }),
  listSupplySorts: (orgCode: string, customer: SuppliedCustomer) =>
    read('mgr/org/org-customer-category/listSupplySorts', customer, { orgCode }),
  updateSupplySorts: (orgCode: string, customer: SuppliedCustomer, addSorts: number[], delSorts: number[]) =>
    change(
      'mgr/org/org-customer-category/updateSupplySorts',
      { ...customer, addSorts, delSorts },
      { orgCode },
    ),

  searchNewCustomer: (orgCode: string, keywords: string) =>
    read('mgr/org/org-customer-apply/searchNewCustomer', { keywords }, { orgCode }),
  invitePersonalCustomer: (orgCode: string, userAccountNo: string) =>
    change('mgr/org/org-customer-apply/invitePersonalCustomer', { userAccountNo }, { orgCode }),
  initMobileContacts: (orgCode: string, entries: PhoneBookEntry[]) =>
    matchPhoneBook('mgr/org/org-customer-apply/listMobileContacts', entries, orgCode),

  queryCustomerOfEmp: (orgCode: string, search: Search) =>
    read('emp/customer/queryCustomerOfEmp', search, { orgCode }),
  async moveGroupOfEmpCus(orgCode: string, orgCustomerId: string, groupId: string | null) {
    await change('emp/customer/moveToGroup', { orgCustomerId, groupId }, { orgCode })
    contactsSync.moveEmpCustomerGroupSync(orgCode, orgCustomerId, groupId)
  },

  /** The organisations that offer to serve the person. */
  listUnHandleCustomerApplyOfPersonal: () => read('customer-apply/listUnHandleCustomerApplyOfPersonal', {}),
  async agreePersonalCustomerApply(applyId: string) {
    await change('customer-apply/agreePersonalCustomerApply', { applyId })
    contactsSync.refreshServiceProvider()
  },
  refusePersonalCustomerApply: (applyId: string) =>
    change('customer-apply/refusePersonalCustomerApply', { applyId }),
}
