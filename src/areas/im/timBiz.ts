import type { UserProfile } from '@contract/im'
import { $fileUtil } from '@/platform/files'
import { painted } from '@/platform/wait'
import { pushMessage } from '@/shell/push'
import { useAppData } from '@/store/appData'
import { useChatData } from '@/store/chatData'
import { $bizInfo } from './bizInfo'
import { imCall } from './line'
import { openChat } from './openChat'
import { $timConversation } from './timConversation'
import { $timDb } from './database/timDb'
import { $timMessage, type PageMode } from './timMessage'
import { $timUtil } from './timUtil'

/** Loads a page into the open chat: the newest, that before or after a message, or that around one. */
async function getCurrentCoversationMessage(anchorId = '', mode: PageMode = 0) {
  const chatData = useChatData()
  const { using, myProfile, targetProfile, pageSize } = chatData.currentConversation
  const own = myProfile.imUserId
  const stillOpen = openChat.begin()
  if (!using || !own || !targetProfile.imUserId) return false
  const conversationID = $timUtil.conversationOf(targetProfile.imUserId)

  const { messageList, downOver } = await $timMessage.pageMessageList(
    own,
    conversationID,
    pageSize,
    anchorId,
    mode,
  )
  if (!stillOpen()) return false
  chatData.addMessageList(messageList)
  if (downOver !== undefined) chatData.updateDownOver(downOver)
  if (mode > 1 || messageList.length >= pageSize) return { messageList }

  // The service may have older messages than the phone.
  const older = chatData.getCurrentTimSdk(own)?.isSDKReady
    ? await $timMessage.fetchOlder(own, conversationID, pageSize)
    : []
  if (!stillOpen()) return false
  chatData.addMessageList(older)
  chatData.updateUpOver(messageList.length + older.length < pageSize)
  return { messageList: [...older, ...messageList] }
}

/** Reads the messages that the service has and the phone has not. */
async function checkMessageUpdateByConversation(own: string, conversationID: string) {
  const reply = await imCall(own, 'getConversationProfile', (sdk) =>
    sdk.getConversationProfile(conversationID),
  )
  if (!reply) return
  const newest = await $timDb.getLastMessage(own, conversationID)
  if (!newest || reply.data.conversation.lastMessage.lastTime > newest.time)
    await $timMessage.syncMessageToDbFromIm(own, conversationID, newest?.time)
}

/** What the phone knows of the two sides, then what the server says. */
async function loadSides(own: string, peer: string) {
  const chatData = useChatData()
  const stillOpen = openChat.begin()
  const [profiles, relation] = await Promise.all([
    $bizInfo.getProfiles([own, peer]),
    $bizInfo.getBizRelation(own, peer),
  ])
  if (!stillOpen()) return
  for (const profile of profiles.values()) chatData.updateCurrentProfile(profile)
  chatData.updateBizRelation(relation)
  // First the messages are drawn: questions to the server would hold them up.
  await painted()
  void $bizInfo.getUserProfileLast([own, peer])
  void $bizInfo.syncBizRelation(own, [peer], true)
}

/** An own identity as the account names it: its profile, which also tells of its shop, may still be on the way. */
function ownProfile(imUserId: string): Partial<UserProfile> {
  const org = useAppData().orgList.find((org) => org.imUserId === imUserId)
  if (!org) return { imUserId }
  return { imUserId, accountType: 2, accountNo: org.orgEmployeeNo, employeeProfile: { ...org, shopOpen: 0 } }
}

/** The one open chat. */
export const $timBiz = {
  /** Opens the chat of an own identity with someone, at its newest messages or around the one given. */
  async changeCurrentCoversation(own: string, peer: string, messageId = '') {
    const chatData = useChatData()
    const conversationID = $timUtil.conversationOf(peer)
    const row = chatData
      .getConversationListByImUserId(own)
      ?.find((conversation) => conversation.conversationID === conversationID)
    chatData.clearCurrentConversation()
    chatData.updateCurrentMyProfile({ ...ownProfile(own), ...chatData.getCurrentTimSdk(own)?.myProfile })
    chatData.updateCurrentTargetProfile({ ...row?.userProfile, imUserId: peer })
    chatData.updateBizRelation(row?.bizRelation ?? $timUtil.getBizRelationDefault())
    chatData.updateCurrentUsing(true)

    // The database does first what the person waits for.
    const firstPage = getCurrentCoversationMessage(messageId, messageId ? 3 : 0)
    void loadSides(own, peer)
    void $timConversation.updateMessageRead(own, conversationID)
    await firstPage
    void checkMessageUpdateByConversation(own, conversationID)
    return true
  },
  getCurrentCoversationMessage,

  clearCurrentConversation() {
    useChatData().clearCurrentConversation()
  },
  /** The app comes back to the foreground, and with it the open chat. */
  readOpenChat() {
    const { using, myProfile, targetProfile } = useChatData().currentConversation
    const [own, peer] = [myProfile.imUserId, targetProfile.imUserId]
    if (!using || !own || !peer) return
    // What announced its messages meanwhile goes.
    void pushMessage.clearChatMsg(own, peer)
    return $timConversation.updateMessageRead(own, $timUtil.conversationOf(peer))
  },

  /** Removes all files of chats; the messages stay. */
  clearChatData: () => $fileUtil.clearDiretory('_doc/chat/'),
}
