import type { IdentityType } from '@contract/account'
import { same } from '@rules/addresses'
import { defineStore } from 'pinia'

/** What the shell needs of the chat client of one identity. */
export interface ImClient {
  conversationList?: { unreadCount: number }[]
}

export interface TimListEntry {
  /** The identity's IM user id. */
  userId: string
  /** The account number, or the employee number. */
  accountNo: string
  platAccountType: IdentityType
  tim: ImClient
}

interface Profile {
  imUserId?: string
}

const find = (list: TimListEntry[], type: IdentityType, accountNo?: string) =>
  list.find((entry) => entry.platAccountType === type && (type === 1 || same(entry.accountNo, accountNo)))

const unread = (entry?: TimListEntry) =>
  (entry?.tim.conversationList ?? []).reduce((sum, { unreadCount }) => sum + unreadCount, 0)

/** The chat clients of all identities, and the open chat. */
export const useChatData = defineStore('chatData', {
  state: () => ({
    timList: [] as TimListEntry[],
    /** Whether chats have been loaded from the server in this run. */
    onlineUpdate: false,
    /** `using` while a chat page shows it. */
    currentConversation: { using: false, myProfile: {} as Profile, targetProfile: {} as Profile },
  }),
  getters: {
    getCurrentCoversation: (state) => state.currentConversation,
    getCurrentTimSdk: (state) => (imUserId: string) =>
      state.timList.find((entry) => entry.userId === imUserId)?.tim ?? null,
    getImUserId: (state) => (type: IdentityType, accountNo?: string) =>
      find(state.timList, type, accountNo)?.userId ?? '',
    getChatUnReadByAccount: (state) => (type: IdentityType, accountNo?: string) =>
      unread(find(state.timList, type, accountNo)),
    getChatUnreadTotal: (state) => state.timList.reduce((sum, entry) => sum + unread(entry), 0),
  },
  actions: {
    clearImStore() {
      this.timList = []
    },
  },
})
