import type { Data } from '@contract/index'
import { chatPage } from '@rules/pages'
import { usePage } from '@/components/page/usePage'
import { useRecord } from '@/components/page/useRecord'
import { read } from '@/shell/http'
import { useAppData } from '@/store/appData'

type Trade = Data<'mgr/quickTrade/quick-trade/getQuickTrade'>['quickTrade']

/** How an organisation stands in the plan that makes it known in its branch, and whom to ask about it. */
export function usePlan<More = undefined>(load?: (trade: Trade) => Promise<More>) {
  const { query, navigateTo } = usePage()
  const { orgCode = '' } = query
  const source = useRecord(
    async () => {
      const plan = await read('mgr/quickTrade/quick-trade/getQuickTrade', {}, { orgCode })
      return { ...plan, more: await load?.(plan.quickTrade) }
    },
    { shows: { organisation: orgCode } },
  )
  function ask() {
    const { imUserId: myUserId } = useAppData().getCurrentIdentity
    const targetUserId = source.record.value?.customerServiceIm
    return targetUserId && navigateTo(chatPage({ myUserId, targetUserId }))
  }
  return { orgCode, source, ask }
}
