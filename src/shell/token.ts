import type { RenewedTokens } from '@contract/login'
import { storage } from '@/platform/storage'
import { post } from './post'
import { session } from './session'

/** A pair still counts on the phone until seven days after its expiry. */
const margin = 604800
const keys = ['token', 'tokenExpireTime', 'refreshToken', 'refreshTokenExpireTime']

let refreshing = false
let lastRefreshOk = false

function setToken(token: string, expireTime: number) {
  storage.set('token', token)
  storage.set('tokenExpireTime', expireTime)
}

function setRefreshToken(refreshToken: string, expireTime: number) {
  storage.set('refreshToken', refreshToken)
  storage.set('refreshTokenExpireTime', expireTime)
}

function setTokenAndRefresh(
  token: string,
  expireTime: number,
  refreshToken: string,
  refreshExpireTime: number,
) {
  setToken(token, expireTime)
  setRefreshToken(refreshToken, refreshExpireTime)
}

function storeRenewed(renewed: RenewedTokens | null) {
  if (renewed?.tokenNew) setToken(renewed.token, renewed.tokenExpireTime)
  if (renewed?.refreshTokenNew) setRefreshToken(renewed.refreshToken, renewed.refreshTokenExpireTime)
}

const getToken = () => storage.get<string>('token')
const getRefreshToken = () => storage.get<string>('refreshToken')
const clearLoginInfo = () => keys.forEach(storage.remove)

/** Whether the stored pairs let the person in without asking the server. */
function checkLocalLoginState() {
  const threshold = Math.floor(Date.now() / 1000 - margin)
  const counts = (key: string) => Number(storage.get(key) || 0) > threshold
  if (counts('tokenExpireTime') || counts('refreshTokenExpireTime')) return true
  clearLoginInfo()
  return false
}

const ask = (operation: string) =>
  post({
    url: `vemo/api/app/v1/login/${operation}`,
    body: { refreshToken: getRefreshToken() },
    // An access token that still holds for a while is kept.
    header: { Authorization: `Bearer ${getToken()}` },
    timeout: 5000,
  }).then((answer) => answer.data as { code: number; data: RenewedTokens | null })

async function checkLoginState() {
  const current = session.begin()
  try {
    const { code, data } = await ask('checkLoginState')
    if (!current()) return false
    if (code === 1) storeRenewed(data)
    return code === -100000 ? checkLocalLoginState() : code === 1
  } catch {
    const signedIn = current() && checkLocalLoginState()
    console.warn('向服务器验证登录状态信息出错,进行本地验证', signedIn)
    return signedIn
  }
}

/** Waits for a renewal under way: looks each second, and gives up at the fifth look. */
function waitForRefresh() {
  return new Promise<1 | 2>((resolve) => {
    let looks = 0
    const timer = setInterval(() => {
      if (++looks < 5 && refreshing) return
      clearInterval(timer)
      resolve(looks < 5 && lastRefreshOk ? 1 : 2)
    }, 1000)
  })
}

/** Renews the access token: 1 renewed, 2 not. Never two requests at a time. */
async function getTokenByRefresh(): Promise<1 | 2> {
  if (!getRefreshToken()) return 2
  if (refreshing) return waitForRefresh()
  const current = session.begin()
  refreshing = true
  lastRefreshOk = false
  try {
    const { code, data } = await ask('getTokenByRefreshToken')
    if (!current()) return 2
    lastRefreshOk = code === 1
    if (lastRefreshOk) storeRenewed(data)
    else clearLoginInfo()
    return lastRefreshOk ? 1 : 2
  } catch {
    return 2
  } finally {
    refreshing = false
  }
}

export const $token = {
  setToken,
  setRefreshToken,
  setTokenAndRefresh,
  getToken,
  getRefreshToken,
  checkLocalLoginState,
  checkLoginState,
  getTokenByRefresh,
  clearLoginInfo,
}
