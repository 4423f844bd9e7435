import { collection } from '../database'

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
