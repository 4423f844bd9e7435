import type { FoundPerson } from '@contract/contacts'
import { isFoundBy } from '@rules/search'
import { friends } from '../contacts/friend'
import { asEmployee, identityOf, type Identity } from '../identity/identity'
import { noteNameOf } from '../identity/note-name'
import { nameFor, profileOf } from '../identity/profile'
import { employees } from '../organisation/employee'
import { relationOf } from './relation'

/** Friends and colleagues, nobody twice. */
function acquaintancesOf({ identyCode, orgCode }: Identity) {
  const known = new Map<string, Identity>()
  for (const colleague of orgCode ? employees.filter({ orgCode, state: 1 }) : [])
    known.set(colleague.orgEmployeeNo, asEmployee(colleague))
  for (const { targetIdentyType, targetIdentyCode } of friends.filter({ myIdentyCode: identyCode }))
    known.set(targetIdentyCode, identityOf(targetIdentyType, targetIdentyCode))
  known.delete(identyCode)
  return [...known.values()]
}

/** Whom an identity knows by a name that holds the keyword. */
export const findPeople = (mine: Identity, keyword: string): FoundPerson[] =>
  acquaintancesOf(mine).flatMap((target) => {
    const profile = profileOf(target.identyType, target.identyCode)
    const targetName = nameFor(mine, profile)
    const targetNoteName = noteNameOf(mine, target)
    if (![targetName, targetNoteName].some((name) => isFoundBy(name, keyword))) return []
    return {
      myIdentyType: mine.identyType,
      myIdentyCode: mine.identyCode,
      myImUserId: profileOf(mine.identyType, mine.identyCode).imUserId,
      targetIdentyType: target.identyType,
      targetIdentyCode: target.identyCode,
      targetImUserId: profile.imUserId,
      targetName,
      targetNoteName,
      targetLogo: profile.logo,
      targetOrgName: profile.orgName,
      bizRelation: relationOf(mine, target),
    }
  })
