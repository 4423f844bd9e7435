import type { Nothing } from '@contract/calls'
import type { PathFor } from '@contract/index'
import type { PayChannel } from '@contract/pay'
import { ref, shallowRef } from 'vue'
import { read } from '@/shell/http'

/** The ways to pay that the server offers, for `<PayChannels>`. The first one is chosen until another is. */
export function usePayChannels(path: PathFor<Nothing, PayChannel[]>) {
  const channels = shallowRef<PayChannel[]>([])
  const payChannelId = ref<number>()
  read(path, {}).then(
    (offered) => {
      channels.value = offered
      payChannelId.value ??= offered[0]?.payChannelId
    },
    () => {},
  )
  return { channels, payChannelId }
}
