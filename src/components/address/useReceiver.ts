import type { ReceiverAddress } from '@contract/mall'
import { shallowRef } from 'vue'
import { usePage } from '@/components/page/usePage'
import { read } from '@/shell/http'

/** Where the goods of a page go: the person's default address, until they choose another one in their list. */
export function useReceiver() {
  const receiver = shallowRef<ReceiverAddress | null>(null)
  read('receiver-address/getReceiverAddressDefault', {}).then(
    (address) => (receiver.value ??= address),
    () => {},
  )
  usePage().expose({
    chooseAddress: (address?: ReceiverAddress) => (receiver.value = address ?? receiver.value),
  })
  return receiver
}
