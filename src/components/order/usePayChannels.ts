import type { Nothing } from '@contract/calls'
import type { PathFor } from '@contract/index'
import type { PayChannel } from '@contract/pay'
import { same } from '@rules/addresses'
import { computed, ref, shallowRef } from 'vue'
import { read } from '@/shell/http'

interface Choosing {
  /** What the person has chosen before. */
  wanted?: string
  /** Those that are taken for what is paid; missing for all. */
  taken?: () => readonly number[] | undefined
}

/**
 * The ways to pay that the server offers, for `<PayChannels>`. The first one is chosen until another is. `loadChannels` asks
 * for them, and again only while none has come.
 */
export function usePayChannels(path: PathFor<Nothing, PayChannel[]>, { wanted, taken }: Choosing = {}) {
  const offered = shallowRef<PayChannel[]>([])
  const channels = computed(() => {
    const ids = taken?.()
    return ids ? offered.value.filter(({ payChannelId }) => ids.includes(payChannelId)) : offered.value
  })
  const chosen = ref<string | number | undefined>(wanted)
  const payChannelId = computed({
    get() {
      const found = channels.value.find((channel) => same(channel.payChannelId, chosen.value))
      return (found ?? channels.value[0])?.payChannelId
    },
    set: (id) => (chosen.value = id),
  })
  async function loadChannels() {
    if (!offered.value.length) offered.value = await read(path, {})
  }
  return { channels, payChannelId, loadChannels }
}
