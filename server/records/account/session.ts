import type { RenewedTokens, TokenGrant } from '@contract/login'
import type { PushPayload } from '@contract/push'
import { now } from '../../clock'
import { collection, schema } from '../../database'
import { hash, newNo, secret } from '../../random'
import { disconnect, push } from '../../reach'

/** A person signed in on one phone. */
export interface Session {
  sessionId: string
  userAccountNo: string
  deviceNo: string
  /** By chat account, up to which event the phone has kept everything. */
  kept: Record<string, number>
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

const blank = { kept: {} as Session['kept'] }
export const sessions = collection<Session, typeof blank>('session', 'sessionId', blank)
const tokens = collection<Token>('token', 'hash')
schema("CREATE INDEX IF NOT EXISTS tokenExpireTime ON token (body ->> 'expireTime')")

const sessionsOf = (userAccountNo: string) => sessions.filter({ userAccountNo })
const remaining = (token: Token | undefined) => (token ? token.expireTime - now() : 0)
/** In the order in which they were issued. */
const tokensOf = (sessionId: string) => tokens.filter({ sessionId })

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
  const { sessionId } = sessions.add({ sessionId: newNo(), userAccountNo, deviceNo: '' })
  const [access, refresh] = [issue(sessionId, 'access'), issue(sessionId, 'refresh')]
  return {
    token: access.text,
    tokenExpireTime: access.expireTime,
    refreshToken: refresh.text,
    refreshTokenExpireTime: refresh.expireTime,
  }
}

/** Ends a token, and what it opened. */
function end({ hash, sessionId }: Readonly<Token>) {
  tokens.remove(hash)
  disconnect(sessions.get(sessionId)!.userAccountNo, hash)
}

export function endSession(sessionId: string) {
  tokensOf(sessionId).forEach(end)
  sessions.remove(sessionId)
}

/** Ends the tokens whose time is up, and the sessions that have none left. */
export function endOldTokens() {
  for (const token of tokens.select("WHERE body ->> 'expireTime' <= ?", now())) {
    end(token)
    if (!tokensOf(token.sessionId).length) sessions.remove(token.sessionId)
  }
}

export function endSessionsOf(userAccountNo: string) {
  for (const session of sessionsOf(userAccountNo)) endSession(session.sessionId)
}

/** Only who signed in last on a phone gets pushes there. */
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

/** Notes up to which event a phone has kept a chat account; gives up to which one all phones of the person have. */
export function noteOnPhone(sessionId: string, imUserId: string, number: number) {
  const { userAccountNo, kept } = sessions.get(sessionId)!
  sessions.change(sessionId, { kept: { ...kept, [imUserId]: number } })
  return Math.min(...sessionsOf(userAccountNo).map(({ kept }) => kept[imUserId] ?? 0))
}

/** The session that a valid access token stands for. */
export function sessionOf(accessToken: string) {
  const token = find(accessToken, 'access')
  return token && remaining(token) > 0 ? sessions.get(token.sessionId) : undefined
}

/**
 * Replaces what is near its end; undefined when the refresh token no longer holds.
 * The access token at hand stays unless `renewAccess` is set or less than an hour is left to it.
 */
export function renewTokens(
  refreshToken: string,
  accessToken: string,
  { renewAccess = false } = {},
): RenewedTokens | undefined {
  const refresh = find(refreshToken, 'refresh')
  if (!refresh || remaining(refresh) <= 0) return
  const { sessionId } = refresh
  // Its use shows that it has reached the phone. Until now the older ones held too, in case it had not.
  for (const older of tokensOf(sessionId)) {
    if (older.hash === refresh.hash) break
    if (older.kind === 'refresh') end(older)
  }
  const access = find(accessToken, 'access')

  const tokenNew = renewAccess || access?.sessionId !== sessionId || remaining(access) < hour
  const refreshTokenNew = remaining(refresh) < lifetime.refresh / 2
  const newAccess = tokenNew
    ? issue(sessionId, 'access')
    : { text: accessToken, expireTime: access.expireTime }
  const newRefresh = refreshTokenNew
    ? issue(sessionId, 'refresh')
    : { text: refreshToken, expireTime: refresh.expireTime }
  return {
    token: newAccess.text,
    tokenExpireTime: newAccess.expireTime,
    tokenNew,
    refreshToken: newRefresh.text,
    refreshTokenExpireTime: newRefresh.expireTime,
    refreshTokenNew,
  }
}
