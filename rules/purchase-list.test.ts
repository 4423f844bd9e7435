import { expect, test } from 'vitest'
import { purchaseLine, withPurchases } from './purchase-list'

const before = ['龙井 散装 × 10', '$& (新)* × 2 × 3']
const list = (...lines: string[]) => ['您好，我想采购：', ...lines].join('\n')

test.for([
  ['an empty chat', '', list('龙井 散装 × 1')],
  ['what is typed already', '在吗？', `在吗？\n${list('龙井 散装 × 1')}`],
  ['the list before', list(...before), list('龙井 散装 × 1')],
  ['that between other lines', `在吗？\n${list(...before)}\n谢谢`, `在吗？\n${list('龙井 散装 × 1')}\n谢谢`],
  [
    'that with words of the person in it',
    list('龙井 散装 × 10，要新茶', '红茶 礼盒 × 2', '周五前到', '绿茶 礼盒 × 3'),
    list('龙井 散装 × 1', '，要新茶', '周五前到'),
  ],
] as const)('a purchase list comes in place of, or below, %s', ([, typed, then]) => {
  expect(withPurchases(typed, [purchaseLine('龙井\n', '散装', 1)])).toBe(then)
})
