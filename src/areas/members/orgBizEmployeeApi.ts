import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'

const change = changeOf('member')

/** Who works in the businesses of an organisation, and stands at its front desk. */
export const orgBizEmployeeApi = {
  getOrgBizEmployeeList: (orgCode: string, orgBizType: number) =>
    read('mgr/org/org-biz-employee/getOrgBizEmployeeList', { orgBizType }, { orgCode }),
  removeOrgBizEmployee: (orgCode: string, orgBizEmployeeId: string, orgBizType: number) =>
    change('mgr/org/org-biz-employee/removeOrgBizEmployee', { orgBizEmployeeId, orgBizType }, { orgCode }),
  getOrgBizEmployeeRelList: (orgCode: string, orgBizType: number) =>
    read('mgr/org/org-biz-employee/getOrgBizEmployeeRelList', { orgBizType }, { orgCode }),
  addOrgBizEmployee: (orgCode: string, orgEmployeeNos: string, orgBizType: number) =>
    change('mgr/org/org-biz-employee/addOrgBizEmployee', { orgEmployeeNos, orgBizType }, { orgCode }),
  listReceptionSelectEmployee: (orgCode: string) =>
    read('mgr/org/org-biz-employee/listReceptionSelectEmployee', {}, { orgCode }),
  setOrgReception: (orgCode: string, orgEmployeeJson: string) =>
    change('mgr/org/org-biz-employee/setOrgReception', { orgEmployeeJson }, { orgCode }),
}
