import type { LoginCalls, SignedIn } from '@contract/login'
import type { Handlers } from '../call'
import { accounts, findByPhone, register, type Account } from '../records/account/account'
import { checkOutside, openOutside, outsideAccounts, outsideUsers } from '../records/account/outside-account'
import { holdCommands } from '../reach'
import { endSession, renewTokens, sessionOf, startSession } from '../records/account/session'
import { useSmsCode } from '../records/account/sms-code'
import { refuse } from '../refuse'
import { settings } from '../settings'

/** The phone now reads what it shows, and opens its channel: what changes between the two is not to be missed. */
function letIn<Grant extends { token: string }>(grant: Grant) {
  holdCommands(sessionOf(grant.token)!)
  return grant
}

function signIn(account: Readonly<Account>, newAccount = false): SignedIn {
  if (account.barred) throw refuse('该账号已被限制登录')
  return { ...letIn(startSession(account.userAccountNo)), newAccount }
}

function signInByPhone(phone: string) {
  const known = findByPhone(phone)
  return signIn(known ?? register({ phone }), !known)
}

export const login: Handlers<LoginCalls> = {
  'login/phoneLogin'({ ask }) {
    useSmsCode('login', ask.phone, ask.smsCode)
    return signInByPhone(ask.phone)
  },

  'login/getOutsideUsers': outsideUsers,
  'login/getWeixinAccessToken': ({ ask }) => openOutside(ask.code),

  'login/loginAuth'({ ask }) {
    const outsideId = checkOutside(ask.authType, ask.accessToken, ask.openId)
    const bound = outsideAccounts.get(outsideId)
    if (bound) return signIn(accounts.get(bound.userAccountNo)!)
    if (!ask.phone) throw refuse('请绑定手机号', 3)
    useSmsCode('bind', ask.phone, ask.smsmCode)
    const signedIn = signInByPhone(ask.phone)
    outsideAccounts.add({ outsideId, userAccountNo: findByPhone(ask.phone)!.userAccountNo })
    return signedIn
  },

  'login/checkLoginState'({ ask, token }) {
    if (settings.loginStateUndecided) {
      settings.loginStateUndecided = false
      throw refuse('暂时无法验证登录状态', -100000)
    }
    const renewed = renewTokens(ask.refreshToken, token)
    if (!renewed) throw refuse('登录已失效')
    return letIn(renewed)
  },

  'login/getTokenByRefreshToken'({ ask, token }) {
    const renewed = renewTokens(ask.refreshToken, token, { renewAccess: true })
    if (!renewed) throw refuse('登录已失效')
    return renewed
  },

  'login/loginOut'({ session }) {
    endSession(session.sessionId)
  },
}
