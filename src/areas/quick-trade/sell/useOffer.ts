import type { QuickCartItem } from '@contract/quick-trade/offer'
import { withQuery } from '@rules/addresses'
import { costOf, sumOf } from '@rules/money'
import { chatPage } from '@rules/pages'
import { computed, ref, shallowRef, type Ref } from 'vue'
import { $timSend } from '@/areas/im/sending/timSend'
import { refuse, useSend } from '@/components/form/useSend'
import { usePage } from '@/components/page/usePage'
import { wait } from '@/platform/wait'
import { changed } from '@/shell/changes'
import { change, read } from '@/shell/http'
import { execPageMethod } from '@/shell/pages'
import { useAppData } from '@/store/appData'
import { seenLine, type SellerCart } from './carts'

const chatRoute = '/pages/chat/chat-jia'

/** Makes an offer of what a cart holds, and sends it to the buyer in the chat, or shows how to share it. */
export function useOffer(cart: SellerCart, held: Ref<readonly QuickCartItem[]>) {
  const { orgCode, key } = cart
  const { redirectTo, backTo } = usePage()

  /** How long it can hold, and the hours that were chosen. */
  const range = shallowRef<{ key: string; value: number }[]>([])
  const expiryHour = ref<number>()
  async function initExpiry() {
    const { expiryRange, defulatIndex } = await read('quickTrade/preselection/getExpiryRange', {})
    range.value = expiryRange
    expiryHour.value ??= expiryRange[defulatIndex]?.value
  }
  initExpiry().catch(() => {})

  const postage = ref('0')
  const note = ref('')
  const wanted = computed(() => held.value.filter(({ cartNum }) => cartNum > 0))

  async function askedNow() {
    const unpriced = wanted.value.find(({ setPrice }) => !setPrice)
    if (unpriced) throw refuse(`${unpriced.quickGoodsName}/${unpriced.skuName} 未设置价格`)
    if (!expiryHour.value) await initExpiry()
    const goods = wanted.value.map((line) => seenLine(line, line.setPrice))
    return { ...key, goods, expiryHour: expiryHour.value!, postageMoney: postage.value, note: note.value }
  }
  /** What was asked last. Where its answer was lost, the offer may be made, and the cart empty: the same is asked once more. */
  let asked: Awaited<ReturnType<typeof askedNow>> | undefined

  const telling = {
    noAnswer: '没有收到回复，请再点一次“确定制单”',
    // Another phone may have changed what the cart holds.
    reload: () => changed('cart', cart.kind),
  }
  const made = ref(false)
  const { busy, send: makeOrder } = useSend(async () => {
    if (!asked || wanted.value.length) asked = await askedNow()
    const { quickPreselectionVO, quickPreselectionCode, buyerImUserId } = await change(
      'mgr/quickTrade/preselection/saveQuickPreselection',
      asked,
      { orgCode },
    )
    asked = undefined
    made.value = true
    if (!buyerImUserId) {
      const page = '/pages/mgr/quick-trade/sell/quick-preselection-detail'
      return redirectTo(withQuery(page, { orgCode, quickPreselectionCode, share: true }))
    }
    const chat = { myUserId: useAppData().getEmployeeImUserId(orgCode), targetUserId: buyerImUserId }
    await $timSend.sendGoodsSelectCustomMessage(chat.myUserId, chat.targetUserId, quickPreselectionVO)
    // The card is in the chat by then.
    await wait(300)
    if (await backTo(chatRoute)) execPageMethod(chatRoute, 'scrollToMessage')
    else await redirectTo(chatPage(chat))
  }, telling)

  /** An offer empties the cart: the page shows what was in it until it is left. */
  const lines = computed<readonly QuickCartItem[]>((before) =>
    before && (busy.value || made.value) ? before : held.value,
  )
  const goodsPrice = computed(() =>
    sumOf(...lines.value.map(({ setPrice, sellPrice, cartNum }) => costOf(setPrice || sellPrice, cartNum))),
  )

  return {
    lines,
    range,
    expiryHour,
    postage,
    note,
    kinds: computed(() => new Set(lines.value.map(({ quickGoodsSkuCode }) => quickGoodsSkuCode)).size),
    goodsPrice,
    totalMoney: computed(() => sumOf(goodsPrice.value, postage.value)),
    busy,
    makeOrder,
  }
}
