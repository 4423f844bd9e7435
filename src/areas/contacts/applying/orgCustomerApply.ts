import type { IdentityType } from '@contract/account'
import { change } from '@/shell/http'

/** Wishes to become somebody's customer or service provider; the other side decides. */
export const orgCustomerApply = {
  /** An employee asks a person, or an employee of another organisation, to become a customer of the own one. */
  addCustomerApply: (customerType: IdentityType, customerPersonCode: string, orgCode: string) =>
    change('emp/customer/addCustomerApply', { customerType, customerPersonCode }, { orgCode }),
  /** Asks an organisation, through one of its employees, to become a service provider. */
  addServiceProviderApply: (identyType: IdentityType, orgCode: string, spEmpCode: string) =>
    identyType === 1
      ? change('customer-apply/addServiceProviderApplyByPerson', { spEmpCode })
      : change('emp/service-provider/addServiceProviderApplyByEmp', { spEmpCode }, { orgCode }),
}
