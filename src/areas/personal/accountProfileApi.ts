import type { UserRealAuth } from '@contract/personal'
import { change, read, replyTo, replyToChange, type UploadFile } from '@/shell/http'

/** Changes of the signed-in person's own account, after which the page reads the account again. */
export const accountProfileApi = {
  updateUserName: (userName: string) => change('account/updateUserName', { userName }),
  updateNickName: (nickName: string) => change('account/updateNickName', { nickName }),
  updateSex: (sex: 1 | 2) => change('account/updateSex', { sex }),
  updateArea: (areaId: string) => change('account/updateArea', { areaId }),
  updateUserSign: (userSign: string) => change('account/updateUserSign', { userSign }),
  uploadUserLogo: (uri: string) => change('account/uploadUserLogo', {}, { files: [{ name: 'file', uri }] }),

  idCardOcr: (files: UploadFile[]) => replyTo('user-real-auth/idCardOcr', {}, { files }),
  getRealAuthFaceVerifyId: (person: UserRealAuth, metaInfo: string) =>
    change('user-real-auth/getUserRealAuthFaceVerifyId', { ...person, metaInfo }),
  realAuth: (files: UploadFile[], person: UserRealAuth, certifyId: string) =>
    replyToChange('user-real-auth/saveUserRealAuth', { ...person, certifyId }, { files }),
  initRealAuthInfo: () => read('user-real-auth/getUserRealAuth', {}),

  getUnBundlingPhoneSms: () => replyTo('validate/getUnBundlingPhoneSms', {}),
  checkUnBundlingPhoneSms: (code: string) => change('validate/checkUnBundlingPhoneSms', { code }),
  getBundlingPhoneSms: (phone: string) => replyTo('validate/getBundlingPhoneSms', { phone }),
  checkBundlingPhoneSms: (phone: string, code: string) =>
    change('validate/checkBundlingPhoneSms', { phone, code }),
  changeBundlingPhone: (phone: string, code: string, oldCode: string) =>
    change('account/updateBundlingPhone', { phone, code, oldCode }),
}
