import { useAppData } from '@/store/appData'
import { read } from './http'
import { $localCache } from './localCache'
import { $messageCount } from './messageCount'
import { identyMessageApi } from './notices'
import { runPlugged } from './plugged'
import { session } from './session'

/** Hands on what the server answers. Without it everything stays as it was, and `failText` is logged. */
const load = <Data>(call: Promise<Data>, take: (data: Data) => void, failText?: string) =>
  call.then(take, (error) => {
    if (failText) console.warn(failText, error)
  })

const getAccountBase = () =>
  load(
    read('account/getAccountBase', {}),
    (account) => {
      const appData = useAppData()
      $localCache.saveAccountInfo(account)
      appData.updateAccountInfo(account)
      appData.updateAccountState(true)
      appData.updateLoadData(true)
    },
    '加载用户信息失败',
  )

const getMyOrgList = () =>
  load(
    read('org/query/getUserOrg', {}),
    (list) => {
      $localCache.saveMyOrgList(list)
      useAppData().updateOrgList(list)
    },
    '加载组织信息失败',
  )

const getMyOrgApplyList = () =>
  load(
    read('org-apply/getMyOrgApplyList', {}),
    (list) => {
      $localCache.saveMyOrgApplyList(list)
      useAppData().updateOrgApplyList(list)
    },
    '加载组织信息失败',
  )

const getIdentyQrcode = () =>
  load(read('account/getIdentyQrcodeList', {}), (list) => {
    useAppData().updateIdentyQrcodeList(list)
    $localCache.saveIdentyQrcodeList(list)
  })

const getShoppingcartNum = () =>
  load(read('shoppingcart/getShoppingcartNum', {}), (num) => useAppData().updateShoppingcartNum(num))

/** Loads what the app must know of the signed-in person. */
export const $account = {
  /** Starts everything and waits for nothing. */
  initAccountInfo() {
    const samePerson = session.begin()
    getAccountBase()
    getMyOrgList()
    getMyOrgApplyList()
    getIdentyQrcode()
    runPlugged('accountLoads')
    identyMessageApi.initAllIdentyMessage().catch(() => {})
    setTimeout(() => samePerson() && $messageCount.initBizMenuTips(), 2000)
  },
  getAccountBase,
  getMyOrgList,
  getMyOrgApplyList,
  getIdentyQrcode,
  getShoppingcartNum,

  /** Asks for the counters of every identity, each by itself. */
  refreshUserBizMessageCount() {
    const path = 'user-biz-message-count/getUserBizMessageCount'
    load(read(path, { identityType: 1 }), $messageCount.updateUserBusinessCountList)
    for (const { orgCode, orgEmployeeNo } of useAppData().orgList)
      load(read(path, { identityType: 2, identityCode: orgEmployeeNo }), (counts) =>
        $messageCount.updateOrgBusinessCountList(orgCode, counts),
      )
  },
}
