import { employees, isManager, type Employee } from './employee'
import { manages } from './employee-business'
import { business } from './organisation'
import { belongsTo, runsTeam, teamIdOf } from './team'

/** What a call may name; nothing of it has been checked. */
interface Asked {
  orgEmployeeNo?: string
  orgTeamId?: string
  orgTeamEmployeeId?: string
  orgBizType?: number | string
}
type Role = (employee: Readonly<Employee>, asked: Asked) => boolean

const teamIn = ({ orgTeamId, orgTeamEmployeeId }: Asked) => orgTeamId ?? teamIdOf(orgTeamEmployeeId ?? '')

const anyEmployee: Role = () => true
const mainManager: Role = (employee) => employee.mainManager === 1
/** The main manager's own data are nobody else's business. */
const managerOfMember: Role = (employee, { orgEmployeeNo = '' }) =>
  mainManager(employee, {}) || (isManager(employee) && employees.get(orgEmployeeNo)?.mainManager !== 1)
const managerOrSelf: Role = (employee, { orgEmployeeNo }) =>
  isManager(employee) || employee.orgEmployeeNo === orgEmployeeNo
const teamManager: Role = (employee, asked) => runsTeam(employee, teamIn(asked))
const teamMember: Role = (employee, asked) => belongsTo(employee, teamIn(asked))
const managerOf =
  (type: number): Role =>
  (employee) =>
    isManager(employee) || manages(employee, type)
const businessManager: Role = (employee, asked) => managerOf(Number(asked.orgBizType))(employee, asked)

/** Who may make the calls that begin so, for an organisation. The first line that fits counts; all else is free. */
const rights: [start: string, role: Role][] = [
  ['mgr/org/permission/setOrgSubManager', mainManager],
  ['mgr/org/permission/cancleOrgSubManager', mainManager],
  ['mgr/org/org-employee/updateEmployeeState', mainManager],
  ['mgr/org/org-employee/updateEmployeeInfo', managerOfMember],
  ['mgr/org/org-employee/getEmployeeAuthInfo', managerOfMember],
  ['mgr/org/org-team-employee/', teamManager],
  ['mgr/org/org-team/setManager', teamManager],
  ['mgr/org/org-team/cancelManager', teamManager],
  ['mgr/org/org-biz-employee/', businessManager],
  ['mgr/shop/', managerOf(business.shop)],
  ['mgr/quick-trade/', managerOf(business.quick)],
  ['mgr/quickTrade/', managerOf(business.quick)],
  ['mgr/purchase/', managerOf(business.purchase)],
  ['mgr/supply/', managerOf(business.supply)],
  // Where a buyer pays to, and where staff send what they have ordered for a customer.
  ['mgr/public/info/', managerOf(business.quick)],
  ['mgr/org/address/org-relation-address/', managerOf(business.shop)],
  ['mgr/', isManager],
  ['org/mgr/', isManager],
  ['employee-apply/inviteNewEmployee', isManager],
  ['emp/info/getBaseOrgEmployee', managerOrSelf],
  ['emp/team/listMyTeams', anyEmployee],
  ['emp/team/', teamMember],
  ['emp/', anyEmployee],
]

export function mayCall(employee: Readonly<Employee> | undefined, path: string, asked: Asked) {
  const [, role] = rights.find(([start]) => path.startsWith(start)) ?? []
  return !role || (employee !== undefined && role(employee, asked))
}
