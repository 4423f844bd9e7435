import type { EmployeeBusiness } from '@contract/members'
import type { ReceptionStaff } from '@contract/providers'
import { right } from '@contract/rights'
import { withQuery } from '@rules/addresses'
import { businessNames, frontDesk, managerFields } from '@rules/businesses'
import { idsIn } from '@rules/lists'
import { staffName } from '@rules/names'
import { wholeShop } from '@rules/permission-tree'
import { pick } from '@rules/pick'
import { schema } from '../../database'
import { command, tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { changeEmployee, checkWorking, employees, isManager, type Employee } from './employee'
import { business, isOpen, organisations } from './organisation'
import { grant, permissionTree } from './permission'

export type BizType = keyof typeof managerFields

/** A business that the employee's organisation has opened; refuses every other. */
export function openBusiness({ orgCode }: Readonly<Employee>, bizType: number | string) {
  const type = Number(bizType) as BizType
  if (!managerFields[type] || !isOpen(organisations.get(orgCode)!, type)) throw refuse('该业务未开通')
  return type
}

export const manages = (employee: Readonly<Employee>, type: number) =>
  type in managerFields && employee[managerFields[type as BizType]] === 1

const rightsIn = {
  [business.shop]: right.shop,
  [business.purchase]: right.purchase,
  [business.quick]: right.quick,
}
const numbers: Record<number, Record<string, number>> = rightsIn

/** A business, and rights in it by their names, as in `business.shop, 'orders', 'refunds'`. */
export type RightsIn =
  | {
      [Type in keyof typeof rightsIn]: [type: Type, ...names: (keyof (typeof rightsIn)[Type])[]]
    }[keyof typeof rightsIn]
  | [type: number]

/** Whether somebody runs a business, or was given one of these rights in it. */
export const mayIn = (employee: Readonly<Employee>, ...[type, ...names]: RightsIn) =>
  isManager(employee) ||
  manages(employee, type) ||
  names.some((name) => employee.permissionIdList.includes(String(numbers[type]?.[name])))

/** An employee's rights in a business, as who gives them sees them. */
export const rightsOf = (employee: Readonly<Employee>, type: number) =>
  permissionTree(employee, type, mayIn(employee, type))

// Every change of an order asks who has some right, however many work there: those with any are found by an index.
const runsAny = ['mainManager', 'subManager', ...Object.values(managerFields)]
  .map((field) => `body ->> '${field}' = 1`)
  .join(' OR ')
const withRights = `body ->> 'state' = 1 AND (${runsAny} OR body -> 'permissionIdList' <> '[]')`
schema(`CREATE INDEX IF NOT EXISTS employeeWithRights ON employee (body ->> 'orgCode') WHERE ${withRights}`)

/** All who run a business of an organisation, or were given one of these rights in it. */
export const employeesWith = (orgCode: string, ...rights: RightsIn) =>
  employees
    .select(`WHERE body ->> 'orgCode' = ? AND ${withRights} ORDER BY seq`, orgCode)
    .filter((employee) => mayIn(employee, ...rights))

/** Their accounts. */
export const staffWith = (orgCode: string, ...rights: RightsIn) =>
  employeesWith(orgCode, ...rights).map(({ userAccountNo }) => userAccountNo)

/** Those whose work it is: staff with one of these rights or, where there are none, the managers. */
export function workersWith(orgCode: string, ...rights: RightsIn) {
  const able = employeesWith(orgCode, ...rights)
  const workers = able.filter((employee) => !isManager(employee))
  return workers.length ? workers : able
}

/** Tells those who run a business that an employee's part in it has changed. */
export function tellPlace({ orgCode, orgEmployeeNo, userAccountNo }: Readonly<Employee>, type: number) {
  tellChange('member', orgEmployeeNo, staffWith(orgCode, type))
  // They may manage goods of other categories now.
  if (type === business.shop) tellChange('goods', undefined, [userAccountNo])
}

/** Puts a number on the badges of all who run a business, or were given one of these rights in it. */
export function tellStaffCount(type: string, num: number, orgCode: string, ...rights: RightsIn) {
  for (const userAccountNo of staffWith(orgCode, ...rights))
    command(userAccountNo, 'updateOrgBusinessCount', { orgCode, orgBusinessCountList: [{ type, num }] })
}

/** The categories of goods in which a right in the shop holds for who has it; undefined where it holds in all. */
export function categoriesFor(employee: Readonly<Employee>, name: 'goods' | 'service') {
  if (isManager(employee) || manages(employee, business.shop)) return undefined
  const { scope, state, categoryIds } = employee.permissionScopes[right.shop[name]] ?? wholeShop
  if (!state) return []
  return scope === 1 ? undefined : idsIn(categoryIds).map(Number)
}

export const worksIn = (employee: Readonly<Employee>, type: number) =>
  employee.bizTypes.includes(type) || manages(employee, type)

/** The id of somebody's place in a business; empty for who has none. */
export const placeIn = (employee: Readonly<Employee>, type: number) =>
  worksIn(employee, type) ? `${employee.orgEmployeeNo}-${type}` : ''

const staffOf = (orgCode: string, type: number) =>
  employees.filter({ orgCode, state: 1 }).filter((employee) => worksIn(employee, type))

/** Who sits at the front desk, as outsiders see them. */
export const receptionOf = (orgCode: string): ReceptionStaff[] =>
  staffOf(orgCode, frontDesk).map((employee) => ({
    ...pick(employee, 'orgEmployeeNo', 'employeeLogo', 'outsideState'),
    employeeName: staffName(employee),
    employeeImUserId: employee.imUserId,
    outsideEmployeeName: employee.outsideState === 1 ? employee.outsideEmployeeName : '',
    outsideJobName: employee.outsideState === 1 ? employee.outsideJobName : '',
  }))

const without = (types: readonly number[], type: number) => types.filter((one) => one !== type)

export function joinBusiness(employee: Readonly<Employee>, type: BizType) {
  if (employee.mainManager === 1) throw refuse('主管理员拥有所有权限,无需设置')
  checkWorking(employee)
  if (!worksIn(employee, type))
    changeEmployee(employee.orgEmployeeNo, { bizTypes: [...employee.bizTypes, type] })
  tellPlace(employee, type)
}

/** The rights in the business go as well. */
export function leaveBusiness(employee: Readonly<Employee>, type: BizType) {
  const bizTypes = without(employee.bizTypes, type)
  grant(changeEmployee(employee.orgEmployeeNo, { bizTypes, [managerFields[type]]: 0 }), type, [])
  tellPlace(employee, type)
}

/** Who stops managing a business still works in it. */
export function setBusinessManager(employee: Readonly<Employee>, type: BizType, on: boolean) {
  if (!worksIn(employee, type)) throw refuse('该员工未加入该业务')
  if (on) checkWorking(employee)
  changeEmployee(employee.orgEmployeeNo, {
    bizTypes: [...without(employee.bizTypes, type), type],
    [managerFields[type]]: on ? 1 : 0,
  })
  tellPlace(employee, type)
}

/** The organisation's businesses, as one member has them. */
export function businessesOf(employee: Readonly<Employee>): EmployeeBusiness[] {
  const { orgCode, orgEmployeeNo } = employee
  const open = Object.values(business).filter((type) => isOpen(organisations.get(orgCode)!, type))
  return open.map((type) => {
    const [member, businessManager] = [worksIn(employee, type), manages(employee, type)]
    return {
      orgBusiness: { businessType: type, businessName: businessNames[type]! },
      orgBizEmployeeId: placeIn(employee, type),
      businessManager,
      employeeBizName: businessManager ? '管理员' : member ? '员工' : '未加入',
      actionEvent: {
        actionType: 'navigateTo',
        actionContent: withQuery(
          '/pages/mgr/org/org-structure/employee-manage/employee-business/emp-biz-set',
          { orgCode, orgEmployeeNo, bizType: type },
        ),
      },
    }
  })
}
