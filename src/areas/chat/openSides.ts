import { userCardPage } from '@rules/pages'
import { tellNoChats } from '@/areas/im/login'
import { useChatData } from '@/store/chatData'

// The two sides of the open chat, the own one and the other.

/** Their IM user ids. */
export function sides(): [own: string, peer: string] {
  const { myProfile, targetProfile } = useChatData().currentConversation
  return [myProfile.imUserId ?? '', targetProfile.imUserId ?? '']
}

/** Whether the own one can send; the person is told when it cannot. */
export function canSend() {
  const [own] = sides()
  const ready = useChatData().getCurrentTimSdk(own)?.isSDKReady
  if (!ready) tellNoChats(own, '聊天帐号未登录,请检查网络')
  return !!ready
}

/** The organisation for which the person chats; empty for the person. */
export function myOrgCode() {
  const { accountType, employeeProfile } = useChatData().currentConversation.myProfile
  return (accountType === 2 && employeeProfile?.orgCode) || ''
}

/** The address of the other one's card. */
export function peerCard() {
  const { myProfile, targetProfile } = useChatData().currentConversation
  return userCardPage({
    source: 3,
    targetIdentyType: targetProfile.accountType,
    targetIdentyCode: targetProfile.accountNo,
    myIdentyType: myProfile.accountType,
    myOrgCode: myOrgCode(),
  })
}
