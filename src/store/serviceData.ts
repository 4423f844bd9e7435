import type { ContactsGroup, OrgService } from '@contract/contacts'
import { defineStore } from 'pinia'

/** The service providers of one organisation, the one that was listed last. */
export const useServiceData = defineStore('serviceData', {
  state: () => ({ orgCode: '', orgService: [] as OrgService[], orgServiceGroup: [] as ContactsGroup[] }),
  getters: {
    /** Undefined while another organisation's book is here. */
    getBook: (state) => (orgCode: string) =>
      orgCode && state.orgCode === orgCode
        ? { serviceList: state.orgService, group: state.orgServiceGroup }
        : undefined,
  },
  actions: {
    /** Without an organisation they are in nobody's book. */
    updateOrgService(list: OrgService[], orgCode = '') {
      this.orgCode = orgCode
      this.orgService = list
    },
    updateOrgServiceGroup(list: ContactsGroup[]) {
      this.orgServiceGroup = list
    },
  },
})
