import type { Favourite } from '@contract/storefront/favourite'
import { computed } from 'vue'
import { useRecord } from '@/components/page/useRecord'
import { changed } from '@/shell/changes'
import { change, read } from '@/shell/http'

/** Whether the person keeps goods or a shop among the favourites, and a way to change that. */
export function useFavourite(collectType: Favourite['collectType'], targetCode: string) {
  const one = { collectType, targetCode }
  const { record } = useRecord(() => read('user-collect/getUserCollectState', one), {
    shows: { favourite: targetCode },
  })
  const isFavourite = computed(() => record.value?.collectState === 1)
  async function toggle() {
    const path = isFavourite.value ? 'user-collect/deleteUserCollect' : 'user-collect/saveUserCollect'
    await change(path, one)
    await changed('favourite', targetCode)
  }
  return { isFavourite, toggle }
}
