import type { Flag } from '@contract/calls'
import type { EmployeeRecord } from '@contract/organisation'
import { collection } from '../database'
import { newImUserId, newNo } from '../random'
import { command } from '../reach'

export interface Employee extends EmployeeRecord {
  userAccountNo: string
  /** Whether the employee may bring the organisation new service providers, and customers. */
  addServiceProvider: Flag
  addCustomer: Flag
}

const blank = { addServiceProvider: 1, addCustomer: 1 } as const

export const employees = collection<Employee>('employee', 'orgEmployeeNo', blank)

export const employeesOf = (userAccountNo: string) => employees.filter({ userAccountNo })

export const findEmployee = (userAccountNo: string, orgCode: string) =>
  employees.find({ userAccountNo, orgCode })

export const isManager = (employee: Readonly<Employee>) =>
  employee.mainManager === 1 || employee.subManager === 1

export const managersOf = (orgCode: string) => employees.filter({ orgCode }).filter(isManager)

/** Takes a person into an organisation. */
export function addEmployee(
  fields: Partial<Employee> & Pick<Employee, 'orgCode' | 'userAccountNo' | 'employeeName'>,
) {
  const employee = employees.add({
    ...blank,
    orgEmployeeNo: newNo(),
    employeeLogo: '',
    jobName: '',
    outsideState: 0,
    outsideEmployeeName: '',
    outsideJobName: '',
    imUserId: newImUserId(),
    mainManager: 0,
    subManager: 0,
    shopManager: 0,
    supplyManager: 0,
    purchaseManager: 0,
    stockManager: 0,
    quickManager: 0,
    permissionIdList: [],
    ...fields,
  })
  command(fields.userAccountNo, 'refreshUserData', { reloadIm: true })
  return employee
}
