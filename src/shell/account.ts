import type { BusinessCount } from '@contract/action'
import type { Ask } from '@contract/index'
import type { UserOrg } from '@contract/organisation'
import { same } from '@rules/addresses'
import { managerFields } from '@rules/businesses'
import { pick } from '@rules/pick'
import { storage } from '@/platform/storage'
import { toast } from '@/platform/toast'
import { wait } from '@/platform/wait'
import { useAppData } from '@/store/appData'
import { mayHaveChanged, onChanged } from './changes'
import { read } from './http'
import { loader, loads } from './loader'
import { $localCache } from './localCache'
import { $messageCount, badges } from './messageCount'
import { identyMessageApi } from './notices'
import { runPlugged } from './plugged'
import { session } from './session'

/** Whether a phone number is the one that the server tells with stars in it. */
const isHiddenIn = (secret: string, phone: string) =>
  phone.length === secret.length && [...secret].every((sign, place) => sign === '*' || sign === phone[place])

const getAccountBase = loader(
  () => badges.upToDate(() => read('account/getAccountBase', {})),
  (account) => {
    const appData = useAppData()
    $localCache.saveAccountInfo(account)
    appData.updateAccountInfo(account)
    appData.updateAccountState(true)
    appData.updateLoadData(true)
    // Another phone may have changed the number. Offered at the next sign-in, the old one would make a new account.
    const phone = storage.get<string>('loginPhone')
    if (phone && !isHiddenIn(account.secretMobile, phone)) storage.remove('loginPhone')
  },
  { keptAs: 'accountInfoLocal', failText: '加载用户信息失败' },
)

/** What the person may do for each organisation. */
const rightsIn = (list: UserOrg[]) =>
  JSON.stringify(
    list.map((org) =>
      pick(
        org,
        'orgEmployeeNo',
        'mainManager',
        'subManager',
        'permissionIdList',
        ...Object.values(managerFields),
      ),
    ),
  )

const getMyOrgList = loader(
  () => badges.upToDate(() => read('org/query/getUserOrg', {})),
  (list) => {
    const appData = useAppData()
    const { orgName } = appData.orgInfoNow
    // The person has other rights than before: open pages read again what they may show.
    if (storage.has('orgListLocal') && rightsIn(list) !== rightsIn(appData.orgList)) mayHaveChanged()
    $localCache.saveMyOrgList(list)
    appData.updateOrgList(list)
    // Whoever is no longer a member of the organisation acts as a person again.
    const { identityType, identityCode, orgInfoNow } = appData
    if (identityType === 2 && !same(orgInfoNow.orgEmployeeNo, identityCode)) {
      appData.changeIdentity({ identityType: 1 })
      toast(`您暂时不能使用${orgName}的身份`)
    }
  },
  { keptAs: 'orgListLocal', failText: '加载组织信息失败' },
)

const getMyOrgApplyList = loader(
  () => read('org-apply/getMyOrgApplyList', {}),
  (list) => {
    $localCache.saveMyOrgApplyList(list)
    useAppData().updateOrgApplyList(list)
  },
  { keptAs: 'orgApplyListLocal', failText: '加载组织信息失败' },
)

const getIdentyQrcode = loader(
  () => read('account/getIdentyQrcodeList', {}),
  (list) => {
    useAppData().updateIdentyQrcodeList(list)
    $localCache.saveIdentyQrcodeList(list)
  },
  { keptAs: 'identyQrcodeList' },
)

const getShoppingcartNum = loader(
  () => read('shoppingcart/getShoppingcartNum', {}),
  (num) => useAppData().updateShoppingcartNum(num),
)
onChanged('cart', (cart = 'mall') => {
  if (cart !== 'mall') return
  badges.changed()
  return getShoppingcartNum()
})

/** The account and the organisations have been asked for: ends with their answers, or once nobody waits for them any more. */
let begun: Promise<unknown> = Promise.resolve()
const patience = 5000

const countersPath = 'user-biz-message-count/getUserBizMessageCount'

/** Loads what the app must know of the signed-in person. */
export const $account = {
  /** Starts everything and waits for nothing. */
  initAccountInfo() {
    const samePerson = session.begin()
    begun = Promise.race([Promise.all([getAccountBase(), getMyOrgList()]), wait(patience)])
    getMyOrgApplyList()
    getIdentyQrcode()
    runPlugged('accountLoads')
    runPlugged('identitiesLoad')
    identyMessageApi.initAllIdentyMessage()
    setTimeout(() => samePerson() && $messageCount.initBizMenuTips(), 2000)
  },
  getAccountBase,
  getMyOrgList,
  getMyOrgApplyList,
  getIdentyQrcode,
  ...loads,

  /** Waits for who the person is, which at the first start on a phone comes after the home page. */
  untilKnown: async () => useAppData().accountInfo.userAccountNo || void (await begun),

  /** Asks for the counters of every identity, each by itself. */
  refreshUserBizMessageCount() {
    const isNewest = badges.begin()
    const ask = async (of: Ask<typeof countersPath>, take: (counts: BusinessCount[]) => void) => {
      const counts = await badges.upToDate(() => read(countersPath, of), isNewest).catch(() => {})
      if (counts && isNewest()) take(counts)
    }
    ask({ identityType: 1 }, $messageCount.updateUserBusinessCountList)
    for (const { orgCode, orgEmployeeNo } of useAppData().orgList)
      ask({ identityType: 2, identityCode: orgEmployeeNo }, (counts) =>
        $messageCount.updateOrgBusinessCountList(orgCode, counts),
      )
  },
}
