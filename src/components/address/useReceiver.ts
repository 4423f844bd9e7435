import type { ReceiverAddress } from '@contract/mall'
import { onBeforeUnmount, shallowRef } from 'vue'
import { usePage } from '@/components/page/usePage'
import { whenOnline } from '@/platform/system'
import { onChanged } from '@/shell/changes'
import { read } from '@/shell/http'
import { isRefusal } from '@/shell/post'

/** Where the goods of a page go: the person's default address, until they choose another one in their list. */
export function useReceiver() {
  const { expose, onShow } = usePage()
  const receiver = shallowRef<ReceiverAddress | null>(null)
  const usual = () => read('receiver-address/getReceiverAddressDefault', {})

  /** The person may have corrected or deleted the one that stands here, in their list or on another phone. */
  async function reload() {
    const shown = receiver.value
    const { receiverAddressId = '' } = shown ?? {}
    const current = shown ? read('receiver-address/getReceiverAddress', { receiverAddressId }) : usual()
    const address = await current.catch((error) => (isRefusal(error) ? usual() : shown)).catch(() => shown)
    if (receiver.value === shown) receiver.value = address
  }
  onShow(reload)
  onBeforeUnmount(onChanged('address', reload))
  whenOnline(reload)
  expose({
    chooseAddress: (address?: ReceiverAddress) => (receiver.value = address ?? receiver.value),
  })
  return receiver
}
