import { addressOf, type ApiReply } from '@contract/calls'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { areas } from './areas'
import { checkAsk } from './ask'
import { signedOut, refuse, Refusal, type Call } from './call'
import { sql, transaction } from './database'
import { receive } from './files'
import { accounts } from './records/account'
import { findEmployee } from './records/employee'
import { asEmployee, personal } from './records/identity'
import { mayCall } from './records/role'
import { sessionOf } from './records/session'

/** What can be called without being signed in. */
const open = /^(app\/|validate\/get(Login|Reg)Sms$|login\/(?!loginOut$))/

const handlers = areas as Record<string, (call: Call<unknown>) => unknown>

/** Who makes the call. Refuses it where the person, the organisation or the role is missing. */
function identify(path: string, request: FastifyRequest) {
  const token = /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1] ?? ''
  const session = sessionOf(token)
  const caller = session && accounts.get(session.userAccountNo)
  const orgCode = String(request.headers.orgcode ?? '')
  const employee = caller && orgCode ? findEmployee(caller.userAccountNo, orgCode) : undefined
  if (!open.test(path)) {
    if (!caller) throw signedOut()
    if (orgCode && !employee) throw refuse('您不是该组织的成员')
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

/** The last answers to calls that changed something. */
const answers = new Map<string, ApiReply>()
const mostAnswers = 10_000

const countChanges = () => sql<{ count: number }>('SELECT total_changes() AS count')[0]!.count

/**
 * A browser sends a call anew when its connection ends before the answer, and so does a person who has had none. What the
 * first one changed is not changed again: the second gets the same answer.
 */
function once(path: string, { headers }: FastifyRequest, answer: () => ApiReply) {
  const key = `${headers['request-id']} ${path} ${headers.authorization}`
  const first = answers.get(key)
  if (first) return first
  const before = countChanges()
  const reply = answer()
  if (headers['request-id'] && countChanges() > before) answers.set(key, reply)
  if (answers.size > mostAnswers) answers.delete(answers.keys().next().value!)
  return reply
}

/** SQLite's sign of a full disk, and the system's. */
const isFull = (error: { errcode?: number; code?: string }) => error.errcode === 13 || error.code === 'ENOSPC'

/** What the person is told of a call that failed. A fault of the server is thrown on. */
function refusal(error: unknown): ApiReply {
  if (error instanceof Refusal) return { code: error.code, msg: error.message, data: error.data }
  if (!isFull(error as object)) throw error
  console.error('The disk is full', error)
  return { code: 0, msg: '服务器存储空间不足，请稍后再试', data: null }
}

/** Runs a call as one transaction: what it changed is on the disk before the answer goes out. */
async function run(path: string, request: FastifyRequest): Promise<ApiReply> {
  // Only who is signed in can upload; they may have signed out by the time the files have come.
  if (request.isMultipart()) void identify(path, request).caller
  const given = await receive(request)
  return once(path, request, () =>
    transaction(() => {
      const call = Object.assign(identify(path, request), given)
      checkAsk(request, path, given.ask)
      if (!mayCall(call.member, path, given.ask as object)) throw refuse('您没有该操作权限')
      const data = handlers[path]!(call) ?? null
      return { code: 1, msg: '操作成功', data }
    }),
  )
}

/** Answers the calls of all areas. */
export function serveApi(app: FastifyInstance) {
  for (const path of Object.keys(handlers))
    app.post(addressOf(path), async (request, reply) => {
      const answer = await run(path, request).catch(refusal)
      return reply.code(answer.code === -401 ? 401 : 200).send(answer)
    })
}
