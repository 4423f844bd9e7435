import type { IdentityType } from '@contract/account'
import type { BizRelation, UserProfile } from '@contract/im'
import { same } from '@rules/addresses'
import { defineStore } from 'pinia'
import { toRaw } from 'vue'
import type { ChatConversation, ChatMessage } from './chatRecords'

/** The chats of one identity. */
export interface ImClient {
  /** The identity's IM user id. */
  userId: string
  /** The account number, or the employee number. */
  accountNo: string
  platAccountType: IdentityType
  /** Whether the chat service can be asked. */
  isSDKReady: boolean
  /** Whether its conversations have been read, on the phone or from the chat service. */
  isLoaded: boolean
  /** In no order; `sortConversationList` gives the one that people expect. */
  conversationList: ChatConversation[]
  myProfile: Partial<UserProfile>
}

export type TimListEntry = Pick<ImClient, 'userId' | 'accountNo' | 'platAccountType'> & { tim: ImClient }

interface Named {
  userId: string
  conversationId: string
}

const find = (list: TimListEntry[], type: IdentityType | string, accountNo?: string) =>
  list.find(
    (entry) => same(entry.platAccountType, type) && (same(type, 1) || same(entry.accountNo, accountNo)),
  )

const unread = (entry?: TimListEntry) =>
  (entry?.tim.conversationList ?? []).reduce((sum, { unreadCount }) => sum + unreadCount, 0)

/** By time, then by ID; what is still on its way stands last. */
function inOrder(a: ChatMessage, b: ChatMessage) {
  const [sendingA, sendingB] = [a, b].map(({ status }) => Number(status === 'sending')) as [number, number]
  return sendingA - sendingB || a.time - b.time || (a.ID < b.ID ? -1 : Number(a.ID > b.ID))
}

const emptyChat = () => ({
  /** Rises whenever a chat is opened or left, so that work that had to wait can tell. */
  opening: 0,
  /** Oldest first. */
  messageList: [] as ChatMessage[],
  myProfile: {} as Partial<UserProfile>,
  targetProfile: {} as Partial<UserProfile>,
  bizRelation: {} as Partial<BizRelation>,
  pageSize: 15,
  /** No older message is left to load. */
  upOver: false,
  /** The list reaches the newest message. */
  downOver: true,
  /** While a chat page shows it. */
  using: false,
})

/** The chats of all identities, and the open one. */
export const useChatData = defineStore('chatData', {
  state: () => ({
    timList: [] as TimListEntry[],
    /** Whether the chat accounts have been loaded from the server in this run. */
    onlineUpdate: false,
    /** The chat accounts are being logged in. */
    isLoggingIn: false,
    /** They could not be asked for, or not be logged in. */
    loadFailed: false,
    currentConversation: emptyChat(),
    /** The message deleted or taken back last, for views that show it elsewhere. */
    deleteMessageId: '',
    /** The message whose film was fetched last. */
    videoMessageUpdateId: '',
  }),

  getters: {
    getTimList: (state) => state.timList,
    getCurrentCoversation: (state) => state.currentConversation,
    getCurrentTimSdk: (state) => (imUserId?: string) =>
      state.timList.find((entry) => entry.userId === imUserId)?.tim ?? null,
    getImUserId: (state) => (type: IdentityType, accountNo?: string) =>
      find(state.timList, type, accountNo)?.userId ?? '',
    getTimByIdenty: (state) => (type: IdentityType | string, accountNo?: string) =>
      find(state.timList, type, accountNo)?.tim ?? null,
    getConversationList: (state) => (type: IdentityType | string, accountNo?: string) =>
      find(state.timList, type, accountNo)?.tim.conversationList ?? null,
    getConversationListByImUserId: (state) => (imUserId: string) =>
      state.timList.find((entry) => entry.userId === imUserId)?.tim.conversationList ?? null,
    getChatUnReadByAccount: (state) => (type: IdentityType, accountNo?: string) =>
      unread(find(state.timList, type, accountNo)),
    getChatUnreadTotal: (state) => state.timList.reduce((sum, entry) => sum + unread(entry), 0),
  },

  actions: {
    /** An identity keeps its place in the list. */
    addIm(tim: ImClient) {
      const { userId, accountNo, platAccountType } = tim
      const known = this.timList.findIndex((entry) => entry.userId === userId)
      const entry = { userId, accountNo, platAccountType, tim }
      this.timList.splice(known < 0 ? this.timList.length : known, 1, entry)
    },
    deleteIm(imUserId: string) {
      this.timList = this.timList.filter((entry) => entry.userId !== imUserId)
    },
    /** The next person's accounts are still to be loaded. */
    clearImStore() {
      this.timList = []
      this.onlineUpdate = this.isLoggingIn = this.loadFailed = false
    },
    updateOnlineUpdate(loaded: boolean) {
      this.onlineUpdate = loaded
    },
    updateLoaded(userId: string) {
      const tim = this.getCurrentTimSdk(userId)
      if (tim) tim.isLoaded = true
    },
    updateImMyprofile({ userId, myProfile }: { userId: string; myProfile: UserProfile }) {
      const tim = this.getCurrentTimSdk(userId)
      if (tim) tim.myProfile = myProfile
    },

    /** An empty list changes nothing. */
    updateConversationList(change: { userId: string; conversationList: ChatConversation[] }) {
      const tim = this.getCurrentTimSdk(change.userId)
      if (tim && change.conversationList.length) tim.conversationList = change.conversationList
    },
    updateConversation({ userId, conversation }: { userId: string; conversation: ChatConversation }) {
      const list = this.getConversationListByImUserId(userId)
      const known = list?.findIndex(({ conversationID }) => conversationID === conversation.conversationID)
      if (known === -1) list!.push(conversation)
      else list?.splice(known!, 1, conversation)
    },
    updateConversationBizRelation(relation: BizRelation) {
      const { identityType, identityCode } = relation.targetIdentityInfo
      const conversation = this.getConversationListByImUserId(relation.myIdentityInfo.imUserId)?.find(
        ({ userProfile: { accountType, accountNo } }) =>
          same(accountType, identityType) && same(accountNo, identityCode),
      )
      if (conversation) conversation.bizRelation = relation
    },
    updateConversationListProfile(profile: UserProfile) {
      for (const { tim } of this.timList)
        for (const conversation of tim.conversationList)
          if (conversation.userProfile.userID === profile.imUserId)
            conversation.userProfile = { ...conversation.userProfile, ...profile }
    },
    changeConversation({ userId, conversationId }: Named, change: Partial<ChatConversation>) {
      const conversation = this.getConversationListByImUserId(userId)?.find(
        ({ conversationID }) => conversationID === conversationId,
      )
      if (conversation) Object.assign(conversation, change)
    },
    updateConversationUnRead(which: Named) {
      this.changeConversation(which, { unreadCount: 0 })
    },
    updateConversationPin({ pin, ...which }: Named & { pin: boolean }) {
      this.changeConversation(which, { isPinned: pin })
    },
    deleteConversationById({ userId, conversationId }: Named) {
      const tim = this.getCurrentTimSdk(userId)
      if (tim)
        tim.conversationList = tim.conversationList.filter(
          ({ conversationID }) => conversationID !== conversationId,
        )
    },

    /** The relation of the last chat stays until that of the next is known. */
    clearCurrentConversation() {
      const { opening, bizRelation } = this.currentConversation
      Object.assign(this.currentConversation, emptyChat(), { opening: opening + 1, bizRelation })
    },
    updateCurrentUsing(using: boolean) {
      this.currentConversation.using = using
    },
    updateCurrentMyProfile(profile: Partial<UserProfile>) {
      this.currentConversation.myProfile = profile
    },
    updateCurrentTargetProfile(profile: Partial<UserProfile>) {
      this.currentConversation.targetProfile = profile
    },
    updateBizRelation(relation: Partial<BizRelation>) {
      this.currentConversation.bizRelation = relation
    },
    updateCurrentProfile(profile: UserProfile) {
      const { myProfile, targetProfile } = this.currentConversation
      if (myProfile.imUserId === profile.imUserId) this.updateCurrentMyProfile(profile)
      if (targetProfile.imUserId === profile.imUserId) this.updateCurrentTargetProfile(profile)
    },
    updateUpOver(over: boolean) {
      this.currentConversation.upOver = over
    },
    updateDownOver(over: boolean) {
      this.currentConversation.downOver = over
    },

    /** Shows messages where their time puts them; those that are shown already are replaced. */
    addMessageList(messages: ChatMessage[]) {
      if (!this.currentConversation.using) return
      const byId = new Map(
        toRaw(this.currentConversation.messageList).map((message) => [message.ID, message]),
      )
      for (const message of messages) byId.set(message.ID, toRaw(message))
      this.currentConversation.messageList = [...byId.values()].sort(inOrder)
    },
    /** A change to a shown message; none to one that is not shown. */
    changeCurrentMessage(ID: string, change: Partial<Pick<ChatMessage, 'status' | 'isRevoked'>>) {
      const message = this.currentConversation.messageList.find((message) => message.ID === ID)
      if (message) Object.assign(message, change)
    },
    /** Replaces a shown message, which the service may have given another time. */
    updateCurrentMessageOne(message: ChatMessage) {
      if (this.currentConversation.messageList.some(({ ID }) => ID === message.ID))
        this.addMessageList([message])
    },
    updateCurrentMessageStatus({ messageId, status }: { messageId: string; status: ChatMessage['status'] }) {
      this.changeCurrentMessage(messageId, { status })
    },
    updateCurrentMessageRevoked(messageId: string) {
      this.changeCurrentMessage(messageId, { isRevoked: true })
    },
    updateCurrentMessageAudioListen(messageId: string) {
      const message = this.currentConversation.messageList.find(({ ID }) => ID === messageId)
      if (message?.cloudCustomData) Object.assign(message.cloudCustomData, { myListen: 1 })
    },
    updateCurrentPeerRead(time: number) {
      for (const message of this.currentConversation.messageList)
        if (message.flow === 'out' && message.time <= time) message.isPeerRead = true
    },
    deleteCurrentMessageById(messageId: string) {
      const { messageList } = this.currentConversation
      this.currentConversation.messageList = messageList.filter(({ ID }) => ID !== messageId)
    },
    clearCurrentMessage() {
      this.currentConversation.messageList = []
    },

    updateDeleteMessageId(messageId: string) {
      this.deleteMessageId = messageId
    },
    updateVideoMessageUpdateId(messageId: string) {
      this.videoMessageUpdateId = messageId
    },
  },
})
