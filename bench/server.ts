import { Agent, request } from 'node:http'
import { addressOf } from '@contract/calls'
import type { Path } from '@contract/index'
import { resolveConfig } from 'vite'
import { ownServer } from '../e2e/own-server'
import { closeDatabase, openDatabase, transaction } from '../server/database'
import { register } from '../server/records/account/account'
import { startSession } from '../server/records/account/session'

const people = 100_000
const phones = 32
const seconds = 5

/** Registers people at a server that does not run; gives the tokens of some who have signed in. */
function fill(data: string, people: number) {
  openDatabase(data)
  const tokens = transaction(() =>
    Array.from({ length: people }, (_, n) => {
      const { userAccountNo } = register({ phone: String(15000000000 + n) })
      return n % (people / phones) < 1 ? [startSession(userAccountNo).token] : []
    }).flat(),
  )
  closeDatabase()
  return tokens
}

/** How many calls a second the server answers when each phone makes one after the other. */
async function pace(address: string, tokens: string[], path: Path, ask: (n: number) => object) {
  const agent = new Agent({ keepAlive: true })
  const call = (token: string, body: string, id: number) =>
    new Promise<void>((resolve, reject) => {
      const headers = {
        authorization: `Bearer ${token}`,
        'content-type': 'application/json',
        'request-id': `${path} ${id}`,
      }
      const sent = request(address + addressOf(path), { method: 'POST', agent, headers }, (reply) => {
        if (reply.statusCode !== 200) reject(new Error(`${path}: ${reply.statusCode}`))
        reply.resume().once('end', resolve)
      })
      sent.once('error', reject).end(body)
    })
  const end = Date.now() + seconds * 1000
  let calls = 0
  await Promise.all(
    tokens.map(async (token) => {
      while (Date.now() < end) await call(token, JSON.stringify(ask(calls)), calls++)
    }),
  )
  agent.destroy()
  return Math.round(calls / seconds)
}

async function measure(people: number) {
  const server = await ownServer('none')
  try {
    await server.kill()
    const tokens = fill(server.data, people)
    const begin = Date.now()
    await server.start()
    const start = Date.now() - begin
    const read = await pace(server.address, tokens, 'account/getAccountBase', () => ({}))
    const change = await pace(server.address, tokens, 'account/updateSex', (n) => ({ sex: 1 + (n % 2) }))
    return { start, read, change }
  } finally {
    await server.remove()
  }
}

/** With 100,000 people, beside the same with a hundred. */
export const server = {
  names: ['server-start', 'server-read', 'server-change'],
  async run() {
    // Brings what the server checks calls by.
    await resolveConfig({}, 'build')
    const [many, few] = [await measure(people), await measure(100)]
    return (['start', 'read', 'change'] as const).map((figure) => ({
      name: `server-${figure}`,
      median: many[figure],
      unit: figure === 'start' ? 'ms' : 'calls/s',
      baseline: few[figure],
    }))
  },
}
