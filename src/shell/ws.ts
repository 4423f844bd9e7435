import { addressOf } from '@contract/calls'
import type { WsMessage } from '@contract/commands'
import { appConfig } from './appConfig'
import { mayHaveChanged } from './changes'
import { $http } from './http'
import { runPlugged } from './plugged'
import { session } from './session'
import { $token } from './token'

const address = `${location.origin.replace(/^http/, 'ws')}/ws`
const heartbeatPeriod = 10_000
const reconnectDelay = 1000
const imCheckDelay = 8000
/** Browsers keep six lines for requests to a server; one of them brings the pushes. */
const otherLines = 5

type Timer = ReturnType<typeof setTimeout>

/** The connection opened last; it stays here when it is closed. */
let socket: WebSocket | undefined
let listening = new AbortController()
let heartbeat: Timer | undefined
let reconnection: Timer | undefined
let imCheck: Timer | undefined

/** This server answers pings; one that never does is not measured by them. */
let answersPings = false
/** The last ping has had no answer yet. */
let unanswered = false

let fetchCommands: () => Promise<{ obey: (message: WsMessage) => unknown }>
/** Fetched once: of several imports that are under way, a later one may end first, and its command would be done first. */
let commands: ReturnType<typeof fetchCommands> | undefined

/** Acts on a command of the server, unless the person signs out before that is possible. */
async function recieveServerMsg(message: WsMessage) {
  const samePerson = session.begin()
  try {
    const { obey } = await (commands ??= fetchCommands())
    if (samePerson()) await obey(message)
  } catch (error) {
    commands = undefined
    console.warn(`the command ${message.bizSign} failed`, error)
  }
}

function receiveFrame({ data }: MessageEvent) {
  unanswered = false
  if (data === 'pong') return (answersPings = true)
  try {
    const message = JSON.parse(data)
    if (message?.bizSign) recieveServerMsg(message)
  } catch {
    console.warn('a frame of the command channel is not JSON')
  }
}

/** Sends one text; tells whether the channel is open for it. */
function sendWsMsg(text: string) {
  const open = socket?.readyState === WebSocket.OPEN
  if (open) socket!.send(text)
  return open
}

/** A ping that cannot be sent, or stays without an answer, tells that the connection is gone. */
function beat() {
  const silent = answersPings && unanswered
  // The browser's other connections are then dead, too. Each takes one of these requests and is closed with it.
  if (silent) for (let line = 0; line < otherLines; line++) void isReachable()
  if (silent || !sendWsMsg('ping')) return reconnect()
  unanswered = true
}

/** Reads again what the server may have said while nobody listened. */
function catchUp() {
  const missed = [
    'refreshUserBizMessageCount',
    'refreshAccount',
    'refreshUserData',
    'checkAppUpdate',
  ] as const
  for (const bizSign of missed) recieveServerMsg({ bizSign, bizParam: null })
  mayHaveChanged()
}

function stopTimers() {
  clearInterval(heartbeat)
  clearTimeout(reconnection)
  clearTimeout(imCheck)
  heartbeat = reconnection = imCheck = undefined
}

function close() {
  stopTimers()
  listening.abort()
  socket?.close()
}

/**
 * Whether the server answers. Browsers hold new sockets back for seconds once many have failed, but no requests. Any call
 * will do: it renews a token that has ended, which would open no channel.
 */
const isReachable = () =>
  $http.request({ url: addressOf('shoppingcart/getShoppingcartNum'), timeout: 5000 }).then(
    () => true,
    () => false,
  )

/** However often a connection fails, it is followed by one new one. */
function reconnect() {
  if (reconnection) return
  clearInterval(heartbeat)
  const attempt = setTimeout(async () => {
    const reachable = await isReachable()
    if (reconnection !== attempt) return
    reconnection = undefined
    if (reachable) initWs(false)
    else reconnect()
  }, reconnectDelay)
  reconnection = attempt
}

/** Opens the channel in place of an older one. With `login` the server binds this phone to the person. */
function initWs(login: boolean) {
  close()
  listening = new AbortController()
  unanswered = false
  const { signal } = listening
  const query = `token=${$token.getToken()}&platId=${appConfig.getPlatId()}&deviceNo=${appConfig.getDeviceNo()}`
  socket = new WebSocket(`${address}?${query}&login=${login}`)
  imCheck = setTimeout(() => runPlugged('channelOpen'), imCheckDelay)
  heartbeat = setInterval(beat, heartbeatPeriod)

  if (!login) socket.addEventListener('open', catchUp, { signal })
  socket.addEventListener('message', receiveFrame, { signal })
  socket.addEventListener('error', reconnect, { signal })
  // A server that goes down closes the connection without an error.
  socket.addEventListener('close', reconnect, { signal })
}

/** The channel on which the server tells a signed-in phone what to do. */
export const $ws = {
  initWs,
  /** Opens the channel if there has been none yet in this run. */
  checkWs() {
    if (!socket) initWs(false)
  },
  close,
  sendWsMsg,
  recieveServerMsg,
  /** Says where the commands are carried out; they are fetched with the first one. */
  onCommand: (fetch: typeof fetchCommands) => (fetchCommands = fetch),
}
