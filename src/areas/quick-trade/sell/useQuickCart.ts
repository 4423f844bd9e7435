import type { QuickCartItem, QuickGoodsChoice } from '@contract/quick-trade/offer'
import { computed, reactive, watch } from 'vue'
import { usePage } from '@/components/page/usePage'
import { useRecord } from '@/components/page/useRecord'
import { toast } from '@/platform/toast'
import { changed } from '@/shell/changes'
import type { QuickCart } from './carts'
import type { GoodsAsked } from './useGoodsSearch'

type Sku = QuickGoodsChoice['quickGoodsSkuList'][number]

/** What a cart holds, and the changes to it that several pages offer. */
export function useQuickCart<Listing extends { cartList: QuickCartItem[] }>(cart: QuickCart<Listing>) {
  const { showModal } = usePage()
  const source = useRecord(cart.read, { shows: { cart: cart.kind, quickGoods: true } })
  const tell = () => void changed('cart', cart.kind)

  /** The goods to choose from. Where the cart could not be read, it is asked for together with them. */
  function find(asked: GoodsAsked) {
    if (source.failure.value) void source.reloadData()
    return cart.goods(asked)
  }

  /** Numbers to which the server has agreed since the cart was read. */
  const agreed = reactive(new Map<string, number>())
  watch(source.record, () => agreed.clear())
  const held = computed(() => source.record.value?.cartList)
  const lines = computed(() =>
    (held.value ?? []).map((line) => ({
      ...line,
      cartNum: agreed.get(line.quickGoodsSkuCode) ?? line.cartNum,
    })),
  )
  const counts = computed(() => new Map(held.value?.map((line) => [line.quickGoodsSkuCode, line.cartNum])))
  /** How many the cart holds of a kind, which knows itself what it was when the goods were read. */
  const countOf = ({ quickGoodsSkuCode, cartNum }: Sku) =>
    agreed.get(quickGoodsSkuCode) ?? (held.value ? (counts.value.get(quickGoodsSkuCode) ?? 0) : cartNum)

  /** How many kinds it holds by now. */
  const size = computed(
    () => [...new Map([...counts.value, ...agreed]).values()].filter((count) => count > 0).length,
  )

  async function setCount(quickGoodsSkuCode: string, cartNum: number) {
    await cart.setCount(quickGoodsSkuCode, cartNum)
    agreed.set(quickGoodsSkuCode, cartNum)
    tell()
  }

  const ask = (content: string, done: string, run: () => Promise<unknown>) =>
    showModal({
      title: '提示',
      content,
      showCancelButton: true,
      async confirm(close) {
        await run()
        close()
        toast(done)
        tell()
      },
    })

  return {
    source,
    find,
    lines,
    size,
    countOf,
    setCount,
    drop: (line: QuickCartItem) => ask('确定删除？', '删除成功', () => cart.drop(line)),
    clear: (question: string, done: string) => ask(question, done, cart.clear),
  }
}

export type QuickCartInUse = Omit<ReturnType<typeof useQuickCart>, 'source'>
