import type { OutsideUser } from '@contract/login'
import { collection } from '../../database'
import { refuse } from '../../refuse'
import { settings } from '../../settings'

/** A WeChat or QQ account that signs in as a person. */
interface OutsideAccount {
  outsideId: string
  userAccountNo: string
}

export const outsideAccounts = collection<OutsideAccount>('outsideAccount', 'outsideId')

// Stands in for WeChat and QQ, on test servers only: their user `x` gives the code `x` and holds the token `test-x`.
const tokenOf = (openId: string) => `test-${openId}`

const user = (openId: string, nickName: string) => ({ openId, accessToken: tokenOf(openId), nickName })

/** Whom a test server offers. */
export const outsideUsers = (): OutsideUser[] =>
  settings.testAids ? [user('user-1', '测试用户一'), user('user-2', '测试用户二')] : []

export function openOutside(code: string) {
  if (!settings.testAids || !code) throw refuse('微信登录失败')
  return { accessToken: tokenOf(code), openId: code }
}

/** The id under which an outside account is bound to a person. */
export function checkOutside(authType: string, accessToken: string, openId: string) {
  if (!settings.testAids || !openId || accessToken !== tokenOf(openId)) throw refuse('授权登录失败')
  return `${authType} ${openId}`
}
