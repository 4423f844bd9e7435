import { costOf, sumOf } from '@rules/money'
import { computed, ref } from 'vue'
import { useReceiver } from '@/components/address/useReceiver'
import { refuse } from '@/components/form/useSend'
import { usePage } from '@/components/page/usePage'
import { toast } from '@/platform/toast'
import { changed } from '@/shell/changes'
import type { BuyerCart } from './carts'
import { useQuickCart } from './useQuickCart'

/** What somebody would like to have, where it is to go, and the order that becomes of it. */
export function useWishes(buyer: BuyerCart) {
  const { hasLeft } = usePage()
  const cart = useQuickCart(buyer)
  const receiver = useReceiver()
  const note = ref('')
  /** `open` where the seller has yet to name a price, which the sum is without. */
  const total = computed(() => ({
    money: sumOf(...cart.lines.value.map(({ sellPrice, cartNum }) => costOf(sellPrice, cartNum))),
    open: cart.lines.value.some(({ sellPrice }) => !sellPrice),
  }))

  /** Gives the code of the new order. */
  async function order() {
    const lines = cart.lines.value
    if (!lines.length) throw refuse('请选择商品')
    if (!receiver.value) throw refuse('请选择收货地址')
    const { quickOrderCode } = await buyer.order(lines, receiver.value.receiverAddressId, note.value)
    void changed('cart', buyer.kind)
    if (hasLeft()) toast('订单已提交，请在订单中查看')
    return quickOrderCode
  }
  /** Without an answer the order may be made all the same, and the cart is empty. Goods that are no longer sold are marked. */
  const telling = {
    noAnswer: '没有收到回复，请先在订单中查看是否已下单',
    reload: cart.source.reloadData,
  }
  return { ...cart, receiver, note, total, order, telling }
}
