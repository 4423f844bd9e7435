import type { Nothing } from './calls'

/** Tokens with their expiry in Unix seconds. */
export interface TokenGrant {
  token: string
  tokenExpireTime: number
  refreshToken: string
  refreshTokenExpireTime: number
}

export interface RenewedTokens extends TokenGrant {
  /** The access pair beside it is new and is to be stored. */
  tokenNew: boolean
  /** The refresh pair beside it is new and is to be stored. */
  refreshTokenNew: boolean
}

export interface SignedIn extends TokenGrant {
  newAccount: boolean
}

/** Someone who can sign in as a user of WeChat or QQ. */
export interface OutsideUser {
  openId: string
  accessToken: string
  nickName: string
}

export interface LoginCalls {
  'login/phoneLogin': { ask: { phone: string; smsCode: string }; data: SignedIn }
  /** Nobody, but on a server with test aids, which stands in for WeChat and QQ. */
  'login/getOutsideUsers': { ask: Nothing; data: OutsideUser[] }
  'login/getWeixinAccessToken': { ask: { code: string }; data: { accessToken: string; openId: string } }
  'login/loginAuth': {
    ask: { authType: string; accessToken: string; phone: string; smsmCode: string; openId: string }
    data: SignedIn
  }
  'login/checkLoginState': { ask: { refreshToken: string }; data: RenewedTokens }
  'login/getTokenByRefreshToken': { ask: { refreshToken: string }; data: RenewedTokens }
  'login/loginOut': { ask: Nothing; data: null }
}
