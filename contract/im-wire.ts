import type { ImConversation, ImMessage, ImMessageFields } from './im'

/** Why something fails at the chat service. */
export const refusal = {
  notUnderstood: 400,
  /** There is no relation between the two, or one of them refuses the other's messages. */
  mayNotChat: 403,
  /** The message's `ID` belongs to another one. */
  idTaken: 409,
  /** The message is not there, or is someone else's. */
  noMessage: 404,
  /** It is too late to take the message back. */
  tooLate: 410,
  /** The phone's own: nothing was heard of the service. */
  noConnection: 503,
  noConversation: 2500,
  /** The login needs a new signature. */
  loginOver: 2999,
} as const

type MessageParts =
  'ID' | 'from' | 'to' | 'time' | 'isRevoked' | 'isPeerRead' | 'cloudCustomData' | 'nick' | 'avatar'

/** What of a message goes over the wire; phones know the rest. */
export type WireMessage = Pick<ImMessageFields, MessageParts> & Pick<ImMessage, 'type' | 'payload'>

export type WireConversation = Pick<
  ImConversation,
  'conversationID' | 'unreadCount' | 'lastMessage' | 'isPinned' | 'userProfile'
>

/** The place of a message in its conversation: they are ordered by time, then by `ID`. */
export type Place = Pick<WireMessage, 'time' | 'ID'>

/** Of `read` and `revoked`, the message concerned. */
export type WireEvent =
  | { kind: 'message'; message: WireMessage }
  | { kind: 'revoked' | 'read'; message: Pick<WireMessage, 'ID' | 'from' | 'to' | 'time'> }
  | { kind: 'changed'; conversationID: string }
  /** The person has deleted a message, maybe on another phone; with its `time`, all up to it. */
  | { kind: 'deleted'; conversationID: string; ID: string; time?: number }

/** What a phone asks on its chat connection, and what it is answered. */
export interface ImAsks {
  /** The first one. Whatever happened after the event `since` is told before the answer. */
  login: {
    ask: { userID: string; userSig: string; since?: number }
    /** `resumed` unless more was missed than the service tells; `time` is the service's, in Unix seconds. */
    data: { number: number; resumed: boolean; time: number }
  }
  send: {
    ask: Pick<WireMessage, 'ID' | 'to' | 'type' | 'payload' | 'cloudCustomData'>
    data: WireMessage
  }
  revoke: { ask: { ID: string }; data: null }
  conversations: { ask: { conversationID?: string }; data: WireConversation[] }
  pin: { ask: { conversationID: string; isPinned: boolean }; data: null }
  /** The person has read up to a message. */
  read: { ask: { conversationID: string } & Place; data: null }
  /** These two leave alone what came after the event `number`: the person has not seen it. */
  clearHistory: { ask: { conversationID: string; number: number }; data: null }
  deleteConversation: { ask: { conversationID: string; number: number }; data: null }
  /** The messages before `before`, or the newest ones; oldest first. */
  history: {
    ask: { conversationID: string; before: string; count: number }
    data: { messages: WireMessage[]; isCompleted: boolean }
  }
  /** Of one conversation, which older phones don't name. */
  deleteMessages: { ask: { IDs: string[]; conversationID?: string }; data: null }
}

/**
 * A frame of the phone. The text "ping" is answered with "pong". It may carry a number: up to this event, the phone has
 * on its disk all that it was told.
 */
export interface AskFrame<Name extends keyof ImAsks = keyof ImAsks> {
  id: number
  name: Name
  ask: ImAsks[Name]['ask']
}

/** A frame of the service: an answer, or events up to `number`. */
export type ServiceFrame =
  | { id: number; data: unknown }
  | { id: number; error: { code: number; message: string } }
  | { number: number; events: WireEvent[] }

export const pathOfSocket = '/im'
/** Takes one file as the body of a POST, and answers with its address. */
export const pathOfFiles = '/im/files'
