import type { AsSeen } from '@contract/calls'
import type { MemberRecord, MemberRow, OrgEmployee } from '@contract/members'
import type { EmployeeRecord } from '@contract/organisation'
import type { ServiceScope } from '@contract/rights'
import { pick } from '@rules/pick'
import { collection } from '../../database'
import { newImUserId, newNo } from '../../random'
import { command, tellChange } from '../../reach'
import { refuse } from '../../refuse'
import { checkSeen, signOf } from '../../seen'
import { positionNameOf } from './position'

export interface Employee extends EmployeeRecord, MemberRecord {
  userAccountNo: string
  /** The businesses in which the employee works without managing them. */
  bizTypes: number[]
  /** Where the rights with a scope hold, by their ids. */
  permissionScopes: Record<string, ServiceScope>
}

const blank = {
  employeeNo: '',
  orgPositionId: '',
  jobType: 1,
  mobilePhone: '',
  email: '',
  state: 1,
  addServiceProvider: 1,
  addCustomer: 1,
  bizTypes: [] as number[],
  permissionScopes: {},
} as const

export const noRights = {
  mainManager: 0,
  subManager: 0,
  shopManager: 0,
  supplyManager: 0,
  purchaseManager: 0,
  stockManager: 0,
  quickManager: 0,
  permissionIdList: [] as string[],
  bizTypes: [] as number[],
} as const

export const employees = collection<Employee, typeof blank>('employee', 'orgEmployeeNo', blank)

/** As whom a person may act for organisations: who is suspended may not. */
export const employeesOf = (userAccountNo: string) => employees.filter({ userAccountNo, state: 1 })

export const findEmployee = (userAccountNo: string, orgCode: string) =>
  employees.find({ userAccountNo, orgCode, state: 1 })

/** All who belong to an organisation, also the suspended ones. */
export const membersOf = (orgCode: string) => employees.filter({ orgCode }).filter(({ state }) => state !== 0)

/** Who answers for an organisation where nobody else does. */
export const mainManagerOf = (orgCode: string) => employees.find({ orgCode, state: 1, mainManager: 1 })!

export const isMember = (userAccountNo: string, orgCode: string) =>
  employees.filter({ userAccountNo, orgCode }).some(({ state }) => state !== 0)

/** A member of the organisation; refuses everybody else. */
export function memberOf(orgCode: string, orgEmployeeNo: string) {
  const employee = employees.get(orgEmployeeNo)
  if (employee?.orgCode !== orgCode || employee.state === 0) throw refuse('该员工不存在')
  return employee
}

/** Whoever is suspended is given nothing to do. */
export function checkWorking({ state }: Readonly<Employee>) {
  if (state !== 1) throw refuse('该员工已停职')
}

/** A member who can be given something to do. */
export function workingMember(orgCode: string, orgEmployeeNo: string) {
  const employee = memberOf(orgCode, orgEmployeeNo)
  checkWorking(employee)
  return employee
}

export const isManager = (employee: Readonly<Employee>) =>
  employee.mainManager === 1 || employee.subManager === 1

export const managersOf = (orgCode: string) => [
  ...employees.filter({ orgCode, state: 1, mainManager: 1 }),
  ...employees.filter({ orgCode, state: 1, mainManager: 0, subManager: 1 }),
]

/** Who manages an organisation sees all its members, with their places; some changes are also for these accounts. */
export const membersChanged = (orgCode: string, others: string[] = []) =>
  tellChange('member', undefined, [
    ...managersOf(orgCode).map(({ userAccountNo }) => userAccountNo),
    ...others,
  ])

/** Takes a person into an organisation. */
export function addEmployee(
  fields: Partial<Employee> & Pick<Employee, 'orgCode' | 'userAccountNo' | 'employeeName'>,
) {
  const employee = employees.add({
    ...noRights,
    orgEmployeeNo: newNo(),
    employeeLogo: '',
    jobName: '',
    outsideState: 0,
    outsideEmployeeName: '',
    outsideJobName: '',
    imUserId: newImUserId(),
    ...fields,
  })
  command(fields.userAccountNo, 'refreshUserData', { reloadIm: true })
  return employee
}

/** Changes what a member is, or is shown as; the person's phones learn of it. */
export function changeEmployee(orgEmployeeNo: string, fields: Partial<Employee>) {
  const employee = employees.change(orgEmployeeNo, fields)
  membersChanged(employee.orgCode)
  command(employee.userAccountNo, 'refreshUserData', fields.state === undefined ? null : { reloadIm: true })
  return employee
}

/** Gives members a position, or takes it from them; the job title goes with it unless it was set by itself. */
export function setPosition({ orgEmployeeNo, jobType, jobName }: Readonly<Employee>, orgPositionId: string) {
  changeEmployee(orgEmployeeNo, {
    orgPositionId,
    jobName: jobType === 1 ? positionNameOf(orgPositionId) : jobName,
  })
}

/** A member in a list. */
export const rowOf = (employee: Readonly<Employee>): MemberRow => ({
  ...pick(employee, 'orgEmployeeNo', 'employeeName', 'employeeLogo', 'state', 'mainManager', 'subManager'),
  positionName: positionNameOf(employee.orgPositionId),
})

/** What forms change of a member. */
const factsOf = (employee: Readonly<Employee>) => ({
  ...rowOf(employee),
  ...pick(employee, 'orgCode', 'employeeNo', 'orgPositionId', 'jobType', 'mobilePhone', 'email'),
  ...pick(employee, 'outsideState', 'outsideEmployeeName', 'outsideJobName'),
  ...pick(employee, 'addServiceProvider', 'addCustomer'),
})

/** All that the organisation's managers read of a member. */
export function infoOf(employee: Readonly<Employee>): OrgEmployee {
  const facts = factsOf(employee)
  return { ...facts, ...signOf(facts) }
}

/** A member as somebody has found them, who changes them now. */
export function memberAsSeen(employee: Readonly<Employee>, seen: AsSeen) {
  checkSeen(factsOf(employee), seen)
  return employee
}
