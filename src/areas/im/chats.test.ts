import '@/test-phone'
import { failing } from '@/test-database'
import type { AddressInfo } from 'node:net'
import type { Data } from '@contract/index'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { transaction } from '../../../server/database'
import { forgetOldMessages } from '../../../server/im/forget'
import { endSession, sessions } from '../../../server/records/account/session'
import { samplePhones } from '../../../server/seed/phones'
import { startServer } from '../../../server/tests/testing'
import type { ChatSearchResult } from '@/components/search/types'
import { toast } from '@/platform/toast'
import { wait } from '@/platform/wait'
import { appConfig } from '@/shell/appConfig'
import { server as told } from '@/shell/post'
import { session } from '@/shell/session'
import areas from '@/signed-in'
import { useChatData } from '@/store/chatData'
import type { ChatMessage } from '@/store/chatRecords'
import { create, draftOf } from './client'
import { setServiceTime } from './client/clock'
import { $bizInfo } from './bizInfo'
import { $timBiz } from './timBiz'
import { $timConversation } from './timConversation'
import { $timDb } from './database/timDb'
import { $timInit } from './timInit'
import { $timMessage } from './timMessage'
import { $timSearch } from './timSearch'
import { $timSend } from './sending/timSend'
import { $timUtil } from './timUtil'

vi.mock('@/platform/toast')

// Two people who know each other, as if they were two identities of one person: both ends of a chat on one phone.
const server = await startServer()
const keys = 'chat/im/getImIdentityLoginKey'
let tokens!: string[]
let accounts!: Data<typeof keys>
async function signIn() {
  tokens = [samplePhones.manager, samplePhones.person].map(server.signIn)
  const calls = tokens.map((token) => server.call(keys, {}, { token }))
  accounts = (await Promise.all(calls)).map(({ data }) => data[0]!)
}
await signIn()
const [lin, zhou] = accounts.map(({ imUserId }) => imUserId) as [string, string]

/** The connections of the phone, which tests cut. */
const sockets = new Set<WebSocket>()
class Socket extends WebSocket {
  constructor(url: string) {
    super(url)
    sockets.add(this)
    this.on('error', () => {})
  }
  override send(text: string) {
    if (!text.startsWith('ping')) asked.push(JSON.parse(text).name)
    super.send(text)
  }
}
/** One that never connects. */
class DeadSocket {
  close() {}
}
/** What the phone has asked the chat service. */
const asked: string[] = []

beforeAll(async () => {
  await server.app.listen({ port: 0 })
  const { port } = server.app.server.address() as AddressInfo
  Object.assign(location, { origin: `http://localhost:${port}` })
  told.address = location.origin
})
afterAll(async () => {
  $timInit.loginOutIm()
  await server.app.close()
})

beforeEach(async () => {
  vi.stubGlobal('WebSocket', Socket)
  vi.stubGlobal('fetch', async (url: URL, { body }: { body?: string }) => {
    // Asked by phones that want to know whether the server can be reached.
    if (!body) return new Response()
    const path = url.pathname.replace('/vemo/api/app/v1/', '')
    const ask = JSON.parse(body)
    const token = tokens[[ask.myImUserId, ask.imUserId].includes(zhou) ? 1 : 0]!
    if (path === keys) return Response.json({ code: 1, msg: '', data: accounts })
    return Response.json(await server.call(path as typeof keys, ask, { token }))
  })
  appConfig.setAppShow(true)
  appConfig.setAppNetworkState(true)
  vi.mocked(toast).mockClear()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await startAgain()
})

/** The app is closed and opened again; what happens in between, the phone misses. */
async function startAgain(meanwhile: () => unknown = () => {}) {
  $timBiz.clearCurrentConversation()
  $timInit.loginOutIm()
  await meanwhile()
  asked.length = 0
  await $timInit.loadOnlineImData()
}

const row = (own: string, peer: string) =>
  useChatData()
    .getConversationListByImUserId(own)
    ?.find(({ userProfile }) => userProfile.userID === peer)

test('a text reaches the other side, which counts it until it is read', async () => {
  await $timSend.sendTextMessage(lin, zhou, '茶到了吗')
  await expect
    .poll(() => row(zhou, lin))
    .toMatchObject({ unreadCount: 1, lastMessage: { messageForShow: '茶到了吗' } })
  await $timBiz.changeCurrentCoversation(zhou, lin)
  expect(useChatData().currentConversation.messageList.at(-1)).toMatchObject({
    flow: 'in',
    payload: { text: '茶到了吗' },
  })
  expect(row(zhou, lin)!.unreadCount).toBe(0)
})

const chat = () => useChatData().currentConversation
const shown = () => chat().messageList.map(({ payload }) => payload && 'text' in payload && payload.text)

/** Has someone write from another phone. */
async function writeElsewhere(from: string, to: string, ...texts: string[]) {
  const { imToken: userSig } = accounts.find(({ imUserId }) => imUserId === from)!
  const sdk = create({ address: location.origin })
  await sdk.login({ userID: from, userSig })
  for (const text of texts) await sdk.sendMessage(draftOf(from, to, 'text', { text }))
  return sdk
}

test('a start shows what the phone has, and asks for nothing unless something has happened', async () => {
  await $timSend.sendTextMessage(lin, zhou, '第一')
  await expect.poll(() => row(zhou, lin)?.lastMessage.messageForShow).toBe('第一')
  await startAgain(async () => {
    await $timInit.loadLocalImAccountData()
    expect(row(zhou, lin)?.lastMessage.messageForShow).toBe('第一')
    $timInit.loginOutIm()
  })
  const askedAtStart = async () => {
    await startAgain()
    return asked
  }
  await expect.poll(askedAtStart, { interval: 300, timeout: 5000 }).toEqual(['login', 'login'])

  let sdk: Awaited<ReturnType<typeof writeElsewhere>>
  await startAgain(async () => {
    sdk = await writeElsewhere(lin, zhou, '第二', '第三')
    sdk.destroy()
  })
  await expect.poll(() => row(zhou, lin)?.lastMessage.messageForShow).toBe('第三')
  expect(new Set(asked)).toEqual(new Set(['login', 'conversations']))
  await $timBiz.changeCurrentCoversation(zhou, lin)
  expect(shown().slice(-3)).toEqual(['第一', '第二', '第三'])
})

test('what a friend is called now stands in the list at the next start, too', async () => {
  const { accountNo: targetIdentyCode } = accounts[1]!
  const name = { myIdentyType: 1, targetIdentyType: 1, targetIdentyCode, noteName: '老周' } as const
  const online = fetch
  let arrive!: () => void
  vi.stubGlobal('fetch', async (...ask: Parameters<typeof fetch>) => {
    const answer = await online(...ask)
    await new Promise<void>((resolve) => (arrive = resolve))
    return answer
  })
  const older = $bizInfo.syncBizRelation(lin, [zhou], true)
  vi.stubGlobal('fetch', online)
  await server.call('chat/chat-config/updateNoteName', name, { token: tokens[0] })
  await $bizInfo.syncBizRelation(lin, [zhou], true)
  arrive()
  await older
  $timInit.loginOutIm()
  await $timInit.loadLocalImAccountData()
  expect(row(lin, zhou)!.bizRelation.targetIdentityInfo!.showName).toBe('老周')
  await server.call('chat/chat-config/updateNoteName', { ...name, noteName: '' }, { token: tokens[0] })
  await $bizInfo.syncBizRelation(lin, [zhou])
})

test('what a friend is called since the app was closed stands in the list once it is open', async () => {
  const { accountNo: targetIdentyCode } = accounts[1]!
  const name = { myIdentyType: 1, targetIdentyType: 1, targetIdentyCode, noteName: '周师傅' } as const
  const callHim = (noteName: string) =>
    server.call('chat/chat-config/updateNoteName', { ...name, noteName }, { token: tokens[0] })
  const shownName = () => row(lin, zhou)!.bizRelation.targetIdentityInfo!.showName
  await startAgain(() => callHim('周师傅'))
  await expect.poll(shownName).toBe('周师傅')
  await startAgain(() => callHim(''))
  await expect.poll(shownName).not.toBe('周师傅')
})

test('who signs in gets their chats, although the one before left in the middle of it', async () => {
  const online = fetch
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  await startAgain(() => {
    void $timInit.loadOnlineImData()
    session.end()
    vi.stubGlobal('fetch', online)
  })
  expect(useChatData().timList.map(({ tim }) => tim.isSDKReady)).toEqual([true, true])
})

test('every identity shows its chats, although none can log in yet', async () => {
  vi.stubGlobal('WebSocket', DeadSocket)
  $timInit.loginOutIm()
  void $timInit.loadOnlineImData()
  await expect.poll(() => [row(lin, zhou), row(zhou, lin)]).toEqual([expect.anything(), expect.anything()])
  session.end()
})

test('what is written without a connection is the newest, although the clock of the phone is behind', async () => {
  await $timSend.sendTextMessage(lin, zhou, '今天')
  const newest = () => row(lin, zhou)?.lastMessage.messageForShow
  await expect.poll(newest).toBe('今天')
  await wait(1100)
  await startAgain(async () => {
    vi.stubGlobal('WebSocket', DeadSocket)
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 24 * 3600 * 1000 })
    setServiceTime(Math.floor(Date.now() / 1000))
    await $timInit.loadLocalImAccountData()
    await $timSend.sendTextMessage(lin, zhou, '昨天')
    await expect.poll(newest).toBe('[发送中]昨天')
    vi.useRealTimers()
    vi.stubGlobal('WebSocket', Socket)
  })
  await expect.poll(newest).toBe('昨天')
})

test('an identity that could not log in does once the network is back', async () => {
  const isReady = () => useChatData().getCurrentTimSdk(zhou)!.isSDKReady
  const account = accounts[1]!
  const { imToken } = account
  await startAgain(() => (account.imToken = 'over'))
  account.imToken = imToken
  await new Promise(setImmediate)
  expect(isReady()).toBe(false)
  for (const step of areas.online) step(true)
  await expect.poll(isReady).toBe(true)
})

test('what is read without a connection stays read, and newer messages count', async () => {
  await startAgain(async () => {
    ;(await writeElsewhere(lin, zhou, '一', '二')).destroy()
  })
  await expect.poll(() => row(zhou, lin)?.unreadCount).toBe(2)
  await startAgain(async () => {
    await $timInit.loadLocalImAccountData()
    await $timBiz.changeCurrentCoversation(zhou, lin)
    $timBiz.clearCurrentConversation()
    $timInit.loginOutIm()
  })
  await $timSend.sendTextMessage(lin, zhou, '三')
  await expect
    .poll(() => row(zhou, lin))
    .toMatchObject({ unreadCount: 1, lastMessage: { messageForShow: '三' } })
})

test('a chat grows page by page at both ends, also from the middle', async () => {
  const texts = Array.from({ length: 40 }, (_, number) => `页${number}`)
  await startAgain(async () => {
    ;(await writeElsewhere(lin, zhou, ...texts)).destroy()
  })
  await $timBiz.changeCurrentCoversation(zhou, lin)
  expect(shown()).toEqual(texts.slice(25))
  await $timBiz.getCurrentCoversationMessage(chat().messageList[0]!.ID, 1)
  expect(shown()).toEqual(texts.slice(10))

  await $timBiz.changeCurrentCoversation(zhou, lin, chat().messageList[2]!.ID)
  expect(shown()).toEqual(texts.slice(10, 28))
  expect(chat().downOver).toBe(false)
  await $timSend.sendTextMessage(zhou, lin, '新')
  expect(shown()).not.toContain('新')
  await $timBiz.getCurrentCoversationMessage(chat().messageList.at(-1)!.ID, 2)
  expect(shown().slice(-13)).toEqual([...texts.slice(28), '新'])
  expect(chat().downOver).toBe(true)
})

test('work that waited for another chat writes nothing into this one', async () => {
  await $timBiz.changeCurrentCoversation(zhou, lin)
  const page = $timBiz.getCurrentCoversationMessage(chat().messageList[0]!.ID, 1)
  const opened = $timBiz.changeCurrentCoversation(lin, 'nobody')
  expect(await page).toBe(false)
  await opened
  expect(shown()).toEqual([])
})

test('a refused message says why, is kept, and can be sent again as the same one', async () => {
  const { accountNo } = accounts[1]!
  const refuse = (refuseState: 0 | 1) =>
    server.call(
      'chat/chat-config/updateRefuseChatState',
      { myIdentyType: 1, targetIdentyType: 1, targetIdentyCode: accountNo, refuseState },
      { token: tokens[0] },
    )
  await refuse(1)
  await $bizInfo.syncBizRelation(lin, [zhou])
  await $timBiz.changeCurrentCoversation(lin, zhou)
  await $timSend.sendTextMessage(lin, zhou, '在吗')
  await expect.poll(() => chat().messageList.at(-1)?.status).toBe('fail')
  expect(toast).toHaveBeenCalledWith('您将对方加入了黑名单,发送失败')

  await refuse(0)
  await $timBiz.changeCurrentCoversation(lin, zhou)
  const failed = chat().messageList.at(-1)!
  expect(failed).toMatchObject({ status: 'fail', payload: { text: '在吗' } })
  await $timSend.resendMessage(failed)
  await expect
    .poll(() => chat().messageList.at(-1), { timeout: 3000 })
    .toMatchObject({ ID: failed.ID, status: 'success' })
  await expect.poll(() => $timDb.getMessage(zhou, failed.ID)).toMatchObject({ payload: { text: '在吗' } })
})

test('messages are taken back on both phones, deleted on one, and cleared', async () => {
  await $timBiz.changeCurrentCoversation(lin, zhou)
  for (const text of ['错了', '留下']) await $timSend.sendTextMessage(lin, zhou, text)
  await expect
    .poll(() =>
      chat()
        .messageList.slice(-2)
        .map(({ status }) => status),
    )
    .toEqual(['success', 'success'])
  const [wrong, right] = chat().messageList.slice(-2) as [ChatMessage, ChatMessage]
  await $timSend.revokedMessage(wrong)
  await expect.poll(() => $timDb.getMessage(zhou, wrong.ID)).toMatchObject({ isRevoked: true })

  await $timMessage.deleteMessage(lin, zhou, [right.ID])
  expect(shown()).not.toContain('留下')
  expect(await $timDb.getMessage(zhou, right.ID)).toBeTruthy()
  for (const remove of [
    (ID: string) => $timMessage.deleteMessage(lin, zhou, [ID]),
    () => $timMessage.clearMessage(lin, zhou),
  ]) {
    const held = vi.fn(function (this: Socket, text: string) {
      setTimeout(() => this.send(text), 300)
    })
    vi.spyOn(Socket.prototype, 'send').mockImplementationOnce(held as never)
    await $timSend.sendTextMessage(lin, zhou, '还在路上')
    await expect.poll(() => held).toHaveBeenCalled()
    const { ID } = chat().messageList.at(-1)!
    await remove(ID)
    await expect.poll(() => $timDb.getMessage(zhou, ID)).toMatchObject({ isRevoked: true })
  }

  expect(await $timMessage.deleteMessage(lin, zhou, Array(11).fill(right.ID))).toBe(false)
  expect(toast).toHaveBeenCalledWith('一次最多删除10条数据!')

  expect(await $timMessage.clearMessage(lin, zhou)).toBe(true)
  await startAgain()
  await $timBiz.changeCurrentCoversation(lin, zhou)
  expect(shown()).toEqual([])
})

/** What the service has of a chat, in the order of the messages. */
async function atService(own: string, peer: string) {
  const sdk = await writeElsewhere(own, peer)
  const conversationID = $timUtil.conversationOf(peer)
  const { messageList } = (await sdk.getMessageList({ conversationID, count: 100 })).data
  const { isPinned, unreadCount } = (await sdk.getConversationProfile(conversationID)).data.conversation
  sdk.destroy()
  return { texts: messageList.map(({ payload }) => 'text' in payload && payload.text), isPinned, unreadCount }
}

test('what is done without a connection is done at the next start, and comes back from nowhere', async () => {
  expect(await $timMessage.clearMessage(lin, zhou)).toBe(true)
  for (const text of ['好', '删', '错']) await $timSend.sendTextMessage(lin, zhou, text)
  ;(await writeElsewhere(zhou, lin, '在吗')).destroy()
  await expect
    .poll(() => row(lin, zhou))
    .toMatchObject({ unreadCount: 1, lastMessage: { messageForShow: '在吗' } })

  await startAgain(async () => {
    vi.stubGlobal('WebSocket', DeadSocket)
    await $timInit.loadLocalImAccountData()
    void $timInit.loadOnlineImData()
    await $timBiz.changeCurrentCoversation(lin, zhou)
    const [, wanted, wrong] = chat().messageList as [ChatMessage, ChatMessage, ChatMessage]
    await $timSend.sendTextMessage(lin, zhou, '在的')
    await $timSend.sendTextMessage(lin, zhou, '算了')
    await $timMessage.deleteMessage(lin, zhou, [wanted.ID, chat().messageList.at(-1)!.ID])
    await $timConversation.pinConversation(lin, $timUtil.conversationOf(zhou), true)
    await $timSend.revokedMessage(wrong)
    expect(toast).toHaveBeenCalledWith('网络未连接，连接后会撤回')
    expect(row(lin, zhou)).toMatchObject({ isPinned: true, lastMessage: { messageForShow: '[发送中]在的' } })
    session.end()
    $timInit.loginOutIm()
    vi.stubGlobal('WebSocket', Socket)
  })
  const left = ['好', '', '在吗', '在的']
  await expect.poll(() => atService(lin, zhou)).toEqual({ texts: left, isPinned: true, unreadCount: 0 })
  await $timBiz.changeCurrentCoversation(lin, zhou)
  await expect.poll(() => chat().messageList.map(({ status }) => status)).toEqual(left.map(() => 'success'))
  await expect
    .poll(() => row(lin, zhou))
    .toMatchObject({ isPinned: true, unreadCount: 0, lastMessage: { messageForShow: '在的' } })
  await expect.poll(() => $timDb.getChanges(lin)).toEqual([])
  expect(toast).not.toHaveBeenCalledWith('消息撤回失败-1')
})

test('what the phone has no room for is shown and told of once, and is kept at the next start with room', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await $timBiz.changeCurrentCoversation(zhou, lin)
  failing.add('into "im_message"')
  ;(await writeElsewhere(lin, zhou, '满了', '真满了')).destroy()
  await expect.poll(() => shown().slice(-2)).toEqual(['满了', '真满了'])
  expect(toast).toHaveBeenCalledTimes(1)
  // Looked for in vain, they are missing all the same.
  await $timInit.refreshIm()
  failing.clear()
  ;(await writeElsewhere(lin, zhou, '又有空间')).destroy()
  await expect.poll(() => row(zhou, lin)?.lastMessage.messageForShow).toBe('又有空间')
  await startAgain()
  await expect.poll(async () => (await $timDb.searchText(zhou, '满了'))?.length).toBe(2)
})

test('the service is told once of what the phone has no room to note as told', async () => {
  failing.add('delete from im_change')
  await $timConversation.pinConversation(lin, $timUtil.conversationOf(zhou), false)
  await expect.poll(() => asked).toContain('pin')
  await wait(100)
  expect(asked.filter((name) => name === 'pin')).toHaveLength(1)
  failing.clear()
})

test('what is sent stands in the chat once the phone has it for good', async () => {
  await $timBiz.changeCurrentCoversation(lin, zhou)
  const written = vi.spyOn($timDb, 'sendMessage')
  let onDisk = () => {}
  written.mockReturnValue(new Promise((resolve) => (onDisk = () => resolve(true))))
  const sent = $timSend.sendTextMessage(lin, zhou, '别丢')
  await expect.poll(() => written.mock.calls.length).toBe(1)
  expect(shown()).not.toContain('别丢')
  onDisk()
  await sent
  expect(shown()).toContain('别丢')
  written.mockRestore()
})

test('who was away for ten days finds every message', async () => {
  for (const [own, peer] of [
    [lin, zhou],
    [zhou, lin],
  ] as const)
    expect(await $timMessage.clearMessage(own, peer)).toBe(true)
  await startAgain(async () => {
    for (const days of [10, 8, 0]) {
      vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - days * 24 * 3600_000 })
      ;(await writeElsewhere(lin, zhou, `${days}天前`)).destroy()
      vi.useRealTimers()
    }
    transaction(forgetOldMessages)
  })
  await expect.poll(() => row(zhou, lin)?.unreadCount).toBe(3)
  await $timBiz.changeCurrentCoversation(zhou, lin)
  expect(shown()).toEqual(['10天前', '8天前', '0天前'])
})

test('texts and goods can be forwarded, orders cannot', async () => {
  await $timBiz.changeCurrentCoversation(lin, zhou)
  await $timSend.sendTextMessage(lin, zhou, '转')
  await $timSend.sendGoodsCustomMessage(lin, zhou, {
    goodsCode: 'G1',
    goodsName: '红茶',
    mainImgUrl: '/a.png',
  })
  await $timSend.sendOrderCustomMessage(lin, zhou, {
    shopOrderCode: 'O1',
    shopOrderGoodsList: [{ goodsName: '绿茶' }, {}],
  })
  await expect
    .poll(() =>
      chat()
        .messageList.slice(-3)
        .every(({ status }) => status === 'success'),
    )
    .toBe(true)
  const messages = chat().messageList.slice(-3)
  expect(messages.at(-1)!.cloudCustomData).toMatchObject({
    shopOrderCode: 'O1',
    goodsName: '绿茶',
    goodsCnt: 2,
  })
  const ids = messages.map(({ ID }) => ID)
  expect(await $timSend.forwardMessage([lin, zhou], [zhou, lin], [ids[2]!])).toBe(false)
  expect(toast).toHaveBeenCalledWith('发送失败-100')
  expect(await $timSend.forwardMessage([lin, zhou], [zhou, lin], ids, '看看')).toBe(true)
  await expect
    .poll(() => chat().messageList.slice(-3))
    .toMatchObject([
      { flow: 'in', payload: { text: '转' } },
      { flow: 'in', cloudCustomData: { goodsName: '红茶' } },
      { flow: 'in', payload: { text: '看看' } },
    ])
  const [sent, received] = [messages[1]!, chat().messageList.at(-2)!].map(
    ({ cloudCustomData }) => cloudCustomData,
  )
  expect(sent).toMatchObject({ cachePath: expect.stringContaining(`${lin}/fileStorage/${zhou}/`) })
  expect(received).toMatchObject({ cachePath: expect.stringContaining(`${lin}/fileStorage/${zhou}/`) })

  await $timSend.revokedMessage(messages[0]!)
  await expect.poll(() => chat().messageList.find(({ ID }) => ID === ids[0])?.isRevoked).toBe(true)
  await expect.poll(() => $timSend.forwardMessage([lin, zhou], [zhou, lin], [ids[0]!])).toBe(false)
  expect(toast).toHaveBeenCalledWith('消息已撤回,转发失败')
})

test('a keyword is found in the chats of every identity, and pictures come in slices', async () => {
  await $timSend.sendTextMessage(lin, zhou, '茉莉花茶')
  await expect.poll(async () => (await $timDb.searchText(zhou, '茉莉'))?.length).toBe(1)
  const found: ChatSearchResult[] = []
  await $timSearch.searchChatRecordGlobal('茉莉', found)
  expect(found).toMatchObject([
    { myUserProfile: { imUserId: lin }, targetUserProfile: { imUserId: zhou }, messageList: [{}] },
    { myUserProfile: { imUserId: zhou }, targetUserProfile: { imUserId: lin }, messageList: [{}] },
  ])
  await $timSearch.searchChatRecordGlobal(' ', found)
  expect(found).toHaveLength(2)

  const pictures = Array.from({ length: 100 }, (_, time) => ({
    ID: `p${time}`,
    time,
    type: time % 2 ? 'image' : 'video',
    flow: 'in',
    from: 'ann',
    to: lin,
    conversationID: 'C2Cann',
  }))
  await $timDb.updateMessageDb(lin, pictures as unknown as ChatMessage[])
  const slices: [number, boolean][] = []
  for (let anchor = '', more = true; more;) {
    const { messageImgList, hasNext } = await $timSearch.searchChatRecordUserImageVideo(anchor, lin, 'ann')
    slices.push([messageImgList.length, hasNext])
    ;[anchor, more] = [messageImgList.at(-1)!.ID, hasNext]
  }
  expect(slices).toEqual([
    [41, true],
    [41, true],
    [18, false],
  ])
})

test('however often connections break and phones start anew, both sides end with the same messages', async () => {
  const cuts = setInterval(() => {
    const open = [...sockets].filter(({ readyState }) => readyState === WebSocket.OPEN)
    open[Math.floor(Math.random() * open.length)]?.terminate()
  }, 100)
  const written = Array.from({ length: 200 }, (_, number) => `#${number}`)
  for (const [number, text] of written.entries()) {
    const [own, peer] = number % 3 ? [lin, zhou] : [zhou, lin]
    await $timSend.sendTextMessage(own, peer, text)
    await wait(10)
    if (number === 120) await startAgain()
  }
  clearInterval(cuts)

  const all = async (own: string, peer: string) =>
    (await $timDb.searchText(own, '#', $timUtil.conversationOf(peer)))!
  // What was on its way when the phone was closed is the person's to send again.
  for (const message of [...(await all(lin, zhou)), ...(await all(zhou, lin))])
    if (message.status === 'fail') await $timSend.resendMessage(message)

  const arrived = async (own: string, peer: string) =>
    (await all(own, peer)).filter(({ status }) => status === 'success').map(({ payload }) => payload.text)
  const counts = async () => [(await arrived(lin, zhou)).length, (await arrived(zhou, lin)).length]
  await expect.poll(counts, { timeout: 20_000 }).toEqual([written.length, written.length])
  expect(await arrived(lin, zhou)).toEqual(await arrived(zhou, lin))
  expect(new Set(await arrived(lin, zhou))).toEqual(new Set(written))
}, 60_000)

// From here on weeks pass.

/** The only phone of a person has all that the service tells, and days pass. */
async function later(days: number, own: string) {
  const { imToken: userSig, accountNo: userAccountNo } = accounts.find(({ imUserId }) => imUserId === own)!
  for (const { sessionId } of sessions.filter({ userAccountNo }))
    if (!userSig.startsWith(sessionId)) endSession(sessionId)
  let since: number | undefined
  // The first login asks how much that is, the second tells.
  for (let login = 0; login < 2; login++) {
    const sdk = create({ address: location.origin })
    sdk.on('SDK_READY', ({ number }) => (since = number))
    await sdk.login({ userID: own, userSig, since })
    await sdk.getConversationList()
    sdk.destroy()
  }
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + days * 24 * 3600_000 })
  transaction(forgetOldMessages)
  await signIn()
}

/** A chat of which the service has forgotten everything: only the phone knows it still. */
async function onlyOnPhone(own: string, peer: string, ...texts: string[]) {
  await $timMessage.clearMessage(own, peer)
  ;(await writeElsewhere(peer, own, ...texts)).destroy()
  await expect.poll(() => row(own, peer)?.lastMessage.messageForShow).toBe(texts.at(-1))
  await later(10, own)
  expect((await atService(own, peer)).texts).toEqual([])
}

test('a chat that the service has forgotten goes by what the phone has when messages of it are deleted', async () => {
  await onlyOnPhone(lin, zhou, '最早', '旧话', '被拒的话')
  const preview = () => row(lin, zhou)?.lastMessage.messageForShow
  await startAgain()
  await $timBiz.changeCurrentCoversation(lin, zhou)
  const [, old, newest] = chat().messageList as [ChatMessage, ChatMessage, ChatMessage]
  await $timSend.sendTextMessage(lin, zhou, '今天的')
  await expect.poll(() => chat().messageList.at(-1)?.status).toBe('success')
  for (const [ID, left] of [
    [chat().messageList.at(-1)!.ID, '被拒的话'],
    [newest.ID, '旧话'],
  ] as const) {
    await $timMessage.deleteMessage(lin, zhou, [ID])
    await expect.poll(preview).toBe(left)
    await startAgain()
    await $timInit.refreshIm()
    expect(preview()).toBe(left)
  }
  const other = await writeElsewhere(lin, zhou)
  const conversationID = $timUtil.conversationOf(zhou)
  const { conversation } = (await other.getConversationProfile(conversationID)).data
  expect(conversation.lastMessage.messageForShow).toBe('')

  await other.deleteMessage([{ ID: old.ID, conversationID }])
  await expect.poll(preview).toBe('最早')
  expect(await $timDb.getMessage(lin, old.ID)).toBeNull()
  other.destroy()
})

test.each([false, true])(
  'a chat deleted on one phone goes from the other one; away for weeks: %j',
  async (isAway) => {
    await onlyOnPhone(lin, zhou, '旧话')
    async function deleteElsewhere() {
      const other = await writeElsewhere(lin, zhou)
      await other.deleteConversation($timUtil.conversationOf(zhou))
      other.destroy()
      if (isAway) await later(10, lin)
    }
    await (isAway ? startAgain(deleteElsewhere) : deleteElsewhere())
    await expect.poll(() => row(lin, zhou)).toBeUndefined()
    expect(await $timDb.searchText(lin, '旧话')).toEqual([])
  },
)
