import { TYPES } from '@contract/im'
import { pathOfSocket, refusal, type ImAsks, type ServiceFrame, type WireEvent } from '@contract/im-wire'
import type { ImEvents } from './types'

/** After so long without a word the phone sends one; without an answer the connection is dead. */
const heartbeat = 15_000
const patience = 10_000
const longestPause = 30_000

/** How long something waits for a connection before it fails; less where a person waits for it. */
const awaitedLimit = 15_000
const limit = 60_000
const reads: (keyof ImAsks)[] = ['history', 'conversations']
/** Without a network, people hear at once that these cannot be done. */
const removes: (keyof ImAsks)[] = ['deleteConversation', 'clearHistory']

export class ImError extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

type Login = ImAsks['login']
type NetState = ImEvents['NET_STATE_CHANGE']['state']

interface Listener {
  /** What to say first on each new connection. */
  login(): Login['ask']
  loggedIn(answer: Login['data']): void
  /** Up to which event the phone has kept what it was told. */
  kept(): number
  /** The service does not let the phone in; it does not try again. */
  refused(failure: ImError): void
  told(number: number, events: WireEvent[]): void
  stateChanged(state: NetState): void
}

interface Waiting {
  text: string
  settle(answer: { data: unknown } | { error: { code: number; message: string } }): void
}

/**
 * The one connection of a client. It reconnects by itself and sends again, in order, what has had no answer. The service knows
 * again what it has had already.
 */
export function createConnection(address: string, listener: Listener) {
  const url = new URL(pathOfSocket, address)
  const waiting = new Map<number, Waiting>()
  let nextId = 1
  let wanted = false
  let loggedIn = false
  let state: NetState = TYPES.NET_STATE_DISCONNECTED
  let socket: WebSocket | undefined
  let failures = 0
  let deadline: ReturnType<typeof setTimeout> | undefined
  let pause: ReturnType<typeof setTimeout> | undefined
  let beat: ReturnType<typeof setInterval> | undefined

  function change(to: NetState) {
    if (state === to) return
    state = to
    listener.stateChanged(to)
  }

  function say(text: string) {
    socket!.send(text)
    deadline ??= setTimeout(lose, patience)
  }

  const ping = () => say(`ping ${listener.kept()}`)

  function leave() {
    clearTimeout(deadline)
    clearTimeout(pause)
    clearInterval(beat)
    deadline = pause = beat = undefined
    loggedIn = false
    const left = socket
    socket = undefined
    left?.close()
  }

  function lose() {
    leave()
    change(TYPES.NET_STATE_DISCONNECTED)
    if (!wanted) return
    const longest = Math.min(longestPause, 250 * 2 ** failures++)
    // At random, or all phones would come at once when the server has restarted.
    pause = setTimeout(connect, longest * (0.5 + Math.random() / 2))
  }

  async function connect() {
    leave()
    change(TYPES.NET_STATE_CONNECTING)
    if (failures > 1) {
      // After many failures browsers delay new sockets, but not requests: one of these tells whether the service is there.
      const attempt = (pause = setTimeout(lose, patience))
      const reachable = await fetch(url, { method: 'HEAD' }).then(
        () => true,
        () => false,
      )
      if (pause !== attempt) return
      if (!reachable) return lose()
      clearTimeout(pause)
    }
    const opened = new WebSocket(String(url).replace(/^http/, 'ws'))
    socket = opened
    deadline = setTimeout(lose, patience)
    opened.onopen = () => {
      if (socket === opened) say(JSON.stringify({ id: 0, name: 'login', ask: listener.login() }))
    }
    opened.onmessage = ({ data }) => {
      if (socket !== opened) return
      clearTimeout(deadline)
      deadline = undefined
      if (data !== 'pong') receive(JSON.parse(data))
    }
    opened.onclose = opened.onerror = () => socket === opened && lose()
  }

  function receive(frame: ServiceFrame) {
    if ('events' in frame) return listener.told(frame.number, frame.events)
    waiting.get(frame.id)?.settle(frame)
    if ('error' in frame) {
      const { code, message } = frame.error
      if (frame.id === 0 || code === refusal.loginOver) refuse(new ImError(code, message))
      return
    }
    if (frame.id !== 0) return
    loggedIn = true
    failures = 0
    beat = setInterval(ping, heartbeat)
    change(TYPES.NET_STATE_CONNECTED)
    listener.loggedIn(frame.data as Login['data'])
    for (const { text } of waiting.values()) say(text)
    ping()
  }

  function refuse(failure: ImError) {
    close()
    listener.refused(failure)
  }

  function close() {
    wanted = false
    leave()
    change(TYPES.NET_STATE_DISCONNECTED)
  }

  /** The phone may have slept, or be in another network: it tries at once. */
  function wake() {
    if (!wanted) return
    if (loggedIn) ping()
    else if (pause) connect()
  }
  globalThis.addEventListener?.('online', wake)
  globalThis.document?.addEventListener('visibilitychange', wake)

  return {
    open() {
      wanted = true
      if (!socket) connect()
    },
    close,
    refuse,
    destroy() {
      close()
      globalThis.removeEventListener?.('online', wake)
      globalThis.document?.removeEventListener('visibilitychange', wake)
      for (const { settle } of waiting.values())
        settle({ error: { code: refusal.noConnection, message: 'closed' } })
    },
    /** Waits for a connection, but not for ever. */
    ask<Name extends Exclude<keyof ImAsks, 'login'>>(name: Name, ask: ImAsks[Name]['ask']) {
      return new Promise<ImAsks[Name]['data']>((resolve, reject) => {
        const id = nextId++
        const text = JSON.stringify({ id, name, ask })
        if (text.length > 100_000) return reject(new ImError(refusal.notUnderstood, 'too long'))
        if (removes.includes(name) && globalThis.navigator?.onLine === false)
          return reject(new ImError(refusal.noConnection, 'no network'))
        const timer = setTimeout(
          () => settle({ error: { code: refusal.noConnection, message: 'no connection' } }),
          [...reads, ...removes].includes(name) ? awaitedLimit : limit,
        )
        const settle: Waiting['settle'] = (answer) => {
          clearTimeout(timer)
          waiting.delete(id)
          if ('error' in answer) reject(new ImError(answer.error.code, answer.error.message))
          else resolve(answer.data as ImAsks[Name]['data'])
        }
        waiting.set(id, { text, settle })
        if (loggedIn) say(text)
      })
    },
  }
}
