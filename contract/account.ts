import type { ActionEvent, BusinessCount, MenuPage } from './action'
import type { Nothing } from './calls'

/** 1 the personal account, 2 an employee of an organisation. */
export type IdentityType = 1 | 2

/** What a person's account keeps and their own phones show. */
export interface AccountRecord {
  userAccountNo: string
  /** The public account number, shown as "Vemo号". */
  userName: string
  nickName: string
  userLogo: string
  userSign: string
  /** 1 male, 2 female. */
  sex: number
  imUserId: string
  /** 1 when real-name authentication has passed. */
  realAuth: number
  fullAreaName: string
  /** 1 while an account cancellation is under way. */
  cancelState: number
}

export interface AccountInfo extends AccountRecord {
  secretMobile: string
  accountNoReadSignName: string
  userBusinessCountList: BusinessCount[]
  accountAppMenuPage: MenuPage[]
  accountOrderMenuPage: MenuPage[]
}

/** The text to draw as QR code for one identity. */
export interface IdentityQrcode {
  identyType: IdentityType
  identyCode: string
  qrcodeJson: string
}

export interface AccountCalls {
  'account/getAccountBase': { ask: Nothing; data: AccountInfo }
  'account/getIdentyQrcodeList': { ask: Nothing; data: IdentityQrcode[] }
  'shoppingcart/getShoppingcartNum': { ask: Nothing; data: number }
  'user-biz-message-count/getUserBizMessageCount': {
    ask: { identityType: IdentityType; identityCode?: string }
    data: BusinessCount[]
  }
  /** Says what a code stands for; `linked` where a link has brought it, and not the app's own scanner. */
  'qrcode/recieveQrcode': { ask: { qrcode: string; linked?: boolean }; data: ActionEvent }
  'qrcode/getDowloadAppImgUrl': { ask: Nothing; data: string }
}
