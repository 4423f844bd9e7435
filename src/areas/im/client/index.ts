import { TYPES, type ImMessage } from '@contract/im'
import { pathOfFiles, refusal, type ImAsks, type WireEvent } from '@contract/im-wire'
import { wait } from '@/platform/wait'
import { setServiceTime } from './clock'
import { createConnection, ImError } from './connection'
import { conversationOf, messageOf, noteID, uploaded } from './messages'
import { EVENT, type ImEvent, type ImEvents, type ImFailure, type ImSdk, type UploadPlugin } from './types'

export type * from './types'
export { draftOf } from './messages'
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
  let plugin: UploadPlugin | undefined
  let logLevel = 0
  let [userID, userSig] = ['', '']
  let isReady = false
  /** The last event that was told; undefined until there is one to count from. */
  let number: number | undefined
  let kept = 0
  const logins: { resolve(): void; reject(failure: ImError): void }[] = []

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

  function newsOf(event: WireEvent): [name: keyof ImEvents, data: object] {
    if (event.kind === 'changed')
      return [EVENT.CONVERSATION_LIST_UPDATED, { conversationID: event.conversationID }]
    if (event.kind === 'deleted') return [EVENT.MESSAGE_DELETED, event]
    if (event.kind === 'message') {
      noteID(event.message.ID)
      return [EVENT.MESSAGE_RECEIVED, messageOf(event.message, userID)]
    }
    const { from, to } = event.message
    const told = { ...event.message, conversationID: `C2C${from === userID ? to : from}` }
    return [event.kind === 'revoked' ? EVENT.MESSAGE_REVOKED : EVENT.MESSAGE_READ_BY_PEER, told]
  }

  /** Tells events of one kind that follow each other together. The last of them bring the number forward. */
  function tell(last: number, events: WireEvent[]) {
    const groups: [name: keyof ImEvents, list: object[]][] = []
    for (const event of events) {
      const [name, data] = newsOf(event)
      if (groups.at(-1)?.[0] !== name) groups.push([name, []])
      groups.at(-1)![1].push(data)
    }
    groups.forEach(([name, list], index) => {
      if (index === groups.length - 1) number = last
      emit(name, list as never)
    })
    number = last
  }

  const connection = createConnection(address, {
    login: () => ({ userID, userSig, since: number }),
    loggedIn({ number: last, resumed, time }) {
      setServiceTime(time)
      const missed = number !== undefined && !resumed
      number = last
      const wasReady = isReady
      isReady = true
      for (const { resolve } of logins.splice(0)) resolve()
      if (!wasReady) emit(EVENT.SDK_READY, { resumed })
      else if (missed) emit(EVENT.SDK_RELOAD, null)
    },
    refused(failure) {
      const wasReady = isReady
      isReady = false
      warn(`the chat service refuses the login: ${failure.code}`)
      for (const { reject } of logins.splice(0)) reject(failure)
      if (!wasReady) return
      emit(EVENT.SDK_NOT_READY, null)
      emit(EVENT.ERROR, { code: refusal.loginOver, message: failure.message })
    },
    kept: () => kept,
    told: tell,
    stateChanged: (state) => emit(EVENT.NET_STATE_CHANGE, { state }),
  })
  const { ask } = connection

  /** Uploads a file, also over a network that comes and goes. */
  async function upload(path: string) {
    const url = String(new URL(pathOfFiles, address))
    for (let pause = 1000; ; pause *= 2)
      try {
        const headers = { authorization: `Bearer ${userSig}`, 'im-user': userID }
        return (await plugin!.upload(path, { url, headers })).url
      } catch (error) {
        const { code } = error as ImFailure
        if (code === refusal.loginOver) connection.refuse(error as ImError)
        if (code !== refusal.noConnection || pause > longestPause) throw error
        await wait(pause)
      }
  }

  async function send(message: ImMessage, isWanted = async () => true) {
    try {
      const { ID, to, type, cloudCustomData } = message
      let { payload } = message
      if ('file' in payload) {
        if (!plugin) throw new ImError(refusal.notUnderstood, 'no upload plug-in')
        payload = await uploaded(type, payload.file, plugin, upload)
        if (!(await isWanted())) throw new ImError(refusal.noMessage, 'deleted on its way')
      }
      Object.assign(message, messageOf(await ask('send', { ID, to, type, payload, cloudCustomData }), userID))
      return { data: { message } }
    } catch (error) {
      message.status = 'fail'
      throw error
    }
  }

  const seen = () => number ?? 0
  const change = async <Name extends 'deleteConversation' | 'clearHistory'>(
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
      kept = account.kept ?? account.since ?? 0
      connection.open()
      await new Promise<void>((resolve, reject) => logins.push({ resolve, reject }))
      return { data: { repeatLogin } }
    },
    noteKept: (known) => void (kept = known),
    async logout() {
      connection.close()
      isReady = false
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
    async setMessageRead({ conversationID, time, ID }) {
      await ask('read', { conversationID, time, ID })
    },

    async getMessageList({ conversationID, nextReqMessageID = '', count = 15 }) {
      const page = await ask('history', { conversationID, before: nextReqMessageID, count })
      const messageList = page.messages.map((message) => messageOf(message, userID))
      const next = messageList[0]?.ID ?? nextReqMessageID
      return { data: { messageList, nextReqMessageID: next, isCompleted: page.isCompleted } }
    },
    async deleteMessage(messages) {
      const IDs = messages.map(({ ID }) => ID)
      await ask('deleteMessages', { IDs, conversationID: messages[0]?.conversationID })
      return { data: { messageList: IDs.map((ID) => ({ ID })) } }
    },

    sendMessage: send,
    async revokeMessage({ ID }) {
      await ask('revoke', { ID })
    },
  }
}
