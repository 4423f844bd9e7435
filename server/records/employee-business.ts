import type { EmployeeBusiness } from '@contract/members'
import { withQuery } from '@rules/addresses'
import { businessNames } from '@rules/businesses'
import { refuse } from '../call'
import { changeEmployee, isManager, type Employee } from './employee'
import { business, isOpen, organisations } from './organisation'

const managerRole = {
  [business.shop]: 'shopManager',
  [business.supply]: 'supplyManager',
  [business.purchase]: 'purchaseManager',
  [business.stock]: 'stockManager',
  [business.quick]: 'quickManager',
} as const

type BizType = keyof typeof managerRole

/** A business that the employee's organisation has opened; refuses every other. */
export function openBusiness({ orgCode }: Readonly<Employee>, bizType: number | string) {
  const type = Number(bizType) as BizType
  if (!managerRole[type] || !isOpen(organisations.get(orgCode)!, type)) throw refuse('该业务未开通')
  return type
}

const manages = (employee: Readonly<Employee>, type: BizType) => employee[managerRole[type]] === 1

export const worksIn = (employee: Readonly<Employee>, type: number) =>
  employee.bizTypes.includes(type) || (type in managerRole && manages(employee, type as BizType))

const without = (types: readonly number[], type: number) => types.filter((one) => one !== type)

export function joinBusiness(employee: Readonly<Employee>, type: BizType) {
  if (isManager(employee)) throw refuse('管理员拥有所有权限,无需设置')
  if (!worksIn(employee, type))
    changeEmployee(employee.orgEmployeeNo, { bizTypes: [...employee.bizTypes, type] })
}

export const leaveBusiness = ({ orgEmployeeNo, bizTypes }: Readonly<Employee>, type: BizType) =>
  changeEmployee(orgEmployeeNo, { bizTypes: without(bizTypes, type), [managerRole[type]]: 0 })

/** Whoever manages a business no more still works in it. */
export function setBusinessManager(employee: Readonly<Employee>, type: BizType, on: boolean) {
  if (!worksIn(employee, type)) throw refuse('该员工未加入该业务')
  changeEmployee(employee.orgEmployeeNo, {
    bizTypes: [...without(employee.bizTypes, type), type],
    [managerRole[type]]: on ? 1 : 0,
  })
}

/** The organisation's businesses, as one member has them. */
export function businessesOf(employee: Readonly<Employee>): EmployeeBusiness[] {
  const { orgCode, orgEmployeeNo } = employee
  const open = Object.values(business).filter((type) => isOpen(organisations.get(orgCode)!, type))
  return open.map((type) => {
    const [member, businessManager] = [worksIn(employee, type), manages(employee, type)]
    return {
      orgBusiness: { businessType: type, businessName: businessNames[type]! },
      orgBizEmployeeId: member ? `${orgEmployeeNo}-${type}` : '',
      businessManager,
      employeeBizName: businessManager ? '管理员' : member ? '员工' : '',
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
