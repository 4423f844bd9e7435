import type { OrgInfo, OrgReception } from '@contract/members'
import { hasAsked } from '../applying/employee-apply'
import { asEmployee, type Identity } from '../identity/identity'
import { noteNameOf } from '../identity/note-name'
import { employees, isManager } from '../organisation/employee'
import { receptionOf } from '../organisation/employee-business'
import { organisations } from '../organisation/organisation'
import { publicOrganisation } from '../organisation/public-organisation'
import { mayAdd } from './relation'

/** Whom an identity may ask at the front desk of an organisation; nobody asks themselves. */
export const receptionFor = (mine: Identity, orgCode: string): OrgReception[] =>
  receptionOf(orgCode)
    .filter(({ orgEmployeeNo }) => orgEmployeeNo !== mine.identyCode)
    .map((person) => ({ ...person, noteName: noteNameOf(mine, { identyCode: person.orgEmployeeNo }) }))

/** An organisation's own page, with what an identity may do there. */
export function orgInfoFor(mine: Identity, orgCode: string): OrgInfo {
  const orgInfo = publicOrganisation(orgCode)
  const mainManager = employees.get(orgInfo.mainManagerEmpNo)
  const employee = employees.get(mine.identyCode)
  return {
    orgInfo,
    showAdd: !!mainManager && mayAdd(mine, asEmployee(mainManager)).serviceProvider,
    hasAsked: mine.identyType === 1 && hasAsked(mine.identyCode, orgCode),
    // For an organisation its managers apply, and nobody does at their own.
    openAccountApply:
      organisations.get(orgCode)!.bank && mine.orgCode !== orgCode && (!employee || isManager(employee)),
    orgReceptions: receptionFor(mine, orgCode),
  }
}
