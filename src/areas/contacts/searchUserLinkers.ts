import type { FoundPerson } from '@contract/contacts'
import { same } from '@rules/addresses'
import { isFoundBy } from '@rules/search'
import { read } from '@/shell/http'
import { useAppData } from '@/store/appData'
import { useChatData } from '@/store/chatData'
import type { ChatConversation } from '@/store/chatRecords'

const keyOf = (person: FoundPerson) => `${person.targetIdentyType} ${person.targetIdentyCode}`
const isWith =
  (person: FoundPerson) =>
  ({ userProfile }: ChatConversation) =>
    keyOf(person) === `${userProfile.accountType} ${userProfile.accountNo}`

/** What the phone adds to those whom the server has found. */
function withOwnSide(person: FoundPerson) {
  const { myIdentyType, myIdentyCode } = person
  const identity = useAppData().getMyAccountIdentity.find(
    ({ accountType, identityNo }) => accountType === myIdentyType && same(identityNo, myIdentyCode),
  )
  const chats = useChatData().getConversationList(myIdentyType, myIdentyCode) ?? []
  return {
    ...person,
    myIdentityLogo: identity?.identityLogo ?? '',
    myOrgCode: identity?.orgCode ?? '',
    chatLastTime: chats.find(isWith(person))?.lastMessage.lastTime ?? 0,
  }
}

/** Whom the person chats with under a name that holds the keyword, also those who are no friends. */
const chatPartners = (keyword: string) =>
  useChatData().timList.flatMap(({ tim }) =>
    tim.conversationList.flatMap(({ userProfile: peer, bizRelation }): FoundPerson[] => {
      const target = bizRelation.targetIdentityInfo
      if (!target?.showName || !isFoundBy(target.showName, keyword) || !peer.accountType || !peer.accountNo)
        return []
      return [
        {
          myIdentyType: tim.platAccountType,
          myIdentyCode: tim.accountNo,
          myImUserId: tim.userId,
          targetIdentyType: peer.accountType,
          targetIdentyCode: peer.accountNo,
          targetImUserId: peer.imUserId ?? peer.userID,
          targetName: target.nickName,
          targetNoteName: target.noteName,
          targetLogo: peer.avatar,
          targetOrgName: peer.employeeProfile?.orgShortName ?? '',
          bizRelation: bizRelation as FoundPerson['bizRelation'],
        },
      ]
    }),
  )

/** People and employees whom the person knows through any identity, those last spoken to first. */
export async function searchUserLinkers(keyword: string) {
  const found = await read('friends/searchPerson', { keyword })
  const people = [...found]
  for (const partner of chatPartners(keyword))
    if (!people.some((person) => keyOf(person) === keyOf(partner))) people.push(partner)
  return people.map(withOwnSide).sort((a, b) => b.chatLastTime - a.chatLastTime)
}
