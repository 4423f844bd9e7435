import '@/test-phone'
import { expect, test } from 'vitest'
import type { ChatMessage } from '@/store/chatRecords'
import { forwardPreview } from './forwardPreview'
import { groupByTime } from './viewer/gallery'
import { nearestChats } from './records/nearestChats'

test('pictures of this week stand together, whatever month they are from; older ones by month', () => {
  const now = new Date(2026, 4, 1, 12)
  const at = (...date: [number, number, number, number?]) => ({ time: new Date(...date).getTime() / 1000 })
  const groups = groupByTime([at(2026, 4, 1), at(2026, 3, 27), at(2026, 3, 26, 23), at(2025, 3, 27)], now)
  expect(groups.map(({ timeShow, messageList }) => [timeShow, messageList.length])).toEqual([
    ['本周', 2],
    ['2026年4月', 1],
    ['2025年4月', 1],
  ])
})

const card = (customerMsgType: string) => ({ customerMsgType, goodsName: '龙井' })
test.each([
  [3, undefined, { text: '[逐条转发] 共3条信息' }],
  [1, undefined, {}],
  [1, { type: 'text', payload: { text: '好' } }, { text: '好' }],
  [1, { type: 'image', cloudCustomData: { thumbPath: 'a.png' } }, { picture: 'a.png', isFilm: false }],
  [1, { type: 'video', cloudCustomData: { thumbPath: 'a.jpg' } }, { picture: 'a.jpg', isFilm: true }],
  [1, { type: 'custom', cloudCustomData: card('goods') }, { text: '分享商城商品:龙井' }],
  [1, { type: 'custom', cloudCustomData: card('order') }, { text: '不支持此消息转发/分享' }],
  [1, { type: 'audio', cloudCustomData: {} }, { text: '不支持此消息转发/分享' }],
])('of %i messages that are forwarded, the first %j, the person sees %j', (count, first, shown) => {
  expect(forwardPreview(count, first as ChatMessage | undefined)).toEqual(shown)
})

test('the last hundred chats of all identities can be chosen, each with the identity that has it', () => {
  const chats = (from: number) =>
    Array.from({ length: 60 }, (_, place) => ({
      userProfile: { userID: `peer${from + place * 2}`, nick: '昵称' },
      bizRelation: { targetIdentityInfo: { showName: place === 59 ? '备注' : '' } },
      lastMessage: { lastTime: from + place * 2 },
    }))
  const entry = (userId: string, from: number) => ({
    userId,
    tim: { myProfile: { avatar: `${userId}.png` }, conversationList: chats(from) },
  })
  const rows = nearestChats([entry('one', 1), entry('two', 20)] as never)
  expect(rows).toHaveLength(100)
  expect(rows.map(({ lastTime }) => lastTime)).toEqual(
    rows.map(({ lastTime }) => lastTime).sort((a, b) => b - a),
  )
  expect(rows[0]).toMatchObject({
    myImUserId: 'two',
    myLogoUrl: 'two.png',
    targetUserId: 'peer138',
    nick: '备注',
  })
  expect(rows.at(-1)).toMatchObject({ lastTime: 30, nick: '昵称' })
})

test('a chat stays in its place while the person chooses; those of an identity that comes later join in', () => {
  const entry = (userId: string, chats: Record<string, number>) => ({
    userId,
    tim: {
      myProfile: {},
      conversationList: Object.entries(chats).map(([userID, lastTime]) => ({
        userProfile: { userID },
        lastMessage: { lastTime },
      })),
    },
  })
  const shown = new Map<string, number>()
  const names = (...entries: unknown[]) =>
    nearestChats(entries as never, shown).map(({ targetUserId }) => targetUserId)
  expect(names(entry('one', { ann: 5, bob: 3 }))).toEqual(['ann', 'bob'])
  expect(names(entry('one', { ann: 5, bob: 9 }), entry('two', { eve: 4 }))).toEqual(['ann', 'eve', 'bob'])
})
