import { mkdtempSync, rmSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { WebSocket, WebSocketServer } from 'ws'
import { samplePhones } from '../server/seed/phones'
import { create, draftOf, EVENT } from '../src/areas/im/client'

const messages = 200

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

/** What one message takes, told by `send`, which ends when it has arrived. */
async function timeOf(send: (text: string) => Promise<unknown>) {
  const times: number[] = []
  for (let index = 0; index < messages; index++) {
    const start = performance.now()
    await send(`第${index}条消息`)
    times.push(performance.now() - start)
  }
  return Math.round(median(times) * 100) / 100
}

/** From the call that sends to the event on the other phone, with all records on the disk. */
async function delivery() {
  const data = mkdtempSync(join(tmpdir(), 'bench-'))
  const { createServer } = await import('../server/app')
  const app = await createServer({ data, testAids: true })
  await app.listen({ port: 0 })
  const address = `http://localhost:${(app.server.address() as AddressInfo).port}`
  const post = async (path: string, body: object, token = '') => {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` }
    return (await fetch(address + path, { method: 'POST', headers, body: JSON.stringify(body) })).json()
  }
  const chatter = async (phone: string) => {
    const { token } = await post('/test-aids/signIn', { phone })
    const { data } = await post('/vemo/api/app/v1/chat/im/getImIdentityLoginKey', {}, token)
    const { imUserId: userID, imToken: userSig } = data[0]
    const sdk = create({ address })
    await sdk.login({ userID, userSig })
    return { sdk, userID }
  }
  const [one, other] = [await chatter(samplePhones.manager), await chatter(samplePhones.person)]
  let arrived = () => {}
  other.sdk.on(EVENT.MESSAGE_RECEIVED, () => arrived())
  try {
    return await timeOf((text) => {
      one.sdk.sendMessage(draftOf(one.userID, other.userID, 'text', { text }))
      return new Promise<void>((resolve) => (arrived = resolve))
    })
  } finally {
    for (const { sdk } of [one, other]) sdk.destroy()
    await app.close()
    rmSync(data, { recursive: true })
  }
}

/** The same text to a bare server and back. */
async function echo() {
  const server = new WebSocketServer({ port: 0 })
  server.on('connection', (socket) => socket.on('message', (text) => socket.send(String(text))))
  const socket = new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}`)
  await new Promise((resolve) => socket.once('open', resolve))
  const time = await timeOf((text) => {
    socket.send(text)
    return new Promise((resolve) => socket.once('message', resolve))
  })
  socket.close()
  server.close()
  return time
}

export const messageDelivery = {
  names: ['message-delivery'],
  async run() {
    Object.assign(globalThis, { WebSocket })
    const [ours, bare] = [await delivery(), await echo()]
    return [{ name: 'message-delivery', median: ours, unit: 'ms', baseline: bare }]
  },
}
