import type { RecordKind } from '@contract/changes'
import type { Commands } from '@contract/commands'
import type { PushPayload } from '@contract/push'
import { afterCommit } from './database'

/** An open command channel of a signed-in phone. */
interface Channel {
  /** The hash of the access token that opened it. */
  token: string
  send(frame: string): void
  close(): void
}

/** One window of a phone that listens to the push service. */
interface PushStream {
  send(payload: PushPayload): void
}

/** What is open right now, by whom it belongs to. */
export function openOnes<One>() {
  const groups = new Map<string, Set<One>>()
  return {
    of: (owner: string) => [...(groups.get(owner) ?? [])],
    /** Gives the way to take it out again. */
    add(owner: string, one: One) {
      const group = groups.get(owner) ?? new Set()
      groups.set(owner, group.add(one))
      return () => {
        group.delete(one)
        if (!group.size) groups.delete(owner)
      }
    },
  }
}

/** By account number. */
export const channels = openOnes<Channel>()
/** By device number. */
export const pushStreams = openOnes<PushStream>()

/** Phones that begin to read and have not opened their channel yet, by their session; each gives what it was told. */
const opening = new Map<string, () => string[]>()

/** Hands over what a phone was told before its channel opened. */
export const heldCommands = (sessionId: string) => opening.get(sessionId)?.() ?? []

/** From now on, what a phone is told waits for its channel, as long as a slow one may take to open that. */
export function holdCommands({ userAccountNo, sessionId }: { userAccountNo: string; sessionId: string }) {
  heldCommands(sessionId)
  const frames: string[] = []
  const send = (frame: string) => void frames.push(frame)
  const leave = channels.add(userAccountNo, { token: '', send, close() {} })
  const timer = setTimeout(() => heldCommands(sessionId), 30_000).unref()
  opening.set(sessionId, () => {
    clearTimeout(timer)
    leave()
    opening.delete(sessionId)
    return frames
  })
}

let last = 0
/** The time, in milliseconds, but each moment is later than the one before. */
export const moment = () => (last = Math.max(last + 1, Date.now()))

/** Sends a command to every phone of a person; one call says nothing twice, however many records it changes. */
export function command<Sign extends keyof Commands>(
  userAccountNo: string,
  bizSign: Sign,
  bizParam: Commands[Sign],
) {
  const tell = () => {
    const frame = JSON.stringify({ bizSign, bizParam, moment: moment() })
    channels.of(userAccountNo).forEach((channel) => channel.send(frame))
  }
  afterCommit(tell, `${userAccountNo} ${JSON.stringify({ bizSign, bizParam })}`)
}

/** Lets the phones of all who see a record read it anew; without an id, all of the kind. */
export function tellChange(kind: RecordKind, id: string | undefined, people: Iterable<string>) {
  for (const userAccountNo of new Set(people)) command(userAccountNo, 'recordChanged', { kind, id })
}

/** Closes what a token opened. */
export const disconnect = (userAccountNo: string, token: string) =>
  afterCommit(() =>
    channels.of(userAccountNo).forEach((channel) => channel.token === token && channel.close()),
  )

/** Sends a push to one phone, to the window opened last. */
export const push = (deviceNo: string, payload: PushPayload) =>
  afterCommit(() => pushStreams.of(deviceNo).at(-1)?.send(payload))
