import type { OrgCustomer } from '@contract/contacts'
import { orgCustomerMgr } from './orgCustomerMgr'

/**
 * Customers stand in two books with pages of the same kind: `managed`, the whole organisation's as its managers keep
 * it, and each employee's own.
 */
export const bookFolder = (managed: boolean) =>
  managed ? '/pages/mgr/org/customer-manage' : '/pages/mgr/org/emp/emp-customer'

/** Those whose names hold the words; all of them without any. */
export function findCustomers(managed: boolean, orgCode: string, keywords = '') {
  const search = { keywords, groupId: null, customerType: null }
  return managed
    ? orgCustomerMgr.queryOrgCustomer(orgCode, search)
    : orgCustomerMgr.queryCustomerOfEmp(orgCode, search)
}

/** What a customer is called in a book. Managers give names to persons only; an employee's own name goes first. */
export function customerNameIn(managed: boolean, customer: OrgCustomer) {
  const { customerType, customerName, customerNoteName, noteName } = customer
  if (managed) return (customerType === 1 && customerNoteName) || customerName
  return (customerType === 1 && noteName) || customerNoteName || customerName
}
