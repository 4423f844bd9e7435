import type { AccountCalls } from '@contract/account'
import { refuse, type Handlers } from '../call'
import { secretMobile } from '../records/account'

export const account: Handlers<AccountCalls> = {
  'account/getAccountBase': ({ caller }) => ({
    ...caller,
    secretMobile: secretMobile(caller.phone),
    accountNoReadSignName:
      '_chat_noRead_count,_message_noRead_count,_contacts_noRead_personal_count,userQuickOrderDeal',
    userBusinessCountList: [],
    accountAppMenuPage: [],
    accountOrderMenuPage: [],
  }),
  'account/getIdentyQrcodeList': () => [],
  'shoppingcart/getShoppingcartNum': () => 0,
  'user-biz-message-count/getUserBizMessageCount': () => [],
  'qrcode/recieveQrcode': () => {
    throw refuse('无法识别的二维码')
  },
  'qrcode/getDowloadAppImgUrl': () => '/files/seed/app-download.png',
}
