import { $validate, firstFailure } from '@rules/validate'
import { refuse } from '@/components/form/useSend'
import type { SkuNumbers } from './specs'

/** What is typed about one kind, or several at once, in this order. */
export const numberFields = [
  { label: '市场价', placeholder: '请输入价格', unit: '¥', maxlength: 9 },
  { label: '销售价', placeholder: '请输入价格', unit: '¥', maxlength: 9 },
  { label: '库存', placeholder: '请输入库存数量', unit: '件', whole: true },
  { label: '起售', placeholder: '最低购买量', unit: '件', whole: true },
]

/** The numbers that were typed, also "12."; refuses what is none. */
export function checkedNumbers([skuMarketPrice, skuSellPrice, stock, minBuyNum]: string[]): SkuNumbers {
  const fault = firstFailure([
    [$validate.checkDoublePrice(skuMarketPrice, true), '市场价请输入大于0最多两位小数'],
    [$validate.checkDoublePrice(skuSellPrice, true), '销售价请输入大于0最多两位小数'],
    [$validate.checkNumberZero(stock), '库存请输入正整数'],
    [$validate.checkNumber(minBuyNum), '起售量必须大于0的数字'],
  ])
  if (fault) throw refuse(fault)
  return {
    skuMarketPrice: String(Number(skuMarketPrice)),
    skuSellPrice: String(Number(skuSellPrice)),
    stock: stock!,
    minBuyNum: minBuyNum!,
  }
}
