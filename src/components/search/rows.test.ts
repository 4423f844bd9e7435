import { describe, expect, test } from 'vitest'
import { chatRow } from './chatRow'
import { personLines, plain } from './personLines'
import type { ChatSearchResult, UserLinker } from './types'

const message = (text: string) => ({ ID: '7', time: 1_700_000_000, payload: { text } })
const chat = (some: Partial<ChatSearchResult> = {}): ChatSearchResult => ({
  myUserProfile: { userID: 'me' },
  targetUserProfile: { imUserId: 'you', nick: '小明', accountType: 1, accountNo: '1' },
  lastMessageTime: 0,
  ...some,
})

describe('a conversation with hits', () => {
  test.each([
    ['abcdefghij', 'h', '...defghij'],
    ['abcdefghij', 'c', 'abcdefghij'],
    ['abcdefghij', 'f', 'abcdefghij'],
    ['abcdefghij', 'g', '...cdefghij'],
    ['今天下午👍abc茶', '茶', '...abc茶'],
  ])('shows of %s, found by %s, %s', (text, keyword, preview) => {
    expect(chatRow(chat({ messageList: [message(text)] }), keyword)).toMatchObject({
      preview,
      marked: keyword,
    })
  })

  test('opens the chat at the only hit, else the search in the chat', () => {
    const keyword = 'a&b'
    const one = chatRow(chat({ messageList: [message('a&b')] }), keyword)
    expect(one.url).toBe(
      '/pages/chat/chat-jia?myUserId=me&targetUserId=you&targetIdentyType=1&targetIdentyCode=1&messageId=7',
    )
    const many = chatRow(chat({ messageList: [message('a&b'), message('a&b')] }), keyword)
    expect(many).toMatchObject({ preview: '共找到2条相关聊天记录', marked: '', date: '' })
    expect(many.url).toBe(
      '/pages/chat/search/global/chat-search-global-user?keyword=a%26b&myUserId=me&targetUserId=you',
    )
    expect(chatRow(chat(), keyword)).toMatchObject({ preview: '', date: '', url: '' })
  })

  test('names the organisation of an employee only, and prefers the name given to the person', () => {
    const target = { nick: '小明', employeeProfile: { orgShortName: '茶厂' } }
    const bizRelation = { targetIdentityInfo: { showName: '明明' } }
    const employee = chat({ targetUserProfile: { ...target, accountType: 2 }, bizRelation })
    expect(chatRow(employee, '')).toMatchObject({ name: '明明', orgShortName: '茶厂' })
    const person = chat({ targetUserProfile: { ...target, accountType: 1 } })
    expect(chatRow(person, '')).toMatchObject({ name: '小明', orgShortName: '' })
  })
})

test.each([
  [1, '老友', '', '老友', '昵称:小明'],
  [1, '', '', '昵称:小明', ''],
  [2, '老友', '茶厂', '老友(员工名称:小明)', '所属组织:茶厂'],
  [2, '', '', '员工名称:小明', ''],
])('a person of type %i with note %j in %j', (type, targetNoteName, targetOrgName, title, content) => {
  const lines = personLines({
    targetIdentyType: type as UserLinker['targetIdentyType'],
    targetIdentyCode: '1',
    targetName: '小明',
    targetNoteName,
    targetOrgName,
    myIdentyType: 1,
  })
  expect([plain(lines.title), plain(lines.content)]).toEqual([title, content])
})
