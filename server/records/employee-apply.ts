import { collection } from '../database'

/** A request to join an organisation. */
export interface EmployeeApply {
  employeeApplyId: string
  orgCode: string
  userAccountNo: string
  createTime: number
  handleTime: number
  /** 0 pending, 1 passed, -1 ignored. */
  state: 0 | 1 | -1
}

export const employeeApplies = collection<EmployeeApply>('employeeApply', 'employeeApplyId')

export const countPending = (orgCode: string) =>
  employeeApplies.filter((apply) => apply.orgCode === orgCode && apply.state === 0).length
