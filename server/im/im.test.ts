import type { AddressInfo } from 'node:net'
import type { ImMessage } from '@contract/im'
import { afterAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { create, EVENT, TYPES, type ImSdk } from '@/areas/im/client'
import { samplePhones } from '../seed/phones'
import { startServer } from '../testing'

vi.stubGlobal('WebSocket', WebSocket)
const server = await startServer()
await server.app.listen({ port: 0 })
const address = `http://localhost:${(server.app.server.address() as AddressInfo).port}`
const open: ImSdk[] = []
afterAll(async () => {
  for (const sdk of open) sdk.destroy()
  await server.app.close()
})

async function chatter(phone: string) {
  const token = server.signIn(phone)
  const { data } = await server.call('chat/im/getImIdentityLoginKey', {}, { token })
  const { imUserId: userID, imToken: userSig } = data[0]!
  const sdk = create({ address })
  open.push(sdk)
  const received: ImMessage[] = []
  sdk.on(EVENT.MESSAGE_RECEIVED, ({ data }) => received.push(...data))
  await sdk.login({ userID, userSig })
  const say = (to: string, text: string) =>
    sdk.sendMessage(sdk.createTextMessage({ to, conversationType: TYPES.CONV_C2C, payload: { text } }))
  return { sdk, userID, userSig, received, say, token }
}

test('a text reaches a friend', async () => {
  const lin = await chatter(samplePhones.manager)
  const zhou = await chatter(samplePhones.person)
  const { data } = await lin.say(zhou.userID, '你好')
  expect(data.message).toMatchObject({ status: 'success', flow: 'out' })
  await expect.poll(() => zhou.received).toMatchObject([{ payload: { text: '你好' }, flow: 'in' }])
})
