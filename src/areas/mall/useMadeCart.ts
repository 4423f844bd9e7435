import type { ShopMakeCartItem } from '@contract/made-order'
import { costOf, sumOf } from '@rules/money'
import { $validate } from '@rules/validate'
import { computed, ref } from 'vue'
import { refuse, withoutAnswer } from '@/components/form/useSend'
import { usePage } from '@/components/page/usePage'
import { useRecord } from '@/components/page/useRecord'
import { toast } from '@/platform/toast'
import { changed, changeOf } from '@/shell/changes'
import { change, read } from '@/shell/http'

const calls = 'mgr/shop/shop-make-cart'

/** What the staff of a shop have put together for one buyer, with the prices that they set. */
export function useMadeCart(orgCode: string, userAccountNo: string) {
  const { showModal, onPullDown } = usePage()
  const source = useRecord(() => read(`${calls}/getShopMakeCart`, { userAccountNo }, { orgCode }), {
    shows: { cart: 'made', goods: true },
  })
  const lines = computed(() => source.record.value?.items ?? [])
  const changeCart = changeOf('cart', 'made')
  const soon = { orgCode, timeout: 10_000 }

  /** What was typed here stays here until the order takes it along. */
  const typedPostage = ref<number>()
  const postage = computed(() => typedPostage.value ?? source.record.value?.postagePrice ?? 0)
  onPullDown(async () => {
    await source.reloadData()
    typedPostage.value = undefined
  })
  const goodsMoney = computed(() =>
    sumOf(...lines.value.map(({ setPrice, cartNum }) => costOf(setPrice, cartNum))),
  )
  const money = computed(() => sumOf(goodsMoney.value, postage.value))

  async function setPostage(typed = '') {
    if (!$validate.checkDoublePrice(typed)) throw refuse('运费必须是大于等于0的最多两小数的数字')
    typedPostage.value = Number(typed)
  }
  async function setCount({ goodsCode, goodsSkuCode }: ShopMakeCartItem, cartNum: number) {
    const line = { userAccountNo, goodsCode, goodsSkuCode, cartNum, addType: 2 } as const
    await changeCart(`${calls}/saveShopMakeCart`, line, soon).catch(withoutAnswer('操作异常'))
  }
  async function setPrice({ shopMakeCartId }: ShopMakeCartItem, setPrice = '') {
    if (!$validate.checkDoublePrice(setPrice, true)) throw refuse('销售价必须是大于0的最多两小数的数字')
    const price = { shopMakeCartId, setPrice }
    await changeCart(`${calls}/updateShopMakeCartPrice`, price, soon).catch(withoutAnswer('操作异常'))
  }

  const ask = (what: '删除' | '清空', content: string, run: () => Promise<unknown>) =>
    showModal({
      title: `确定${what}?`,
      content,
      showCancelButton: true,
      async confirm(close) {
        await run().catch(withoutAnswer(`${what}失败`))
        close()
        toast(`${what}成功`)
      },
    })
  const drop = ({ shopMakeCartId }: ShopMakeCartItem) =>
    ask('删除', '确定删除所选商品', () =>
      changeCart(`${calls}/deleteShopMakeCart`, { shopMakeCartId, userAccountNo }, { orgCode }),
    )
  const clear = () =>
    ask('清空', '确定清空所有商品', () =>
      changeCart(`${calls}/emptyShopMakeCart`, { userAccountNo }, { orgCode }),
    )

  /** An order was sent off, perhaps without an answer: a cart that is empty now may have become one. */
  const ordered = ref(false)
  async function order(orgRelationAddressId: string) {
    const { seen } = source.record.value!
    const postagePrice = String(postage.value)
    ordered.value = true
    const made = await change(
      `${calls}/saveShopOrderMakeCart`,
      { userAccountNo, orgRelationAddressId, postagePrice, seen },
      soon,
    )
    typedPostage.value = undefined
    void changed('cart', 'made')
    return made
  }

  return {
    source,
    lines,
    postage,
    goodsMoney,
    money,
    ordered,
    setPostage,
    setCount,
    setPrice,
    drop,
    clear,
    order,
  }
}
