import type { IdentityType } from '@contract/account'
import { same } from '@rules/addresses'
import { $validate } from '@rules/validate'

/** An own identity and another one, as pages hand them on in their addresses and as the server is asked about them. */
export interface Sides {
  myIdentyType: IdentityType
  /** Empty for the personal identity. */
  myOrgCode: string
  targetIdentyType: IdentityType
  targetIdentyCode: string
}

type Query = Partial<Record<keyof Sides, string>>

/** Reads both from a page's address. Without an organisation the person acts, whatever else the address says. */
export function sidesOf({ myOrgCode = '', targetIdentyType, targetIdentyCode = '' }: Query): Sides {
  const isPerson = $validate.isEmpty(myOrgCode)
  return {
    myIdentyType: isPerson ? 1 : 2,
    myOrgCode: isPerson ? '' : myOrgCode,
    targetIdentyType: same(targetIdentyType, 2) ? 2 : 1,
    targetIdentyCode,
  }
}
