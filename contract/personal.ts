import type { SmsSent } from './validate'

type Nothing = Record<never, never>

/** What a person may change of their own account. */
export interface PersonalCalls {
  'account/updateUserName': { ask: { userName: string }; data: null }
  'account/updateNickName': { ask: { nickName: string }; data: null }
  'account/updateSex': { ask: { sex: number }; data: null }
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
}
