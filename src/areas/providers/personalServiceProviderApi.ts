import { contactsSync } from '@/areas/contacts/contactsSync'
import { change, read } from '@/shell/http'

/** The service providers of the person. */
export const personalServiceProviderApi = {
  /** An employee's organisation serves the identity from now on, or is asked to by who has not scanned the code. */
  addOrgServiceEmpApply: (targetEmpCode: string, qrcode: string | undefined, orgCode: string) =>
    change('friends/addOrgServiceEmpApply', { targetEmpCode, qrcode }, { orgCode }),
  /** All of them without keywords. */
  queryOrgServiceOfAccount: (keywords?: string) =>
    read('serviceProvider/personalServiceProvider/queryOrgServiceOfAccount', { keywords }),
  getOrgServiceDetail: (orgServiceId: string) =>
    read('serviceProvider/personalServiceProvider/getOrgServiceDetail', { orgServiceId }),
  getShopBizOfOrgService: (orgServiceId: string) =>
    read('serviceProvider/personalServiceProvider/getShopBizOfOrgService', { orgServiceId }),
  async deleteOrgService(orgServiceId: string) {
    await change('serviceProvider/personalServiceProvider/deleteOrgService', { orgServiceId })
    contactsSync.delServiceProviderSync(orgServiceId)
  },
}
