import type { ContactsGroup, OrgCustomer } from '@contract/contacts'
import { defineStore } from 'pinia'

/** The customers of the organisation that was listed last. */
export const useCustomerData = defineStore('customerData', {
  state: () => ({ orgCustomer: [] as OrgCustomer[], customerGroup: [] as ContactsGroup[] }),
  actions: {
    updateOrgCustomer(list: OrgCustomer[]) {
      this.orgCustomer = list
    },
    updateCustomerGroup(list: ContactsGroup[]) {
      this.customerGroup = list
    },
  },
})
