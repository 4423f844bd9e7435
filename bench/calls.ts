import { addressOf } from '@contract/calls'
import type { Ask, Path } from '@contract/index'
import { resolveConfig } from 'vite'
import { createServer } from '../server/app'
import { findByPhone } from '../server/records/account/account'
import { startSession } from '../server/records/account/session'

const calls = 51

/** What a call takes at a server with the records that `fill` adds; `fill` says who makes it. */
export async function timeOf<P extends Path>(
  path: P,
  ask: Ask<P>,
  fill: () => { phone: string; orgCode?: string },
) {
  // Brings what the server checks calls by.
  await resolveConfig({}, 'build')
  const app = await createServer()
  const { phone, orgCode = '' } = fill()
  const { token } = startSession(findByPhone(phone)!.userAccountNo)
  const times: number[] = []
  while (times.length < calls) {
    const start = performance.now()
    const headers = { authorization: `Bearer ${token}`, orgcode: orgCode }
    const reply = await app.inject({ method: 'POST', url: addressOf(path), headers, payload: ask })
    times.push(performance.now() - start)
    if (reply.json().code !== 1) throw new Error(reply.body)
  }
  await app.close()
  return Math.round(times.sort((a, b) => a - b)[calls >> 1]! * 100) / 100
}
