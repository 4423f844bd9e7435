import { answer, answerLater, refused, restart, sent } from '@/test-phone'
import type { IdentityMessage, IdentityNotices, SystemNotice } from '@contract/message'
import { beforeEach, expect, test } from 'vitest'
import { useAppData } from '@/store/appData'
import { $localCache } from './localCache'
import { identyMessageApi } from './notices'

const notices = (unreadNum: number): IdentityNotices => ({
  unreadNum,
  messageInfoPage: { records: [{ title: '订单已发货' } as SystemNotice], total: 1, pages: 1 },
})
/** The unread numbers that the next start will show. */
function unread() {
  restart()
  $localCache.loadLocalToStore()
  return useAppData().identyMessageList.map((entry) => entry.unreadNum)
}

beforeEach(async () => {
  answer({
    'message/getAllIdentyMessage': [
      { identyType: 1, unreadNum: 1 },
      { identyType: 2, orgCode: 'A', unreadNum: 2 },
    ] as IdentityMessage[],
    'message/getMyMessagePage': notices(5),
    'emp/message/queryEmpMessage': notices(6),
  })
  await identyMessageApi.initAllIdentyMessage()
  sent.length = 0
})

test.each([
  ['1', '', undefined, 'message/getMyMessagePage - {}', [5, 2]],
  [1, '', 1, 'message/getMyMessagePage - {"pageNo":1,"pageSize":10}', [5, 2]],
  ['2', 'A', 1, 'emp/message/queryEmpMessage A {"pageNo":1,"pageSize":10}', [1, 6]],
  [2, 'A', 2, 'emp/message/queryEmpMessage A {"pageNo":2,"pageSize":10}', [1, 2]],
] as const)('notices of type %j, organisation %j, page %j', async (type, orgCode, pageNo, call, numbers) => {
  const { messageInfoPage } = await identyMessageApi.queryMessage(type, orgCode, pageNo, pageNo && 10)
  expect(messageInfoPage.records).toHaveLength(1)
  expect(sent).toEqual([call])
  expect(unread()).toEqual(numbers)
})

test('notices count as read once the server has answered, whatever it says', async () => {
  await expect(identyMessageApi.readMessage(2, 'A')).rejects.toThrow()
  expect(unread()).toEqual([1, 2])
  answer({ 'emp/message/readOrgMessage': refused })
  expect(await identyMessageApi.readMessage('2', 'A')).toMatchObject({ code: 0 })
  expect(unread()).toEqual([1, 0])
  expect(sent.at(-1)).toBe('emp/message/readOrgMessage A {}')
})

test('a late list does not bring back as unread what was read meanwhile', async () => {
  answer({ 'emp/message/readOrgMessage': null })
  const answerLate = answerLater('message/getAllIdentyMessage')
  const all = identyMessageApi.initAllIdentyMessage()
  await identyMessageApi.readMessage(2, 'A')
  answer({
    'message/getAllIdentyMessage': [{ identyType: 2, orgCode: 'A', unreadNum: 0 } as IdentityMessage],
  })
  answerLate([{ identyType: 2, orgCode: 'A', unreadNum: 2 } as IdentityMessage])
  await all
  expect(unread()).toEqual([0])
})
