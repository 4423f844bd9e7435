import type { AddressInfo } from 'node:net'
import { afterAll, expect, test } from 'vitest'
import type { WebSocket } from 'ws'
import type { PushPayload } from '@contract/push'
import { transaction } from './database'
import { findByPhone } from './records/account/account'
import { endOldTokens, startSession } from './records/account/session'
import { samplePhones } from './seed/phones'
import type { TestAids } from './tests/aids'
import { startServer } from './tests/testing'

const server = await startServer()
await server.app.listen({ port: 0 })
const address = `http://localhost:${(server.app.server.address() as AddressInfo).port}`
afterAll(() => server.app.close())

async function aid<Name extends keyof TestAids>(name: Name, ask: Parameters<TestAids[Name]>[0]) {
  const reply = await fetch(`${address}/test-aids/${name}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(ask ?? {}),
  })
  expect(reply.status).toBe(200)
}

/** Opens the command channel; `next` waits for the next command. */
async function open(token: string, query = 'deviceNo=&login=false') {
  const received: unknown[] = []
  const onInit = (socket: WebSocket) =>
    void socket.on('message', (frame) => received.push(JSON.parse(String(frame))))
  const socket = await server.app.injectWS(`/ws?token=${token}&platId=100&${query}`, {}, { onInit })
  return {
    socket,
    next: () => expect.poll(() => received.shift(), { interval: 5 }),
  }
}

test('a change of a person reaches all their phones and nobody else', async () => {
  const [one, two, other] = await Promise.all([
    open(server.signIn(samplePhones.person)),
    open(server.signIn(samplePhones.person)),
    open(server.signIn(samplePhones.applicant)),
  ])
  await aid('changeAccount', { phone: samplePhones.person, nickName: '周二鸣' })
  await aid('command', { phone: samplePhones.applicant, bizSign: 'openSetting', bizParam: null })
  await one!.next().toMatchObject({ bizSign: 'refreshAccount', bizParam: null })
  await two!.next().toMatchObject({ bizSign: 'refreshAccount', bizParam: null })
  await other!.next().toMatchObject({ bizSign: 'openSetting', bizParam: null })
})

test('what a phone is told between its first reads and the opening of its channel waits for that', async () => {
  const phone = samplePhones.banker
  const { token, refreshToken } = startSession(findByPhone(phone)!.userAccountNo)
  const say = (key: string) => aid('command', { phone, bizSign: 'setStorage', bizParam: { key, value: '' } })
  const heard = (key: string) => ({ bizSign: 'setStorage', bizParam: { key, value: '' } })
  await say('before')
  await server.call('login/checkLoginState', { refreshToken }, { token })
  await say('between')
  const one = await open(token)
  await say('after')
  await one.next().toMatchObject(heard('between'))
  await one.next().toMatchObject(heard('after'))
  const again = await open(token)
  await say('last')
  await again.next().toMatchObject(heard('last'))
})

test('the channel opens with a token that holds, and closes with it', async () => {
  const phone = samplePhones.shopManager
  const [one, other] = [server.signIn(phone), server.signIn(phone)]
  const [{ socket }, { socket: otherSocket }] = [await open(one), await open(other)]
  await server.call('login/loginOut', {}, { token: other })
  await expect.poll(() => otherSocket.readyState).toBe(socket.CLOSED)
  expect(socket.readyState).toBe(socket.OPEN)

  await aid('expireTokens', { phone, kinds: ['access'] })
  transaction(endOldTokens)
  await expect.poll(() => socket.readyState).toBe(socket.CLOSED)
  for (const token of [one, other, 'unknown']) await expect(open(token)).rejects.toThrow('401')
})

test('pings are answered', async () => {
  const socket = await server.app.injectWS(`/ws?token=${server.signIn(samplePhones.person)}&platId=100`)
  const answer = new Promise((resolve) => socket.once('message', (frame) => resolve(String(frame))))
  socket.send('ping')
  expect(await answer).toBe('pong')
})

test('a push reaches the phone of whoever signed in on it last', async () => {
  const stream = await fetch(`${address}/push?clientId=phone-1`)
  const reader = stream.body!.pipeThrough(new TextDecoderStream()).getReader()
  const next = async (): Promise<PushPayload> => {
    const text = (await reader.read()).value!
    return text.startsWith('data: ') ? JSON.parse(text.slice(6)) : next()
  }
  const push = (phone: string, title: string) => aid('push', { phone, title, content: '' })

  await open(server.signIn(samplePhones.manager), 'deviceNo=phone-1&login=false')
  await push(samplePhones.manager, 'first')
  expect(await next()).toMatchObject({ title: 'first' })
  await open(server.signIn(samplePhones.banker), 'deviceNo=phone-1&login=true')
  await push(samplePhones.manager, 'lost')
  await push(samplePhones.banker, 'second')
  expect(await next()).toMatchObject({ title: 'second' })
})

test('test aids answer on this machine only', async () => {
  const ask = (remoteAddress: string) =>
    server.app.inject({ method: 'POST', url: '/test-aids/smsCode', payload: { phone: '1' }, remoteAddress })
  expect((await ask('127.0.0.1')).json()).toEqual({ code: '' })
  expect((await ask('192.168.1.20')).statusCode).toBe(404)
})
