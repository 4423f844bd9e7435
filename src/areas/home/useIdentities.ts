import { same } from '@rules/addresses'
import { computed, reactive } from 'vue'
import { $messageCount } from '@/shell/messageCount'
import { useAppData } from '@/store/appData'

/** The person's identities with what waits for them in each. */
export function useIdentities() {
  const appData = useAppData()

  const orgEmployeeList = computed(() =>
    appData.orgList.map((org) => ({
      ...org,
      noReadTotalCount: $messageCount.getNoReadCountByNameCode(
        org.accountNoReadSignName,
        2,
        org.orgEmployeeNo,
      ),
    })),
  )
  const accountNoReadCount = computed(() => {
    const { accountNoReadSignName, userAccountNo = '' } = appData.accountInfo
    return $messageCount.getNoReadCountByNameCode(accountNoReadSignName, 1, userAccountNo)
  })
  /** What waits in the other identities. */
  const totalNoRead = computed(() =>
    orgEmployeeList.value
      .filter((org) => appData.identityType === 1 || !same(org.orgEmployeeNo, appData.identityCode))
      .reduce(
        (sum, org) => sum + org.noReadTotalCount,
        appData.identityType === 1 ? 0 : accountNoReadCount.value,
      ),
  )

  return reactive({ orgEmployeeList, accountNoReadCount, totalNoRead })
}
