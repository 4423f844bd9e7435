import type { ImAsks, WireMessage } from '@contract/im-wire'
import { refusal } from '@contract/im-wire'
import { chatPush } from '@contract/push'
import { revocable } from '@rules/chat'
import { chatPage } from '@rules/pages'
import { now } from '../clock'
import { sql } from '../database'
import { pushTo } from '../records/account/session'
import { findIdentity, ownerOf, type Identity } from '../records/identity/identity'
import { nameFor, profileOf } from '../records/identity/profile'
import { chatBetween, chatNameFor } from '../records/relation/relation'
import { countCard } from '../records/trade/quick/preselection'
import { refuse } from '../refuse'
import { parsed } from '../texts'
import { countMessage, hasChat, readMark, refreshLast } from './conversations'
import { addEvent } from './events'
import { filesIn, removeFiles } from './files'
import { drop } from './forget'
import { checkedPayload, text } from './payload'
import { lineOf, messageIn, type MessageRow } from './tables'

/** In characters, with all that comes along. */
const longestMessage = 20_000

const sidesOf = ({ sender, receiver }: MessageRow) =>
  [
    [sender, receiver, 'out'],
    [receiver, sender, 'in'],
  ] as const

const isID = (text: string) => /^[\w-]{8,64}$/.test(text)

/** The code of the offer that comes with a message; empty for all others. */
const offerIn = (cloudCustomData: string) =>
  String({ quickPreselectionCode: '', ...parsed(cloudCustomData) }.quickPreselectionCode)

const find = (ID: string) => sql<MessageRow>('SELECT * FROM imMessage WHERE ID = ?', ID)[0]

/** Puts a message into the histories of both sides. */
export function keep(row: MessageRow) {
  const { ID, sender, receiver, time, revoked, body } = row
  sql('INSERT INTO imMessage VALUES (?, ?, ?, ?, ?, ?)', ID, sender, receiver, time, revoked, body)
  for (const [owner, peer, kind] of sidesOf(row)) {
    sql('INSERT INTO imHistory VALUES (?, ?, ?, ?)', owner, peer, time, ID)
    countMessage(owner, peer, kind === 'in' ? 1 : 0)
    addEvent(owner, kind, peer, ID)
  }
}

/** Tells the receiver's phones, which show it unless the person is looking at the chat; taken back, in place of what it said. */
function announce(message: WireMessage, from: Identity, to: Identity) {
  const [sender, receiver] = [from, to].map((side) => profileOf(side.identyType, side.identyCode))
  pushTo(ownerOf(to), {
    title: chatNameFor(to, from),
    content: lineOf(message),
    msgBizSortId: chatPush,
    notifyId: message.ID,
    cover: message.isRevoked,
    actionEvent: {
      actionType: 'navigateTo',
      actionContent: chatPage({
        myUserId: receiver!.imUserId,
        targetUserId: sender!.imUserId,
      }),
    },
    msgParam: {
      myUserId: receiver!.imUserId,
      fromUserId: sender!.imUserId,
      myUserType: to.identyType,
      myUserNo: to.identyCode,
      logoUrl: sender!.logo,
    },
  })
}

/** Takes a message of `sender`. One that comes again is the same message. */
export function send(sender: string, ask: ImAsks['send']['ask']): WireMessage {
  const [ID, receiver] = [text(ask.ID), text(ask.to)]
  if (!isID(ID)) throw refuse('消息编号无效', refusal.notUnderstood)
  const known = find(ID)
  if (known) {
    if (known.sender !== sender || known.receiver !== receiver)
      throw refuse('消息编号已被使用', refusal.idTaken)
    return messageIn(known)
  }
  const [from, to] = [findIdentity(sender), findIdentity(receiver)]
  const { canChat, hasRefuseChat } =
    from && to ? chatBetween(from, to) : { canChat: false, hasRefuseChat: false }
  if (!from || !to || !canChat) throw refuse('您未与对方添加关系', refusal.mayNotChat)
  if (hasRefuseChat) throw refuse('对方拒收您的消息', refusal.mayNotChat)

  const profile = profileOf(from.identyType, from.identyCode)
  const body = {
    ...checkedPayload(ask.type, ask.payload, sender),
    cloudCustomData: text(ask.cloudCustomData),
    nick: nameFor(to, profile),
    avatar: profile.logo,
  }
  if (JSON.stringify(body).length > longestMessage) throw refuse('消息内容过长', refusal.notUnderstood)
  // A clock that was set back must not put an answer before its question.
  const [last] = sql<{ time: number }>(
    'SELECT max(time) AS time FROM imHistory WHERE owner = ? AND peer = ?',
    sender,
    receiver,
  )
  const row = {
    ID,
    sender,
    receiver,
    time: Math.max(now(), last!.time ?? 0),
    revoked: 0,
    body: JSON.stringify(body),
  }
  keep(row)
  countCard(from, offerIn(body.cloudCustomData), 1)
  const message = messageIn(row)
  announce(message, from, to)
  return message
}

/** Takes a message back from both sides: nothing of what it said stays. */
export function revoke(sender: string, ID: string) {
  const message = find(ID)
  if (message?.sender !== sender) throw refuse('消息不存在', refusal.noMessage)
  if (message.revoked) return
  if (now() >= message.time + revocable) throw refuse('消息已超过2分钟，不能撤回', refusal.tooLate)
  const { nick, avatar, payload, cloudCustomData } = messageIn(message)
  const body = JSON.stringify({ type: 'text', payload: { text: '' }, cloudCustomData: '', nick, avatar })
  removeFiles(sender, filesIn(payload))
  sql('UPDATE imMessage SET revoked = 1, body = ? WHERE ID = ?', body, ID)
  for (const [owner, peer] of sidesOf(message)) {
    refreshLast(owner, peer)
    addEvent(owner, 'revoked', peer, ID)
  }
  const [from, to] = [findIdentity(sender), findIdentity(message.receiver)]
  if (from) countCard(from, offerIn(cloudCustomData), -1)
  if (from && to && !readMark(sender, message.receiver)(message)) announce(messageIn(find(ID)!), from, to)
}

/** The messages before one that the person has, or the newest ones; oldest first. */
export function history(owner: string, peer: string, before: string, count: number) {
  const anchor = before ? find(before) : undefined
  // Messages are forgotten in the order in which they came.
  if (before && !anchor) return { messages: [], isCompleted: true }
  const rows = sql<MessageRow>(
    `SELECT imMessage.* FROM imHistory JOIN imMessage USING (ID)
     WHERE owner = ? AND peer = ? AND (imHistory.time, ID) < (?, ?)
     ORDER BY imHistory.time DESC, imHistory.ID DESC LIMIT ?`,
    owner,
    peer,
    anchor?.time ?? Number.MAX_SAFE_INTEGER,
    anchor?.ID ?? '',
    count + 1,
  )
  const isRead = readMark(owner, peer)
  const messages = rows.slice(0, count).map((row) => messageIn(row, row.sender === owner && isRead(row)))
  return { messages: messages.reverse(), isCompleted: rows.length <= count }
}

/** Deletes messages for one side only. Its phones may still have those that are forgotten here, of the chat with `peer`. */
export function deleteMessages(owner: string, IDs: string[], peer: string) {
  for (const ID of IDs) {
    const message = find(ID)
    const [, other = ''] = message ? (sidesOf(message).find(([side]) => side === owner) ?? []) : [owner, peer]
    if (!isID(ID) || !hasChat(owner, other)) continue
    drop(owner, other, ID)
    refreshLast(owner, other, ID)
    addEvent(owner, 'deleted', other, ID)
  }
}
