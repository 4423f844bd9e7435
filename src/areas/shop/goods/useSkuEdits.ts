import type { Flag } from '@contract/calls'
import type { OwnGoods, SkuChange } from '@contract/shop/goods'
import { $validate, firstFailure } from '@rules/validate'
import { computed, ref } from 'vue'
import { refuse } from '@/components/form/useSend'

interface Edit {
  sellPrice?: string
  marketPrice?: string
  minBuyNum?: string
  state?: Flag
  /** A new picture, or an empty path for none. */
  imgUrl?: string
}

/** The kinds of published goods, with what was changed and is not saved yet. All else follows the goods. */
export function useSkuEdits(goods: () => OwnGoods | undefined) {
  const edits = ref<Record<string, Edit>>({})
  const edit = (code: string, fields: Edit) =>
    (edits.value = { ...edits.value, [code]: { ...edits.value[code], ...fields } })

  const skus = computed(() =>
    (goods()?.goodsSkus ?? []).map((sku) => ({
      ...sku,
      imgUrl: sku.skuImgUrl,
      ...edits.value[sku.goodsSkuCode],
      key: sku.goodsSkuCode,
    })),
  )

  function setNumbers(code: string, [marketPrice = '', sellPrice = '', minBuyNum = '']: string[]) {
    const fault = firstFailure([
      [$validate.checkDoublePrice(marketPrice, true), '市场价必须是大于0的最多两小数'],
      [$validate.checkDoublePrice(sellPrice, true), '销售价必须是大于0的最多两小数'],
      [$validate.checkNumber(minBuyNum), '最低购买量必须是大于0整数格式'],
      [Number(sellPrice) <= Number(marketPrice), '销售价必须小于市场价'],
    ])
    if (fault) throw refuse(fault)
    edit(code, { marketPrice, sellPrice, minBuyNum })
  }

  /** What was changed, as it is sent: a colleague may be at the other kinds. Each new picture has a field of its own. */
  function toSend() {
    if (!skus.value.length) throw refuse('商品规格信息不能为空')
    const dear = skus.value.find(({ sellPrice, marketPrice }) => Number(sellPrice) > Number(marketPrice))
    if (dear) throw refuse(`规格:${dear.specValue},销售价必须小于市场价`)
    const changed = skus.value.filter(({ key }) => edits.value[key])
    const goodsSkus = changed.map(({ key, imgUrl, skuImgUrl, ...sku }): SkuChange => {
      const imgState = imgUrl === skuImgUrl ? 0 : imgUrl ? 1 : 2
      return {
        goodsSkuCode: key,
        sellPrice: sku.sellPrice,
        marketPrice: sku.marketPrice,
        minBuyNum: sku.minBuyNum,
        state: sku.state,
        imgState,
        skuImgFileName: imgState === 1 ? `sku_${key}` : '',
      }
    })
    const files = changed.flatMap(({ key, imgUrl, skuImgUrl }) =>
      imgUrl && imgUrl !== skuImgUrl ? { name: `sku_${key}`, uri: imgUrl } : [],
    )
    return { goodsSkus: JSON.stringify(goodsSkus), files }
  }

  return { skus, edit, setNumbers, toSend, clear: () => (edits.value = {}) }
}
