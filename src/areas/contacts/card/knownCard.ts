import type { ContactRelation, UserInfo } from '@contract/contacts'
import { same } from '@rules/addresses'
import { useAppData } from '@/store/appData'
import { useChatData } from '@/store/chatData'
import type { Sides } from '@/areas/contacts/sides'

export interface ContactCard {
  userInfo: Partial<UserInfo>
  relation: Partial<ContactRelation>
}

/** What the phone knows of somebody from a chat with them. What may be done, only the server says. */
export function knownCard({ myIdentyType, myOrgCode, ...target }: Sides): ContactCard | undefined {
  const { getOrgInfo, accountInfo } = useAppData()
  const own = myIdentyType === 1 ? accountInfo.userAccountNo : getOrgInfo(myOrgCode).orgEmployeeNo
  const chat = useChatData()
    .getConversationList(myIdentyType, own)
    ?.find(
      ({ userProfile: { accountType, accountNo } }) =>
        same(accountType, target.targetIdentyType) && same(accountNo, target.targetIdentyCode),
    )
  if (!chat?.bizRelation.targetIdentityInfo) return
  const { nick, avatar, employeeProfile, userAccountProfile } = chat.userProfile
  return {
    userInfo: employeeProfile
      ? { ...employeeProfile, employeeName: nick, employeeLogo: avatar }
      : { ...userAccountProfile, nickName: nick, userLogo: avatar },
    relation: chat.bizRelation,
  }
}
