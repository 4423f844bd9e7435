import type { IdentityType } from './account'

/** The chat account of one identity. */
export interface ImAccount {
  imUserId: string
  /** The account number, or the employee number. */
  accountNo: string
  platAccountType: IdentityType
}
