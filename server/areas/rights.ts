import type { RightsCalls } from '@contract/rights'
import { frontDesk } from '@rules/businesses'
import { pick } from '@rules/pick'
import { $validate } from '@rules/validate'
import type { Handlers } from '../call'
import { plainCategory } from '../records/common/category'
import {
  changeEmployee,
  isManager,
  memberOf,
  membersOf,
  rowOf,
  type Employee,
} from '../records/organisation/employee'
import {
  joinBusiness,
  leaveBusiness,
  manages,
  openBusiness,
  placeIn,
  worksIn,
} from '../records/organisation/employee-business'
import { orgCategories } from '../records/organisation/org-category'
import { grant, permissionTree } from '../records/organisation/permission'
import { refuse } from '../refuse'

const staffOf = ({ orgCode }: Readonly<Employee>, type: number) =>
  membersOf(orgCode).filter((member) => worksIn(member, type))

function listIn(json: string): Record<string, unknown>[] {
  const list: unknown = $validate.checkJsonStr(json) ? JSON.parse(json) : undefined
  if (!Array.isArray(list)) throw refuse('提交的内容有误')
  return list.filter((entry) => typeof entry === 'object' && entry !== null)
}

export const rights: Handlers<RightsCalls> = {
  'mgr/org/org-biz-employee/getOrgBizEmployeeList'({ employee, ask }) {
    const type = Number(ask.orgBizType)
    return staffOf(employee, type).map((member) => ({
      ...pick(member, 'orgEmployeeNo', 'employeeName', 'employeeLogo', 'mainManager', 'subManager'),
      ...pick(member, 'shopManager', 'supplyManager', 'purchaseManager', 'stockManager', 'quickManager'),
      orgBizEmployeeId: placeIn(member, type),
    }))
  },
  'mgr/org/org-biz-employee/getOrgBizEmployeeRelList'({ employee, ask }) {
    const type = openBusiness(employee, ask.orgBizType)
    return membersOf(employee.orgCode).map((member) => {
      // The main manager has every right without a place.
      const settled = worksIn(member, type) || member.mainManager === 1
      return { ...rowOf(member), checked: settled, disabled: settled }
    })
  },
  'mgr/org/org-biz-employee/removeOrgBizEmployee'({ employee, ask }) {
    const type = openBusiness(employee, ask.orgBizType)
    const member = staffOf(employee, type).find((one) => placeIn(one, type) === ask.orgBizEmployeeId)
    if (!member) throw refuse('该员工未加入该业务')
    if (manages(member, type) && !isManager(employee)) throw refuse('您没有该操作权限')
    leaveBusiness(member, type)
  },
  'mgr/org/org-biz-employee/addOrgBizEmployee'({ employee, ask }) {
    const type = openBusiness(employee, ask.orgBizType)
    for (const orgEmployeeNo of ask.orgEmployeeNos.split(','))
      joinBusiness(memberOf(employee.orgCode, orgEmployeeNo), type)
  },

  'mgr/org/org-biz-employee/listReceptionSelectEmployee': ({ employee }) => ({
    orgEmployeeList: membersOf(employee.orgCode).map((member) => ({
      ...rowOf(member),
      checked: worksIn(member, frontDesk),
    })),
    receptionEmps: staffOf(employee, frontDesk).map(({ orgEmployeeNo }) => ({ orgEmployeeNo })),
  }),
  'mgr/org/org-biz-employee/setOrgReception'({ employee, ask }) {
    for (const { type, orgEmployeeNo } of listIn(ask.orgEmployeeJson)) {
      const member = memberOf(employee.orgCode, String(orgEmployeeNo))
      const others = member.bizTypes.filter((one) => one !== frontDesk)
      changeEmployee(member.orgEmployeeNo, { bizTypes: type === 'add' ? [...others, frontDesk] : others })
    }
  },

  'mgr/org/permission/getOrgBizEmployeePermissionList': ({ employee, ask }) =>
    permissionTree(memberOf(employee.orgCode, ask.orgEmployeeNo), Number(ask.orgBizType)),
  'mgr/org/permission/saveOrgBizEmployeePermission'({ employee, ask }) {
    const type = openBusiness(employee, ask.orgBizType)
    const member = memberOf(employee.orgCode, ask.orgEmployeeNo)
    if (!worksIn(member, type)) throw refuse('该员工未加入该业务')
    const granted = ask.permissionList ? listIn(ask.permissionList) : []
    grant(
      member,
      type,
      granted.map(({ permissionId, expData }) => ({ permissionId: Number(permissionId), expData })),
    )
  },
  'mgr/org/category/listOrgCategory': ({ employee: { orgCode } }) =>
    orgCategories.filter({ orgCode }).map(plainCategory),
}
