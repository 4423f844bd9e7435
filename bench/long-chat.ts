// Runs in the measured page.
import { $timBiz } from '@/areas/im/timBiz'
import { $timDb } from '@/areas/im/database/timDb'
import { $timUtil } from '@/areas/im/timUtil'
import { writeFile } from '@/platform/files/disk'
import { navigateBack, navigateTo } from '@/platform/pages/stack'
import { painted } from '@/platform/wait'
import { useChatData } from '@/store/chatData'
import type { ChatMessage } from '@/store/chatRecords'

const folder = '_doc/chat/bench/'
const pictures = 60
const words = [
  '报价',
  '发货时间',
  '明天',
  '合同',
  '样品',
  '订单',
  '付款',
  '物流',
  '仓库',
  '客户',
  '谢谢',
  '请问',
]

async function drawPictures() {
  const canvas = Object.assign(document.createElement('canvas'), { width: 400, height: 300 })
  const context = canvas.getContext('2d')!
  for (let number = 0; number < pictures; number++) {
    context.fillStyle = `hsl(${number * 6} 60% 60%)`
    context.fillRect(0, 0, 400, 300)
    const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg'))
    await writeFile(`${folder}${number}.jpg`, blob!)
  }
}

/** Every tenth message is a picture, every fifteenth a voice. */
function contentOf(number: number) {
  const path = `${folder}${number % pictures}.jpg`
  if (number % 10 === 3)
    return {
      type: 'image',
      payload: '',
      cloudCustomData: { thumbPath: path, imagePath: path, thumbWidth: 400, thumbHeight: 300 },
    }
  if (number % 15 === 7)
    return { type: 'audio', payload: '', cloudCustomData: { audioPath: path, second: 4, myListen: 1 } }
  const text = words.slice(0, 1 + (number % words.length)).join('，')
  return { type: 'text', payload: { text: `${number} ${text}` }, cloudCustomData: '' }
}

function messageOf(own: string, peer: string, number: number, time: number) {
  const isOwn = number % 3 === 0
  return {
    ID: `bench${String(number).padStart(8, '0')}`,
    time,
    status: 'success',
    isRevoked: false,
    conversationID: $timUtil.conversationOf(peer),
    conversationType: 'C2C',
    ...(isOwn ? { from: own, to: peer, flow: 'out' } : { from: peer, to: own, flow: 'in' }),
    ...contentOf(number),
  } as ChatMessage
}

/** Gives the first chat of the signed-in person many messages. Tells the addresses of that chat, and of a short one. */
async function fillChat(count: number) {
  const chats = () => useChatData().timList[0]!.tim.conversationList
  while (chats().length < 2) await rest(50)
  const own = useChatData().timList[0]!.userId
  const [peer, other] = $timUtil
    .sortConversationList([...chats()])
    .map(({ userProfile }) => userProfile.userID) as [string, string]
  await drawPictures()
  const now = Math.floor(Date.now() / 1000)
  for (let from = 0; from < count; from += 5000) {
    const numbers = Array.from({ length: Math.min(5000, count - from) }, (_, place) => from + place)
    await $timDb.updateMessageDb(
      own,
      numbers.map((number) => messageOf(own, peer, number, now - (count - number) * 60)),
    )
  }
  return [peer, other].map(
    (targetUserId) => `/pages/chat/chat-jia?myUserId=${own}&targetUserId=${targetUserId}`,
  )
}

const frame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve))
const rest = (time: number) => new Promise((done) => setTimeout(done, time))
const inPage = (selector: string) => document.querySelector<HTMLElement>(`.page.top ${selector}`)!
const rows = () => inPage('.chat-scroll')?.querySelectorAll('[id^=msg]') ?? []

/** Milliseconds from the tap until the newest messages are painted. */
async function openChat(url: string) {
  const start = performance.now()
  void navigateTo(url)
  while (!rows().length) await frame()
  // The frame that has just begun paints them.
  await rest(0)
  const time = performance.now() - start
  await rest(500)
  return time
}

/** Has older messages come until so many are shown. Gives the furthest that the view moved meanwhile, in pixels. */
async function growChat(count: number) {
  let furthest = 0
  while (rows().length < count) {
    inPage('.chat-scroll').scrollTop = 0
    await rest(50)
    const seen = rows()[0]!.querySelector('.message')!
    const before = seen.getBoundingClientRect().top
    await $timBiz.getCurrentCoversationMessage(useChatData().currentConversation.messageList[0]?.ID, 1)
    // Pictures come a little later.
    for (const wait of [0, 50]) {
      await rest(wait)
      await painted()
      furthest = Math.max(furthest, Math.abs(seen.getBoundingClientRect().top - before))
    }
  }
  return furthest
}

/** The longest frame, in milliseconds, while a list is flung from its end to its beginning. */
async function fling(selector: string) {
  const list = inPage(selector)
  list.scrollTop = list.scrollHeight
  await rest(500)
  let longest = 0
  let last = await frame()
  while (list.scrollTop > 0) {
    list.scrollTop -= 400
    const now = await frame()
    longest = Math.max(longest, now - last)
    last = now
  }
  return longest
}

export const walks = {
  fillChat,
  openChat,
  growChat,
  fling,
  openPage: navigateTo,
  async leave() {
    await navigateBack()
    await rest(300)
  },
}
