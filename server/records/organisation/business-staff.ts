import type { BizCandidate, OrgBizEmployee } from '@contract/rights'
import { pick } from '@rules/pick'
import { refuse } from '../../refuse'
import { memberOf, membersOf, rowOf, type Employee } from './employee'
import { joinBusiness, leaveBusiness, mayIn, placeIn, worksIn, type BizType } from './employee-business'
import { lacksRights } from './permission'

/** Who works in a business of the employee's organisation. */
export const staffIn = ({ orgCode }: Readonly<Employee>, type: number) =>
  membersOf(orgCode).filter((member) => worksIn(member, type))

export const staffRows = (employee: Readonly<Employee>, type: number): OrgBizEmployee[] =>
  staffIn(employee, type).map((member) => ({
    ...pick(member, 'orgEmployeeNo', 'employeeName', 'employeeLogo', 'state', 'mainManager', 'subManager'),
    ...pick(member, 'shopManager', 'supplyManager', 'purchaseManager', 'stockManager', 'quickManager'),
    orgBizEmployeeId: placeIn(member, type),
    lacksRights: !mayIn(member, type) && lacksRights(member, type),
  }))

export const candidatesFor = ({ orgCode }: Readonly<Employee>, type: number): BizCandidate[] =>
  membersOf(orgCode)
    .map((member) => {
      // The main manager has every right without a place.
      const settled = worksIn(member, type) || member.mainManager === 1
      return { ...rowOf(member), checked: settled, disabled: settled }
    })
    .filter(({ state, checked }) => state === 1 || checked)

export function addStaff({ orgCode }: Readonly<Employee>, type: BizType, orgEmployeeNos: string) {
  for (const orgEmployeeNo of orgEmployeeNos.split(',')) joinBusiness(memberOf(orgCode, orgEmployeeNo), type)
}

/** Takes somebody out of a business, by the id of their place, unless `check` refuses it. */
export function removeStaff(
  employee: Readonly<Employee>,
  type: BizType,
  place: string,
  check: (member: Readonly<Employee>) => void,
) {
  const member = staffIn(employee, type).find((one) => placeIn(one, type) === place)
  if (!member) throw refuse('该员工未加入该业务')
  check(member)
  leaveBusiness(member, type)
}
