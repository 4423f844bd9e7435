import { read } from '@/shell/http'

export const orgEmployeeApi = {
  /** An employee as people outside the organisation see them. */
  getOutsideEmployeeInfo: (orgEmployeeNo: string) =>
    read('org-employee/getOutsideEmployeeInfo', { orgEmployeeNo }),
  getMyEmployeeInfo: (orgCode: string) => read('emp/info/getMyEmployeeInfo', {}, { orgCode }),
  queryOrgEmployee: (orgCode: string) => read('emp/contacts/queryOrgEmployee', {}, { orgCode }),
}
