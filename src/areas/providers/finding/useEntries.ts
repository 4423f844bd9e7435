import { computed, ref, shallowRef } from 'vue'
import { whenOnline } from '@/platform/system'
import { questions } from '@/shell/session'

/** What a chooser offers. `load` asks for it; the newest answer counts. */
export function useEntries<Entry>(ask: () => Promise<Entry[]>, none: string) {
  /** Undefined until they have come. */
  const entries = shallowRef<Entry[]>()
  const failed = ref(false)
  const asked = questions()

  async function load() {
    const isNewest = asked.begin()
    entries.value = undefined
    failed.value = false
    const list = await ask().catch(() => undefined)
    if (!isNewest()) return
    entries.value = list
    failed.value = !list
  }

  /** What stands where there is nothing to choose. */
  const emptyText = computed(() => {
    if (failed.value) return '加载失败，请检查网络'
    return entries.value ? none : '加载中...'
  })
  const retry = () => void (failed.value && load())
  whenOnline(retry)
  return { entries, emptyText, load, retry }
}
