import type { IdentityType } from './account'
import type { ActionEvent } from './action'
import type { Nothing, PageAsk, PageData } from './calls'

/** A notice of the system to one identity. */
export interface SystemNotice {
  messageInfoId: string
  title: string
  content: string
  /** Unix seconds; 0 when no time is to be shown. */
  parseCreateTime: number
  actionEvent: ActionEvent
}

export interface IdentityNotices {
  unreadNum: number
  /** Newest first. */
  messageInfoPage: PageData<SystemNotice>
}

/** The notices of one identity; every identity has its entry, also without any notice. */
export interface IdentityMessage extends IdentityNotices {
  identyType: IdentityType
  identyCode: string
  /** Empty for the personal identity. */
  orgCode: string
  /** Employees only, as are the next two: people who wait to join the organisation. */
  newApplyEmpNum?: number
  myCustomerNumTip?: number
  myServiceProviderNumTip?: number
}

export interface MessageCalls {
  'message/getAllIdentyMessage': { ask: Nothing; data: IdentityMessage[] }
  'message/getMyMessagePage': { ask: Partial<PageAsk>; data: IdentityNotices }
  'message/readAccountMessage': { ask: Nothing; data: null }
  'emp/message/queryEmpMessage': { ask: Partial<PageAsk>; data: IdentityNotices }
  'emp/message/readOrgMessage': { ask: Nothing; data: null }
}
