import { applyNotePage, chatPage, quickBuyPage } from '@rules/pages'
import { computed } from 'vue'
import { usePage } from '@/components/page/usePage'
import { useRecord } from '@/components/page/useRecord'
import { chatConfigApi } from './chatConfigApi'
import { knownCard, type ContactCard } from './knownCard'
import type { Sides } from '@/areas/contacts/sides'
import { userInfoApi } from './userInfoApi'

/** Somebody as one own identity sees them, and what every card lets it do. */
export function useContactCard(sides: Sides, applySource: string | number | undefined) {
  const { navigateTo } = usePage()
  const { targetIdentyType, targetIdentyCode } = sides

  const source = useRecord<ContactCard>(
    async () => {
      const [userInfo, relation] = await Promise.all([
        userInfoApi.initUserInfo(targetIdentyCode, targetIdentyType),
        userInfoApi.initIdentyContacts(sides),
      ])
      return { userInfo, relation }
    },
    { shows: { contact: true } },
  )
  source.record.value = knownCard(sides)
  const relation = computed(() => source.record.value?.relation ?? {})

  return {
    source,
    noteName: computed(() => relation.value.targetIdentityInfo?.noteName ?? ''),
    goChat: () =>
      navigateTo(
        chatPage({
          myUserId: relation.value.myIdentityInfo?.imUserId,
          targetUserId: relation.value.targetIdentityInfo?.imUserId,
          targetIdentyType,
          targetIdentyCode,
        }),
      ),
    applyFriends: () => navigateTo(applyNotePage({ applySource, ...sides })),
    /** Whoever looks buys through this employee, for their organisation where they act for one. */
    buy: () =>
      navigateTo(
        quickBuyPage({
          orgCode: source.record.value?.userInfo.orgCode,
          buyerType: sides.myIdentyType,
          buyerOrgCode: sides.myOrgCode,
          sellerEmpNo: targetIdentyCode,
        }),
      ),
    setNoteName: (name: string) => chatConfigApi.updateNoteName(sides, name),
  }
}
