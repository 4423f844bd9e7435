import type { CustomersCalls } from '@contract/customers'
import type { Handlers } from '../call'
import {
  askForService,
  decide,
  inviteCustomer,
  receivedCustomerApplies,
  receivedInvitations,
} from '../records/customer-apply'
import { asEmployee, identityOf, personal } from '../records/identity'

export const customers: Handlers<CustomersCalls> = {
  'emp/customer/addCustomerApply'({ ask, employee }) {
    inviteCustomer(asEmployee(employee), identityOf(ask.customerType, ask.customerPersonCode))
    return null
  },
  'customer-apply/listUnHandleCustomerApplyOfPersonal': ({ caller }) => receivedInvitations(personal(caller)),
  'customer-apply/agreePersonalCustomerApply'({ ask, caller }) {
    decide(personal(caller), ask.applyId, 1)
    return null
  },
  'customer-apply/refusePersonalCustomerApply'({ ask, caller }) {
    decide(personal(caller), ask.applyId, -1)
    return null
  },

  'customer-apply/addServiceProviderApplyByPerson'({ ask, caller }) {
    askForService(personal(caller), identityOf(2, ask.spEmpCode))
    return null
  },
  'emp/customer/listApplyCustomer': ({ employee }) => receivedCustomerApplies(asEmployee(employee)),
  'emp/customer/agreeCustomerApply'({ ask, employee }) {
    decide(asEmployee(employee), ask.customerApplyId, 1)
    return null
  },
  'emp/customer/refuseCustomerApply'({ ask, employee }) {
    decide(asEmployee(employee), ask.customerApplyId, -1)
    return null
  },
}
