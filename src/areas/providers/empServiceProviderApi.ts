import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'
import { showBook } from './serviceBook'

const change = changeOf('provider')

/** The service providers with whom an employee deals. */
export const empServiceProviderApi = {
  listOrgService: (orgCode: string) => showBook(read('emp/service-provider/listOrgService', {}, { orgCode })),
  queryOrgService: (orgCode: string, keywords: string) =>
    read('emp/service-provider/queryOrgService', { keywords }, { orgCode }),
  getOrgService: (orgServiceId: string, orgCode: string) =>
    read('emp/service-provider/getOrgService', { orgServiceId }, { orgCode }),
  moveToGroup: (orgCode: string, orgServiceId: string, groupId: string | null) =>
    change('emp/service-provider/moveToGroup', { orgServiceId, groupId }, { orgCode }),
  listServiceEmployee: (orgCode: string, orgServiceId: string) =>
    read('emp/service-provider/listServiceEmployee', { orgServiceId }, { orgCode }),
  getSupplierInfo: (orgServiceId: string, orgCode: string) =>
    read('emp/service-provider/getSupplierInfo', { orgServiceId }, { orgCode }),
  getSupplierPersonInfo: (orgCode: string, orgServiceId: string, orgEmployeeNo: string) =>
    read('emp/service-provider/getSupplierPersonInfo', { orgServiceId, orgEmployeeNo }, { orgCode }),

  /** The organisations that offer to serve the employee's own. */
  listApplyServiceProvider: (orgCode: string) =>
    read('emp/service-provider/listApplyServiceProvider', {}, { orgCode }),
  agreeServiceApply: (orgCode: string, customerApplyId: string) =>
    change('emp/service-provider/agreeServiceApply', { customerApplyId }, { orgCode }),
  refuseServiceApply: (orgCode: string, customerApplyId: string) =>
    change('emp/service-provider/refuseServiceApply', { customerApplyId }, { orgCode }),
}
