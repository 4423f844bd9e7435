import type { Ask, Data, Path } from '@contract/index'
import type { ApiReply } from '@contract/calls'
import { createServer } from './app'
import { findByPhone } from './records/account'
import { startSession } from './records/session'
import { commit } from './database'

interface Options {
  token?: string
  orgCode?: string
}

/** A server in memory with the sample data, and typed calls to it. */
export async function startServer() {
  const app = await createServer({ testAids: true })

  async function call<P extends Path>(path: P, ask: Ask<P>, { token, orgCode }: Options = {}) {
    const response = await app.inject({
      method: 'POST',
      url: `/vemo/api/app/v1/${path}`,
      payload: ask,
      headers: {
        ...(token && { authorization: `Bearer ${token}` }),
        ...(orgCode !== undefined && { orgcode: orgCode }),
      },
    })
    return response.json<ApiReply<Data<P>>>()
  }

  /** The access token of someone who has just signed in. */
  function signIn(phone: string) {
    const { token } = startSession(findByPhone(phone)!.userAccountNo)
    commit()
    return token
  }

  return { app, call, signIn }
}
