import { $validate } from './validate'

interface EmployeeFields {
  employeeName: string
  /** The staff number. */
  employeeNo?: string
  mobilePhone: string
  email: string
}

const { isEmpty, isMobilePhone, isEmail } = $validate

/** What is wrong with an employee's data, the first fault in the order of the form; empty when nothing is. */
export function employeeFault({ employeeName, employeeNo = '', mobilePhone, email }: EmployeeFields) {
  if (isEmpty(employeeName)) return '请输入员工姓名'
  if (!isEmpty(employeeNo) && !/^\d+$/.test(employeeNo)) return '工号只能是数字'
  if (!isEmpty(mobilePhone) && !isMobilePhone(mobilePhone)) return '手机号格式错误'
  if (!isEmpty(email) && !isEmail(email)) return '邮箱格式错误'
  return ''
}
