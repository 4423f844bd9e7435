import type { PageAsk } from '@contract/calls'
import type { IdentityNotices, SystemNotice } from '@contract/message'
import { userCardPage } from '@rules/pages'
import { now } from '../../clock'
import { collection } from '../../database'
import { newestPage } from '../../page'
import { newNo } from '../../random'
import { command } from '../../reach'
import { ownerOf, type Identity } from './identity'
import { noteNameOf } from './note-name'
import { nameFor, profileOf } from './profile'

interface Notice extends SystemNotice {
  /** The identity that it is for. */
  identyCode: string
  read: boolean
}

export const notices = collection<Notice>('notice', 'messageInfoId')

interface News
  extends Pick<SystemNotice, 'title' | 'content'>, Partial<Pick<SystemNotice, 'parseCreateTime'>> {
  /** Where a tap leads. */
  page?: string
}

/** Gives an identity a notice. */
export function notify(identity: Identity, { page = '', ...news }: News) {
  notices.add({
    messageInfoId: newNo(),
    parseCreateTime: now(),
    actionEvent: { actionType: page ? 'navigateTo' : 'none', actionContent: page },
    identyCode: identity.identyCode,
    read: false,
    ...news,
  })
  noticesChanged(identity)
}

/** To be told to all phones of a person. */
function noticesChanged(identity: Identity) {
  const { identyType, orgCode } = identity
  command(ownerOf(identity), 'refreshNotice', { identyType, orgCode })
}

/** Tells who has asked for something how somebody has answered; the notice opens their card. */
export function notifyAnswer(asker: Identity, answerer: Identity, title: string, words: string) {
  const profile = profileOf(answerer.identyType, answerer.identyCode)
  const card = userCardPage({
    source: 4,
    targetIdentyType: answerer.identyType,
    targetIdentyCode: answerer.identyCode,
    myIdentyType: asker.identyType,
    myOrgCode: asker.orgCode,
  })
  const name = noteNameOf(asker, answerer) || nameFor(asker, profile)
  notify(asker, {
    title,
    content: `${profile.orgName && `${profile.orgName}的`}${name}${words}`,
    page: card,
  })
}

export const noticePage = ({ identyCode }: Identity, ask: Partial<PageAsk>): IdentityNotices => ({
  unreadNum: notices.count({ identyCode, read: false }),
  messageInfoPage: newestPage(notices, { identyCode }, ask),
})

export function readNotices(identity: Identity) {
  const unread = notices.filter({ identyCode: identity.identyCode, read: false })
  for (const { messageInfoId } of unread) notices.change(messageInfoId, { read: true })
  if (unread.length) noticesChanged(identity)
}
