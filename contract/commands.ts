import type { IdentityType } from './account'
import type { ActionEvent, BusinessCount } from './action'
import type { RecordKind } from './changes'

export type ContactsRefresh =
  | 'REFRESH_BIZ_RELATION'
  | 'REFRESH_IDENTY_CONTACTS'
  | 'REFRESH_IDENTY_CONTACTS_APPLY'
  | 'REFRESH_IDENTY_SYSTEM_MESSAGE'
  | 'REFRESH_IDENTY_SERVICE_PROVIDER_MESSAGE'
  | 'REFRESH_IDENTY_SERVICE_SORTS'

/** What the server tells a signed-in phone to do over the command channel, with what comes along. */
export interface Commands {
  openSetting: null
  refreshContacts: {
    types: ContactsRefresh[]
    identyType?: IdentityType
    orgCode?: string
    myImUserId?: string
    targetImUserId?: string
    serviceProviderTips?: number
  }
  refreshAccount: null
  refreshUserData: { refreshIm?: boolean; reloadIm?: boolean } | null
  refreshNotice: { identyType: IdentityType; orgCode: string }
  loginOutApp: { tip?: string } | null
  updateOrgBusinessCount: { orgCode: string; orgBusinessCountList: BusinessCount[] }
  updateUserBusinessCount: { userBusinessCountList: BusinessCount[] }
  refreshOrgStructure: { orgCode: string }
  refreshOrgApply: null
  refreshUserBizMessageCount: null
  setStorage: { key: string; value: unknown }
  getClientInfo: null
  execActionEvent: ActionEvent
  refreshIm: null
  checkAppUpdate: null
  clearChatData: null
  /** Without an id, all of the kind. */
  recordChanged: { kind: RecordKind; id?: string }
  refreshBizRelation: { myImUserId: string; targetImUserId: string }
}

/** One frame of the command channel. What is asked after an answer of a later moment (a header) knows what it tells of. */
export type WsMessage = {
  [Sign in keyof Commands]: { bizSign: Sign; bizParam: Commands[Sign]; moment?: number }
}[keyof Commands]
