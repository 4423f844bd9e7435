import { chatPush, type PushPayload } from '@contract/push'
import { same } from '@rules/addresses'
import { setBadge } from '@/platform/badge'
import { topPage } from '@/platform/pages/stack'
import { clearMessages, createMessage, getAllMessage, listenToPush } from '@/platform/push'
import { useAppData } from '@/store/appData'
import { useChatData } from '@/store/chatData'
import { $actionEvent } from './actionEvent'
import { appConfig } from './appConfig'
import { clearAppBadge } from './badge'

type Given = PushPayload | string | null | undefined

/** Nothing for an empty payload; fails for a text that is not JSON. */
const parse = (payload: Given): PushPayload | null =>
  typeof payload === 'string' ? payload && JSON.parse(payload) : (payload ?? null)

/** Removes the notifications of this app that fit. One that cannot be read stays, and the others are still looked at. */
async function removeShown(fits: (payload: PushPayload) => boolean) {
  for (const shown of await getAllMessage()) {
    try {
      const payload = parse(shown.payload)
      if (payload && fits(payload)) shown.remove()
    } catch (error) {
      console.warn('a notification could not be read', error)
    }
  }
}

/** Whether the person is looking at what a chat message would announce. */
function seesChat({ msgParam }: PushPayload) {
  if (!appConfig.getAppShow() || !msgParam) return false
  const { using, myProfile, targetProfile } = useChatData().getCurrentCoversation
  const { myUserId, fromUserId, myUserType, myUserNo } = msgParam
  if (using && same(myUserId, myProfile.imUserId) && same(fromUserId, targetProfile.imUserId)) return true
  const { identityType, identityCode } = useAppData()
  // After a sign-in the personal identity has no code yet; there is only one.
  const isCurrent = same(myUserType, identityType) && (identityType === 1 || same(myUserNo, identityCode))
  // Without a page yet, the app is about to open the home page.
  const { path = '/pages/index/index' } = topPage() ?? {}
  return isCurrent && path === '/pages/index/index'
}

/** Shows a message on the phone, unless the person is already looking at the chat that it announces. */
async function createLocalNotifyMessage(payload: PushPayload) {
  const { notifyId, cover, title, content, msgBizSortId } = payload
  // Without an id it replaces the others without one.
  if (cover === true && (notifyId || notifyId === undefined))
    await removeShown((shown) => shown.notifyId === notifyId)
  if (msgBizSortId === chatPush && seesChat(payload)) return
  await createMessage({ title, content, payload: JSON.stringify({ ...payload, localMsg: true }) })
}

async function receive(text: Given) {
  const payload = parse(text)
  if (!payload || payload.localMsg) return
  if (payload.badgeNum !== undefined && !appConfig.getAppShow()) setBadge(payload.badgeNum)
  await createLocalNotifyMessage(payload)
}

function tap(text: Given) {
  const event = parse(text)?.actionEvent
  if (!event || event.actionType === 'none') return
  clearAppBadge()
  $actionEvent.action(event)
}

let installed = false
let last: Promise<unknown> = Promise.resolve()

/** Notifications and the number on the app's icon. */
export const pushMessage = {
  /** Begins to listen, once in a run. */
  initPushEventListener() {
    if (installed) return
    installed = true
    listenToPush({
      // One after the other, so that a message can replace the one just before it.
      received: (text) =>
        (last = last.then(() => receive(text)).catch((error) => console.warn('a push was lost', error))),
      tapped: tap,
    })
  },
  createLocalNotifyMessage,
  /** The person opens a chat: what announced its messages goes. */
  async clearChatMsg(myUserId: string, fromUserId: string) {
    if (appConfig.getSysPlatform() === 'ios') return clearMessages()
    await removeShown(
      ({ msgBizSortId, msgParam }) =>
        msgBizSortId === chatPush && msgParam?.myUserId === myUserId && msgParam.fromUserId === fromUserId,
    )
  },
  clearAppBadge,
}
