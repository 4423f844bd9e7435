import type { PageAsk, PageData } from '@contract/calls'
import type { Favourite } from '@contract/storefront/favourite'
import { computed } from 'vue'
import { useSend, useToggle } from '@/components/form/useSend'
import { usePagedList } from '@/components/list/usePagedList'
import { useRecord } from '@/components/page/useRecord'
import { toast } from '@/platform/toast'
import { changed } from '@/shell/changes'
import { change, read } from '@/shell/http'

/** Whether the person keeps goods or a shop among the favourites, and a way to change that; `done` is told what it is by then. */
export function useFavourite(
  collectType: Favourite['collectType'],
  targetCode: string,
  done?: (isFavourite: boolean) => void,
) {
  const one = { collectType, targetCode }
  const { record } = useRecord(() => read('user-collect/getUserCollectState', one), {
    shows: { favourite: targetCode },
  })
  const isFavourite = computed(() => record.value?.collectState === 1)
  const { send: toggle } = useToggle(
    () => isFavourite.value,
    async (keep) => {
      await change(keep ? 'user-collect/saveUserCollect' : 'user-collect/deleteUserCollect', one)
      await changed('favourite', targetCode)
      done?.(keep)
    },
  )
  return { isFavourite, toggle }
}

/** All that the person keeps of one kind, and a way to take something out. */
export function useFavourites<Kept extends { targetCode: string }>(
  collectType: Favourite['collectType'],
  load: (asked: PageAsk & { orderType: number }) => Promise<PageData<Kept>>,
) {
  const source = usePagedList<Kept>(
    'targetCode',
    (pageNo, pageSize) => load({ pageNo, pageSize, orderType: 0 }),
    { shows: ['favourite', collectType === 1 ? 'goods' : 'shop'] },
  )
  const { send: remove } = useSend(async (targetCode: string) => {
    await change('user-collect/deleteUserCollect', { collectType, targetCode })
    toast('取消成功')
    await changed('favourite', targetCode)
  })
  return { source, remove }
}
