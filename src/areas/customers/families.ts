import type { OrgCustomer } from '@contract/contacts'
import type { PersonalCustomer } from '@contract/customers'
import { withQuery } from '@rules/addresses'
import { findIdentity } from '@rules/identity'
import { customerPage } from '@rules/pages'
import { chatConfigApi } from '@/areas/contacts/card/chatConfigApi'
import { useContactsData } from '@/store/contactsData'
import { useCustomerData } from '@/store/customerData'
import { empCustomerApi } from './empCustomerApi'
import { orgCustomerMgr } from './orgCustomerMgr'

/** Who looks at customers: the same pages for both, with what differs here. */
export interface CustomerFamily {
  isManager: boolean
  /** They only set what customers get: a tap leads there, and nowhere else. */
  supplies?: boolean
  /** Where the pages lie. */
  folder: string
  /** Those whose names hold the words; all of them without any. */
  find(orgCode: string, keywords: string): Promise<OrgCustomer[]>
  /** All that the phone has already. */
  known(orgCode: string): OrgCustomer[] | undefined
  /** What a customer is called in lists. */
  nameOf(customer: OrgCustomer): string
  api: Pick<typeof empCustomerApi, 'getPersonalCustomer' | 'getOrgCustomer'>
  /** What the viewers call a person. */
  note: {
    title: string
    field: 'customerNoteName' | 'noteName'
    save(orgCode: string, customer: PersonalCustomer, name: string): Promise<unknown>
  }
}

const everybody = { groupId: null, customerType: null }

/** An organisation's managers: their name for a customer is everybody's there. */
export const managers: CustomerFamily = {
  isManager: true,
  folder: '/pages/mgr/org/customer-manage',
  find: (orgCode, keywords) => orgCustomerMgr.queryOrgCustomer(orgCode, { ...everybody, keywords }),
  known: (orgCode) => useCustomerData().getBook(orgCode)?.customerList,
  nameOf: ({ customerType, customerName, customerNoteName }) =>
    (customerType === 1 && customerNoteName) || customerName,
  api: orgCustomerMgr,
  note: {
    title: '客户备注',
    field: 'customerNoteName',
    save: (orgCode, { relation }, name) =>
      orgCustomerMgr.setCustomerNoteName(orgCode, relation.orgCustomerId, name),
  },
}

/** Who supplies an organisation's customers without managing it. */
export const suppliers: CustomerFamily = { ...managers, isManager: false, supplies: true }

/** An employee who serves the customer, with a name for it that nobody else sees. */
export const employees: CustomerFamily = {
  isManager: false,
  folder: '/pages/mgr/org/emp/emp-customer',
  find: (orgCode, keywords) => orgCustomerMgr.queryCustomerOfEmp(orgCode, { ...everybody, keywords }),
  known: (orgCode) => findIdentity(useContactsData().contactsList, 2, orgCode)?.orgCustomerList,
  nameOf: ({ customerType, customerName, customerNoteName, noteName }) =>
    (customerType === 1 && noteName) || customerNoteName || customerName,
  api: empCustomerApi,
  note: {
    title: '设置备注',
    field: 'noteName',
    save: (myOrgCode, { userInfo: { userAccountNo: targetIdentyCode = '' } }, name) =>
      chatConfigApi.updateNoteName(
        { myIdentyType: 2, myOrgCode, targetIdentyType: 1, targetIdentyCode },
        name,
      ),
  },
}

/** What a tap on a customer opens. */
export function pageOf(
  customer: OrgCustomer,
  orgCode: string,
  { supplies, isManager }: Pick<CustomerFamily, 'supplies' | 'isManager'>,
) {
  if (!supplies) return customerPage(customer, orgCode, isManager)
  const { customerType, customerCode } = customer
  const page = `${managers.folder}/set-service/supply-set/supply-set`
  return withQuery(page, { orgCode, customerType, customerCode })
}
