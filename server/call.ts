import type { CallTable } from '@contract/calls'
import type { Account } from './records/account/account'
import type { Session } from './records/account/session'
import type { Identity } from './records/identity/identity'
import type { Employee } from './records/organisation/employee'

export interface UploadedFile {
  /** The form field that held it. */
  field: string
  /** Its name on the person's phone. */
  name: string
  /** What its content is, as the ending of a file name; `bin` when that is unknown. */
  type: string
  /** Where it lies until the call is through. `keep` takes it from there. */
  place: string
}

/** One call of the API. Reading `caller`, `session` or `employee` refuses the call where there is none. */
export interface Call<Ask> {
  readonly ask: Ask
  readonly caller: Readonly<Account>
  readonly session: Readonly<Session>
  /** The caller as a member of the organisation in the header `orgCode`. */
  readonly employee: Readonly<Employee>
  /** The caller as that member, or as a person where the header names no organisation. */
  readonly identity: Identity
  readonly files: readonly UploadedFile[]
  /** The access token as it came, whether it still holds or not. */
  readonly token: string
  /** The address under which the phone reaches this server. */
  readonly origin: string
  /** The network address that the call comes from. */
  readonly from: string
}

/**
 * One function for each call of an area. They run at once, without waiting, so that a call changes all or nothing. Where
 * the contract has no data, they give nothing.
 */
export type Handlers<Table extends CallTable<Table>> = {
  [Path in keyof Table]: (
    call: Call<Table[Path]['ask']>,
  ) => [Table[Path]['data']] extends [null] ? undefined : Table[Path]['data']
}
