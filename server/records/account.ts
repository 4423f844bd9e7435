import { collection } from '../database'
import { digits, newNo } from '../random'
import { command } from '../reach'
import { endSessionsOf } from './session'

/** A person's account, which is also the personal identity. */
export interface Account {
  userAccountNo: string
  phone: string
  /** The public account number. */
  userName: string
  nickName: string
  userLogo: string
  userSign: string
  /** 1 male, 2 female. */
  sex: number
  imUserId: string
  /** 1 when real-name authentication has passed. */
  realAuth: number
  fullAreaName: string
  /** 1 while a cancellation is under way. */
  cancelState: number
  /** Barred by the platform: no codes, no sign-in. */
  barred: boolean
  /** The ids of WeChat and QQ accounts that sign in as this person. */
  boundAccounts: string[]
}

export const accounts = collection<Account>('account', 'userAccountNo')

/** The account that answers people who ask the platform for help. */
export const customerServiceNo = '1000'

export const findByPhone = (phone: string) => accounts.find((account) => account.phone === phone)

export const secretMobile = (phone: string) => phone.replace(/^(\d{3})\d{4}/, '$1****')

/** Makes an account for a phone number. */
export const register = (fields: Partial<Account> & { phone: string }) =>
  accounts.add({
    userAccountNo: newNo(),
    userName: `vemo${digits(8)}`,
    nickName: `用户${fields.phone.slice(-4)}`,
    userLogo: '',
    userSign: '',
    sex: 1,
    imUserId: newNo(),
    realAuth: 0,
    fullAreaName: '',
    cancelState: 0,
    barred: false,
    boundAccounts: [],
    ...fields,
  })

/** Changes what a person is shown as; all their phones learn of it. */
export function changeAccount(userAccountNo: string, fields: Partial<Account>) {
  accounts.change(userAccountNo, fields)
  command(userAccountNo, 'refreshAccount', null)
}

/** Shuts a person out, at once and on every phone. */
export function bar(userAccountNo: string) {
  accounts.change(userAccountNo, { barred: true })
  command(userAccountNo, 'loginOutApp', { tip: '您的账号已被限制登录' })
  endSessionsOf(userAccountNo)
}
