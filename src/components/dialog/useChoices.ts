import { ref, shallowRef } from 'vue'
import { useSend } from '@/components/form/useSend'
import { questions } from '@/shell/session'

/**
 * What the server has for a `ChoiceSheet`: asked for with the form, and again by the tap that opens the sheet where it has
 * not come.
 */
export function useChoices<Entry>(ask: () => Promise<Entry[]>) {
  const entries = shallowRef<Entry[]>([])
  const choosing = ref(false)
  const asked = questions()

  async function load() {
    const isNewest = asked.begin()
    const list = await ask()
    if (isNewest()) entries.value = list
  }
  /** To be called when there is something else to choose from. */
  function renew() {
    entries.value = []
    load().catch(() => {})
  }
  renew()

  const { send: open } = useSend(
    async () => {
      if (!entries.value.length) await load()
      choosing.value = true
    },
    { noAnswer: '加载失败，请检查网络' },
  )
  return { entries, choosing, open, renew }
}
