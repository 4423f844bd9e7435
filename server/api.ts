import type { FastifyInstance, FastifyRequest } from 'fastify'
import { areas } from './areas'
import { checkAsk } from './ask'
import { signedOut, refuse, Refusal, type Call, type UploadedFile } from './call'
import { sql, transaction } from './database'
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
  const employee = caller && orgCode ? findEmployee(caller.userAccountNo, orgCode) : undefined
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

/**
 * What calls that changed something were answered, for a minute: a browser sends a call anew when its connection ends
 * before the answer, and gets the answer of the first.
 */
const answers = new Map<string, object>()

function remember(key: string, answer: object) {
  answers.set(key, answer)
  setTimeout(() => answers.delete(key), 60_000).unref()
}

const countChanges = () => sql<{ count: number }>('SELECT total_changes() AS count')[0]!.count

/** Runs the handler. What it changed is on disk before the answer goes out; a refused call changes nothing. */
function run(
  handle: (call: Call<unknown>) => unknown,
  call: () => Call<unknown>,
  files: readonly UploadedFile[],
  key: string,
) {
  const before = countChanges()
  try {
    const answer = transaction(() => ({ code: 1, msg: '操作成功', data: handle(call()) ?? null }))
    if (key && countChanges() > before) remember(key, answer)
    discard(files.filter((file) => !file.kept))
    return answer
  } catch (error) {
    discard(files)
    throw error
  }
}

/** Answers the calls of all areas. */
export function serveApi(app: FastifyInstance) {
  app.post<{ Params: { '*': string } }>('/vemo/api/app/v1/*', async (request, reply) => {
    const path = request.params['*']
    // Whoever is not signed in has no file to give.
    if (open.test(path) && request.isMultipart()) return reply.code(415).send()
    const handle = Object.hasOwn(handlers, path) && handlers[path]
    if (!handle) return reply.callNotFound()
    const { authorization = '', 'request-id': id } = request.headers
    const key = id ? `${path} ${authorization} ${id}` : ''
    const answered = answers.get(key)
    if (answered) return answered
    try {
      // Files are taken only from who may send them, and who may have signed out by the time they have come.
      if (request.isMultipart()) identify(path, request)
      const given = await receive(request)
      const call = () => {
        const who = identify(path, request)
        checkAsk(request, path, given.ask)
        return Object.assign(who, given)
      }
      return run(handle, call, given.files, key)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      const { code, message: msg, data } = error
      return reply.code(code === -401 ? 401 : 200).send({ code, msg, data })
    }
  })
}
