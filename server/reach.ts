import type { Commands } from '@contract/commands'
import type { PushPayload } from '@contract/push'
import { afterCommit } from './database'

/** An open command channel of a signed-in phone. */
export interface Channel {
  sessionId: string
  userAccountNo: string
  send(frame: string): void
  close(): void
}

/** A phone that listens to the push service. Each of its windows has a stream of its own. */
export interface PushStream {
  deviceNo: string
  send(payload: PushPayload): void
}

/** Whom the server can reach right now. */
export const channels = new Set<Channel>()
export const pushStreams = new Set<PushStream>()

/** Sends a command to every phone of a person. */
export function command<Sign extends keyof Commands>(
  userAccountNo: string,
  bizSign: Sign,
  bizParam: Commands[Sign],
) {
  const frame = JSON.stringify({ bizSign, bizParam })
  afterCommit(() => {
    for (const channel of channels) if (channel.userAccountNo === userAccountNo) channel.send(frame)
  })
}

export function disconnect(sessionId: string) {
  afterCommit(() => {
    for (const channel of channels) if (channel.sessionId === sessionId) channel.close()
  })
}

/** Sends a push to one phone, to the window opened last. */
export const push = (deviceNo: string, payload: PushPayload) =>
  afterCommit(() => [...pushStreams].findLast((stream) => stream.deviceNo === deviceNo)?.send(payload))
