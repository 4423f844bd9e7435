import { expect, test } from 'vitest'
import { cartMark, steppedCount } from './cart'

test.each([
  [{ skuState: 1, saleNum: 3, cartNum: 3 }, ''],
  [{ skuState: 1, saleNum: 3, cartNum: 5 }, '库存不足'],
  [{ skuState: 4, saleNum: 0, cartNum: 1 }, '已售罄'],
])('%j: "%s"', (line, mark) => expect(cartMark(line)).toBe(mark))

test('fewer than the least are never asked for', () => {
  expect(steppedCount(0, 1, 5)).toBe(5)
  expect(steppedCount(5, 6, 5)).toBe(6)
  expect(steppedCount(5, 4, 5)).toBe(0)
})
