import type { AccountInfo, IdentityQrcode, IdentityType } from '@contract/account'
import type { BusinessCount } from '@contract/action'
import type { IdentityMessage, IdentityNotices } from '@contract/message'
import type { OfferedCall, OrgApply, UserOrg } from '@contract/organisation'
import { same } from '@rules/addresses'
import { findIdentity, type WhichIdentity } from '@rules/identity'
import { $validate } from '@rules/validate'
import { defineStore } from 'pinia'
import { storage } from '@/platform/storage'
import { employeeIdentity, getIdentityStructure, personalIdentity } from './identity'

const findOrg = (state: { orgList: UserOrg[] }, orgCode?: string) =>
  state.orgList.find((org) => same(org.orgCode, orgCode))

function identityOf(state: { accountInfo: Partial<AccountInfo>; orgList: UserOrg[] }, orgCode?: string) {
  if ($validate.isEmpty(orgCode)) return personalIdentity(state.accountInfo)
  const org = findOrg(state, orgCode)
  return org ? employeeIdentity(org) : getIdentityStructure()
}

/** Known counters take the new number and keep their place, others are added, none is removed. */
const merged = (counts: BusinessCount[] | undefined, incoming: BusinessCount[]) => [
  ...new Map([...(counts ?? []), ...incoming].map((count) => [count.type, count])).values(),
]

/** The signed-in account, its organisations, and the identity in which the person acts. */
export const useAppData = defineStore('appData', {
  state: () => ({
    accountInfo: {} as Partial<AccountInfo>,
    orgList: [] as UserOrg[],
    orgApplyList: [] as OrgApply[],
    identityType: 1 as IdentityType,
    identityCode: '',
    orgCode: '',
    identyMessageList: [] as IdentityMessage[],
    identyQrcodeList: [] as IdentityQrcode[],
    loadData: false,
    accountState: false,
  }),

  getters: {
    getAccountInfo: (state) => state.accountInfo,
    getUserRealAuth: (state) => state.accountInfo.realAuth === 1,
    getMyUserImUserId: (state) => state.accountInfo.imUserId,
    getUserBusinessCountList: (state) => state.accountInfo.userBusinessCountList ?? [],

    getOrgInfo:
      (state) =>
      (orgCode?: string): Partial<UserOrg> =>
        findOrg(state, orgCode) ?? {},
    getOrgInfoByEmployeeNo:
      (state) =>
      (employeeNo?: string): Partial<UserOrg> =>
        state.orgList.find((org) => same(org.orgEmployeeNo, employeeNo)) ?? {},
    /** The organisation for which the person acts; an empty record for the personal identity. */
    orgInfoNow: (state): Partial<UserOrg> => findOrg(state, state.orgCode) ?? {},
    /** Where that organisation stands in `orgList` now. */
    orgIndex: (state) =>
      Math.max(
        0,
        state.orgList.findIndex((org) => same(org.orgCode, state.orgCode)),
      ),
    getOrgLogo: (state) => (orgCode?: string) => findOrg(state, orgCode)?.orgLogo ?? '',
    getEmployeeImUserId: (state) => (orgCode?: string) => findOrg(state, orgCode)?.imUserId ?? '',
    getOrgBusinessCountList: (state) => (orgCode?: string) =>
      findOrg(state, orgCode)?.orgBusinessCountList ?? [],
    getOrgBusinessCountNum: (state) => (orgCode: string, type: string) =>
      findOrg(state, orgCode)?.orgBusinessCountList?.find((count) => count.type === type)?.num || 0,

    mainManager: (state) => (orgCode?: string) => findOrg(state, orgCode)?.mainManager === 1,
    subManager: (state) => (orgCode?: string) => findOrg(state, orgCode)?.subManager === 1,
    /** Whether the person is a main or sub manager there. */
    isManager() {
      return (orgCode?: string): boolean => this.mainManager(orgCode) || this.subManager(orgCode)
    },
    shopManager: (state) => (orgCode?: string) => findOrg(state, orgCode)?.shopManager === 1,
    checkPermission() {
      return (orgCode: string, id: string): boolean => this.checkPermissions(orgCode, [id])
    },
    /** Whether the person may do one of these things there; a main manager may do all. */
    checkPermissions: (state) => (orgCode: string, ids: (string | number)[]) => {
      const org = findOrg(state, orgCode)
      const granted = org?.permissionIdList ?? []
      return org?.mainManager === 1 || ids.some((id) => granted.some((own) => same(own, id)))
    },
    /** Whether the person may make a call for an organisation; for themselves they may make each. */
    mayCall: (state) => (orgCode: string, path: OfferedCall) =>
      !orgCode || !!findOrg(state, orgCode)?.mayCall?.includes(path),

    getCurrentIdentity: (state) => identityOf(state, state.orgCode),
    getIdentityByOrgCode: (state) => (orgCode?: string) => identityOf(state, orgCode),
    getMyAccountIdentity: (state) => [
      ...(state.accountInfo.userAccountNo === '' ? [] : [personalIdentity(state.accountInfo)]),
      ...state.orgList.map(employeeIdentity),
    ],

    getIdentyMessageList: (state) => state.identyMessageList,
    getAllEmpMessage: (state) => state.identyMessageList.filter((entry) => entry.identyType === 2),
    getIdentyMessage: (state) => (identyType: WhichIdentity['identyType'], orgCode?: string) =>
      findIdentity(state.identyMessageList, identyType, orgCode),
    getIdentyMessageUnreadCnt: (state) => (identyType: IdentityType, identyCode?: string) =>
      state.identyMessageList.find(
        (entry) =>
          entry.identyType === identyType && (identyType === 1 || same(entry.identyCode, identyCode)),
      )?.unreadNum || 0,
  },

  actions: {
    updateAccountInfo(account: AccountInfo) {
      this.accountInfo = account
    },
    updateOrgList(list: UserOrg[]) {
      this.orgList = list
    },
    updateOrgApplyList(list: OrgApply[]) {
      this.orgApplyList = list
    },
    updateIdentyMessageList(list: IdentityMessage[]) {
      this.identyMessageList = list
    },
    updateIdentyQrcodeList(list: IdentityQrcode[]) {
      this.identyQrcodeList = list
    },
    updateLoadData(loaded: boolean) {
      this.loadData = loaded
    },
    updateAccountState(known: boolean) {
      this.accountState = known
    },

    updateUserBusinessCountList(counts: BusinessCount[]) {
      this.accountInfo.userBusinessCountList = merged(this.accountInfo.userBusinessCountList, counts)
    },
    updateOrgBusinessCountList(change: { orgCode: string; orgBusinessCountList: BusinessCount[] }) {
      const org = findOrg(this, change.orgCode)
      if (org) org.orgBusinessCountList = merged(org.orgBusinessCountList, change.orgBusinessCountList)
    },
    updateShoppingcartNum(num: number) {
      this.updateUserBusinessCountList([{ type: 'userShoppingcartNum', num }])
    },

    updateMessageRead({ identyType, orgCode, unreadNum }: WhichIdentity & { unreadNum: number }) {
      const entry = findIdentity(this.identyMessageList, identyType, orgCode)
      if (entry) entry.unreadNum = unreadNum
    },
    refreshMessage({ identyType, orgCode, unreadNum, messageInfoPage }: WhichIdentity & IdentityNotices) {
      const entry = findIdentity(this.identyMessageList, identyType, orgCode)
      if (entry) Object.assign(entry, { unreadNum, messageInfoPage })
    },

    /** Makes an identity the current one and remembers it; a position without organisation changes nothing. */
    changeIdentity({ identityType, orgIndex = 0 }: { identityType: IdentityType; orgIndex?: number }) {
      const org = identityType === 2 ? this.orgList[orgIndex] : undefined
      if (identityType === 2 && !org) return
      this.identityType = identityType
      this.identityCode = org ? org.orgEmployeeNo : (this.accountInfo.userAccountNo ?? '')
      this.orgCode = org ? org.orgCode : ''
      for (const field of ['identityType', 'identityCode', 'orgIndex', 'orgCode'] as const)
        storage.set(`_${field}`, this[field])
    },
    /** Takes up the identity of the last run, if the person still has it. */
    initIdentityLocalData() {
      const type = storage.get<IdentityType>('_identityType')
      const code = storage.get<string>('_identityCode')
      const orgCode = type === 2 && this.getOrgInfoByEmployeeNo(code).orgCode
      if (orgCode) this.$patch({ identityType: 2, identityCode: code, orgCode })
      else this.$patch({ identityType: 1, identityCode: type === 1 ? code : '' })
    },

    clearAccountData() {
      this.$reset()
    },
  },
})
