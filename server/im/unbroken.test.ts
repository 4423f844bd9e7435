import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type { ImMessage } from '@contract/im'
import { afterAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { create, draftOf, EVENT } from '@/areas/im/client'
import { samplePhones } from '../seed/phones'
import { endServers, startProcess } from '../tests/process'
import { createNetwork } from './testing'

/** Each side sends so many. For a long run: CHAT_MESSAGES=1000 npx vitest run unbroken */
const messages = Number(process.env.CHAT_MESSAGES ?? 100)

vi.stubGlobal('WebSocket', WebSocket)
const data = mkdtempSync(path.join(tmpdir(), 'vemo-test-'))
let server = await startProcess(data)
const port = () => Number(new URL(server.address).port)

async function post<Reply>(url: string, body: object, token = '') {
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` }
  const reply = await fetch(server.address + url, { method: 'POST', headers, body: JSON.stringify(body) })
  return (await reply.json()) as Reply
}

async function chatter(phone: string) {
  const { token } = await post<{ token: string }>('/test-aids/signIn', { phone })
  const path = '/vemo/api/app/v1/chat/im/getImIdentityLoginKey'
  const reply = await post<{ data: { imUserId: string; imToken: string }[] }>(path, {}, token)
  const { imUserId: userID, imToken: userSig } = reply.data[0]!
  const network = await createNetwork(port)
  const sdk = create({ address: network.address })
  const [received, sent]: ImMessage[][] = [[], []]
  sdk.on(EVENT.MESSAGE_RECEIVED, ({ data }) => received!.push(...data.filter(({ flow }) => flow === 'in')))
  await sdk.login({ userID, userSig })
  return { sdk, userID, network, received: received!, sent: sent! }
}
type Chatter = Awaited<ReturnType<typeof chatter>>

const [a, b] = [await chatter(samplePhones.applicant), await chatter(samplePhones.manager)]
afterAll(async () => {
  for (const { sdk, network } of [a, b]) {
    sdk.destroy()
    network.close()
  }
  await endServers()
  rmSync(data, { recursive: true, force: true })
})

async function talk({ sdk, userID, sent }: Chatter, to: string) {
  const under = []
  for (let index = 0; index < messages; index++) {
    const message = draftOf(userID, to, 'text', { text: String(index) })
    under.push(sdk.sendMessage(message).then(() => sent.push(message)))
    await wait(Math.random() * 40)
  }
  await Promise.all(under)
}

const texts = (list: ImMessage[]) => list.map(({ payload }) => (payload as { text: string }).text)
const inOrder = (list: ImMessage[]) => list.map(({ time, ID }) => `${time} ${ID}`).sort()

async function history({ sdk }: Chatter, peer: string) {
  const all: ImMessage[] = []
  for (let [next, done] = ['', false]; !done;) {
    const { data } = await sdk.getMessageList({
      conversationID: `C2C${peer}`,
      nextReqMessageID: next,
      count: 100,
    })
    all.unshift(...data.messageList)
    ;[next, done] = [data.nextReqMessageID, data.isCompleted]
  }
  return all
}

test('no message is lost, doubled or out of order while connections break and the server is killed', async () => {
  const before = (await history(a, b.userID)).length
  let over = false
  const breaking = [a, b].map(async ({ network }) => {
    while (!over) {
      await wait(Math.random() * 2000)
      network.cut()
    }
  })
  const killing = (async () => {
    for (let times = 0; times < 2; times++) {
      await wait(messages * (5 + Math.random() * 5))
      await server.end()
      server = await startProcess(data)
    }
  })()
  await Promise.all([talk(a, b.userID), talk(b, a.userID), killing])
  over = true
  await Promise.all(breaking)
  for (const { received } of [a, b])
    await expect.poll(() => received.length, { timeout: 30_000 }).toBe(messages)

  const numbers = Array.from({ length: messages }, (_, index) => String(index))
  for (const { received } of [a, b]) expect(texts(received)).toEqual(numbers)
  const all = inOrder([...a.sent, ...a.received])
  expect(inOrder([...b.sent, ...b.received])).toEqual(all)
  for (const [one, other] of [
    [a, b],
    [b, a],
  ] as const) {
    const kept = (await history(one, other.userID)).slice(before)
    expect(kept.map(({ time, ID }) => `${time} ${ID}`)).toEqual(all)
  }
}, 600_000)
