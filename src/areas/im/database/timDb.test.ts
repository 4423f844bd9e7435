import '@/test-phone'
import { databases, failing } from '@/test-database'
import { DatabaseSync } from '@photostructure/sqlite'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ChatConversation, ChatMessage } from '@/store/chatRecords'
import { $timDb } from './timDb'

let own: string
let made = 0
beforeEach(() => void (own = `me${++made}`))

const message = (ID: string, more: object = {}) =>
  ({
    ID,
    type: 'text',
    payload: { text: ID },
    conversationID: 'C2Cann',
    flow: 'in',
    from: 'ann',
    to: own,
    time: 100,
    status: 'success',
    isRevoked: false,
    cloudCustomData: '',
    ...more,
  }) as ChatMessage
const ids = (found: ChatMessage[] | null) => found?.map(({ ID }) => ID)

test('pages follow time and then ID, however messages came in', async () => {
  const times = { e: 3, b: 2, a: 2, d: 2, c: 2, f: 1 }
  await $timDb.updateMessageDb(own, [
    ...Object.entries(times).map(([ID, time]) => message(ID, { time })),
    message('other', { conversationID: 'C2Cbob' }),
  ])
  expect(ids(await $timDb.getMessageListLast(own, 'C2Cann', 3))).toEqual(['c', 'd', 'e'])
  const place = { time: 2, ID: 'c' }
  expect(ids(await $timDb.getMessageListBefore(own, 'C2Cann', place, 2))).toEqual(['a', 'b'])
  expect(ids(await $timDb.getMessageListAfter(own, 'C2Cann', place, 9))).toEqual(['d', 'e'])
  expect(ids(await $timDb.getMessageListByIds(own, 'C2Cann', ['e', 'other', 'f']))).toEqual(['f', 'e'])
})

test('a message comes back as it was, and one with the same ID replaces it', async () => {
  const card = { customerMsgType: 'goods', goodsName: `it's "好"` }
  const sent = message('a', {
    flow: 'out',
    type: 'custom',
    payload: { data: 'goods' },
    cloudCustomData: card,
  })
  await $timDb.updateMessageDb(own, [message('a')])
  await $timDb.updateMessageDb(own, [sent])
  expect(await $timDb.getMessageListLast(own, 'C2Cann', 9)).toMatchObject([
    { ...sent, isPeerRead: false, isRevoked: false, reSendPayload: '' },
  ])
  expect(await $timDb.getMessageListLast(`${own}b`, 'C2Cann', 9)).toEqual([])
})

test.each([
  ['发票', ['c', 'a']],
  ["o'clock", ['b']],
  ['say "hi"', ['b']],
  ['SAY', ['b']],
  ['%', []],
  ['_', []],
  ['text', []],
  ['n', []],
  ['secret', []],
])('the keyword %s finds %j', async (keyword, found) => {
  await $timDb.updateMessageDb(own, [
    message('a', { payload: { text: '发票' }, time: 1 }),
    message('b', { payload: { text: `at 8 o'clock say "hi"` }, time: 2 }),
    message('c', { payload: { text: '开发票吗\n开' }, time: 3, conversationID: 'C2Cbob' }),
    message('d', { payload: { text: 'secret' }, isRevoked: true }),
    message('e', { type: 'custom', payload: { data: 'secret' } }),
  ])
  expect(ids(await $timDb.searchText(own, keyword))).toEqual(found)
})

test('marks change only the messages that they are for', async () => {
  const voice = { type: 'audio', cloudCustomData: { audioPath: 'x', myListen: 0 } }
  await $timDb.updateMessageDb(own, [
    message('in', voice),
    message('out', { ...voice, flow: 'out' }),
    message('later', { flow: 'out', time: 200 }),
  ])
  for (const ID of ['in', 'out', 'later']) await $timDb.updateMessageAudioListen(own, ID)
  await $timDb.updateMessagePeerRead(own, 'C2Cann', 150)
  await $timDb.updateMessageRevoked(own, ['in', 'later'])
  expect(await $timDb.getMessageListLast(own, 'C2Cann', 9)).toMatchObject([
    { ID: 'in', isPeerRead: false, isRevoked: true, cloudCustomData: { myListen: 1 } },
    { ID: 'out', isPeerRead: true, isRevoked: false, cloudCustomData: { myListen: 0 } },
    { ID: 'later', isPeerRead: false, isRevoked: true },
  ])
})

test('conversations keep their other side, and a pin survives', async () => {
  const conversation = {
    conversationID: 'C2Cann',
    unreadCount: 3,
    isPinned: false,
    userProfile: { userID: 'ann' },
  }
  await $timDb.updateConversationDb(own, [conversation as ChatConversation])
  await $timDb.updateConversationPin(own, 'C2Cann', true)
  await $timDb.updateConversationUnRead(own, 'C2Cann', { time: 1, ID: 'a' })
  expect(await $timDb.getConversationListDb(own)).toMatchObject([
    { ...conversation, unreadCount: 0, isPinned: true, targetImUserId: 'ann', lastMessage: '' },
  ])
})

test('a table of an older build gets the columns that it lacks, and keeps what it holds; its voices are to be fetched', async () => {
  const old = new DatabaseSync(':memory:')
  old.exec(`create table im_message (ID text not null, conversationID text, time integer, payload text, type text,
      status text, isRevoked text, primary key (ID));
    create table im_progress (imUserId text not null, number integer, primary key (imUserId));
    insert into im_progress values ('${own}', 5);
    insert into im_message values ('old', 'C2Cann', 1, '{"text":"old"}', 'text', 'success', 'false'),
      ('voice', 'C2Cbob', 1, '', 'audio', 'success', 'false')`)
  databases.set(`${own}_im`, old)
  expect(await $timDb.updateMessageDb(own, [message('new')])).toBe(true)
  expect(await $timDb.getMessageListLast(own, 'C2Cann', 9)).toMatchObject([
    { ID: 'old', payload: { text: 'old' } },
    message('new'),
  ])
  expect(await $timDb.getProgress(own)).toMatchObject({ number: 5, kept: 0 })
  expect(ids(await $timDb.getMissing(own, 9))).toEqual(['voice'])
})

test('what cannot be written or read is told, and throws nothing', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  failing.add('im_message')
  expect(await $timDb.updateMessageDb(own, [message('a')])).toBe(false)
  expect(await $timDb.getMessageListLast(own, 'C2Cann', 9)).toBeNull()
  failing.clear()
})
