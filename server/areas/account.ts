import type { AccountCalls, AccountInfo } from '@contract/account'
import type { Handlers } from '../call'
import { accountAppMenuPage, accountOrderMenuPage } from '../menus/personal'
import { secretMobile, type Account } from '../records/account/account'
import { identityIn, qrcodeText, scanned } from '../records/account/qrcode'
import { checkActive, identitiesOf } from '../records/identity/identity'
import { employeesOf } from '../records/organisation/employee'
import { orgCounts, userCounts } from '../records/relation/counters'
import { countCart } from '../records/trade/mall/cart'
import { refuse } from '../refuse'

const badgeCounters = [
  '_chat_noRead_count',
  '_message_noRead_count',
  '_contacts_noRead_personal_count',
  '_service_provider_noRead_personal_count',
  'userQuickOrderDeal',
].join()

function accountInfo({ phone, barred, ...account }: Readonly<Account>): AccountInfo {
  return {
    ...account,
    secretMobile: secretMobile(phone),
    accountNoReadSignName: badgeCounters,
    userBusinessCountList: userCounts(account.userAccountNo),
    accountAppMenuPage,
    accountOrderMenuPage,
  }
}

export const account: Handlers<AccountCalls> = {
  'account/getAccountBase': ({ caller }) => accountInfo(caller),

  'account/getIdentyQrcodeList': ({ caller, origin }) =>
    identitiesOf(caller).map(({ identyType, identyCode }) => ({
      identyType,
      identyCode,
      qrcodeJson: qrcodeText(origin, { kind: 'identity', identyType, identyCode }),
    })),

  'shoppingcart/getShoppingcartNum': ({ caller }) => countCart(caller.userAccountNo),

  'user-biz-message-count/getUserBizMessageCount'({ ask, caller }) {
    if (ask.identityType === 1) return userCounts(caller.userAccountNo)
    const employee = employeesOf(caller.userAccountNo).find((one) => one.orgEmployeeNo === ask.identityCode)
    if (!employee) throw refuse('身份不存在')
    return orgCounts(employee)
  },

  'qrcode/recieveQrcode'({ ask }) {
    const owner = identityIn(ask.qrcode)
    if (owner) checkActive(owner)
    const action = scanned(ask.qrcode, ask.linked)
    if (!action) throw refuse('无法识别的二维码')
    return action
  },

  'qrcode/getDowloadAppImgUrl': () => '/files/seed/app-download.png',
}
