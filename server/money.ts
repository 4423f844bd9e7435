import { costOf, sumOf } from '@rules/money'
import { $validate } from '@rules/validate'
import { refuse } from './refuse'

/** An amount that a person has typed. */
export function typedMoney(text: string, refuseZero = false) {
  if (!$validate.checkDoublePrice(text, refuseZero)) throw refuse('金额为数字最多两位小数')
  return Number(text)
}

const most = 99_999_999_999.99

/** What the lines of an order make together, and with the postage. */
export function moneysOf(
  lines: readonly { sellPrice: number; goodsAmount: number }[],
  postage: number | ((goodsMoney: number) => number),
) {
  const goodsMoney = sumOf(...lines.map(({ sellPrice, goodsAmount }) => costOf(sellPrice, goodsAmount)))
  const postageMoney = typeof postage === 'number' ? postage : postage(goodsMoney)
  const money = sumOf(goodsMoney, postageMoney)
  if (money > most) throw refuse('订单金额过大')
  return { goodsMoney, postageMoney, money }
}
