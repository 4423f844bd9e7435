import type { AccountInfo, IdentityQrcode } from '@contract/account'
import type { IdentityContacts, OrgService } from '@contract/contacts'
import type { ImAccount } from '@contract/im'
import type { IdentityMessage } from '@contract/message'
import type { OrgApply, UserOrg } from '@contract/organisation'
import { $util } from '@rules/util'
import { storage } from '@/platform/storage'
import { useAppData } from '@/store/appData'
import { useContactsData } from '@/store/contactsData'
import { useServiceData } from '@/store/serviceData'
import { unansweredKey } from './unanswered'

/** Everything here belongs to the signed-in person and goes when they sign out. */
const keys = [
  'accountInfoLocal',
  'orgListLocal',
  'orgApplyListLocal',
  'shoppingCartNum',
  'imAccount',
  'contactsListLocal',
  'orgServiceLocal',
  'identyMessageListLocal',
  'identyQrcodeList',
  'chatDrafts',
  'keptChats',
  'goodsPublishData',
  'category_use_sort',
  'search_history_goods',
  'search_history_shop',
  'search_history_org',
  'search_history_supply',
  unansweredKey,
] as const
export type Key = (typeof keys)[number]

const save =
  <Value>(key: Key) =>
  (value: Value) =>
    storage.set(key, value)

function load<Value>(key: Key, take: (value: Value) => void) {
  const value = storage.get<Value>(key)
  if (!$util.checkEmpty(value)) take(value as Value)
}

/** Copies of the store on the phone, so that the app opens with what the last run knew. */
export const $localCache = {
  saveAccountInfo: save<AccountInfo>('accountInfoLocal'),
  saveMyOrgList: save<UserOrg[]>('orgListLocal'),
  saveMyOrgApplyList: save<OrgApply[]>('orgApplyListLocal'),
  saveShoppingcartNum: save<number>('shoppingCartNum'),
  saveIm: save<ImAccount[]>('imAccount'),
  getIm: () => storage.get<ImAccount[]>('imAccount'),
  saveContactsList: save<IdentityContacts[]>('contactsListLocal'),
  saveOrgService: save<OrgService[]>('orgServiceLocal'),
  saveIdentyMessageList: save<IdentityMessage[]>('identyMessageListLocal'),
  saveIdentyQrcodeList: save<IdentityQrcode[]>('identyQrcodeList'),
  saveChatDrafts: save<Record<string, string>>('chatDrafts'),
  getChatDrafts: () => storage.get<Record<string, string>>('chatDrafts'),
  saveKeptChats: save<string[]>('keptChats'),
  getKeptChats: () => storage.get<string[]>('keptChats'),

  /** The identity needs the organisations, and the cart count goes into the account: the order matters. */
  loadLocalToStore() {
    const appData = useAppData()
    load('accountInfoLocal', appData.updateAccountInfo)
    load<UserOrg[]>('orgListLocal', (list) => {
      appData.updateOrgList(list)
      appData.initIdentityLocalData()
    })
    load('orgApplyListLocal', appData.updateOrgApplyList)
    load('shoppingCartNum', appData.updateShoppingcartNum)
    load('contactsListLocal', useContactsData().updateContactsList)
    load('orgServiceLocal', useServiceData().updateOrgService)
    load('identyMessageListLocal', appData.updateIdentyMessageList)
    load('identyQrcodeList', appData.updateIdentyQrcodeList)
  },
  clearLocalData: () => keys.forEach(storage.remove),
}
