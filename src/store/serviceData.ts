import type { ContactsGroup, OrgService } from '@contract/contacts'
import { defineStore } from 'pinia'

/** The service providers of the organisation that was listed last. */
export const useServiceData = defineStore('serviceData', {
  state: () => ({ orgService: [] as OrgService[], orgServiceGroup: [] as ContactsGroup[] }),
  actions: {
    updateOrgService(list: OrgService[]) {
      this.orgService = list
    },
    updateOrgServiceGroup(list: ContactsGroup[]) {
      this.orgServiceGroup = list
    },
  },
})
