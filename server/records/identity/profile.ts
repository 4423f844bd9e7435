import type { IdentityType } from '@contract/account'
import { accounts } from '../account/account'
import { employees } from '../organisation/employee'
import { organisations } from '../organisation/organisation'

/** How an identity appears to others. */
export function profileOf(identyType: IdentityType, identyCode: string) {
  const employee = identyType === 2 ? employees.get(identyCode) : undefined
  const account = identyType === 1 ? accounts.get(identyCode) : undefined
  return {
    name: employee?.employeeName ?? account?.nickName ?? '',
    logo: employee?.employeeLogo ?? account?.userLogo ?? '',
    imUserId: employee?.imUserId ?? account?.imUserId ?? '',
    orgCode: employee?.orgCode ?? '',
    orgName: (employee && organisations.get(employee.orgCode)?.orgName) ?? '',
    outsideState: employee?.outsideState ?? 0,
    /** The name for people outside the organisation, when it has one. */
    outsideName: employee?.outsideState === 1 ? employee.outsideEmployeeName : '',
  }
}

type Profile = ReturnType<typeof profileOf>

export const isColleague = ({ orgCode }: { orgCode: string }, profile: Profile) =>
  orgCode !== '' && orgCode === profile.orgCode

/** The name that an identity is shown. */
export const nameFor = (viewer: { orgCode: string }, profile: Profile) =>
  isColleague(viewer, profile) ? profile.name : profile.outsideName || profile.name
