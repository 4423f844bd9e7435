import type { IdentityType } from '@contract/account'
import { refuse } from '../../refuse'
import { accounts, type Account } from '../account/account'
import { employees, employeesOf, type Employee } from '../organisation/employee'

/** Whom a record belongs to: a person, or a person as employee of an organisation. */
export interface Identity {
  identyType: IdentityType
  identyCode: string
  /** Empty for the personal identity. */
  orgCode: string
}

export const personal = ({ userAccountNo }: Readonly<Account>): Identity => ({
  identyType: 1,
  identyCode: userAccountNo,
  orgCode: '',
})

export const asEmployee = ({ orgEmployeeNo, orgCode }: Readonly<Employee>): Identity => ({
  identyType: 2,
  identyCode: orgEmployeeNo,
  orgCode,
})

export const identitiesOf = (account: Readonly<Account>) => [
  personal(account),
  ...employeesOf(account.userAccountNo).map(asEmployee),
]

/** An identity by its code; refuses one that does not exist. */
export function identityOf(identyType: IdentityType, identyCode: string) {
  const account = identyType === 1 && accounts.get(identyCode)
  if (account) return personal(account)
  const employee = identyType === 2 && employees.get(identyCode)
  if (!employee) throw refuse('对方不存在')
  return asEmployee(employee)
}

/** Whether somebody can act as this identity: who is suspended or has left can't. */
export function isActive({ identyCode }: Pick<Identity, 'identyCode'>) {
  const employee = employees.get(identyCode)
  return employee ? employee.state === 1 : accounts.get(identyCode)?.phone !== ''
}

/** Refuses what would need an answer of somebody, or bind them, while nobody acts as this identity. */
export function checkActive(...identities: Pick<Identity, 'identyCode'>[]) {
  if (!identities.every(isActive)) throw refuse('对方已停职或注销，暂时无法添加')
}

/** Whom a call asks for something; refuses who cannot answer. */
export function activeIdentity(identyType: IdentityType, identyCode: string) {
  const identity = identityOf(identyType, identyCode)
  checkActive(identity)
  return identity
}

/** The account number of the person behind an identity. */
export const ownerOf = ({ identyType, identyCode }: Pick<Identity, 'identyType' | 'identyCode'>) =>
  identyType === 1 ? identyCode : employees.get(identyCode)!.userAccountNo

/** Whose chat account it is. */
export function findIdentity(imUserId: string) {
  const account = accounts.find({ imUserId })
  if (account) return personal(account)
  const employee = employees.find({ imUserId })
  return employee && asEmployee(employee)
}
