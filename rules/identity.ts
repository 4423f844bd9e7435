import type { IdentityType } from '@contract/account'
import { same } from './addresses'

/** Names an identity; page addresses hold the type as text. `orgCode` says nothing of the personal one. */
export interface WhichIdentity {
  identyType: IdentityType | string
  orgCode?: string
}

interface OfIdentity {
  identyType: number
  orgCode?: string | null
}

/** The record of one identity: type 1 is the personal one, whatever `orgCode` says; else the employee's there. */
export const findIdentity = <Entry extends OfIdentity>(
  list: Entry[],
  identyType: WhichIdentity['identyType'],
  orgCode?: string,
) =>
  list.find(
    (entry) => same(entry.identyType, identyType) && (same(identyType, 1) || same(entry.orgCode, orgCode)),
  )
