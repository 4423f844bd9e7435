import type { IdentityType } from '@contract/account'

/** What an own identity and someone else are to each other. */
export interface Relation {
  serviceProvider?: boolean
  customer?: boolean
  teamRelation?: boolean
  tempChat?: boolean
  targetIdentityInfo?: { showName?: string }
}

interface ChatProfile {
  imUserId?: string
  userID?: string
  nick?: string
  avatar?: string
  localAvatar?: string
  accountType?: IdentityType
  accountNo?: string
  employeeProfile?: { orgShortName?: string } | null
}

/** A conversation in which a keyword was found. */
export interface ChatSearchResult {
  myUserProfile: ChatProfile
  targetUserProfile: ChatProfile
  bizRelation?: Relation | null
  messageList?: { ID: string; time?: number; payload: { text: string } }[]
  /** Unix seconds. */
  lastMessageTime: number
}

/** A person or an employee found by the contact search, and the own identity that knows them. */
export interface UserLinker {
  targetIdentyType: IdentityType
  targetIdentyCode: string
  targetName: string
  targetNoteName?: string
  targetOrgName?: string
  targetLogo?: string
  targetImUserId?: string
  myIdentyType: IdentityType
  myOrgCode?: string
  myIdentityLogo?: string
  myImUserId?: string
  bizRelation?: Relation | null
}
