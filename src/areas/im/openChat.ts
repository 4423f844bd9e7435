import { useChatData } from '@/store/chatData'

/** What writes into the open chat asks here first, and again after each wait: the person may have opened another. */
export const openChat = {
  /** Whether the chat of these two is open; with `newest`, also whether it reaches its newest message. */
  is(own: string, peer: string, { newest = false } = {}) {
    const { using, myProfile, targetProfile, downOver } = useChatData().currentConversation
    return using && myProfile.imUserId === own && targetProfile.imUserId === peer && (downOver || !newest)
  },
  /** Gives a question to ask later: is it still the same opening? */
  begin() {
    const { opening } = useChatData().currentConversation
    return () => useChatData().currentConversation.opening === opening
  },
}
