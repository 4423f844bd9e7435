import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'

const change = changeOf('customer')

/** The customers whom an employee serves. */
export const empCustomerApi = {
  getPersonalCustomer: (orgCustomerId: string, orgCode: string) =>
    read('emp/customer/getPersonalCustomer', { orgCustomerId }, { orgCode }),
  getOrgCustomer: (orgCustomerId: string, orgCode: string) =>
    read('emp/customer/getOrgCustomer', { orgCustomerId }, { orgCode }),
  listServiceEmployee: (orgCode: string, orgCustomerId: string) =>
    read('emp/customer/listServiceEmployee', { orgCustomerId }, { orgCode }),

  /** Who wants to become a customer through the employee. */
  listApplyCustomer: (orgCode: string) => read('emp/customer/listApplyCustomer', {}, { orgCode }),
  agreeCustomerApply: (orgCode: string, customerApplyId: string) =>
    change('emp/customer/agreeCustomerApply', { customerApplyId }, { orgCode }),
  refuseCustomerApply: (orgCode: string, customerApplyId: string) =>
    change('emp/customer/refuseCustomerApply', { customerApplyId }, { orgCode }),
}
