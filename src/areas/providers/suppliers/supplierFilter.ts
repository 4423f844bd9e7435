import type { Supplier } from '@contract/providers'
import { same } from '@rules/addresses'

/** What narrows a list of suppliers down; what is undefined or empty does not. */
export interface SupplierFilter {
  /** Empty for those in no group. */
  groupId?: string
  /** The numbers of categories, of which a supplier has at least one. */
  sorts: number[]
  /** Whether somebody buys from them. */
  assigned?: boolean
}

export const isIn = ({ contactsGroupId }: Supplier, groupId: string) =>
  groupId ? same(contactsGroupId, groupId) : !contactsGroupId

export const narrowed = (suppliers: Supplier[], { groupId, sorts, assigned }: SupplierFilter) =>
  suppliers.filter(
    (supplier) =>
      (groupId === undefined || isIn(supplier, groupId)) &&
      (!sorts.length || supplier.supplySorts.some((sort) => sorts.includes(sort))) &&
      (assigned === undefined || supplier.buyerList.length > 0 === assigned),
  )
