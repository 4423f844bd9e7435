import type { Flag, Nothing } from './calls'

/** An employee as people outside the organisation see them. */
export interface BusinessCard {
  orgEmployeeNo: string
  orgCode: string
  orgName: string
  orgLogo: string
  professionName: string
  employeeName: string
  employeeLogo: string
  /** 1 male, 2 female. */
  sex: number
  /** 1 when outsiders see the outside name and job title. */
  outsideState: Flag
  outsideEmployeeName: string
  outsideJobName: string
}

export interface MembersCalls {
  /** How many people wait to join the organisation. */
  'mgr/org/org-employee/getJionOrgApplyCnt': { ask: Nothing; data: number }
  'org-employee/getOutsideEmployeeInfo': { ask: { orgEmployeeNo: string }; data: BusinessCard }
}
