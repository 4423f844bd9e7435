import type { PageAsk } from '@contract/calls'
import type { IdentityNotices, SystemNotice } from '@contract/message'
import { userCardPage } from '@rules/pages'
import { pick } from '@rules/pick'
import { now } from '../../clock'
import { collection } from '../../database'
import { mapPage, newestPage } from '../../page'
import { newNo } from '../../random'
import { command } from '../../reach'
import { ownerOf, type Identity } from './identity'
import { noteNameOf } from './note-name'
import { nameFor, profileOf } from './profile'

interface Notice extends SystemNotice {
  /** The identity that it is for. */
  identyCode: string
  read: boolean
  /** What it tells of, where others of its kind are added to it. */
  kind: string
  about: string[]
}

const blank = { kind: '', about: [] as string[] }
export const notices = collection<Notice, typeof blank>('notice', 'messageInfoId', blank)
notices.listedBy(['identyCode', 'read', 'kind'])

interface News
  extends Pick<SystemNotice, 'title' | 'content'>, Partial<Pick<SystemNotice, 'parseCreateTime'>> {
  /** Where a tap leads. */
  page?: string
  /** Set for news that come many times a day: one notice tells of all since the last look. */
  together?: {
    /** What this one is about. */
    id: string
    /** What several are called, after their number, and the page that lists them. */
    content: string
    page: string
  }
}

/** After so many, a new notice begins. */
const mostTogether = 100

export function notify(identity: Identity, { title, together, parseCreateTime = now(), ...one }: News) {
  const { identyCode } = identity
  const kind = together ? `${together.content} ${together.page}` : ''
  const [last] = kind ? notices.newest({ identyCode, read: false, kind }, 1) : []
  const unread = last && last.about.length < mostTogether ? last : undefined
  const about = together ? [...new Set([...(unread?.about ?? []), together.id])] : []
  const { content, page = '' } =
    about.length > 1 ? { ...together!, content: `${about.length}${together!.content}` } : one
  notices.add({
    // The one to which this is added becomes the newest.
    messageInfoId: unread?.messageInfoId ?? newNo(),
    title,
    content,
    parseCreateTime,
    actionEvent: { actionType: page ? 'navigateTo' : 'none', actionContent: page },
    identyCode,
    read: false,
    kind,
    about,
  })
  noticesChanged(identity)
}

/** Tells all phones of a person. */
function noticesChanged(identity: Identity) {
  const { identyType, orgCode } = identity
  command(ownerOf(identity), 'refreshNotice', { identyType, orgCode })
}

/** Tells who has asked for something how somebody has answered; the notice opens their card, or the page named. */
export function notifyAnswer(
  asker: Identity,
  answerer: Identity,
  title: string,
  words: string,
  page?: string,
) {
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
    page: page ?? card,
  })
}

export const noticePage = ({ identyCode }: Identity, ask: Partial<PageAsk>): IdentityNotices => ({
  unreadNum: notices.count({ identyCode, read: false }),
  messageInfoPage: mapPage(newestPage(notices, { identyCode }, ask), (notice) =>
    pick(notice, 'messageInfoId', 'title', 'content', 'parseCreateTime', 'actionEvent'),
  ),
})

export function readNotices(identity: Identity) {
  const unread = notices.filter({ identyCode: identity.identyCode, read: false })
  for (const { messageInfoId } of unread) notices.change(messageInfoId, { read: true })
  if (unread.length) noticesChanged(identity)
}
