import type { ActionEvent } from './action'
import type { Nothing } from './calls'
import type { SmsSent } from './validate'

/** The legal name and the ID card number that a person has proved. */
export interface UserRealAuth {
  truename: string
  idCardNo: string
}

/** What was read from the photos of an ID card. A result of 1 says that this side was recognised. */
export interface IdCardOcrResult extends UserRealAuth {
  frontIdCardResult: number
  backIdCardResult: number
}

/** A condition for cancelling the account; `complete` is 1 when it is met. */
export interface CancelItem {
  name: string
  complete: number
  /** Where the person settles it. */
  actionEvent?: ActionEvent
}

/** An account cancellation under way. */
export interface AccountCancelApply {
  /** After what time it is carried out. */
  excuteBetween: string
}

/** What a person may change of their own account. */
export interface PersonalCalls {
  'account/updateUserName': { ask: { userName: string }; data: null }
  'account/updateNickName': { ask: { nickName: string }; data: null }
  'account/updateSex': { ask: { sex: 1 | 2 }; data: null }
  /** The id of the chosen region's lowest level. */
  'account/updateArea': { ask: { areaId: string }; data: null }
  'account/updateUserSign': { ask: { userSign: string }; data: null }
  /** With the picture in the field "file". */
  'account/uploadUserLogo': { ask: Nothing; data: null }

  'validate/getUnBundlingPhoneSms': { ask: Nothing; data: SmsSent }
  'validate/checkUnBundlingPhoneSms': { ask: { code: string }; data: null }
  /** Code -200 refuses the new number itself. */
  'validate/getBundlingPhoneSms': { ask: { phone: string }; data: SmsSent }
  'validate/checkBundlingPhoneSms': { ask: { phone: string; code: string }; data: null }
  'account/updateBundlingPhone': { ask: { phone: string; code: string; oldCode: string }; data: null }

  /** With the photos in the fields "frontFile" and "backFile". */
  'user-real-auth/idCardOcr': { ask: Nothing; data: IdCardOcrResult }
  'user-real-auth/getUserRealAuthFaceVerifyId': {
    ask: UserRealAuth & { metaInfo: string }
    data: { certifyId: string }
  }
  /** With the photos again. */
  'user-real-auth/saveUserRealAuth': { ask: UserRealAuth & { certifyId: string }; data: null }
  'user-real-auth/getUserRealAuth': { ask: Nothing; data: UserRealAuth }
  /** Tells how a face verification ended: 0 when it was passed, or the code of its failure. */
  'face-verify/report': { ask: { certifyId: string; errCode: number }; data: null }

  'user-account-cancel/checkCancelItem': { ask: Nothing; data: CancelItem[] }
  'validate/getUserAccountCancelPhoneSms': { ask: Nothing; data: SmsSent }
  'validate/checkUserAccountCancelPhoneSms': { ask: { code: string }; data: null }
  'user-account-cancel/applyCancelAccount': { ask: Nothing; data: null }
  'user-account-cancel/getAccountCancelDetail': { ask: Nothing; data: AccountCancelApply }
  'user-account-cancel/cancelApply': { ask: Nothing; data: null }

  /** Tells whether the person has confirmed the sign-in already. */
  'qrcode/scanShopwebQrcode': { ask: { qrCodeToken: string }; data: { confirmed: boolean } }
  'qrcode/authLoginShopweb': { ask: { qrCodeToken: string }; data: null }
}
