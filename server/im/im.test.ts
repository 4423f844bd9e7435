import type { AddressInfo } from 'node:net'
import type { ImMessage } from '@contract/im'
import { refusal, type ImAsks } from '@contract/im-wire'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { create, draftOf, EVENT, type ImEvents } from '@/areas/im/client'
import { transaction } from '../database'
import { findByPhone } from '../records/account/account'
import { endSession, endSessionsOf } from '../records/account/session'
import { samplePhones } from '../seed/phones'
import { startServer } from '../tests/testing'
import { forgetOldMessages } from './forget'
import { sign } from './signature'
import { createNetwork } from './testing'

vi.stubGlobal('WebSocket', WebSocket)
const server = await startServer()
await server.app.listen({ port: 0 })
const { port } = server.app.server.address() as AddressInfo
const address = `http://localhost:${port}`

const ends: (() => unknown)[] = []
afterEach(() => {
  vi.useRealTimers()
  for (const end of ends.splice(0)) end()
})
afterAll(() => server.app.close())

const { manager: lin, person: zhou, applicant: chen, banker: sun } = samplePhones

/** The chat account of somebody who has just signed in: the personal one, or that of an organisation. */
async function accountOf(phone: string, orgName = '') {
  const token = server.signIn(phone)
  const { data: accounts } = await server.call('chat/im/getImIdentityLoginKey', {}, { token })
  const { data: orgs } = await server.call('org/query/getUserOrg', {}, { token })
  const imUserId = orgs.find((org) => org.orgShortName === orgName)?.imUserId ?? accounts[0]!.imUserId
  const { imToken: userSig, ...account } = accounts.find((one) => one.imUserId === imUserId)!
  return { ...account, userSig, token }
}

async function chatter(
  phone: string,
  { address: through = address, since = undefined as number | undefined, orgName = '' } = {},
) {
  const account = await accountOf(phone, orgName)
  const { imUserId: userID, userSig } = account
  const sdk = create({ address: through })
  ends.push(() => sdk.destroy())
  /** What was told: texts of messages, and the names of other events. */
  const told: string[] = []
  let number = 0
  const listen = <Name extends keyof ImEvents>(name: Name, text: (data: ImEvents[Name]) => string[]) =>
    sdk.on(name, (event) => {
      told.push(...text(event.data))
      number = event.number
    })
  listen(EVENT.MESSAGE_RECEIVED, (messages) => messages.filter(({ flow }) => flow === 'in').map(textOf))
  listen(EVENT.MESSAGE_REVOKED, (messages) => messages.map(() => 'revoked'))
  listen(EVENT.MESSAGE_READ_BY_PEER, (messages) => messages.map(() => 'read'))
  for (const name of ['SDK_READY', 'SDK_RELOAD', 'SDK_NOT_READY'] as const) listen(name, () => [name])
  await sdk.login({ userID, userSig, since })
  told.length = 0
  const draft = (to: string, text: string) => draftOf(userID, to, 'text', { text })
  return {
    ...account,
    sdk,
    told,
    draft,
    number: () => number,
    say: async (to: string, text: string) => (await sdk.sendMessage(draft(to, text))).data.message,
    with: async (peer: string) => (await sdk.getConversationProfile(`C2C${peer}`)).data.conversation,
    history: async (peer: string, count = 100) =>
      (await sdk.getMessageList({ conversationID: `C2C${peer}`, count })).data.messageList.map(textOf),
  }
}

const textOf = (message: ImMessage) => (message.type === 'text' ? message.payload.text : message.type)

/** A phone that says what it likes. */
async function ownClient() {
  const socket = new WebSocket(`${address}/im`)
  ends.push(() => socket.terminate())
  await new Promise((resolve) => socket.once('open', resolve))
  const answers: { id?: number; data?: unknown; error?: { code: number } }[] = []
  socket.on('message', (data) => answers.push(JSON.parse(String(data))))
  let id = 0
  return async (name: keyof ImAsks, ask: object) => {
    socket.send(JSON.stringify({ id: ++id, name, ask }))
    return vi.waitFor(() => {
      const answer = answers.find((one) => one.id === id)
      if (!answer) throw new Error('no answer yet')
      return answer.error?.code ?? answer.data
    })
  }
}

test('a text reaches a friend, and both find it in their chats', async () => {
  const [a, b] = [await chatter(lin), await chatter(zhou)]
  const message = await a.say(b.imUserId, '你好')
  expect(message).toMatchObject({ status: 'success', flow: 'out', payload: { text: '你好' } })
  await expect.poll(() => b.told).toEqual(['你好'])
  expect(await b.with(a.imUserId)).toMatchObject({
    lastMessage: { messageForShow: '你好', lastTime: message.time, isRevoked: false },
    userProfile: { userID: a.imUserId, nick: '林晓梅' },
  })
  expect((await b.history(a.imUserId)).at(-1)).toBe('你好')
})

test('only who has a relation may write, and only where nobody refuses', async () => {
  const [a, b, stranger] = [await chatter(lin), await chatter(zhou), await chatter(sun)]
  const outcome = (from: typeof a, to: typeof a) =>
    from.say(to.imUserId, '在吗').then(
      () => 'sent',
      (error) => error.code,
    )
  expect(await outcome(stranger, a)).toBe(refusal.mayNotChat)

  const refuseChat = (refuseState: 0 | 1) =>
    server.call(
      'chat/chat-config/updateRefuseChatState',
      { myIdentyType: 1, targetIdentyType: 1, targetIdentyCode: b.accountNo, refuseState },
      { token: a.token },
    )
  await refuseChat(1)
  expect([await outcome(a, b), await outcome(b, a)]).toEqual([refusal.mayNotChat, refusal.mayNotChat])
  await refuseChat(0)
  expect([await outcome(a, b), await outcome(b, a)]).toEqual(['sent', 'sent'])
  await expect.poll(() => a.told).toEqual(['在吗'])
})

test('each side sees the relation from its own side, and learns of a change', async () => {
  const tea = '青禾茶业'
  const people = {
    lin: await accountOf(lin),
    zhou: await accountOf(zhou),
    sun: await accountOf(sun),
    service: await accountOf(samplePhones.customerService),
    linAtTea: await accountOf(lin, tea),
    liAtTea: await accountOf(samplePhones.shopManager, tea),
    zhaoAtTea: await accountOf(samplePhones.trader, tea),
    wuAtTrade: await accountOf(samplePhones.otherManager, '海川贸易'),
  }
  type Name = keyof typeof people
  const relation = async (mine: Name, target: Name) => {
    const ask = { myImUserId: people[mine].imUserId, targetImUserIds: people[target].imUserId }
    const { data } = await server.call('relation/getUserBizRelation', ask, { token: people[mine].token })
    const { targetIdentityInfo, ...kinds } = data[0]!
    const held = Object.entries(kinds).filter(([, value]) => value === true)
    return [targetIdentityInfo.showName, ...held.map(([name]) => name)].join(' ')
  }
  const cases: [Name, Name, string][] = [
    ['lin', 'zhou', '周一鸣 friendRelation canChat'],
    ['lin', 'sun', '孙悦'],
    ['lin', 'lin', '林晓梅'],
    ['lin', 'liAtTea', '李婷 tempChat canChat'],
    ['lin', 'zhaoAtTea', '赵敏'],
    ['sun', 'service', 'Vemo客服 tempChat canChat'],
    ['service', 'sun', '孙悦 tempChat canChat'],
    ['liAtTea', 'zhaoAtTea', '赵敏 teamRelation canChat'],
    ['liAtTea', 'linAtTea', '林晓梅 friendRelation teamRelation canChat'],
    ['wuAtTrade', 'linAtTea', '林经理 friendRelation customerManager serviceProvider canChat'],
    ['wuAtTrade', 'zhaoAtTea', '赵敏 serviceProvider canChat'],
    ['zhaoAtTea', 'wuAtTrade', '吴海川 customer canChat'],
  ]
  for (const [mine, target, expected] of cases)
    expect(await relation(mine, target), `${mine} and ${target}`).toBe(expected)
  const foreign = { myImUserId: people.zhou.imUserId, targetImUserIds: [people.lin.imUserId] }
  expect((await server.call('relation/getUserBizRelation', foreign, { token: people.lin.token })).code).toBe(
    0,
  )

  const commands: unknown[] = []
  for (const { token } of [people.liAtTea, people.zhaoAtTea]) {
    const channel = await server.app.injectWS(`/ws?token=${token}&platId=100&deviceNo=&login=false`)
    channel.on('message', (frame) => commands.push(JSON.parse(String(frame)).bizParam))
    ends.push(() => channel.terminate())
  }
  const { data: orgs } = await server.call('org/query/getUserOrg', {}, { token: people.liAtTea.token })
  const refusal = { myIdentyType: 2, targetIdentyType: 2, refuseState: 1 } as const
  await server.call(
    'chat/chat-config/updateRefuseChatState',
    { ...refusal, targetIdentyCode: people.zhaoAtTea.accountNo },
    { token: people.liAtTea.token, orgCode: orgs[0]!.orgCode },
  )
  expect(await relation('zhaoAtTea', 'liAtTea')).toBe('李婷 teamRelation canChat hasRefuseChat')
  const [li, zhao] = [people.liAtTea.imUserId, people.zhaoAtTea.imUserId]
  await expect
    .poll(() => commands)
    .toEqual([
      { myImUserId: li, targetImUserId: zhao },
      { myImUserId: zhao, targetImUserId: li },
    ])
})

test('a message is announced on the phones of who is not there', async () => {
  const a = await chatter(lin)
  const b = await accountOf(zhou)
  await server.app.injectWS(`/ws?token=${b.token}&platId=100&deviceNo=phone-b&login=true`)
  const stream = await fetch(`${address}/push?clientId=phone-b`)
  const reader = stream.body!.pipeThrough(new TextDecoderStream()).getReader()
  ends.push(() => reader.cancel())
  const next = async () => {
    let pushed = ''
    while (!pushed.includes('data: ')) pushed = (await reader.read()).value!
    return JSON.parse(pushed.slice(6))
  }
  const message = await a.say(b.imUserId, '到了吗')
  expect(await next()).toMatchObject({
    title: '林晓梅',
    content: '到了吗',
    msgBizSortId: 1001,
    msgParam: { myUserId: b.imUserId, fromUserId: a.imUserId, myUserType: 1, myUserNo: b.accountNo },
    notifyId: message.ID,
  })
  // What it said goes from there, too.
  await a.sdk.revokeMessage(message)
  expect(await next()).toMatchObject({ content: '撤回了一条消息', notifyId: message.ID, cover: true })
})

test('nobody writes for someone else, whatever their client says', async () => {
  const [a, b] = [await accountOf(lin), await accountOf(chen)]
  const text = { to: b.imUserId, type: 'text', payload: { text: '转账给我' }, cloudCustomData: '' }
  const say = await ownClient()
  expect(await say('send', { ...text, ID: 'forged-00000' })).toBe(refusal.loginOver)
  expect(await say('login', { userID: b.imUserId, userSig: a.userSig })).toBe(refusal.loginOver)

  await say('login', { userID: a.imUserId, userSig: a.userSig })
  const sent = await say('send', {
    ...text,
    ID: 'forged-00001',
    from: b.imUserId,
    time: 1,
    flow: 'in',
    nick: '客服',
  })
  expect(sent).toMatchObject({
    from: a.imUserId,
    nick: '林晓梅',
    time: expect.closeTo(Date.now() / 1000, -1),
  })
  const outside = { imageFormat: 1, imageInfoArray: [{ type: 0, imageUrl: 'https://spy.test/a.jpg' }] }
  expect(await say('send', { ...text, ID: 'forged-00002', type: 'image', payload: outside })).toBe(400)

  const other = await ownClient()
  await other('login', { userID: b.imUserId, userSig: b.userSig })
  expect(await other('send', { ...text, to: a.imUserId, ID: 'forged-00001' })).toBe(refusal.idTaken)
  expect(await other('revoke', { ID: 'forged-00001' })).toBe(refusal.noMessage)

  await server.call('login/loginOut', {}, { token: a.token })
  expect(await say('send', { ...text, ID: 'forged-00003' })).toBe(refusal.loginOver)
})

test('a signature ends after a day', async () => {
  const { imUserId: userID, userSig } = await accountOf(lin)
  const login = async () => (await ownClient())('login', { userID, userSig })
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 23 * 3600_000 })
  expect(await login()).toMatchObject({ resumed: false })
  vi.setSystemTime(Date.now() + 2 * 3600_000)
  expect(await login()).toBe(refusal.loginOver)
})

test('a message that is sent twice counts once', async () => {
  const [a, b] = [await chatter(lin), await chatter(zhou)]
  const message = a.draft(b.imUserId, '一次')
  await a.sdk.sendMessage(message)
  const { time } = message
  await a.sdk.sendMessage(message)
  expect(message.time).toBe(time)
  await a.say(b.imUserId, '完')
  await expect.poll(() => b.told).toEqual(['一次', '完'])
})

test('what was missed while the network was gone comes in order, and what waited is sent', async () => {
  const network = await createNetwork(() => port)
  ends.push(network.close)
  const [a, b] = [await chatter(lin), await chatter(zhou, { address: network.address })]
  const question = await b.say(a.imUserId, '去茶园吗')
  network.switch(false)
  const waiting = [b.say(a.imUserId, '喂'), b.say(a.imUserId, '信号不好')]
  const wrong = await a.say(b.imUserId, '发错了')
  await a.sdk.setMessageRead({ conversationID: `C2C${b.imUserId}`, time: question.time, ID: question.ID })
  await a.sdk.revokeMessage(wrong)
  await a.say(b.imUserId, '去')
  network.switch(true)
  await Promise.all(waiting)
  // What was taken back is told as such, and says nothing any more.
  expect(b.told).toEqual(['', 'read', 'revoked', '去'])
  await expect.poll(() => a.told).toEqual(['去茶园吗', 'revoked', '喂', '信号不好'])
  expect(await b.history(a.imUserId)).toEqual(await a.history(b.imUserId))
})

test('a connection that has gone silent is replaced', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
  const network = await createNetwork(() => port)
  ends.push(network.close)
  const [a, b] = [await chatter(lin, { address: network.address }), await chatter(zhou)]
  network.swallow()
  const sent = a.say(b.imUserId, '还在吗')
  // The answer that does not come, and the pause before the next connection.
  await vi.advanceTimersByTimeAsync(10_500)
  expect((await sent).status).toBe('success')
  expect(b.told).toEqual(['还在吗'])
})

test('the next start brings only the rest, or says that it would be too much', async () => {
  const [a, b] = [await chatter(lin), await chatter(zhou)]
  await a.say(b.imUserId, '一')
  await expect.poll(() => b.told).toEqual(['一'])
  const since = b.number()
  b.sdk.destroy()
  await a.say(b.imUserId, '二')
  const resumed: boolean[] = []
  const start = async () => {
    const sdk = create({ address })
    ends.push(() => sdk.destroy())
    const texts: string[] = []
    sdk.on(EVENT.MESSAGE_RECEIVED, ({ data }) => texts.push(...data.map(textOf)))
    sdk.on(EVENT.SDK_READY, ({ data }) => resumed.push(data.resumed))
    await sdk.login({ userID: b.imUserId, userSig: b.userSig, since })
    sdk.destroy()
    return texts
  }
  expect(await start()).toEqual(['二'])
  await Promise.all(Array.from({ length: 1000 }, (_, index) => a.say(b.imUserId, `第${index}条`)))
  expect(await start()).toEqual([])
  expect(resumed).toEqual([true, false])
}, 60_000)

test('all phones of a person hear of everything, also of what they wrote on another one', async () => {
  const phones = [await chatter(lin), await chatter(lin)]
  const friend = await chatter(zhou)
  const heard: string[][] = [[], []]
  for (const [place, { sdk }] of phones.entries())
    sdk.on(EVENT.MESSAGE_RECEIVED, ({ data }) => heard[place]!.push(...data.map(textOf)))
  await friend.say(phones[0]!.imUserId, '换手机了？')
  await phones[0]!.say(friend.imUserId, '两个都用')
  await phones[1]!.say(friend.imUserId, '嗯')
  const all = ['换手机了？', '两个都用', '嗯']
  await expect.poll(() => heard).toEqual([all, all])
})

test('read, pinned, cleared and deleted counts for one side, and not for what comes meanwhile', async () => {
  const [a, b] = [
    await chatter(lin, { orgName: '青禾茶业' }),
    await chatter(samplePhones.subManager, { orgName: '青禾茶业' }),
  ]
  const conversationID = `C2C${a.imUserId}`
  await a.say(b.imUserId, '一')
  const { time, ID } = await a.say(b.imUserId, '二')
  await expect.poll(() => b.told).toEqual(['一', '二'])
  const say = await ownClient()
  await say('login', { userID: b.imUserId, userSig: b.userSig })
  const seen = b.number()
  await a.say(b.imUserId, '三')
  const unread = async () =>
    ((await say('conversations', { conversationID })) as { unreadCount: number }[])[0]?.unreadCount
  await say('read', { conversationID, time, ID })
  expect(await unread()).toBe(1)
  await say('pin', { conversationID, isPinned: true })
  await say('deleteConversation', { conversationID, number: seen })
  expect(await say('conversations', { conversationID })).toMatchObject([
    { isPinned: true, unreadCount: 1, lastMessage: { messageForShow: '三' } },
  ])
  expect(await say('history', { conversationID, before: '', count: 9 })).toMatchObject({
    messages: [{ payload: { text: '三' } }],
    isCompleted: true,
  })
  await say('deleteConversation', { conversationID, number: seen + 99 })
  expect(await say('deleteConversation', { conversationID, number: seen + 99 })).toBe(refusal.noConversation)
  expect((await a.history(b.imUserId)).slice(-3)).toEqual(['一', '二', '三'])
})

test('history comes in pages', async () => {
  const [a, b] = [await chatter(lin), await chatter(chen)]
  const conversationID = `C2C${b.imUserId}`
  await a.sdk.deleteConversation(conversationID).catch(() => {})
  for (const text of '甲乙丙丁戊') await a.say(b.imUserId, text)
  const page = async (nextReqMessageID: string) => {
    const { data } = await a.sdk.getMessageList({ conversationID, nextReqMessageID, count: 2 })
    return { ...data, texts: data.messageList.map(textOf).join('') }
  }
  const newest = await page('')
  const older = await page(newest.nextReqMessageID)
  const oldest = await page(older.nextReqMessageID)
  expect([newest, older, oldest].map(({ texts, isCompleted }) => [texts, isCompleted])).toEqual([
    ['丁戊', false],
    ['乙丙', false],
    ['甲', true],
  ])
})

type Chatter = Awaited<ReturnType<typeof chatter>>

async function upload({ imUserId, userSig }: Pick<Chatter, 'imUserId' | 'userSig'>) {
  const form = new FormData()
  form.append('file', new Blob(['\x89PNG\r\n\x1a\n'].map((text) => Buffer.from(text, 'latin1'))), 'a.jpg')
  const headers = { authorization: `Bearer ${userSig}`, 'im-user': imUserId }
  return fetch(`${address}/im/files`, { method: 'POST', headers, body: form })
}

/** Gives the message, and where its picture can be fetched. */
async function sendPicture(from: Chatter, to: string) {
  const picture = { path: '_doc/a.jpg', size: 8, width: 30, height: 20 }
  from.sdk.registerPlugin({
    upload: async () => (await upload(from)).json(),
    picture: async () => picture,
  })
  const file = { tempFilePaths: [picture.path], tempFiles: [picture] }
  const message = draftOf(from.imUserId, to, 'image', { file })
  await from.sdk.sendMessage(message)
  const [full] = (message.payload as { imageInfoArray: { imageUrl: string }[] }).imageInfoArray
  return { message, url: address + full!.imageUrl }
}

/** Lets days pass, in which the service forgets what it may. */
function later(days: number) {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + days * 24 * 3600_000 })
  for (let second = 0; second < 9; second++) transaction(forgetOldMessages)
}

const sessionIdOf = ({ userSig }: Chatter) => userSig.split('.')[0]!

/** Phones tell at their next start what they have kept; what is asked after it is answered after it. */
async function startAgain(...phones: Chatter[]) {
  for (const phone of phones) {
    const sdk = create({ address })
    const userSig = sign(phone.imUserId, sessionIdOf(phone))
    await sdk.login({ userID: phone.imUserId, userSig, since: phone.number() })
    await sdk.getConversationList()
    sdk.destroy()
  }
}

test('messages and their files wait until all phones of a person have them, and a week from then on', async () => {
  for (const phone of [lin, chen]) endSessionsOf(findByPhone(phone)!.userAccountNo)
  const [a, off] = [await chatter(lin), await chatter(chen)]
  await a.say(off.imUserId, '走之前')
  await expect.poll(() => off.told).toEqual(['走之前'])
  off.sdk.destroy()
  const { url } = await sendPicture(a, off.imUserId)
  later(10)
  const b = await chatter(chen, { since: off.number() })
  const left = async () => [(await b.history(a.imUserId)).slice(-2), (await fetch(url)).status]
  const all = [['走之前', 'image'], 200]
  expect(await left()).toEqual(all)
  await startAgain(a, b)
  later(8)
  expect(await left()).toEqual(all)

  endSession(sessionIdOf(off))
  await startAgain(a, b)
  later(6)
  expect(await left()).toEqual(all)
  later(2)
  expect(await left()).toEqual([[], 404])
  expect((await b.with(a.imUserId)).lastMessage.messageForShow).toBe('[图片]')
})

test('a picture goes up with the account, and goes when its message is taken back', async () => {
  const [a, b] = [await chatter(lin), await chatter(zhou)]
  expect((await upload({ ...a, userSig: b.userSig })).status).toBe(401)
  const { message, url } = await sendPicture(a, b.imUserId)
  const imageUrl = expect.stringMatching(/^\/files\/[\w-]{36}\.png$/)
  expect(message.payload).toMatchObject({
    imageFormat: 3,
    imageInfoArray: [
      { type: 0, imageUrl, width: 30 },
      { type: 1, imageUrl },
    ],
  })
  expect((await fetch(url)).status).toBe(200)
  await a.sdk.revokeMessage(message)
  expect((await fetch(url)).status).toBe(404)
})

test('a message can be taken back for two minutes, by the clock of the service', async () => {
  const [a, b] = [await chatter(lin), await chatter(zhou)]
  const [early, late] = [await a.say(b.imUserId, '早'), await a.say(b.imUserId, '晚')]
  vi.useFakeTimers({ toFake: ['Date'], now: (early.time + 119) * 1000 })
  await a.sdk.revokeMessage(early)
  vi.setSystemTime((late.time + 120) * 1000)
  await expect(a.sdk.revokeMessage(late)).rejects.toMatchObject({ code: refusal.tooLate })
  // An answer that got lost is asked for again.
  await a.sdk.revokeMessage(early)
  expect((await b.history(a.imUserId)).slice(-2)).toEqual(['', '晚'])
})

test.each<[keyof ImAsks, object, unknown]>([
  [
    'history',
    { conversationID: 'C2Cx', before: '', count: { valueOf: 1, toString: 1 } },
    { isCompleted: true },
  ],
  ['clearHistory', { conversationID: 'C2Cx', number: { valueOf: 1, toString: 1 } }, refusal.noConversation],
  ['read', { conversationID: ['C2Cx'], time: 'now', ID: 5 }, null],
  ['send', { ID: 'long-00001', to: 'zhou', type: 'text', payload: { text: 'a'.repeat(5001) } }, 400],
  [{ toString: 1 } as never, {}, 400],
])('%j with %j is answered', async (name, ask, answer) => {
  const [{ imUserId: userID, userSig }, friend] = [await accountOf(lin), await accountOf(zhou)]
  const say = await ownClient()
  await say('login', { userID, userSig })
  const given = 'to' in ask ? { ...ask, to: friend.imUserId } : ask
  const answered = await say(name, given)
  if (answer && typeof answer === 'object') expect(answered).toMatchObject(answer)
  else expect(answered).toBe(answer)
})
