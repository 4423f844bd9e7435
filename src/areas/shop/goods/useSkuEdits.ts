import type { OwnGoods, SkuChange } from '@contract/shop/goods'
import { isSame } from '@rules/merge'
import { $validate, firstFailure } from '@rules/validate'
import { computed } from 'vue'
import { useRecordDraft } from '@/components/form/useDraft'
import { refuse } from '@/components/form/useSend'
import type { RecordSource } from '@/components/page/useRecord'
import type { UploadFile } from '@/shell/http'

const names: Record<string, string> = {
  marketPrice: '市场价',
  sellPrice: '销售价',
  minBuyNum: '最低购买量',
  imgUrl: '图片',
}

/** What can be changed of each kind, by its code. */
const formOf = ({ goodsSkus }: Pick<OwnGoods, 'goodsSkus'>) =>
  Object.fromEntries(
    goodsSkus.map(({ goodsSkuCode, marketPrice, sellPrice, minBuyNum, state, skuImgUrl: imgUrl }) => [
      goodsSkuCode,
      {
        marketPrice: String(marketPrice),
        sellPrice: String(sellPrice),
        minBuyNum: String(minBuyNum),
        state,
        /** A new picture, or an empty path for none. */
        imgUrl,
      },
    ]),
  )

/** The kinds of published goods, with what was changed and is not saved yet. */
export function useSkuEdits(source: RecordSource<OwnGoods>) {
  const goodsSkus = computed(() => source.record.value?.goodsSkus ?? [])
  const kindOf = (code: string) =>
    goodsSkus.value.find(({ goodsSkuCode }) => goodsSkuCode === code)?.specValue ?? ''
  const { draft, save } = useRecordDraft(
    source,
    formOf,
    (code, field = '') => names[field] && `${kindOf(code)}的${names[field]}`,
    (form) => {
      const kinds = Object.entries(form)
      const dear = kinds.find(([, { sellPrice, marketPrice }]) => Number(sellPrice) > Number(marketPrice))
      if (dear) return `规格:${kindOf(dear[0])},销售价必须小于市场价`
      return kinds.length ? '' : '商品规格信息不能为空'
    },
  )
  const skus = computed(() =>
    goodsSkus.value.map((sku) => ({ ...sku, ...draft.value[sku.goodsSkuCode]!, key: sku.goodsSkuCode })),
  )
  const edit = (code: string, fields: Partial<ReturnType<typeof formOf>[string]>) =>
    Object.assign(draft.value[code]!, fields)

  function setNumbers(code: string, [marketPrice = '', sellPrice = '', minBuyNum = '']: string[]) {
    const fault = firstFailure([
      [$validate.checkDoublePrice(marketPrice, true), '市场价必须是大于0的最多两小数'],
      [$validate.checkDoublePrice(sellPrice, true), '销售价必须是大于0的最多两小数'],
      [$validate.checkNumber(minBuyNum), '最低购买量必须是大于0整数格式'],
      [Number(sellPrice) <= Number(marketPrice), '销售价必须小于市场价'],
    ])
    if (fault) throw refuse(fault)
    edit(code, { marketPrice: String(Number(marketPrice)), sellPrice: String(Number(sellPrice)), minBuyNum })
  }

  /** Gives `send` the kinds that were changed, as they are sent. Each new picture has a field of its own. */
  const saveSkus = (
    send: (asked: { goodsSkus: string; seen: string }, files: UploadFile[]) => Promise<unknown>,
  ) =>
    save((form, { seen, goodsSkus }) => {
      const before = formOf({ goodsSkus })
      const files: UploadFile[] = []
      const changed = Object.entries(form).filter(([code, sku]) => !isSame(sku, before[code]))
      const sent = changed.map(([goodsSkuCode, { imgUrl, ...sku }]): SkuChange => {
        const imgState = imgUrl === before[goodsSkuCode]!.imgUrl ? 0 : imgUrl ? 1 : 2
        const skuImgFileName = imgState === 1 ? `sku_${goodsSkuCode}` : ''
        if (skuImgFileName) files.push({ name: skuImgFileName, uri: imgUrl })
        return { goodsSkuCode, ...sku, imgState, skuImgFileName }
      })
      return send({ goodsSkus: JSON.stringify(sent), seen }, files)
    })

  return { skus, edit, setNumbers, save: saveSkus }
}
