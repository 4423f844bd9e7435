import { refuse } from '../call'
import { settings } from '../settings'

// Stands in for WeChat and QQ, on test servers only: their user `x` gives the code `x` and holds the token `test-x`.
const tokenOf = (openId: string) => `test-${openId}`

export function openOutside(code: string) {
  if (!settings.testAids || !code) throw refuse('微信登录失败')
  return { accessToken: tokenOf(code), openId: code }
}

/** The id under which an outside account is bound to a person. */
export function checkOutside(authType: string, accessToken: string, openId: string) {
  if (!settings.testAids || !openId || accessToken !== tokenOf(openId)) throw refuse('授权登录失败')
  return `${authType} ${openId}`
}
