import { computed, ref, shallowReactive, shallowRef, watch } from 'vue'
import { questions } from '@/shell/session'

/**
 * Searches anew with each change of the keyword; a prefilled one waits for that. `search` adds to a list, which is shown
 * from its first hit on.
 */
export function useRecordSearch<Hit>(
  search: (keyword: string, hits: Hit[]) => Promise<unknown>,
  prefilled = '',
) {
  const keyword = ref(prefilled)
  const found = shallowRef({ keyword: '', hits: [] as Hit[] })
  const asked = questions()

  async function find(keyword: string) {
    const isNewest = asked.begin()
    const hits: Hit[] = shallowReactive([])
    const show = () => isNewest() && (found.value = { keyword, hits })
    const stop = watch(() => hits.length, show, { once: true })
    await search(keyword, hits)
    stop()
    show()
  }
  watch(keyword, find)

  const nothing = computed(() => {
    const { keyword, hits } = found.value
    return keyword && !hits.length ? `没有找到"${keyword}"相关的聊天记录` : ''
  })
  return { keyword, found, nothing, again: () => find(keyword.value) }
}
