import type { AccountRecord } from '@contract/account'
import { numberIn } from '@rules/validate'
import { collection, schema } from '../../database'
import { discard } from '../../files'
import { freeDigits, newImUserId, newNo } from '../../random'
import { command } from '../../reach'
import { outsideAccounts } from './outside-account'
import { removeReceiverAddresses } from './receiver-address'
import { endSessionsOf } from './session'

/** A person's account, which is also the personal identity. */
export interface Account extends AccountRecord {
  /** Empty once the account has ended. */
  phone: string
  /** Barred by the platform: no codes, no sign-in. */
  barred: boolean
}

/** The account that answers people who ask the platform for help. */
export const customerServiceNo = '1000'

export const secretMobile = (phone: string) => phone.replace(/^(\d{3})\d{4}/, '$1****')

/** What a new account holds, and one that has ended. */
const blank = {
  userLogo: '',
  userSign: '',
  sex: 1,
  realAuth: 0,
  fullAreaName: '',
  cancelState: 0,
  barred: false,
}

export const accounts = collection<Account, typeof blank>('account', 'userAccountNo', blank)

export const findByPhone = (phone: string) => accounts.find({ phone })

schema("CREATE INDEX IF NOT EXISTS accountUserName ON account (lower(body ->> 'userName'))")
/** Capital and small letters are the same. */
export const findByUserName = (userName: string) =>
  accounts.select("WHERE lower(body ->> 'userName') = ?", userName.toLowerCase())[0]

/** The account with this public account number, which begins with a letter, or phone number. */
export function findAccount(number: string) {
  if (/[a-z]/i.test(number)) return findByUserName(number.trim())
  const phone = numberIn(number)
  return phone ? findByPhone(phone) : undefined
}

/** Makes an account for a phone number. */
export const register = (fields: Partial<Account> & { phone: string }) =>
  accounts.add({
    userAccountNo: newNo(),
    imUserId: newImUserId(),
    userName: `vemo${freeDigits(8, (drawn) => findByUserName(`vemo${drawn}`))}`,
    nickName: `用户${fields.phone.slice(-4)}`,
    ...fields,
  })

/** Changes what a person is shown as; all their phones learn of it. */
export function changeAccount(userAccountNo: string, fields: Partial<Account>) {
  accounts.change(userAccountNo, fields)
  command(userAccountNo, 'refreshAccount', null)
}

/** Signs a person out on every phone, each of which says why. */
function shutOut(userAccountNo: string, tip: string) {
  command(userAccountNo, 'loginOutApp', { tip })
  endSessionsOf(userAccountNo)
}

export function bar(userAccountNo: string) {
  accounts.change(userAccountNo, { barred: true })
  shutOut(userAccountNo, '您的账号已被限制登录')
}

/** Ends an account for good. What others have of it stays, without a name. */
export function erase(userAccountNo: string) {
  discard(accounts.get(userAccountNo)!.userLogo)
  accounts.change(userAccountNo, { ...blank, phone: '', userName: '', nickName: '已注销用户' })
  for (const { outsideId } of outsideAccounts.filter({ userAccountNo })) outsideAccounts.remove(outsideId)
  removeReceiverAddresses(userAccountNo)
  shutOut(userAccountNo, '您的账号已注销')
}
