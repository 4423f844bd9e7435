import { useChatData } from '@/store/chatData'
import { noProgress, type Progress } from './database/chatTables'
import * as $TIM from './client'
import { createHandOver } from './sending/handOver'
import { imErrorDeal, remember, type Line } from './line'
import { once } from './once'
import { $timConversation } from './timConversation'
import { $timFile } from './timFile'
import { $timMessage } from './timMessage'
import { $timSync } from './timSync'

const day = 24 * 60 * 60
/** A look back begins so many seconds earlier, for messages that were taken back meanwhile. */
const overlap = 600
const seconds = () => Math.floor(Date.now() / 1000)

/** What is told of conversations, and must not be lost. */
type Told = 'MESSAGE_RECEIVED' | 'MESSAGE_REVOKED' | 'MESSAGE_DELETED' | 'CONVERSATION_LIST_UPDATED'

/**
 * Follows what happens to an identity's chats. The phone remembers how far it knows them, and no further than what it
 * has kept: whatever goes wrong, the service tells the rest at the next login.
 */
export function listen(own: string, sdk: $TIM.ImSdk, known: Progress): Line {
  /** The last event that was worked through, and the time of the newest message. */
  const now = { ...known }
  let last: Promise<unknown> = Promise.resolve()
  /** How many events have been told and are not kept yet. */
  let waiting = 0
  /**
   * After a lost network the service tells what was missed, event by event, and the phone stays `level` with it. It falls
   * `behind` where that would be too much, or where it could not keep something or has lost it: then only a look at all
   * conversations brings what is missing. Whatever goes wrong while it is `looking` has it look once more.
   */
  let phone: 'level' | 'behind' | 'looking' = 'level'

  /**
   * Works through events one after the other, and reads the conversations anew in which they happened. `keep` tells
   * whether the phone has kept what was told.
   */
  function inTurn<Name extends Told>(name: Name, keep: (data: $TIM.ImEvents[Name]) => Promise<boolean>) {
    sdk.on(name, ({ data, number }: $TIM.ImEvent<Name>) => {
      waiting++
      last = last.then(async () => {
        const isKept = await keep(data).catch((error) =>
          console.error('an event of the chats was not kept', error),
        )
        if (!isKept) phone = 'behind'
        // Events that are told together have one number.
        if (!--waiting) now.number = number
        for (const { conversationID } of data)
          $timConversation.syncConversationToDbFromIm(own, conversationID)
      })
    })
  }

  const line: Line = {
    sdk,
    known,
    reached: () => (phone === 'level' && !waiting ? { ...now } : undefined),
    readAll: once(async () => {
      const checked = seconds()
      let time: number | undefined
      do {
        phone = 'looking'
        time = await $timSync.syncTimInfo(own, Math.max(0, line.known.time - overlap))
      } while (phone !== 'looking')
      phone = time === undefined ? 'behind' : 'level'
      if (time === undefined) return
      Object.assign(now, { time: Math.max(time, now.time), checked })
      await last
      await remember(own, line.reached())
    }),
    startOver() {
      phone = 'behind'
      line.known = noProgress
      void catchUp()
    },
    handOver: createHandOver(own, sdk),
    whenReady: () => {},
  }

  const renewPeers = once(() => $timSync.syncPeers(own))
  const fetchMissing = once(() => $timFile.fetchFiles(own))
  async function catchUp() {
    await line.handOver()
    if (phone !== 'level' || now.checked < seconds() - day) await line.readAll()
    else void renewPeers()
    void fetchMissing()
    await $timConversation.catchUp(own)
  }

  function setReady(ready: boolean) {
    const client = useChatData().getCurrentTimSdk(own)
    if (client) client.isSDKReady = ready
  }

  sdk.on($TIM.EVENT.SDK_READY, ({ data: { resumed }, number }) => {
    setReady(true)
    if (!resumed) phone = 'behind'
    // The events that were missed came before this one: they are kept first.
    last = last.then(() => (now.number = number))
    void last.then(catchUp).finally(() => line.whenReady())
  })
  sdk.on($TIM.EVENT.SDK_RELOAD, () => {
    phone = 'behind'
    void catchUp()
  })
  sdk.on($TIM.EVENT.NET_STATE_CHANGE, ({ data: { state } }) => {
    const ready = useChatData().getCurrentTimSdk(own)?.isSDKReady
    if (state === $TIM.TYPES.NET_STATE_CONNECTED && ready) void catchUp()
  })
  sdk.on($TIM.EVENT.SDK_NOT_READY, () => setReady(false))
  sdk.on($TIM.EVENT.ERROR, ({ data }) => imErrorDeal('connection', data))

  inTurn($TIM.EVENT.MESSAGE_RECEIVED, async (messages) => {
    now.time = Math.max(now.time, ...messages.map(({ time }) => time))
    const kept = await $timMessage.receive(own, messages)
    void fetchMissing()
    return kept
  })
  inTurn($TIM.EVENT.MESSAGE_REVOKED, (messages) => $timMessage.markRevoked(own, messages))
  inTurn($TIM.EVENT.MESSAGE_DELETED, (deleted) => $timMessage.removeDeleted(own, deleted))
  inTurn($TIM.EVENT.CONVERSATION_LIST_UPDATED, async () => true)
  sdk.on($TIM.EVENT.MESSAGE_READ_BY_PEER, ({ data }) => {
    for (const { to, time } of data) void $timConversation.updateMessagePeerRead(own, to, time)
  })
  return line
}
