import { userCardPage } from '@rules/pages'
import { useChatData } from '@/store/chatData'

/** The address of the card of whom the open chat is with. */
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

/** The organisation for which the person chats; empty for the person. */
export function myOrgCode() {
  const { accountType, employeeProfile } = useChatData().currentConversation.myProfile
  return (accountType === 2 && employeeProfile?.orgCode) || ''
}
