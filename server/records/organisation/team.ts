import type { Flag } from '@contract/calls'
import type { OrgTeam, TeamMember } from '@contract/members'
import { pick } from '@rules/pick'
import { collection } from '../../database'
import { newNo } from '../../random'
import { tellChange } from '../../reach'
import { readersOf } from '../../readers'
import { refuse } from '../../refuse'
import { checkedText } from '../../texts'
import { employees, isManager, membersChanged, workingMember, type Employee } from './employee'
import { tellPlace } from './employee-business'

/** A department of an organisation. */
interface Team extends OrgTeam {
  orgCode: string
}

interface Membership {
  orgTeamEmployeeId: string
  orgTeamId: string
  orgEmployeeNo: string
  managerLevel: Flag
}

const teams = collection<Team>('team', 'orgTeamId')
const memberships = collection<Membership>('teamEmployee', 'orgTeamEmployeeId')

export const countTeam = (orgTeamId: string) => memberships.count({ orgTeamId })

export const teamsOf = (orgCode: string) => teams.filter({ orgCode })

export const teamsOfEmployee = (orgEmployeeNo: string) =>
  memberships.filter({ orgEmployeeNo }).map(({ orgTeamId }) => teams.get(orgTeamId)!)

/** A department of the organisation; refuses every other. */
export function teamOf(orgCode: string, orgTeamId: string) {
  const team = teams.get(orgTeamId)
  if (team?.orgCode !== orgCode) throw refuse('该部门不存在')
  return team
}

/** Somebody's place in a department of the organisation. */
export function membershipOf(orgCode: string, orgTeamEmployeeId: string) {
  const membership = memberships.get(orgTeamEmployeeId)
  if (!membership) throw refuse('该员工不在部门中')
  teamOf(orgCode, membership.orgTeamId)
  return membership
}

const membershipIn = (orgTeamId: string, { orgEmployeeNo }: Readonly<Employee>) =>
  memberships.find({ orgTeamId, orgEmployeeNo })

/** A department into which an employee may look; refuses every other. */
export function ownTeam(employee: Readonly<Employee>, orgTeamId: string) {
  const team = teamOf(employee.orgCode, orgTeamId)
  if (!isManager(employee) && !membershipIn(orgTeamId, employee)) throw refuse('您不在该部门中')
  return team
}

/** Whether an employee may say who is in a department. */
export const runsTeam = (employee: Readonly<Employee>, orgTeamId: string) =>
  isManager(employee) || membershipIn(orgTeamId, employee)?.managerLevel === 1

export const teamIdOf = (orgTeamEmployeeId: string) => memberships.get(orgTeamEmployeeId)?.orgTeamId ?? ''

/** Tells the managers and all members of a department of a change, with who has just left it (`before`). */
function teamChanged({ orgCode, orgTeamId }: Pick<Team, 'orgCode' | 'orgTeamId'>, before = '') {
  const members = memberships.filter({ orgTeamId }).map(({ orgEmployeeNo }) => orgEmployeeNo)
  membersChanged(
    orgCode,
    [...members, before].flatMap((code) => employees.get(code)?.userAccountNo ?? []),
  )
}

/** Shows a change of an employee in their departments and businesses, and on the page of the organisation. */
export function staffShownAnew(employee: Readonly<Employee>) {
  const { orgCode, orgEmployeeNo, bizTypes } = employee
  teamsOfEmployee(orgEmployeeNo).forEach((team) => teamChanged(team))
  bizTypes.forEach((type) => tellPlace(employee, type))
  tellChange('organisation', orgCode, readersOf('organisation', orgCode))
}

function checkedName(orgCode: string, name: string, orgTeamId = '') {
  const teamName = checkedText(name, '部门名称', 15)
  if (!teamName) throw refuse('请输入部门名称')
  const other = teams.find({ orgCode, teamName })
  if (other && other.orgTeamId !== orgTeamId) throw refuse('该部门已存在')
  return teamName
}

export function addTeam(orgCode: string, name: string) {
  const team = teams.add({ orgTeamId: newNo(), teamName: checkedName(orgCode, name), orgCode })
  teamChanged(team)
  return team
}

export const renameTeam = ({ orgCode, orgTeamId }: Readonly<Team>, name: string) =>
  teamChanged(teams.change(orgTeamId, { teamName: checkedName(orgCode, name, orgTeamId) }))

export function removeTeam(team: Readonly<Team>) {
  const { orgTeamId } = team
  teamChanged(team)
  for (const { orgTeamEmployeeId } of memberships.filter({ orgTeamId })) memberships.remove(orgTeamEmployeeId)
  teams.remove(orgTeamId)
}

/** Takes members of the organisation into a department; who is in it stays as they are. */
export function addToTeam(team: Readonly<Team>, orgEmployeeNos: string[], managerLevel: Flag = 0) {
  const { orgCode, orgTeamId } = team
  for (const orgEmployeeNo of orgEmployeeNos)
    if (!membershipIn(orgTeamId, workingMember(orgCode, orgEmployeeNo)))
      memberships.add({ orgTeamEmployeeId: newNo(), orgTeamId, orgEmployeeNo, managerLevel })
  teamChanged(team)
}

export function setTeamManager({ orgTeamEmployeeId, orgTeamId }: Readonly<Membership>, managerLevel: Flag) {
  memberships.change(orgTeamEmployeeId, { managerLevel })
  teamChanged(teams.get(orgTeamId)!)
}

export function leaveTeam({ orgTeamEmployeeId, orgTeamId, orgEmployeeNo }: Readonly<Membership>) {
  memberships.remove(orgTeamEmployeeId)
  teamChanged(teams.get(orgTeamId)!, orgEmployeeNo)
}

export function leaveTeams(orgEmployeeNo: string) {
  for (const membership of memberships.filter({ orgEmployeeNo })) leaveTeam(membership)
}

/** Who is in a department, as one employee sees it; its managers come first. */
export const membersOfTeam = (orgTeamId: string, viewer: Readonly<Employee>): TeamMember[] =>
  memberships
    .filter({ orgTeamId })
    .sort((one, other) => other.managerLevel - one.managerLevel)
    .map((membership) => ({
      ...pick(membership, 'orgTeamEmployeeId', 'orgEmployeeNo', 'managerLevel'),
      ...pick(employees.get(membership.orgEmployeeNo)!, 'employeeName', 'employeeLogo', 'jobName', 'state'),
      myself: membership.orgEmployeeNo === viewer.orgEmployeeNo,
    }))
