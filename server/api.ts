import { addressOf, final, type ApiReply } from '@contract/calls'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { areas } from './areas'
import { checkAsk } from './ask'
import type { Call } from './call'
import { transaction } from './database'
import { receive } from './files'
import { once } from './once'
import { moment } from './reach'
import { accounts } from './records/account/account'
import { sessionOf } from './records/account/session'
import { asEmployee, personal } from './records/identity/identity'
import { findEmployee } from './records/organisation/employee'
import { checkCall } from './records/organisation/role'
import { shops } from './records/trade/shop'
import { signedOut, refuse, Refusal } from './refuse'

/** What can be called without being signed in. */
const open = /^(app\/|validate\/get(Login|Reg)Sms$|login\/(?!loginOut$))/

const handlers = areas as Record<string, (call: Call<unknown>) => unknown>

/** These calls name the organisation for which the caller acts in what they ask, some only by its shop. */
const naming: [path: RegExp, orgCodeIn: (ask: Record<string, unknown>) => unknown][] = [
  [
    /^(shop\/mgr|mgr\/org\/auth-material)\//,
    ({ orgCode, shopCode }) => orgCode ?? shops.get(String(shopCode))?.orgCode,
  ],
  [/^purchasesCart\//, ({ myOrgCode }) => myOrgCode],
  [/^(supply\/goods\/search|mgr\/org\/purchases)\//, ({ indentityCode }) => indentityCode],
]
const namedIn = (path: string, ask: unknown) =>
  naming.find(([calls]) => calls.test(path))?.[1]((ask ?? {}) as Record<string, unknown>)

/** Who is signed in with the token of a request; nobody where it does not hold. */
function callerOf({ headers }: FastifyRequest) {
  const token = /^Bearer (.+)$/.exec(headers.authorization ?? '')?.[1] ?? ''
  const session = sessionOf(token)
  return { token, session, caller: session && accounts.get(session.userAccountNo) }
}

/** Who makes the call. Refuses it where the person or the organisation is missing. */
function identify(path: string, request: FastifyRequest, known = callerOf(request), ask?: unknown) {
  const { token, session, caller } = known
  const orgCode = String(request.headers.orgcode || (namedIn(path, ask) ?? ''))
  const employee = caller && orgCode ? findEmployee(caller.userAccountNo, orgCode) : undefined
  if (!open.test(path)) {
    if (!caller) throw signedOut()
    if (orgCode && !employee) throw refuse('您现在不能使用该组织的身份', final)
  }
  return {
    token,
    origin: `${request.protocol}://${request.host}`,
    from: request.ip,
    member: employee,
    get session() {
      if (!session) throw signedOut()
      return session
    },
    get caller() {
      if (!caller) throw signedOut()
      return caller
    },
    get employee() {
      if (!employee) throw refuse('请先选择组织身份')
      return employee
    },
    get identity() {
      return employee ? asEmployee(employee) : personal(this.caller)
    },
  }
}

/** SQLite's words for a full disk, which not every error has as a number, and the system's sign. */
const isFull = ({ message, code }: Error & { code?: string }) =>
  message.includes('disk is full') || code === 'ENOSPC'

/** A phone whose login is refused here signs out, and keeps it where no answer comes. */
const looksAtLogin = /^login\/(checkLoginState|getTokenByRefreshToken)$/

/** What the person is told of a call that failed. A fault of the server is thrown on. */
function refusal(path: string, error: unknown): ApiReply {
  if (error instanceof Refusal) return { code: error.code, msg: error.message, data: error.data }
  if (!isFull(error as Error) || looksAtLogin.test(path)) throw error
  console.error('The disk is full', error)
  return { code: 0, msg: '服务器存储空间不足，请稍后再试', data: null }
}

/** Runs a call as one transaction: what it changed is on the disk before the answer goes out. */
async function run(path: string, request: FastifyRequest): Promise<ApiReply> {
  // Who uploads may have signed out by the time the files have come.
  const given = await receive(request, () => identify(path, request).caller.userAccountNo)
  return transaction(() => {
    const known = callerOf(request)
    const userAccountNo = open.test(path) ? undefined : known.caller?.userAccountNo
    const { 'request-id': id, 'begun-again': again, orgcode = '' } = request.headers
    return once({ path, id, again: !!again, userAccountNo, orgCode: String(orgcode) }, () => {
      const call = Object.assign(identify(path, request, known, given.ask), given)
      checkAsk(request, path, given.ask)
      checkCall(call.member, path, given.ask as object)
      const data = handlers[path]!(call) ?? null
      return { code: 1, msg: '操作成功', data }
    })
  })
}

/** Answers the calls of all areas. */
export function serveApi(app: FastifyInstance) {
  for (const path of Object.keys(handlers))
    app.post(addressOf(path), async (request, reply) => {
      const answer = await run(path, request).catch((error) => refusal(path, error))
      return reply
        .code(answer.code === -401 ? 401 : 200)
        .header('moment', moment())
        .send(answer)
    })
}
