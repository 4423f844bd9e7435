import '@/test-phone'
import type { AccountInfo } from '@contract/account'
import type { PushPayload } from '@contract/push'
import { beforeEach, expect, test, vi } from 'vitest'
import { topPage } from '@/platform/pages/stack'
import { clearMessages, createMessage, getAllMessage, listenToPush } from '@/platform/push'
import { storage } from '@/platform/storage'
import { useAppData } from '@/store/appData'
import { useChatData } from '@/store/chatData'
import { $actionEvent } from './actionEvent'
import { appConfig } from './appConfig'
import { pushMessage } from './push'

vi.mock('@/platform/pages/stack')
vi.mock('@/platform/push')
vi.mock('@/platform/badge')
vi.mock('./actionEvent', () => ({ $actionEvent: { action: vi.fn() } }))

/** The notifications that the phone shows, as payloads. */
let shown: (Partial<PushPayload> | string)[] = []
const titles = () => shown.map((payload) => (typeof payload === 'string' ? payload : payload.title))

pushMessage.initPushEventListener()
pushMessage.initPushEventListener()
const installs = vi.mocked(listenToPush).mock.calls
const { received, tapped } = installs[0]![0]

beforeEach(() => {
  shown = []
  vi.mocked(createMessage).mockImplementation(async ({ payload }) => void shown.push(JSON.parse(payload)))
  vi.mocked(getAllMessage).mockImplementation(async () =>
    shown.map((payload) => ({
      payload: typeof payload === 'string' ? payload : JSON.stringify(payload),
      remove: () => void (shown = shown.filter((other) => other !== payload)),
    })),
  )
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

const push = async (payload: Partial<PushPayload> | string) => {
  received(typeof payload === 'string' ? payload : JSON.stringify(payload))
  await new Promise((resolve) => setTimeout(resolve))
}

test('listens once in a run', () => expect(installs).toHaveLength(1))

const chat = (changes: Partial<PushPayload['msgParam']> = {}, msgBizSortId: unknown = 1001) =>
  ({
    title: 'chat',
    msgBizSortId,
    msgParam: { myUserId: 'me', fromUserId: 'friend', myUserType: 1, myUserNo: 'U1', ...changes },
  }) as Partial<PushPayload>

test.each<[string, Partial<PushPayload>, { front?: boolean; chat?: boolean; page?: string }, boolean]>([
  ['the open chat', chat(), { chat: true }, false],
  ['the open chat, in the background', chat(), { chat: true, front: false }, true],
  ['the open chat, its kind as a text', chat({}, '1001'), { chat: true }, true],
  ['another chat', chat({ fromUserId: 'other' }), { chat: true }, true],
  ['a chat without its parameters', { title: 'chat', msgBizSortId: 1001 }, { chat: true }, true],
  [
    'the identity on the home page',
    chat({ myUserType: '1' as never }),
    { page: '/pages/index/index' },
    false,
  ],
  ['the identity, before the first page stands', chat(), { page: '' }, false],
  ['another identity', chat({ myUserNo: 'E1', myUserType: 2 }), { page: '/pages/index/index' }, true],
  ['the identity, on another page', chat(), {}, true],
  ['no chat', { title: 'chat' }, { page: '/pages/index/index' }, true],
  ['a notification of the app', { title: 'chat', localMsg: true }, {}, false],
])('a push for %s', async (_, payload, { front = true, chat: using = false, page = '/pages/x' }, visible) => {
  appConfig.setAppShow(front)
  vi.mocked(topPage).mockReturnValue((page && { path: page }) as never)
  Object.assign(useChatData().currentConversation, {
    using,
    myProfile: { imUserId: 'me' },
    targetProfile: { imUserId: 'friend' },
  })
  useAppData().changeIdentity({ identityType: 1 })
  useAppData().updateAccountInfo({ userAccountNo: 'U1' } as AccountInfo)
  await push(payload)
  expect(titles()).toEqual(visible ? ['chat'] : [])
})

test.each<[Partial<PushPayload>, string[]]>([
  [{ cover: true, notifyId: 7 }, ['text 7', 'zero', 'null', 'none', 'broken', 'new']],
  [{ cover: true, notifyId: 0 }, ['7', 'text 7', 'zero', 'null', 'none', 'broken', 'new']],
  [{ cover: true }, ['7', 'text 7', 'zero', 'null', 'broken', 'new']],
  [{ notifyId: 7 }, ['7', 'text 7', 'zero', 'null', 'none', 'broken', 'new']],
])('%j leaves %j', async (payload, left) => {
  shown = [
    { title: '7', notifyId: 7 },
    { title: 'text 7', notifyId: '7' },
    { title: 'zero', notifyId: 0 },
    { title: 'null', notifyId: null as never },
    { title: 'none' },
    'broken',
  ]
  await push({ title: 'new', ...payload })
  expect(titles()).toEqual(left)
})

test('a push that cannot be read does not stop the next', async () => {
  await push('{')
  await push('')
  await push({ title: 'next' })
  expect(titles()).toEqual(['next'])
})

test('opening a chat removes its notifications, on iOS all', async () => {
  shown = [chat(), chat({ fromUserId: 'other' }), { title: 'news' }]
  await pushMessage.clearChatMsg('me', 'friend')
  expect(shown).toEqual([chat({ fromUserId: 'other' }), { title: 'news' }])
  appConfig.systemInfo.platform = 'ios'
  await pushMessage.clearChatMsg('me', 'friend')
  expect(clearMessages).toHaveBeenCalledOnce()
})

test('a tap does what its notification names, and only then clears the badge', () => {
  tapped(JSON.stringify({ title: 'plain' }))
  tapped(JSON.stringify({ actionEvent: { actionType: 'none', actionContent: '' } }))
  expect(storage.get('app_badge_num')).toBe('')
  const actionEvent = { actionType: 'navigateTo', actionContent: '/pages/x' }
  tapped(JSON.stringify({ actionEvent }))
  expect(vi.mocked($actionEvent.action).mock.calls).toEqual([[actionEvent]])
  expect(storage.get('app_badge_num')).toBe(0)
})
