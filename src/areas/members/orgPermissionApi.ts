import { changeOf } from '@/shell/changes'
import { read } from '@/shell/http'

const change = changeOf('member')

/** What an employee may do in one business. */
export const orgPermissionApi = {
  getOrgBizEmployeePermissionList: (orgCode: string, orgEmployeeNo: string, orgBizType: number) =>
    read('mgr/org/permission/getOrgBizEmployeePermissionList', { orgEmployeeNo, orgBizType }, { orgCode }),
  saveOrgBizEmployeePermission: (
    orgCode: string,
    orgEmployeeNo: string,
    orgBizType: number,
    permissionList: string,
    before: string,
  ) =>
    change(
      'mgr/org/permission/saveOrgBizEmployeePermission',
      { orgEmployeeNo, orgBizType, permissionList, before },
      { orgCode },
    ),
  listOrgCategory: (orgCode: string) => read('mgr/org/category/listOrgCategory', {}, { orgCode }),
}
