import { tellNoChats } from '@/areas/im/login'
import { useChatData } from '@/store/chatData'

/** Whether the identity of the open chat can send; the person is told when it cannot. */
export function canSend() {
  const chatData = useChatData()
  const own = chatData.currentConversation.myProfile.imUserId
  const ready = chatData.getCurrentTimSdk(own)?.isSDKReady
  if (!ready) tellNoChats(own, '聊天帐号未登录,请检查网络')
  return !!ready
}

/** The IM user ids of the open chat: one's own, and the other's. */
export function sides(): [own: string, peer: string] {
  const { myProfile, targetProfile } = useChatData().currentConversation
  return [myProfile.imUserId ?? '', targetProfile.imUserId ?? '']
}
