import type { PageAsk } from '@contract/calls'
import type { IdentityNotices, SystemNotice } from '@contract/message'
import { now } from '../clock'
import { collection } from '../database'
import { pageOf } from '../page'
import { newNo } from '../random'
import { command } from '../reach'
import { ownerOf, type Identity } from './identity'

interface Notice extends SystemNotice {
  /** The identity that it is for. */
  identyCode: string
  read: boolean
}

export const notices = collection<Notice>('notice', 'messageInfoId')

const noticesOf = (identyCode: string) => notices.filter((notice) => notice.identyCode === identyCode)

/** Gives an identity a notice. */
export function notify(
  identity: Identity,
  notice: Pick<SystemNotice, 'title' | 'content'> & Partial<SystemNotice>,
) {
  notices.add({
    messageInfoId: newNo(),
    parseCreateTime: now(),
    actionEvent: { actionType: 'none', actionContent: '' },
    identyCode: identity.identyCode,
    read: false,
    ...notice,
  })
  const { identyType, orgCode } = identity
  command(ownerOf(identity), 'refreshNotice', { identyType, orgCode })
}

export function noticePage({ identyCode }: Identity, ask: Partial<PageAsk>): IdentityNotices {
  const all = noticesOf(identyCode).sort((a, b) => b.parseCreateTime - a.parseCreateTime)
  return { unreadNum: all.filter((notice) => !notice.read).length, messageInfoPage: pageOf(all, ask) }
}

export function readNotices({ identyCode }: Identity) {
  for (const notice of noticesOf(identyCode))
    if (!notice.read) notices.change(notice.messageInfoId, { read: true })
}
