import { read } from '@/shell/http'

/** The customers whom an employee serves. */
export const empCustomerApi = {
  getPersonalCustomer: (orgCustomerId: string, orgCode: string) =>
    read('emp/customer/getPersonalCustomer', { orgCustomerId }, { orgCode }),
  getOrgCustomer: (orgCustomerId: string, orgCode: string) =>
    read('emp/customer/getOrgCustomer', { orgCustomerId }, { orgCode }),
  listServiceEmployee: (orgCode: string, orgCustomerId: string) =>
    read('emp/customer/listServiceEmployee', { orgCustomerId }, { orgCode }),
}
