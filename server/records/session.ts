import type { RenewedTokens, TokenGrant } from '@contract/login'
import type { PushPayload } from '@contract/push'
import { now } from '../clock'
import { collection } from '../database'
import { hash, newNo, secret } from '../random'
import { disconnect, push } from '../reach'

/** A person signed in on one phone. */
export interface Session {
  sessionId: string
  userAccountNo: string
  deviceNo: string
}

interface Token {
  /** All that is kept of the token itself. */
  hash: string
  kind: 'access' | 'refresh'
  sessionId: string
  expireTime: number
}

const hour = 3600
const lifetime = { access: 2 * hour, refresh: 30 * 24 * hour }
/** How long a refresh token still counts after it was replaced: the answer with the new one may get lost. */
const replacedLifetime = 60

export const sessions = collection<Session>('session', 'sessionId')
const tokens = collection<Token>('token', 'hash')

const sessionsOf = (userAccountNo: string) => sessions.filter({ userAccountNo })
/** On any phone. */
export const isSignedIn = (userAccountNo: string) => sessions.find({ userAccountNo }) !== undefined
const remaining = (token: Token | undefined) => (token ? token.expireTime - now() : 0)
const tokensOf = (sessionId: string, kind?: Token['kind']) =>
  tokens.filter({ sessionId, ...(kind && { kind }) })
const isRenewable = (sessionId: string) =>
  tokensOf(sessionId, 'refresh').some((refresh) => remaining(refresh) > 0)

function find(text: string, kind: Token['kind']) {
  const token = tokens.get(hash(text))
  return token?.kind === kind ? token : undefined
}

function issue(sessionId: string, kind: Token['kind']) {
  const text = secret()
  const expireTime = now() + lifetime[kind]
  tokens.add({ hash: hash(text), kind, sessionId, expireTime })
  return { text, expireTime }
}

export function startSession(userAccountNo: string): TokenGrant {
  for (const { sessionId } of sessionsOf(userAccountNo)) if (!isRenewable(sessionId)) endSession(sessionId)
  const { sessionId } = sessions.add({ sessionId: newNo(), userAccountNo, deviceNo: '' })
  const [access, refresh] = [issue(sessionId, 'access'), issue(sessionId, 'refresh')]
  return {
    token: access.text,
    tokenExpireTime: access.expireTime,
    refreshToken: refresh.text,
    refreshTokenExpireTime: refresh.expireTime,
  }
}

export function endSession(sessionId: string) {
  for (const token of tokensOf(sessionId)) tokens.remove(token.hash)
  sessions.remove(sessionId)
  disconnect(sessionId)
}

export function endSessionsOf(userAccountNo: string) {
  for (const session of sessionsOf(userAccountNo)) endSession(session.sessionId)
}

/** A phone belongs to who signed in on it last: nobody else's pushes reach it. */
export function bindDevice(sessionId: string, deviceNo: string) {
  for (const other of sessions.filter({ deviceNo })) sessions.change(other.sessionId, { deviceNo: '' })
  sessions.change(sessionId, { deviceNo })
}

/** Sends a push to every phone of a person. */
export function pushTo(userAccountNo: string, payload: PushPayload) {
  for (const session of sessionsOf(userAccountNo)) if (session.deviceNo) push(session.deviceNo, payload)
}

/** Moves the end of a person's tokens to the present moment. */
export function expireTokens(userAccountNo: string, kinds: Token['kind'][]) {
  for (const session of sessionsOf(userAccountNo))
    for (const token of tokensOf(session.sessionId))
      if (kinds.includes(token.kind)) tokens.change(token.hash, { expireTime: now() })
}

/** The session that a valid access token stands for. */
export function sessionOf(accessToken: string) {
  const token = find(accessToken, 'access')
  return token && remaining(token) > 0 ? sessions.get(token.sessionId) : undefined
}

/** Also for an access token that expired, as long as it can be renewed. */
export function renewableSessionOf(accessToken: string) {
  const token = find(accessToken, 'access')
  return token && isRenewable(token.sessionId) ? sessions.get(token.sessionId) : sessionOf(accessToken)
}

/**
 * Replaces what is near its end; undefined when the refresh token no longer holds.
 * The access token at hand stays unless `renewAccess` is set or less than an hour is left to it.
 */
export function renewTokens(
  refreshToken: string,
  accessToken: string,
  renewAccess: boolean,
): RenewedTokens | undefined {
  const refresh = find(refreshToken, 'refresh')
  if (!refresh || remaining(refresh) <= 0) return
  const { sessionId } = refresh
  const access = find(accessToken, 'access')

  const tokenNew = renewAccess || access?.sessionId !== sessionId || remaining(access) < hour
  const refreshTokenNew = remaining(refresh) < lifetime.refresh / 2
  // An expired access token still opens the command channel, so it is kept for as long as a phone may hold it.
  for (const old of tokensOf(sessionId, 'access'))
    if (remaining(old) < -lifetime.refresh) tokens.remove(old.hash)
  const newAccess = tokenNew
    ? issue(sessionId, 'access')
    : { text: accessToken, expireTime: access.expireTime }
  const newRefresh = refreshTokenNew
    ? issue(sessionId, 'refresh')
    : { text: refreshToken, expireTime: refresh.expireTime }
  if (refreshTokenNew)
    tokens.change(refresh.hash, { expireTime: Math.min(refresh.expireTime, now() + replacedLifetime) })
  return {
    token: newAccess.text,
    tokenExpireTime: newAccess.expireTime,
    tokenNew,
    refreshToken: newRefresh.text,
    refreshTokenExpireTime: newRefresh.expireTime,
    refreshTokenNew,
  }
}
