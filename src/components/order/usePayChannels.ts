import type { Nothing } from '@contract/calls'
import type { PathFor } from '@contract/index'
import type { PayChannel } from '@contract/pay'
import { same } from '@rules/addresses'
import { ref, shallowRef } from 'vue'
import { read } from '@/shell/http'

/**
 * The ways to pay that the server offers, for `<PayChannels>`. The one that the person has `wanted` before, or else the first
 * one, is chosen until another is. `loadChannels` asks for them, and again only while none has come.
 */
export function usePayChannels(path: PathFor<Nothing, PayChannel[]>, wanted?: string) {
  const channels = shallowRef<PayChannel[]>([])
  const payChannelId = ref<number>()
  async function loadChannels() {
    if (channels.value.length) return
    const offered = (channels.value = await read(path, {}))
    const known = offered.find((channel) => same(channel.payChannelId, wanted))
    payChannelId.value ??= (known ?? offered[0])?.payChannelId
  }
  return { channels, payChannelId, loadChannels }
}
