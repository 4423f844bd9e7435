import { collection } from '../database'
import { newNo } from '../random'
import { command } from '../reach'

type Flag = 0 | 1

/** A person as a member of an organisation: an employee identity. */
export interface Employee {
  /** The code of the employee identity. */
  orgEmployeeNo: string
  orgCode: string
  userAccountNo: string
  employeeName: string
  employeeLogo: string
  jobName: string
  /** 1 when outsiders see the outside name and job title. */
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
  imUserId: string
  mainManager: Flag
  subManager: Flag
  shopManager: Flag
  supplyManager: Flag
  purchaseManager: Flag
  stockManager: Flag
  quickManager: Flag
  permissionIdList: string[]
}

export const employees = collection<Employee>('employee', 'orgEmployeeNo')

export const employeesOf = (userAccountNo: string) =>
  employees.filter((employee) => employee.userAccountNo === userAccountNo)

export const findEmployee = (userAccountNo: string, orgCode: string) =>
  employees.find((employee) => employee.userAccountNo === userAccountNo && employee.orgCode === orgCode)

export const isManager = (employee: Readonly<Employee>) =>
  employee.mainManager === 1 || employee.subManager === 1

export const managersOf = (orgCode: string) =>
  employees.filter((employee) => employee.orgCode === orgCode && isManager(employee))

/** Takes a person into an organisation. */
export function addEmployee(
  fields: Partial<Employee> & Pick<Employee, 'orgCode' | 'userAccountNo' | 'employeeName'>,
) {
  const employee = employees.add({
    orgEmployeeNo: newNo(),
    employeeLogo: '',
    jobName: '',
    outsideState: 0,
    outsideEmployeeName: '',
    outsideJobName: '',
    imUserId: newNo(),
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
