import '@/test-phone'
import type { BizRelation } from '@contract/im'
import { beforeEach, expect, test } from 'vitest'
import { useChatData, type ImClient } from './chatData'
import type { ChatConversation, ChatMessage } from './chatRecords'

const client = (userId: string, accountNo: string, platAccountType: 1 | 2, ...unread: number[]) =>
  ({
    userId,
    accountNo,
    platAccountType,
    conversationList: unread.map((unreadCount, place) => ({
      conversationID: `C2C${place}`,
      unreadCount,
      userProfile: { userID: `${place}`, accountType: 1, accountNo: `no-${place}` },
    })),
  }) as unknown as ImClient

let chatData: ReturnType<typeof useChatData>
beforeEach(() => {
  chatData = useChatData()
  chatData.addIm(client('me', 'U1', 1, 1, 2))
  chatData.addIm(client('work', 'E1', 2, 50))
})

test('an identity is found by its number, keeps its place, and counts its own chats', () => {
  chatData.addIm(client('me', 'U1', 1, 4))
  expect(chatData.timList.map(({ userId }) => userId)).toEqual(['me', 'work'])
  expect([chatData.getImUserId(1), chatData.getImUserId(2, 'E1'), chatData.getImUserId(2, 'E9')]).toEqual([
    'me',
    'work',
    '',
  ])
  expect([chatData.getChatUnReadByAccount(1), chatData.getChatUnreadTotal]).toEqual([4, 54])
  chatData.updateConversationUnRead({ userId: 'work', conversationId: 'C2C0' })
  expect(chatData.getChatUnreadTotal).toBe(4)
})

test('a conversation is replaced in its place, a new one is added, and an empty list changes nothing', () => {
  const ids = () => chatData.getConversationListByImUserId('me')!.map(({ conversationID }) => conversationID)
  const conversation = { conversationID: 'C2C0', unreadCount: 9 } as ChatConversation
  chatData.updateConversation({ userId: 'me', conversation })
  chatData.updateConversation({ userId: 'me', conversation: { ...conversation, conversationID: 'C2C7' } })
  chatData.updateConversationList({ userId: 'me', conversationList: [] })
  expect(ids()).toEqual(['C2C0', 'C2C1', 'C2C7'])
  expect(chatData.getChatUnReadByAccount(1)).toBe(20)
})

test('a relation goes to the conversation with that person only', () => {
  const relation = {
    customer: true,
    myIdentityInfo: { imUserId: 'me' },
    targetIdentityInfo: { identityType: 1, identityCode: 'no-1' },
  } as BizRelation
  chatData.updateConversationBizRelation(relation)
  expect(
    chatData.getConversationListByImUserId('me')!.map(({ bizRelation }) => bizRelation?.customer),
  ).toEqual([undefined, true])
})

test('messages stand in the order of their time however they come, once each, and what is on its way last', () => {
  const message = (ID: string, time: number, status = 'success') => ({ ID, time, status }) as ChatMessage
  const shown = () => chatData.currentConversation.messageList.map(({ ID }) => ID).join('')
  chatData.addMessageList([message('x', 1)])
  expect(shown(), 'no chat is open').toBe('')

  chatData.updateCurrentUsing(true)
  chatData.addMessageList([message('c', 5), message('e', 7)])
  chatData.addMessageList([message('s', 2, 'sending')])
  chatData.addMessageList([message('d', 7), message('a', 3), message('c', 5)])
  expect(shown()).toBe('acdes')
  chatData.updateCurrentMessageOne(message('s', 6))
  chatData.updateCurrentMessageOne(message('z', 6))
  expect(shown()).toBe('acsde')
})
