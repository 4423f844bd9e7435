import type { StaffChange } from '@contract/customers'
import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'
import { showBook } from './serviceBook'

const change = changeOf('provider')

/** An organisation's service providers as its managers run them. */
export const orgServiceApi = {
  listOrgService: (orgCode: string) =>
    showBook(read('mgr/org/org-service/listOrgService', {}, { orgCode }), orgCode),
  queryOrgService: (orgCode: string, keywords: string) =>
    read('mgr/org/org-service/queryOrgService', { keywords }, { orgCode }),
  getOrgService: (orgServiceId: string, orgCode: string) =>
    read('mgr/org/org-service/getOrgService', { orgServiceId }, { orgCode }),
  moveToGroup: (orgCode: string, orgServiceId: string, groupId: string | null) =>
    change('mgr/org/org-service/moveToGroup', { orgServiceId, groupId }, { orgCode }),
  listServiceEmployee: (orgCode: string, orgServiceId: string) =>
    read('mgr/org/org-service/listServiceEmployee', { orgServiceId }, { orgCode }),
  setServiceEmp: (orgCode: string, orgServiceId: string, changes: StaffChange[]) =>
    change(
      'mgr/org/org-service/setServiceEmp',
      { orgServiceId, orgEmployeeJson: JSON.stringify(changes) },
      { orgCode },
    ),
  deleteOrgService: (orgCode: string, orgServiceId: string) =>
    change('mgr/org/org-service/deleteOrgService', { orgServiceId }, { orgCode }),

  listSuppliers: (orgCode: string) => read('org/mgr/org-service/listSuppliers', {}, { orgCode }),
  getSupplierInfo: (orgServiceId: string, orgCode: string) =>
    read('org/mgr/org-service/getSupplierInfo', { orgServiceId }, { orgCode }),
  getSupplierPersonInfo: (orgCode: string, orgServiceId: string, orgEmployeeNo: string) =>
    read('org/mgr/org-service/getSupplierPersonInfo', { orgServiceId, orgEmployeeNo }, { orgCode }),
}
