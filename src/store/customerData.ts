import type { ContactsGroup, OrgCustomer } from '@contract/contacts'
import { defineStore } from 'pinia'

/** The customers of one organisation, the one that was listed last. */
export const useCustomerData = defineStore('customerData', {
  state: () => ({ orgCode: '', orgCustomer: [] as OrgCustomer[], customerGroup: [] as ContactsGroup[] }),
  getters: {
    /** Undefined while another organisation's book is here. */
    getBook: (state) => (orgCode: string) =>
      orgCode && state.orgCode === orgCode
        ? { customerList: state.orgCustomer, group: state.customerGroup }
        : undefined,
  },
  actions: {
    updateOrgCustomer(list: OrgCustomer[], orgCode: string) {
      this.orgCode = orgCode
      this.orgCustomer = list
    },
    updateCustomerGroup(list: ContactsGroup[]) {
      this.customerGroup = list
    },
  },
})
