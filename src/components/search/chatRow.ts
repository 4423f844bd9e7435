import { withQuery } from '@rules/addresses'
import { getDate } from '@rules/dates'
import { chatOrganisation } from '@rules/names'
import { chatPage } from '@rules/pages'
import { cutAt } from '@rules/search'
import type { ChatSearchResult } from './types'

/** A long text from a few characters before the keyword on, so that the hit can be seen; no emoji is halved. */
export function excerpt(text: string, keyword: string) {
  const [{ length: at }] = cutAt(text, keyword) as [string]
  return at > 5 && at < text.length ? `...${text.slice(at - 4).replace(/^[\uDC00-\uDFFF]/, '')}` : text
}

/** What a conversation with hits shows, and where a tap leads. */
export function chatRow(entry: ChatSearchResult, keyword: string) {
  const { myUserProfile: me, targetUserProfile: target, bizRelation: relation, messageList } = entry
  const myUserId = me.imUserId || me.userID
  const targetUserId = target.imUserId || target.userID
  const row = {
    key: `${myUserId} ${targetUserId}`,
    me,
    target,
    relation,
    name: relation?.targetIdentityInfo?.showName || target.nick,
    orgShortName: chatOrganisation(target),
    preview: '',
    marked: '',
    date: '',
    url: '',
  }
  if (messageList?.length === 1) {
    const { ID: messageId, time, payload } = messageList[0]!
    const { accountType: targetIdentyType, accountNo: targetIdentyCode } = target
    row.preview = excerpt(payload.text, keyword)
    row.marked = keyword
    row.date = time ? getDate(new Date(time * 1000)) : ''
    row.url = chatPage({
      myUserId,
      targetUserId,
      targetIdentyType,
      targetIdentyCode,
      messageId,
    })
  } else if (messageList) {
    row.preview = `共找到${messageList.length}条相关聊天记录`
    row.url = withQuery('/pages/chat/search/global/chat-search-global-user', {
      keyword,
      myUserId,
      targetUserId,
    })
  }
  return row
}
