import { now } from '../clock'
import { collection } from '../database'
import { newNo } from '../random'
import { command } from '../reach'
import { managersOf } from './employee'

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

export const countPending = (orgCode: string) => employeeApplies.count({ orgCode, state: 0 })

/** Asks to be taken into an organisation; its managers are told. */
export function askToJoin(userAccountNo: string, orgCode: string) {
  employeeApplies.add({
    employeeApplyId: newNo(),
    orgCode,
    userAccountNo,
    createTime: now(),
    handleTime: 0,
    state: 0,
  })
  for (const manager of managersOf(orgCode))
    command(manager.userAccountNo, 'refreshOrgStructure', { orgCode })
}
