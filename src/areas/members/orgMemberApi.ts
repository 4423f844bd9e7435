import type { SignedAsk } from '@contract/index'
import type { PhoneBookEntry } from '@contract/contacts'
import { businessNames } from '@rules/businesses'
import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'

const change = changeOf('member')

/** One file, or none where the logo stays: its address is the server's. */
const logoIn = ({ logoType, logoPath }: { logoType: 'normal' | 'add'; logoPath: string }) =>
  logoType === 'add' ? [{ name: 'empLogo', uri: logoPath }] : []

type Member = SignedAsk<'mgr/org/org-employee/updateEmployeeInfo'>
type Own = SignedAsk<'emp/info/updateMyEmpInfo'>

/** The members of an organisation, and who wants to become one. */
export const orgMemberApi = {
  pageOrgMember: (orgCode: string, pageNo: number, pageSize: number) =>
    read('mgr/org/org-employee/pageOrgEmployee', { pageNo, pageSize }, { orgCode }),
  listOrgMember: (orgCode: string) => read('mgr/org/org-employee/listOrgEmployee', {}, { orgCode }),
  /** `queryJson` holds the filter; "{}" finds everybody. */
  queryOrgEmployee: (orgCode: string, queryJson: string) =>
    read('mgr/org/org-employee/queryOrgEmployee', { queryJson }, { orgCode }),
  countEmployee: (orgCode: string) => read('emp/info/countEmployee', {}, { orgCode }),
  getEmployeeInfo: (orgCode: string, orgEmployeeNo: string) =>
    read('emp/info/getBaseOrgEmployee', { orgEmployeeNo }, { orgCode }),
  getEmployeeAuthInfo: (orgCode: string, orgEmployeeNo: string) =>
    read('mgr/org/org-employee/getEmployeeAuthInfo', { orgEmployeeNo }, { orgCode }),
  updateEmployeeInfo: (orgCode: string, member: Member) =>
    change('mgr/org/org-employee/updateEmployeeInfo', member, { files: logoIn(member), orgCode }),
  updateEmployeeState: (orgCode: string, orgEmployeeNo: string, state: 1 | -2) =>
    change('mgr/org/org-employee/updateEmployeeState', { orgEmployeeNo, state }, { orgCode }),
  setOrgSubManager: (orgCode: string, orgEmployeeNo: string) =>
    change('mgr/org/permission/setOrgSubManager', { orgEmployeeNo }, { orgCode }),
  cancleOrgSubManager: (orgCode: string, orgEmployeeNo: string) =>
    change('mgr/org/permission/cancleOrgSubManager', { orgEmployeeNo }, { orgCode }),

  getMyArchive: (orgCode: string) => read('emp/info/getMyArchive', {}, { orgCode }),
  updateMyEmpInfo: (orgCode: string, own: Own) =>
    change('emp/info/updateMyEmpInfo', own, { files: logoIn(own), orgCode }),

  listApply: (orgCode: string) => read('mgr/org/org-employee/listApply', {}, { orgCode }),
  agreeApply: (orgCode: string, applyId: string) =>
    change('mgr/org/org-employee/agreeApply', { applyId }, { orgCode }),
  refuseApply: (orgCode: string, applyId: string) =>
    change('mgr/org/org-employee/refuseApply', { applyId }, { orgCode }),
  deleteApply: (orgCode: string, applyId: string) =>
    change('mgr/org/org-employee/deleteApply', { applyId }, { orgCode }),
  getOrgApplyQrcode: (orgCode: string) => read('mgr/org/org-employee/getOrgApplyQrcode', {}, { orgCode }),
  listMobileContacts: (orgCode: string, entries: PhoneBookEntry[]) =>
    read('emp/info/listMobileContacts', { mobileContacts: encodeURI(JSON.stringify(entries)) }, { orgCode }),

  /** The names of the first four businesses in a list such as "1,3". */
  getBizTypeArr: (text?: string) =>
    (text ?? '').split(',').flatMap((type) => (Number(type) <= 4 && businessNames[Number(type)]) || []),
  listEmpBiz: (orgCode: string, orgEmployeeNo: string) =>
    read('mgr/org/org-employee/listEmpBiz', { orgEmployeeNo }, { orgCode }),
  addEmpBiz: (orgCode: string, orgEmployeeNo: string, bizType: number | string) =>
    change('mgr/org/org-employee/addEmpBiz', { orgEmployeeNo, bizType }, { orgCode }),
  cancelEmpBiz: (orgCode: string, orgEmployeeNo: string, bizType: number | string) =>
    change('mgr/org/org-employee/cancelEmpBiz', { orgEmployeeNo, bizType }, { orgCode }),
  setBizManager: (orgCode: string, orgEmployeeNo: string, bizType: number | string) =>
    change('mgr/org/org-employee/setBizManager', { orgEmployeeNo, bizType }, { orgCode }),
  cancelBizManager: (orgCode: string, orgEmployeeNo: string, bizType: number | string) =>
    change('mgr/org/org-employee/cancelBizManager', { orgEmployeeNo, bizType }, { orgCode }),
}
