import type { ReceiverAddress } from '@contract/mall'
import { shallowRef } from 'vue'
import { usePage } from '@/components/page/usePage'
import { read } from '@/shell/http'

/** Where the goods of a page go: the person's default address, until they choose another one in their list. */
export function useReceiver() {
  const { expose, onShow } = usePage()
  const receiver = shallowRef<ReceiverAddress | null>(null)
  read('receiver-address/getReceiverAddressDefault', {}).then(
    (address) => (receiver.value ??= address),
    () => {},
  )
  expose({
    chooseAddress: (address?: ReceiverAddress) => (receiver.value = address ?? receiver.value),
  })
  // In their list the person may have corrected the one that stands here.
  onShow(async () => {
    const shown = receiver.value
    if (!shown) return
    const { receiverAddressId } = shown
    const address = await read('receiver-address/getReceiverAddress', { receiverAddressId }).catch(
      () => shown,
    )
    if (receiver.value === shown) receiver.value = address
  })
  return receiver
}
