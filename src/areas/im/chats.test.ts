import '@/test-phone'
import '@/test-database'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { samplePhones } from '../../../server/seed/phones'
import { startServer } from '../../../server/testing'
import { server as told } from '@/shell/post'
import { useChatData } from '@/store/chatData'
import { $timBiz } from './timBiz'
import { $timDb } from './timDb'
import { $timInit } from './timInit'
import { $timSend } from './timSend'
import { $timUtil } from './timUtil'

// Two people who know each other, as if they were two identities of one person: both ends of a chat on one phone.
const server = await startServer()
const tokens = [samplePhones.manager, samplePhones.person].map(server.signIn)
const keys = 'chat/im/getImIdentityLoginKey'
const accounts = await Promise.all(
  tokens.map(async (token) => (await server.call(keys, {}, { token })).data[0]!),
)
const [lin, zhou] = accounts.map(({ imUserId }) => imUserId) as [string, string]

/** The connections of the phone, which tests cut. */
const sockets = new Set<WebSocket>()
class Socket extends WebSocket {
  constructor(url: string) {
    super(url)
    sockets.add(this)
    this.on('error', () => {})
  }
}

beforeAll(async () => {
  await server.app.listen({ port: 0 })
  const { port } = server.app.server.address() as AddressInfo
  Object.assign(location, { origin: `http://localhost:${port}` })
  told.address = location.origin
})
afterAll(async () => {
  $timInit.loginOutIm()
  await server.app.close()
})

beforeEach(async () => {
  vi.stubGlobal('WebSocket', Socket)
  vi.stubGlobal('fetch', async (url: URL, { body }: { body?: string }) => {
    // Asked by phones that want to know whether the server can be reached.
    if (!body) return new Response()
    const path = url.pathname.replace('/vemo/api/app/v1/', '')
    const ask = JSON.parse(body)
    const token = tokens[ask.myImUserId === zhou ? 1 : 0]!
    if (path === keys) return Response.json({ code: 1, msg: '', data: accounts })
    return Response.json(await server.call(path as typeof keys, ask, { token }))
  })
  $timInit.loginOutIm()
  await $timInit.loadOnlineImData()
})

const row = (own: string, peer: string) =>
  useChatData()
    .getConversationListByImUserId(own)
    ?.find(({ userProfile }) => userProfile.userID === peer)

test('a text reaches the other side, which counts it until it is read', async () => {
  await $timSend.sendTextMessage(lin, zhou, '茶到了吗')
  await expect
    .poll(() => row(zhou, lin))
    .toMatchObject({ unreadCount: 1, lastMessage: { messageForShow: '茶到了吗' } })
  await $timBiz.changeCurrentCoversation(zhou, lin)
  expect(useChatData().currentConversation.messageList.at(-1)).toMatchObject({
    flow: 'in',
    payload: { text: '茶到了吗' },
  })
  expect(row(zhou, lin)!.unreadCount).toBe(0)
})

test('however often connections break and phones start anew, both sides end with the same messages', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const all = async (own: string, peer: string) =>
    (await $timDb.getMessageListLast(own, $timUtil.conversationOf(peer), 5000))!
  const before = (await all(lin, zhou)).length
  const cuts = setInterval(() => {
    const open = [...sockets].filter(({ readyState }) => readyState === WebSocket.OPEN)
    open[Math.floor(Math.random() * open.length)]?.terminate()
  }, 100)
  const count = 200
  for (let number = 0; number < count; number++) {
    const [own, peer] = number % 3 ? [lin, zhou] : [zhou, lin]
    await $timSend.sendTextMessage(own, peer, `${number}`)
    await new Promise((resolve) => setTimeout(resolve, 10))
    if (number !== 120) continue
    $timInit.loginOutIm()
    await $timInit.loadOnlineImData()
  }
  clearInterval(cuts)

  // What was on its way when the phone was closed is the person's to send again.
  for (const [own, peer] of [
    [lin, zhou],
    [zhou, lin],
  ] as const)
    for (const message of await all(own, peer))
      if (message.status === 'fail') await $timSend.resendMessage(message)

  const arrived = async (own: string, peer: string) =>
    (await all(own, peer)).filter(({ status }) => status === 'success').map(({ ID }) => ID)
  const everything = async () => [await arrived(lin, zhou), await arrived(zhou, lin)] as const
  await expect
    .poll(async () => (await everything()).map(({ length }) => length), { timeout: 20_000 })
    .toEqual([before + count, before + count])
  const [hers, his] = await everything()
  expect(hers).toEqual(his)
}, 60_000)
