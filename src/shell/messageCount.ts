import type { IdentityType } from '@contract/account'
import type { BusinessCount } from '@contract/action'
import { useAppData } from '@/store/appData'
import { useChatData } from '@/store/chatData'
import { useContactsData } from '@/store/contactsData'
import { read } from './http'
import { questions } from './session'

/** Counters that the phone works out itself, from what the store holds. */
const localCounts: Record<string, (type: IdentityType, code: string) => number> = {
  _chat_noRead_count: (type, code) => useChatData().getChatUnReadByAccount(type, code),
  _contacts_noRead_personal_count: () => useContactsData().getPersonalApplyUnreadNum,
  _contacts_noRead_employee_count: (type, code) =>
    type === 2 ? useContactsData().getEmpApplyUnreadNumByEmpCode(code) : 0,
  _message_noRead_count: (type, code) => useAppData().getIdentyMessageUnreadCnt(type, code),
  _service_provider_noRead_personal_count: () => useContactsData().getPersonalServiceProviderTips,
}

/** The names of counters in a text that separates them by commas. One that begins with a comma is a single name. */
export const counterNames = (names: string) => (names.startsWith(',') ? [names] : names.split(','))

/** The sum of the counters of an identity whose names, separated by commas, are given. */
function getNoReadCountByNameCode(names: string | undefined, type: IdentityType, code: string) {
  if (!names) return 0
  const appData = useAppData()
  const counts =
    type === 2 ? appData.getOrgInfoByEmployeeNo(code).orgBusinessCountList : appData.getUserBusinessCountList
  const countOf = (name: string) =>
    name.startsWith('_')
      ? (localCounts[name]?.(type, code) ?? 0)
      : (counts?.find((count) => count.type === name)?.num ?? 0)
  return counterNames(names).reduce((sum, name) => sum + countOf(name), 0)
}

function updateOrgBusinessCountList(orgCode: string, orgBusinessCountList: BusinessCount[]) {
  if (orgCode && orgBusinessCountList?.length)
    useAppData().updateOrgBusinessCountList({ orgCode, orgBusinessCountList })
}

const updateOrgBusinessCountByName = (orgCode: string, count: BusinessCount) =>
  updateOrgBusinessCountList(orgCode, [count])

/** All that is asked about these numbers. */
export const badges = questions()

/** The numbers behind all badges. */
export const $messageCount = {
  getNoReadCountByNameCode,
  getNoReadCountByName(names?: string) {
    const { identityType, identityCode } = useAppData()
    return getNoReadCountByNameCode(names, identityType, identityCode)
  },

  updateUserBusinessCountList(counts: BusinessCount[]) {
    if (counts?.length) useAppData().updateUserBusinessCountList(counts)
  },
  updateOrgBusinessCountList,
  updateOrgBusinessCountByName,

  /** Takes from the notices the counts that the organisations don't have: theirs may be newer. */
  initBizMenuTips() {
    const { getAllEmpMessage, getOrgBusinessCountList } = useAppData()
    for (const entry of getAllEmpMessage) {
      const known = getOrgBusinessCountList(entry.orgCode).map(({ type }) => type)
      const tips = [
        { type: 'orgEmployeeJoinApply', num: entry.newApplyEmpNum ?? 0 },
        { type: 'myCustomerNumTip', num: entry.myCustomerNumTip ?? 0 },
        { type: 'myServiceProviderNumTip', num: entry.myServiceProviderNumTip ?? 0 },
      ]
      updateOrgBusinessCountList(
        entry.orgCode,
        tips.filter(({ type }) => !known.includes(type)),
      )
    }
  },
  /** Asks how many people wait to join the organisation. */
  async queryOrgStructureTips(orgCode: string) {
    badges.changed()
    const num = await badges.upToDate(() => read('mgr/org/org-employee/getJionOrgApplyCnt', {}, { orgCode }))
    updateOrgBusinessCountByName(orgCode, { type: 'orgEmployeeJoinApply', num })
  },
}
