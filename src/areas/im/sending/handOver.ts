import { refusal } from '@contract/im-wire'
import { toast } from '@/platform/toast'
import type { ChatMessage } from '@/store/chatRecords'
import type { Change, Changes } from '@/areas/im/database/chatTables'
import * as $TIM from '@/areas/im/client'
import type { ImFailure, ImSdk } from '@/areas/im/client/types'
import { isUndecided, lines } from '@/areas/im/line'
import { deliver } from './deliver'
import { $timDb } from '@/areas/im/database/timDb'

type Mark = Exclude<keyof Changes, 'send'>

const tellers: { [Kind in Mark]: (sdk: ImSdk, about: string, more: Changes[Kind]) => Promise<unknown> } = {
  delete: (sdk, ID, place) => sdk.deleteMessage([{ ID, conversationID: place?.conversationID ?? '' }]),
  revoke: (sdk, ID) => sdk.revokeMessage({ ID }),
  read: (sdk, conversationID, place) => sdk.setMessageRead({ conversationID, ...place }),
  pin: (sdk, conversationID, { isPinned }) => sdk.pinConversation({ conversationID, isPinned }),
}

/**
 * Hands over to the service what an identity has done, in that order, until each of it is answered. Messages with files,
 * and what was sent together, go one after the other and hold up nothing else.
 */
export function createHandOver(own: string, sdk: ImSdk) {
  /** The messages and conversations of which the service is being told; what was done with them next waits. */
  const underWay = new Set<string>()
  let isBringing = false
  let isConnected = false
  let last = Promise.resolve()

  /** Tells the service of a change. Gives false when it is to be told once more, at another time. */
  async function tell(change: Change, message?: ChatMessage | null) {
    const { kind, about, more } = change
    try {
      if (kind !== 'send') await tellers[kind](sdk, about, more as never)
      else if (message?.status === 'sending') await deliver(own, sdk, message)
    } catch (failure) {
      if (isUndecided(failure)) return (failure as ImFailure).code === refusal.noConnection
      // Of what was deleted on its way, the person has taken nothing back.
      if (kind === 'revoke' && !(await $timDb.getDeleted(own))(about)) toast('消息撤回失败-1')
    }
    return $timDb.deleteChange(own, change)
  }

  async function begin(change: Change) {
    const inTurn = change.kind === 'send' && change.more.inTurn
    if (underWay.has(change.about) || (inTurn && isBringing)) return
    underWay.add(change.about)
    isBringing ||= inTurn
    // Nothing is sent that the person has deleted meanwhile.
    const message = change.kind === 'send' ? await $timDb.getMessage(own, change.about) : undefined
    void tell(change, message).then((goesOn) => {
      underWay.delete(change.about)
      if (inTurn) isBringing = false
      if (goesOn) void handOver()
    })
  }

  async function beginAll() {
    for (const change of (await $timDb.getChanges(own)) ?? [])
      if (isConnected && lines.get(own)?.sdk === sdk) await begin(change)
  }
  const handOver = () => (last = last.then(beginAll))

  sdk.on($TIM.EVENT.NET_STATE_CHANGE, ({ data: { state } }) => {
    isConnected = state === $TIM.TYPES.NET_STATE_CONNECTED
    if (isConnected) void handOver()
  })
  return handOver
}
