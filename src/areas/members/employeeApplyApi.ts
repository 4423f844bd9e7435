import { change, read } from '@/shell/http'

/** How people join an organisation: they ask, or are invited. */
export const employeeApplyApi = {
  checkOrgCode: (orgCode: string) => change('employee-apply/checkOrgCode', { orgCode }),
  joinOrg: (orgCode: string, inviteEmpNo?: string, applyType?: string) =>
    change('employee-apply/joinOrg', { orgCode, inviteEmpNo, applyType }),
  searchNewEmployee: (orgCode: string, keywords: string) =>
    read('employee-apply/searchNewEmployee', { orgCode, keywords }),
  inviteNewEmployee: (orgCode: string, userAccountNo: string) =>
    change('employee-apply/inviteNewEmployee', { userAccountNo }, { orgCode }),
  getApplyDetail: (applyId: string) => read('employee-apply/getApplyDetail', { applyId }),
  refuseInvite: (applyId: string) => change('employee-apply/refuseInvite', { applyId }),
  agreeInvite: (applyId: string) => change('employee-apply/agreeInvite', { applyId }),
}
