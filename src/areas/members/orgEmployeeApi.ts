import { read } from '@/shell/http'

export const orgEmployeeApi = {
  /** An employee as people outside the organisation see them. */
  getOutsideEmployeeInfo: (orgEmployeeNo: string) =>
    read('org-employee/getOutsideEmployeeInfo', { orgEmployeeNo }),
}
