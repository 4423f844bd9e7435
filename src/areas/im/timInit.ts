import type { ImAccount, ImLoginAccount } from '@contract/im'
import { same } from '@rules/addresses'
import { onDamaged } from '@/platform/database'
import { toast } from '@/platform/toast'
import { appConfig } from '@/shell/appConfig'
import { read } from '@/shell/http'
import { $localCache } from '@/shell/localCache'
import { session } from '@/shell/session'
import { useAppData } from '@/store/appData'
import { useChatData } from '@/store/chatData'
import { $bizInfo } from './bizInfo'
import * as $TIM from './client'
import { notePastTime } from './client/clock'
import type { ImFailure } from './client/types'
import { noteChats, warnOnce } from './keeping'
import { imErrorDeal, lines, onLoginOver } from './line'
import { listen } from './listen'
import { once } from './once'
import { $timConversation } from './timConversation'
import { noProgress } from './database/chatTables'
import { $timDb } from './database/timDb'
import { sendMessages } from './sending/sendMessages'
import { plugin } from './sending/upload'

/** A person with more identities chats with the first ones. */
const atOnce = 6
/** How long the next identity waits for the one before it. */
const patience = 5000
/** How long people wait for a login before they read that it has failed: as long as a connection tries, and a moment more. */
const longest = 12_000

const isCurrent = ({ platAccountType, accountNo }: ImAccount) => {
  const { identityType, identityCode } = useAppData()
  return platAccountType === identityType && (identityType === 1 || same(accountNo, identityCode))
}

/** Gives the accounts one by one, the next being that of the identity as which the person acts at that moment. */
function* currentFirst<Account extends ImAccount>(accounts: Account[]) {
  const waiting = [...accounts]
  while (waiting.length) yield waiting.splice(Math.max(0, waiting.findIndex(isCurrent)), 1)[0]!
}

onDamaged(async (name) => {
  const own = name.replace(/_im$/, '')
  if (!useChatData().getCurrentTimSdk(own)) return
  toast('聊天记录文件有损坏，正在恢复，部分旧消息可能丢失', { duration: 8000 })
  const line = lines.get(own)
  line?.startOver()
  // What the open chat shows as on its way is sent once more, after what is under way has found out that it is lost.
  await line?.handOver()
  const { messageList } = useChatData().currentConversation
  const unsent = messageList.filter(({ status, from }) => status === 'sending' && from === own)
  if (unsent.length) void sendMessages(own, unsent)
})

/** Gives an identity its place in the store. */
function place({ imUserId: userId, accountNo, platAccountType }: ImAccount) {
  if (useChatData().getCurrentTimSdk(userId)) return
  useChatData().addIm({
    userId,
    accountNo,
    platAccountType,
    isSDKReady: false,
    isLoaded: false,
    conversationList: [],
    myProfile: {},
  })
}

/** Shows the chats that the phone has of an identity. What is asked of the databases is done in this order. */
async function open(account: ImAccount) {
  const { imUserId: userId } = account
  const chatData = useChatData()
  place(account)
  if (chatData.getCurrentTimSdk(userId)!.isLoaded) return
  $timDb.initImDb(userId)
  const shown = $timConversation.syncConversationListToStoreFromDb(userId)
  const progress = $timDb.getProgress(userId)
  $bizInfo.initBizDataDb()
  void $bizInfo
    .getUserLocalProfile(userId)
    .then((myProfile) => myProfile && chatData.updateImMyprofile({ userId, myProfile }))
  await shown
  const known = await progress
  if (known) {
    notePastTime(known.time)
    chatData.updateLoaded(userId)
  }
  void noteChats(userId, !!known)
  warnOnce()
}

/** Shows them one by one, so that other work gets its turn: new databases take a while to make. */
async function openInTurn(accounts: ImAccount[]) {
  const samePerson = session.begin()
  for (const account of currentFirst(accounts)) if (samePerson()) await open(account)
}

/** Logs an identity in; ends when all that it missed is there, or when that takes too long. */
async function login({ imUserId: userID, imToken: userSig }: ImLoginAccount) {
  let line = lines.get(userID)
  if (!line) {
    const sdk = $TIM.create({ SDKAppID: appConfig.getImAppId() })
    sdk.setLogLevel(2)
    sdk.registerPlugin(plugin)
    line = listen(userID, sdk, (await $timDb.getProgress(userID)) ?? noProgress)
    lines.set(userID, line)
  }
  const { sdk, known } = line
  const chatData = useChatData()
  const checkLogin = () => {
    if (chatData.getCurrentTimSdk(userID)?.isSDKReady === false) chatData.loadFailed = true
  }
  setTimeout(checkLogin, longest)
  await new Promise<void>((resolve) => {
    line.whenReady = resolve
    setTimeout(resolve, patience)
    sdk
      .login({ userID, userSig, since: known.checked ? known.number : undefined, kept: known.kept })
      .catch((failure: ImFailure) => {
        imErrorDeal('login', failure)
        checkLogin()
        resolve()
      })
  })
}

function drop(imUserId: string) {
  lines.get(imUserId)?.sdk.destroy()
  lines.delete(imUserId)
  useChatData().deleteIm(imUserId)
}

/**
 * Shows the chats that the phone has, before anybody is logged in. All are asked for at once, since pages that come back
 * with a reload ask too.
 */
const loadLocalImAccountData = () =>
  Promise.all([...currentFirst(($localCache.getIm() || []).slice(0, atOnce))].map(open))

/** Asks for the person's chat accounts, and logs in one after the other, the identity that is shown first. */
const loadOnlineImData = once(async () => {
  useChatData().isLoggingIn = true
  await logInAll().finally(() => (useChatData().isLoggingIn = false))
})

async function logInAll() {
  const samePerson = session.begin()
  const accounts = await read('chat/im/getImIdentityLoginKey', {}).catch((error) =>
    console.warn('the chat accounts cannot be asked for', error),
  )
  const chatData = useChatData()
  chatData.loadFailed = !accounts
  if (!accounts) return
  for (const { userId } of [...chatData.timList])
    if (!accounts.some(({ imUserId }) => imUserId === userId)) drop(userId)
  $localCache.saveIm(accounts.map(({ imToken, ...account }) => account))

  const first = accounts.slice(0, atOnce)
  let opened: Promise<unknown> | undefined
  for (const account of currentFirst(first)) {
    await (opened ?? open(account))
    if (!samePerson()) return
    const isReady = chatData.getCurrentTimSdk(account.imUserId)?.isSDKReady
    const loggedIn = isReady ? undefined : login(account)
    // While the first one logs in, the others show what the phone has.
    opened ??= openInTurn(first)
    await loggedIn
  }
  if (!samePerson()) return
  chatData.updateOnlineUpdate(true)
}

/** Reads the chats of every identity anew, and logs in again where that is needed. */
const refreshIm = once(async () => {
  const { timList, onlineUpdate } = useChatData()
  if (!timList.length || !onlineUpdate) return loadOnlineImData()
  const samePerson = session.begin()
  for (const { userId: imUserId, platAccountType, tim } of [...timList]) {
    if (!samePerson()) return
    if (tim.isSDKReady) {
      await lines.get(imUserId)?.readAll()
      continue
    }
    const ask = { platAccountType, imUserId }
    const account = await read('chat/im/getImIdentityLoginKeyOne', ask, { timeout: 2000 }).catch((error) =>
      console.warn('刷新im帐号重新获取密钥失败', error),
    )
    if (!samePerson()) return
    if (account) await login(account)
    else useChatData().loadFailed = true
  }
})
onLoginOver(refreshIm)

/** The chat accounts of the signed-in person. */
export const $timInit = {
  loadLocalImAccountData,
  loadOnlineImData,
  refreshIm,
  /** Loads the accounts unless that has been done. */
  checkImOnlineLoad() {
    const { timList, onlineUpdate } = useChatData()
    if (!timList.length || !onlineUpdate) void loadOnlineImData()
  },
  /** The person looks at the app again, or the network is back: who could not be logged in is tried anew. */
  logInAgain() {
    const { timList, onlineUpdate } = useChatData()
    if (onlineUpdate && timList.some(({ tim }) => !tim.isSDKReady)) void refreshIm()
  },
  /** The person signs out. Their chats stay on the phone. */
  loginOutIm() {
    for (const { sdk } of lines.values()) sdk.destroy()
    lines.clear()
    $timConversation.forget()
    useChatData().clearImStore()
  },
}
