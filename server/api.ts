import type { FastifyInstance, FastifyRequest } from 'fastify'
import { areas } from './areas'
import { signedOut, refuse, Refusal, type Call } from './call'
import { commit, reload } from './database'
import { discard, receive } from './files'
import { accounts } from './records/account'
import { findEmployee } from './records/employee'
import { asEmployee, personal } from './records/identity'
import { mayManage } from './records/role'
import { sessionOf } from './records/session'

/** What can be called without being signed in. */
const open = /^(app\/|validate\/get(Login|Reg)Sms$|login\/(?!loginOut$))/

const handlers = areas as Record<string, ((call: Call<unknown>) => unknown) | undefined>

/** Who makes the call. Refuses it where the person, the organisation or the role is missing. */
function identify(path: string, request: FastifyRequest) {
  const token = /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1] ?? ''
  const session = sessionOf(token)
  const caller = session && accounts.get(session.userAccountNo)
  const orgCode = String(request.headers.orgcode ?? '')
  const employee = caller && findEmployee(caller.userAccountNo, orgCode)
  if (!open.test(path)) {
    if (!caller) throw signedOut()
    if (orgCode && !employee) throw refuse('您不是该组织的成员')
    if (path.startsWith('mgr/') && !(employee && mayManage(employee, path))) throw refuse('您没有该操作权限')
  }
  return {
    token,
    origin: `${request.protocol}://${request.host}`,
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

/** Runs the handler. What it changed is on disk before the answer goes out, also when it refused. */
function run(handle: (call: Call<unknown>) => unknown, call: Call<unknown>) {
  try {
    const data = handle(call)
    commit()
    return data ?? null
  } catch (error) {
    discard(call.files)
    if (error instanceof Refusal) commit()
    else reload()
    throw error
  }
}

/** Answers the calls of all areas. */
export function serveApi(app: FastifyInstance) {
  app.post<{ Params: { '*': string } }>('/vemo/api/app/v1/*', async (request, reply) => {
    const path = request.params['*']
    const handle = Object.hasOwn(handlers, path) && handlers[path]
    if (!handle) return reply.callNotFound()
    try {
      const who = identify(path, request)
      const data = run(handle, Object.assign(who, await receive(request)))
      return { code: 1, msg: '操作成功', data }
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      const { code, message: msg, data } = error
      return reply.code(code === -401 ? 401 : 200).send({ code, msg, data })
    }
  })
}
