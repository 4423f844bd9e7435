import type { OrgApply } from '@contract/organisation'
import { collection } from '../database'

/** An application to have an organisation certified, with the person who made it. */
interface StoredOrgApply extends OrgApply {
  userAccountNo: string
}

export const orgApplies = collection<StoredOrgApply>('orgApply', 'orgApplyNo')

export const orgAppliesOf = (userAccountNo: string) => orgApplies.filter({ userAccountNo })
