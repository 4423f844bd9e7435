import { createHmac, timingSafeEqual } from 'node:crypto'
import { now } from '../clock'
import { schema, sql } from '../database'
import { secret } from '../random'
import { sessions } from '../records/account/session'
import { findIdentity, isActive, ownerOf } from '../records/identity/identity'

const lifetime = 24 * 3600

schema('CREATE TABLE IF NOT EXISTS im_key (key TEXT)')

/** Made at its first use, and kept, so that signatures outlive the server's run. */
function key() {
  const kept = sql<{ key: string }>('SELECT key FROM im_key')[0]
  return kept?.key ?? sql<{ key: string }>('INSERT INTO im_key VALUES (?) RETURNING key', secret())[0]!.key
}

const sealOf = (imUserId: string, sessionId: string, expireTime: string) =>
  createHmac('sha256', key()).update(`${imUserId} ${sessionId} ${expireTime}`).digest('base64url')

/** Proves one chat account for a day, and no longer than its person stays signed in on that phone. */
export function sign(imUserId: string, sessionId: string) {
  const expireTime = String(now() + lifetime)
  return [sessionId, expireTime, sealOf(imUserId, sessionId, expireTime)].join('.')
}

/** The session for which a signature was made; undefined when it does not prove the account. */
export function sessionBehind(imUserId: string, signature: string) {
  const [sessionId = '', expireTime = '', seal = ''] = signature.split('.')
  const [given, right] = [seal, sealOf(imUserId, sessionId, expireTime)].map((text) => Buffer.from(text))
  if (given!.length !== right!.length || !timingSafeEqual(given!, right!)) return
  if (Number(expireTime) <= now()) return
  const identity = findIdentity(imUserId)
  const session = sessions.get(sessionId)
  return identity && isActive(identity) && session?.userAccountNo === ownerOf(identity) ? session : undefined
}
