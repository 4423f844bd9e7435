import '@/test-phone'
import type { WsMessage } from '@contract/commands'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/platform/storage'
import { plugIn, type Plugged } from './plugged'
import { $ws } from './ws'

/** A server that lets everybody in, or cannot be reached while it is `down`. */
class Socket extends EventTarget {
  static readonly OPEN = 1
  static all: Socket[] = []
  static down = false
  static answersPings = false
  readyState = 0
  sent: string[] = []
  constructor(public url: string) {
    super()
    Socket.all.push(this)
    setTimeout(() => (Socket.down ? this.fail() : this.become(1, 'open')))
  }
  private become(state: number, event: string) {
    if (this.readyState === 3) return
    this.readyState = state
    this.dispatchEvent(new Event(event))
  }
  fail() {
    this.dispatchEvent(new Event('error'))
    this.become(3, 'close')
  }
  send(text: string) {
    this.sent.push(text)
    if (Socket.answersPings) setTimeout(() => this.receive('pong'))
  }
  close() {
    setTimeout(() => this.become(3, 'close'))
  }
  receive(data: string) {
    this.dispatchEvent(new MessageEvent('message', { data }))
  }
}
const connected = () => Socket.all.filter((socket) => socket.readyState === Socket.OPEN)
const latest = () => Socket.all.at(-1)!
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

const commands: WsMessage[] = []
/** What is read again, because the server may have spoken while nobody listened. */
const missed = ['refreshUserBizMessageCount', 'refreshAccount', 'refreshUserData', 'checkAppUpdate']
const channelOpen = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', Socket)
  vi.stubGlobal('fetch', async () => {
    if (Socket.down) throw new TypeError('offline')
    return Response.json({ code: 1 })
  })
  Object.assign(Socket, { all: [], down: false, answersPings: false })
  commands.length = 0
  channelOpen.mockClear()
  $ws.onCommand(async () => ({ obey: (message) => commands.push(message) }))
  plugIn(async () => ({ default: { channelOpen: [channelOpen] } as Partial<Plugged> as Plugged }))
})
afterEach(() => {
  $ws.close()
  vi.useRealTimers()
})

test('checkWs opens the first channel of a run only', async () => {
  $ws.checkWs()
  $ws.checkWs()
  await pass(1)
  $ws.close()
  await pass(60_000)
  $ws.checkWs()
  expect(Socket.all).toHaveLength(1)
  expect(connected()).toHaveLength(0)
})

test('the address names who comes, with the token of this moment', async () => {
  storage.set('token', 'first')
  storage.set('deviceNo', 'phone')
  $ws.initWs(true)
  await pass(1)
  storage.set('token', 'second')
  latest().fail()
  await pass(1001)
  expect(Socket.all.map(({ url }) => url)).toEqual([
    'ws://vemo.test/ws?token=first&platId=100&deviceNo=phone&login=true',
    'ws://vemo.test/ws?token=second&platId=100&deviceNo=phone&login=false',
  ])
})

test('opened twice, one connection and one heartbeat are left', async () => {
  $ws.initWs(true)
  $ws.initWs(true)
  await pass(9999)
  expect(connected()).toEqual([latest()])
  expect(latest().sent).toEqual([])
  await pass(10_001)
  expect(Socket.all.flatMap(({ sent }) => sent)).toEqual(['ping', 'ping'])
})

test('after each failure there is one new attempt a second later, until the server is back', async () => {
  $ws.initWs(true)
  await pass(1)
  latest().fail()
  latest().fail()
  await pass(999)
  expect(Socket.all).toHaveLength(1)
  Socket.down = true
  await pass(30_000)
  expect(commands).toEqual([])
  Socket.down = false
  await pass(1000)
  expect(connected()).toEqual([latest()])
  expect(commands.map(({ bizSign }) => bizSign)).toEqual(missed)
  await pass(60_000)
  expect(Socket.all).toHaveLength(2)
})

test('a connection that was lost without a word is noticed at the next ping', async () => {
  $ws.initWs(true)
  await pass(1)
  latest().readyState = 3
  await pass(10_000)
  expect(Socket.all).toHaveLength(1)
  await pass(1001)
  expect(connected()).toEqual([latest()])
})

test('a line that swallows everything is noticed where pings had answers, and left alone where not', async () => {
  $ws.initWs(true)
  await pass(60_001)
  expect(Socket.all, 'a server that never answers').toHaveLength(1)

  Socket.answersPings = true
  await pass(30_000)
  expect(Socket.all).toHaveLength(1)
  expect(commands).toEqual([])
  Socket.answersPings = false
  let silentLines = 5
  vi.stubGlobal('fetch', () => (silentLines-- > 0 ? new Promise(() => {}) : Response.json({ code: 1 })))
  await pass(21_001)
  Socket.answersPings = true
  expect(connected()).toEqual([latest()])
  expect(Socket.all).toHaveLength(2)
  expect(commands.map(({ bizSign }) => bizSign)).toEqual(missed)
  await pass(60_000)
  expect(Socket.all).toHaveLength(2)
})

test('closing ends everything, also a new attempt and the later look at the chats', async () => {
  $ws.initWs(true)
  await pass(1)
  latest().fail()
  $ws.close()
  await pass(60_000)
  expect(Socket.all).toHaveLength(1)
  expect(channelOpen).not.toHaveBeenCalled()
  $ws.initWs(true)
  await pass(8000)
  expect(channelOpen).toHaveBeenCalledOnce()
})

test('frames become commands in their order; what is no command is dropped', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  $ws.initWs(true)
  await pass(1)
  const sent = [{ bizSign: 'openSetting', bizParam: null }, { bizSign: 'refreshIm' }]
  for (const frame of ['pong', 'null', '7', ...sent.map((message) => JSON.stringify(message))])
    latest().receive(frame)
  await pass(0)
  expect(commands).toEqual(sent)
})
