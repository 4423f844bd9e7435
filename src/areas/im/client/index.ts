import { TYPES, type ImMessage, type MessageType } from '@contract/im'
import { pathOfFiles, refusal, type ImAsks, type WireEvent } from '@contract/im-wire'
import { wait } from '@/platform/wait'
import { createConnection, ImError } from './connection'
import { conversationOf, draftOf, messageOf, noteID, uploaded } from './messages'
import { EVENT, type ImEvent, type ImEvents, type ImFailure, type ImSdk, type UploadPlugin } from './types'

export type * from './types'
export { TYPES, EVENT }

/** Between two tries to upload a file. */
const longestPause = 16_000

type Handler = (event: ImEvent) => unknown

interface Options {
  /** The application of the service; there is one. */
  SDKAppID?: string
  address?: string
}

/** A client of the chat service, for one account. Each has a connection of its own. */
export function create({ address = location.origin }: Options = {}): ImSdk {
  const handlers = new Map<keyof ImEvents, Handler[]>()
  const phone = draftOf('', '', TYPES.MSG_TEXT, {}).ID
  let plugin: UploadPlugin | undefined
  let logLevel = 0
  let [userID, userSig] = ['', '']
  let isReady = false
  let again = false
  /** The last event that was told; undefined until there is one to count from. */
  let number: number | undefined
  const logins: { resolve(): void; reject(failure: ImError): void }[] = []
  const progress = new WeakMap<ImMessage, (part: number) => void>()
  /** Own messages under way, by their `ID`. */
  const sending = new Map<string, (sent: ImMessage) => void>()

  function emit<Name extends keyof ImEvents>(name: Name, data: ImEvents[Name]) {
    for (const handler of handlers.get(name) ?? [])
      try {
        handler({ name, data, number: number ?? 0 })
      } catch (error) {
        console.error(`a handler of ${name} failed`, error)
      }
  }

  function warn(text: string) {
    if (logLevel <= 2) console.warn(text)
  }

  /** What to tell of an event; nothing for an own message under way, whose sender hears of it. */
  function newsOf(event: WireEvent): [keyof ImEvents, object] | undefined {
    if (event.kind === 'changed')
      return [EVENT.CONVERSATION_LIST_UPDATED, { conversationID: event.conversationID }]
    if (event.kind === 'message') {
      const message = messageOf(event.message, userID)
      noteID(message.ID)
      const sent = sending.get(message.ID)
      if (!sent) return [EVENT.MESSAGE_RECEIVED, message]
      return void sent(message)
    }
    const { from, to } = event.message
    const told = { ...event.message, conversationID: `C2C${from === userID ? to : from}` }
    return [event.kind === 'revoked' ? EVENT.MESSAGE_REVOKED : EVENT.MESSAGE_READ_BY_PEER, told]
  }

  /** Tells events of one kind that follow each other together. The last of them bring the number forward. */
  function tell(last: number, events: WireEvent[]) {
    const groups: [name: keyof ImEvents, list: object[]][] = []
    for (const event of events) {
      const [name, data] = newsOf(event) ?? []
      if (!name) continue
      if (groups.at(-1)?.[0] !== name) groups.push([name, []])
      groups.at(-1)![1].push(data!)
    }
    groups.forEach(([name, list], index) => {
      if (index === groups.length - 1) number = last
      emit(name, list as never)
    })
    number = last
  }

  const connection = createConnection(address, {
    login: () => ({ userID, userSig, phone, again, since: number }),
    loggedIn({ number: last, resumed }) {
      const missed = number !== undefined && !resumed
      number = last
      const wasReady = isReady
      isReady = again = true
      for (const { resolve } of logins.splice(0)) resolve()
      if (!wasReady) emit(EVENT.SDK_READY, { resumed })
      else if (missed) emit(EVENT.SDK_RELOAD, null)
    },
    refused(failure) {
      const wasReady = isReady
      isReady = again = false
      warn(`the chat service refuses the login: ${failure.code}`)
      for (const { reject } of logins.splice(0)) reject(failure)
      if (!wasReady) return
      if (failure.code === refusal.takenOver) return emit(EVENT.KICKED_OUT, null)
      emit(EVENT.SDK_NOT_READY, null)
      emit(EVENT.ERROR, { code: refusal.loginOver, message: failure.message })
    },
    told: tell,
    stateChanged: (state) => emit(EVENT.NET_STATE_CHANGE, { state }),
  })
  const { ask } = connection

  /** Uploads a file, also over a network that comes and goes. */
  async function upload(path: string, progress: (part: number) => void) {
    const url = String(new URL(pathOfFiles, address))
    for (let pause = 1000; ; pause *= 2)
      try {
        const headers = { authorization: `Bearer ${userSig}`, 'im-user': userID }
        return (await plugin!.upload(path, { url, headers, progress })).url
      } catch (error) {
        const { code } = error as ImFailure
        if (code === refusal.loginOver) connection.refuse(error as ImError)
        if (code !== refusal.noConnection || pause > longestPause) throw error
        await wait(pause)
      }
  }

  async function bring(message: ImMessage) {
    if (!('file' in message.payload)) return message.payload
    if (!plugin) throw new ImError(refusal.notUnderstood, 'no upload plug-in')
    let done = 0
    return uploaded(message.type, message.payload.file, plugin, async (path, share) => {
      const url = await upload(path, (part) => progress.get(message)?.(done + part * share))
      done += share
      return url
    })
  }

  async function send(message: ImMessage) {
    try {
      const payload = await bring(message)
      const { ID, to, type, cloudCustomData } = message
      const sent = await new Promise<ImMessage>((resolve, reject) => {
        // Either the answer or the event tells that it has arrived: one of them may get lost.
        sending.set(ID, resolve)
        ask('send', { ID, to, type, payload, cloudCustomData }).then(
          (answer) => resolve(messageOf(answer, userID)),
          reject,
        )
      })
      Object.assign(message, sent)
      return { data: { message } }
    } catch (error) {
      message.status = 'fail'
      throw error
    } finally {
      sending.delete(message.ID)
    }
  }

  const creates =
    (type: MessageType) =>
    ({ to, payload, onProgress }: { to: string; payload: object; onProgress?(part: number): void }) => {
      const message = draftOf(userID, to, type, payload)
      if (onProgress) progress.set(message, onProgress)
      return message
    }

  const seen = () => number ?? 0
  const change = async <Name extends 'deleteConversation' | 'clearHistory' | 'read'>(
    name: Name,
    conversationID: string,
  ) => void (await ask(name, { conversationID, number: seen() } as ImAsks[Name]['ask']))

  return {
    setLogLevel: (level) => void (logLevel = level),
    registerPlugin: (given) => void (plugin = given),
    on(event, handler, context) {
      const bound = handler.bind(context as never) as unknown as Handler
      handlers.set(event, [...(handlers.get(event) ?? []), bound])
    },

    async login(account) {
      const repeatLogin = isReady && account.userID === userID
      userSig = account.userSig
      if (repeatLogin) {
        connection.open()
        return { data: { repeatLogin } }
      }
      userID = account.userID
      number = account.since
      connection.open()
      await new Promise<void>((resolve, reject) => logins.push({ resolve, reject }))
      return { data: { repeatLogin } }
    },
    async logout() {
      connection.close()
      isReady = again = false
      emit(EVENT.SDK_NOT_READY, null)
    },
    destroy() {
      handlers.clear()
      connection.destroy()
    },

    async getConversationList() {
      return { data: { conversationList: (await ask('conversations', {})).map(conversationOf) } }
    },
    async getConversationProfile(conversationID) {
      const [conversation] = await ask('conversations', { conversationID })
      return { data: { conversation: conversationOf(conversation!) } }
    },
    deleteConversation: (conversationID) => change('deleteConversation', conversationID),
    clearHistoryMessage: (conversationID) => change('clearHistory', conversationID),
    async pinConversation({ conversationID, isPinned }) {
      await ask('pin', { conversationID, isPinned })
      return { data: { conversationID } }
    },
    setMessageRead: ({ conversationID }) => change('read', conversationID),

    async getMessageList({ conversationID, nextReqMessageID = '', count = 15 }) {
      const page = await ask('history', { conversationID, before: nextReqMessageID, count })
      const messageList = page.messages.map((message) => messageOf(message, userID))
      const next = messageList[0]?.ID ?? nextReqMessageID
      return { data: { messageList, nextReqMessageID: next, isCompleted: page.isCompleted } }
    },
    async deleteMessage(messages) {
      const IDs = messages.map(({ ID }) => ID)
      await ask('deleteMessages', { IDs })
      return { data: { messageList: IDs.map((ID) => ({ ID })) } }
    },

    createTextMessage: creates(TYPES.MSG_TEXT),
    createImageMessage: creates(TYPES.MSG_IMAGE),
    createAudioMessage: creates(TYPES.MSG_AUDIO),
    createVideoMessage: creates(TYPES.MSG_VIDEO),
    createCustomMessage: creates(TYPES.MSG_CUSTOM),
    sendMessage: send,
    resendMessage: send,
    async revokeMessage({ ID }) {
      await ask('revoke', { ID })
    },
  }
}
