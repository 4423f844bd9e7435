import type { PersonalCalls } from '@contract/personal'
import { isIdCard, isLegalName } from '@rules/id-card'
import { isPhoneNumber } from '@rules/validate'
import type { Handlers } from '../call'
import { keepPicture } from '../files'
import { changeAccount, findByPhone, findByUserName, type Account } from '../records/account/account'
import { issueCertifyId, reportFaceVerify, useCertifyId } from '../records/account/face-verify'
import { authInfoOf, hasPassedAs, readIdCard, realAuths } from '../records/account/real-auth'
import { confirmShopWebLogin, scanShopWebLogin } from '../records/account/shop-web-login'
import { checkSmsCode, sendSms, useCheckedSmsCode, useSmsCode } from '../records/account/sms-code'
import { applyCancel, cancelItems, cancelOf, withdrawCancel } from '../records/contacts/account-cancel'
import { regionNames } from '../records/common/region'
import { appearanceChanged } from '../records/contacts/friend'
import { personal as asPerson } from '../records/identity/identity'
import { refuse } from '../refuse'
import { checkedText, requiredText } from '../texts'

/** The number is free to be bound to an account. */
function checkFreePhone(phone: string) {
  if (!isPhoneNumber(phone)) throw refuse('手机号格式不对', -200)
  if (findByPhone(phone)) throw refuse('该手机号已绑定账号', -200)
}

/** Changes by what others know a person. */
function showAs(caller: Readonly<Account>, looks: Partial<Account>) {
  changeAccount(caller.userAccountNo, looks)
  appearanceChanged(asPerson(caller))
}

// What is done already, maybe from another phone, is answered as done.

export const personal: Handlers<PersonalCalls> = {
  'account/updateUserName'({ ask, caller }) {
    const userName = ask.userName.trim()
    if (!/^[a-zA-Z]\w{5,14}$/.test(userName))
      throw refuse('Vemo号须以字母开头，由6至15位字母、数字或下划线组成')
    const owner = findByUserName(userName)
    if (owner && owner.userAccountNo !== caller.userAccountNo) throw refuse('该Vemo号已被使用')
    showAs(caller, { userName })
  },

  'account/updateNickName'({ ask, caller }) {
    showAs(caller, { nickName: requiredText(ask.nickName, '昵称', 15) })
  },

  'account/updateSex'({ ask, caller }) {
    showAs(caller, { sex: ask.sex })
  },

  'account/updateArea'({ ask, caller }) {
    const names = regionNames(ask.areaId)
    if (!names) throw refuse('请选择所在地区')
    showAs(caller, { fullAreaName: names.join('-') })
  },

  'account/updateUserSign'({ ask, caller }) {
    showAs(caller, { userSign: checkedText(ask.userSign, '个性签名', 50) })
  },

  'account/uploadUserLogo'({ files, caller }) {
    showAs(caller, { userLogo: keepPicture(files, 'file', caller.userLogo) })
  },

  'validate/getUnBundlingPhoneSms': ({ caller, from }) => sendSms('unbind', caller.phone, from),

  'validate/checkUnBundlingPhoneSms'({ ask, caller }) {
    checkSmsCode('unbind', caller.phone, ask.code)
  },

  'validate/getBundlingPhoneSms'({ ask, from }) {
    checkFreePhone(ask.phone)
    return sendSms('rebind', ask.phone, from)
  },

  'validate/checkBundlingPhoneSms'({ ask }) {
    checkSmsCode('rebind', ask.phone, ask.code)
  },

  'account/updateBundlingPhone'({ ask, caller }) {
    checkFreePhone(ask.phone)
    checkSmsCode('unbind', caller.phone, ask.oldCode, '原手机号的验证已失效，请返回重新验证')
    useSmsCode('rebind', ask.phone, ask.code)
    useSmsCode('unbind', caller.phone, ask.oldCode)
    changeAccount(caller.userAccountNo, { phone: ask.phone })
  },

  'user-real-auth/idCardOcr': ({ files }) => readIdCard(files),

  'user-real-auth/getUserRealAuthFaceVerifyId'({ ask, caller }) {
    if (!isLegalName(ask.truename) || !isIdCard(ask.idCardNo)) throw refuse('姓名或身份证号码不正确')
    hasPassedAs(caller.userAccountNo, ask)
    return { certifyId: issueCertifyId(caller.userAccountNo, ask) }
  },

  'user-real-auth/saveUserRealAuth'({ ask: { truename, idCardNo, certifyId }, files, caller }) {
    const { userAccountNo } = caller
    const { frontIdCardResult, backIdCardResult } = readIdCard(files)
    if (!frontIdCardResult || !backIdCardResult) throw refuse('未识别出身份证照片')
    if (hasPassedAs(userAccountNo, { truename, idCardNo })) return
    useCertifyId(userAccountNo, certifyId, { truename, idCardNo })
    realAuths.add({ userAccountNo, truename, idCardNo })
    // All begin with 1, until their card says otherwise. Who has chosen 2 keeps it.
    showAs(caller, { realAuth: 1, sex: caller.sex === 1 ? authInfoOf(userAccountNo).sex : caller.sex })
  },

  'user-real-auth/getUserRealAuth'({ caller }) {
    const { truename, idCardNo } = realAuths.get(caller.userAccountNo) ?? {}
    if (!truename || !idCardNo) throw refuse('您还没有通过实名认证')
    return { truename, idCardNo }
  },

  'face-verify/report'({ ask, caller }) {
    reportFaceVerify(caller.userAccountNo, ask.certifyId, ask.errCode === 0)
  },

  'user-account-cancel/checkCancelItem': ({ caller }) => cancelItems(caller.userAccountNo),

  'validate/getUserAccountCancelPhoneSms': ({ caller, from }) => sendSms('cancel', caller.phone, from),

  'validate/checkUserAccountCancelPhoneSms'({ ask, caller }) {
    if (!caller.cancelState) checkSmsCode('cancel', caller.phone, ask.code)
  },

  'user-account-cancel/applyCancelAccount'({ caller }) {
    if (caller.cancelState) return
    if (cancelItems(caller.userAccountNo).some((item) => !item.complete)) throw refuse('未达成注销条件')
    useCheckedSmsCode('cancel', caller.phone)
    applyCancel(caller.userAccountNo)
  },

  'user-account-cancel/getAccountCancelDetail': ({ caller }) => cancelOf(caller.userAccountNo),

  'user-account-cancel/cancelApply'({ caller }) {
    withdrawCancel(caller.userAccountNo)
  },

  'qrcode/scanShopwebQrcode': ({ ask, caller }) => scanShopWebLogin(ask.qrCodeToken, caller.userAccountNo),

  'qrcode/authLoginShopweb'({ ask, caller }) {
    confirmShopWebLogin(ask.qrCodeToken, caller.userAccountNo)
  },
}
