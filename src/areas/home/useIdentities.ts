import type { IdentityType } from '@contract/account'
import { same } from '@rules/addresses'
import { computed, reactive, watch } from 'vue'
import { $messageCount } from '@/shell/messageCount'
import { useAppData } from '@/store/appData'

/** The person's identities with what waits for them in each, and the change from one to another. */
export function useIdentities(changed: () => void) {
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

  function changeIdentity(identityType: IdentityType, orgIndex?: number) {
    appData.changeIdentity({ identityType, orgIndex })
    changed()
  }

  // The organisations may come in another order, or without the one for which the person acts.
  watch(
    () => appData.orgList,
    (list) => {
      if (appData.identityType === 1) return
      const index = list.findIndex((org) => same(org.orgEmployeeNo, appData.identityCode))
      if (index < 0) changeIdentity(1)
      else appData.updateIdentityOrgIndex(index)
    },
    { immediate: true },
  )

  return reactive({ orgEmployeeList, accountNoReadCount, totalNoRead, changeIdentity })
}
