import { refusal, pathOfSocket, type AskFrame, type ImAsks, type ServiceFrame } from '@contract/im-wire'
import type { FastifyInstance } from 'fastify'
import { transaction } from '../database'
import { accounts } from '../records/account/account'
import { sessions } from '../records/account/session'
import { identitiesOf } from '../records/identity/identity'
import { tellPeers } from '../records/identity/relation-change'
import { refuse, Refusal } from '../refuse'
import {
  clearHistory,
  conversationOf,
  conversationsOf,
  deleteConversation,
  markRead,
  pin,
} from './conversations'
import { connect, hasSignedIn, noteKept, type Connection } from './events'
import { serveUploads } from './files'
import { deleteMessages, history, revoke, send } from './messages'
import { number, text } from './payload'
import { sessionBehind } from './signature'
import { peerIn } from './tables'

/** Phones say something every few seconds; one that is silent for so long is gone. */
const silence = 60_000
/** What a phone may leave unread before it is cut off; it comes back for the rest. */
const maxUnsent = 16 * 1024 * 1024

type Asks = Omit<ImAsks, 'login'>
type Answers = { [Name in keyof Asks]: (owner: string, ask: Asks[Name]['ask']) => Asks[Name]['data'] | void }

const peer = ({ conversationID }: { conversationID?: string }) => peerIn(text(conversationID))

const answers: Answers = {
  send,
  revoke: (owner, ask) => revoke(owner, text(ask.ID)),
  conversations: (owner, ask) =>
    ask.conversationID === undefined ? conversationsOf(owner) : [conversationOf(owner, peer(ask))],
  pin: (owner, ask) => pin(owner, peer(ask), ask.isPinned === true),
  read: (owner, ask) => markRead(owner, peer(ask), { time: number(ask.time), ID: text(ask.ID) }),
  clearHistory: (owner, ask) => void clearHistory(owner, peer(ask), number(ask.number)),
  deleteConversation: (owner, ask) => deleteConversation(owner, peer(ask), number(ask.number)),
  history: (owner, ask) =>
    history(owner, peer(ask), text(ask.before), Math.min(Math.trunc(number(ask.count)) || 15, 100)),
  deleteMessages: (owner, ask) => deleteMessages(owner, [ask.IDs].flat().slice(0, 100).map(text), peer(ask)),
}

const loginOver = () => refuse('聊天登录已失效', refusal.loginOver)

/** The chat service: the connections of its phones, and the files that they bring. */
export function serveIm(app: FastifyInstance) {
  serveUploads(app)
  app.get(pathOfSocket, { websocket: true }, (socket) => {
    let connection: Connection | undefined
    const silent = setTimeout(() => socket.terminate(), silence)

    function write(frame: ServiceFrame) {
      if (socket.bufferedAmount > maxUnsent) socket.terminate()
      else socket.send(JSON.stringify(frame))
    }

    function login(ask: ImAsks['login']['ask']) {
      const owner = text(ask.userID)
      const session = sessionBehind(owner, text(ask.userSig))
      if (!session) throw loginOver()
      connection?.leave?.()
      const { sessionId } = session
      connection = { owner, sessionId, number: 0, send: write, close: () => socket.close() }
      // Until now, others read that this person does not use the app.
      const account = !hasSignedIn(owner) && accounts.find({ imUserId: owner })
      const answer = connect(connection, Number.isInteger(ask.since) ? ask.since : undefined)
      if (account) identitiesOf(account).forEach(tellPeers)
      return answer
    }

    function answer({ name, ask: given }: AskFrame) {
      const ask = given ?? {}
      if (name === 'login') return login(ask as ImAsks['login']['ask'])
      if (!connection || !sessions.get(connection.sessionId)) throw loginOver()
      if (!Object.hasOwn(answers, text(name))) throw refuse('无法识别的请求', refusal.notUnderstood)
      return (answers[name] as (owner: string, ask: object) => unknown)(connection.owner, ask) ?? null
    }

    socket.on('message', (data) => {
      silent.refresh()
      const said = String(data)
      let frame: AskFrame | undefined
      try {
        if (said.startsWith('ping')) {
          if (connection && said !== 'ping') transaction(() => noteKept(connection!, Number(said.slice(4))))
          socket.send('pong')
          return
        }
        frame = JSON.parse(said) as AskFrame
        const data = transaction(() => answer(frame!))
        write({ id: frame.id, data })
      } catch (error) {
        if (!frame) return socket.close()
        if (!(error instanceof Refusal)) console.error(`the chat service failed at ${frame.name}`, error)
        const { code, message } = error instanceof Refusal ? error : { code: 500, message: 'Server error' }
        write({ id: frame.id, error: { code, message } })
      }
    })
    socket.on('close', () => {
      clearTimeout(silent)
      connection?.leave?.()
    })
    socket.on('error', () => socket.terminate())
  })
}
