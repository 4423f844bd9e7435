import type { OrgInfo, OrgReception } from '@contract/members'
import { hasAsked } from '../applying/employee-apply'
import { asEmployee, ownerOf, type Identity } from '../identity/identity'
import { noteNameOf } from '../identity/note-name'
import { employees, isManager, isMember } from '../organisation/employee'
import { receptionOf } from '../organisation/employee-business'
import { organisations } from '../organisation/organisation'
import { publicOrganisation } from '../organisation/public-organisation'
import { mayAdd } from './relation'

/** The front desk of an organisation, as an identity knows it. */
export const receptionFor = (mine: Identity, orgCode: string): OrgReception[] =>
  receptionOf(orgCode).map((person) => ({
    ...person,
    noteName: noteNameOf(mine, { identyCode: person.orgEmployeeNo }),
  }))

/** An organisation's own page, with what an identity may do there. */
export function orgInfoFor(mine: Identity, orgCode: string): OrgInfo {
  const orgInfo = publicOrganisation(orgCode)
  const mainManager = employees.get(orgInfo.mainManagerEmpNo)
  const employee = employees.get(mine.identyCode)
  return {
    orgInfo,
    showAdd: !!mainManager && mayAdd(mine, asEmployee(mainManager)).serviceProvider,
    showJoin: !isMember(ownerOf(mine), orgCode),
    hasAsked: hasAsked(ownerOf(mine), orgCode),
    // For an organisation its managers apply, and nobody does at their own.
    openAccountApply:
      organisations.get(orgCode)!.bank && mine.orgCode !== orgCode && (!employee || isManager(employee)),
    // Nobody asks themselves.
    orgReceptions: receptionFor(mine, orgCode).filter(
      ({ orgEmployeeNo }) => orgEmployeeNo !== mine.identyCode,
    ),
  }
}
