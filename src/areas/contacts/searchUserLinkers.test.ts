import { answer } from '@/test-phone'
import type { FoundPerson } from '@contract/contacts'
import { expect, test } from 'vitest'
import { useAppData } from '@/store/appData'
import { useChatData, type ImClient } from '@/store/chatData'
import { searchUserLinkers } from './searchUserLinkers'

const found = (targetIdentyCode: string, more: Partial<FoundPerson> = {}) =>
  ({ myIdentyType: 1, myIdentyCode: 'me', targetIdentyType: 1, targetIdentyCode, ...more }) as FoundPerson
const chat = (accountNo: string, showName: string, lastTime: number) => ({
  userProfile: { accountType: 1, accountNo, avatar: '', userID: `im${accountNo}` },
  bizRelation: { targetIdentityInfo: { showName, nickName: showName, noteName: '' } },
  lastMessage: { lastTime },
})

test('who was found comes in the order of the last chats, with chat partners of that name, and nobody twice', async () => {
  useAppData().orgList = [{ orgCode: 'tea', orgEmployeeNo: 'e1', employeeLogo: 'logo' }] as never
  const client = (platAccountType: 1 | 2, accountNo: string, conversationList: object[]) =>
    useChatData().addIm({
      userId: `im${accountNo}`,
      accountNo,
      platAccountType,
      isSDKReady: true,
      isLoaded: true,
      myProfile: {},
      conversationList: conversationList as ImClient['conversationList'],
    })
  client(1, 'me', [chat('old', '小明甲', 5), chat('shop', '小明茶行', 9)])
  client(2, 'e1', [chat('shop', '小明茶行', 20), chat('other', '小红', 30), chat('late', '大小明', 7)])
  answer({
    'friends/searchPerson': [
      found('silent'),
      found('old'),
      found('quiet', { myIdentyType: 2, myIdentyCode: 'e1' }),
    ],
  })

  const people = await searchUserLinkers('小明')
  expect(people.map((person) => [person.targetIdentyCode, person.chatLastTime, person.myOrgCode])).toEqual([
    ['shop', 9, ''],
    ['late', 7, 'tea'],
    ['old', 5, ''],
    ['silent', 0, ''],
    ['quiet', 0, 'tea'],
  ])
  expect(people[1]).toMatchObject({ myIdentityLogo: 'logo', myImUserId: 'ime1', targetImUserId: 'imlate' })
})
