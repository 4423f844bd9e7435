import type { RightsCalls } from '@contract/rights'
import { frontDesk } from '@rules/businesses'
import { selectedPermissions } from '@rules/permission-tree'
import type { Handlers } from '../call'
import {
  addStaff,
  candidatesFor,
  removeStaff,
  staffIn,
  staffRows,
} from '../records/organisation/business-staff'
import {
  changeEmployee,
  isManager,
  memberOf,
  membersOf,
  rowOf,
  workingMember,
} from '../records/organisation/employee'
import {
  manages,
  mayIn,
  openBusiness,
  rightsOf,
  tellPlace,
  worksIn,
} from '../records/organisation/employee-business'
import { grant } from '../records/organisation/permission'
import { tellOrganisation } from '../records/organisation/organisation'
import { goodsCategories } from '../records/common/category'
import { noRight, refuse } from '../refuse'
import { listIn } from '../texts'

export const rights: Handlers<RightsCalls> = {
  'mgr/org/org-biz-employee/getOrgBizEmployeeList': ({ employee, ask }) =>
    staffRows(employee, Number(ask.orgBizType)),
  'mgr/org/org-biz-employee/getOrgBizEmployeeRelList': ({ employee, ask }) =>
    candidatesFor(employee, openBusiness(employee, ask.orgBizType)),
  'mgr/org/org-biz-employee/removeOrgBizEmployee'({ employee, ask }) {
    const type = openBusiness(employee, ask.orgBizType)
    removeStaff(employee, type, ask.orgBizEmployeeId, (member) => {
      if (manages(member, type) && !isManager(employee)) throw noRight()
    })
  },
  'mgr/org/org-biz-employee/addOrgBizEmployee'({ employee, ask }) {
    addStaff(employee, openBusiness(employee, ask.orgBizType), ask.orgEmployeeNos)
  },

  'mgr/org/org-biz-employee/listReceptionSelectEmployee': ({ employee }) => ({
    orgEmployeeList: membersOf(employee.orgCode)
      .map((member) => ({ ...rowOf(member), checked: worksIn(member, frontDesk) }))
      .filter(({ state, checked }) => state === 1 || checked),
    receptionEmps: staffIn(employee, frontDesk).map(({ orgEmployeeNo }) => ({ orgEmployeeNo })),
  }),
  'mgr/org/org-biz-employee/setOrgReception'({ employee, ask }) {
    for (const { type, orgEmployeeNo } of listIn<{ type: string; orgEmployeeNo: string }>(
      ask.orgEmployeeJson,
    )) {
      const find = type === 'add' ? workingMember : memberOf
      const member = find(employee.orgCode, String(orgEmployeeNo))
      const others = member.bizTypes.filter((one) => one !== frontDesk)
      changeEmployee(member.orgEmployeeNo, { bizTypes: type === 'add' ? [...others, frontDesk] : others })
    }
    tellOrganisation(employee.orgCode)
  },

  'mgr/org/permission/getOrgBizEmployeePermissionList': ({ employee, ask }) =>
    rightsOf(memberOf(employee.orgCode, ask.orgEmployeeNo), Number(ask.orgBizType)),
  'mgr/org/permission/saveOrgBizEmployeePermission'({ employee, ask }) {
    const type = openBusiness(employee, ask.orgBizType)
    const member = memberOf(employee.orgCode, ask.orgEmployeeNo)
    if (!worksIn(member, type)) throw refuse('该员工未加入该业务')
    if (mayIn(member, type)) throw refuse('管理员拥有全部权限，不用设置')
    if (selectedPermissions(rightsOf(member, type)) !== ask.before)
      throw refuse('该员工的权限刚被修改过，请核对后再保存')
    const granted = ask.permissionList
      ? listIn<{ permissionId: number; expData: unknown }>(ask.permissionList)
      : []
    grant(
      member,
      type,
      granted.map(({ permissionId, expData }) => ({ permissionId: Number(permissionId), expData })),
    )
    tellPlace(member, type)
  },
  'mgr/org/category/listOrgCategory': () => goodsCategories,
}
