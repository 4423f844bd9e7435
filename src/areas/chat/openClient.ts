import { toast } from '@/platform/toast'
import { useChatData } from '@/store/chatData'

/** Whether the identity of the open chat can send; the person is told when it cannot. */
export function canSend() {
  const chatData = useChatData()
  const ready = chatData.getCurrentTimSdk(chatData.currentConversation.myProfile.imUserId)?.isSDKReady
  if (!ready) toast('聊天帐号未登录,请检查网络')
  return !!ready
}

/** The IM user ids of the open chat: one's own, and the other's. */
export function sides(): [own: string, peer: string] {
  const { myProfile, targetProfile } = useChatData().currentConversation
  return [myProfile.imUserId ?? '', targetProfile.imUserId ?? '']
}
