import { userCardPage } from '@rules/pages'
import { $bizInfo } from '@/areas/im/bizInfo'
import { tellNoChats } from '@/areas/im/login'
import { refuse, useSend } from '@/components/form/useSend'
import { usePage } from '@/components/page/usePage'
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

/** Gives a way to the other one's card. A chat opens before the phone knows who they are: the tap waits for that. */
export function usePeerCard() {
  const { navigateTo } = usePage()
  return useSend(async () => {
    const { targetProfile } = useChatData().currentConversation
    const isKnown = targetProfile.accountNo !== undefined
    const peer = isKnown ? targetProfile : await $bizInfo.getUserLocalProfile(targetProfile.imUserId!)
    if (!peer) throw refuse('未获取到对方帐号数据,请检查网络')
    const { accountType: targetIdentyType, accountNo: targetIdentyCode } = peer
    const orgCode = myOrgCode()
    const mine = { myIdentyType: orgCode ? 2 : 1, myOrgCode: orgCode } as const
    await navigateTo(userCardPage({ source: 3, targetIdentyType, targetIdentyCode, ...mine }))
  }).send
}
