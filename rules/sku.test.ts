import { describe, expect, test } from 'vitest'
import { chosenSku, isOffered, skuFault, type Sku } from './sku'

const specs = [
  { specName: '颜色', specValues: [{ specValue: '红' }, { specValue: '蓝' }] },
  { specName: '尺码', specValues: [{ specValue: 'S' }, { specValue: 'M' }] },
]
const kind = (skuAttrs: string[], saleNum = 5, minBuyNum = 1): Sku => ({
  goodsSkuCode: skuAttrs.join(),
  specValue: skuAttrs.join(),
  skuAttrs,
  sellPrice: 10,
  skuImgUrl: '',
  saleNum,
  minBuyNum,
})
const skus = [kind(['红', 'S'], 5, 3), kind(['蓝', 'M'], 0)]

describe('choosing a kind of some goods', () => {
  test('offers what goes with the other choices, also when it is sold out', () => {
    const [colour, size] = specs
    expect(isOffered(skus, {}, size!, 'M')).toBe(true)
    expect(isOffered(skus, { 颜色: '红' }, size!, 'M')).toBe(false)
    expect(isOffered(skus, { 颜色: '红' }, colour!, '蓝')).toBe(true)
  })

  test.each([
    [{}, 1, '请选择:颜色'],
    [{ 颜色: '红' }, 1, '请选择:尺码'],
    [{ 颜色: '红', 尺码: 'S' }, 2, '最低购买数为:3'],
    [{ 颜色: '红', 尺码: 'S' }, 3, ''],
    [{ 颜色: '蓝', 尺码: 'M' }, 1, '已售罄无法购买'],
    [{ 颜色: '红', 尺码: 'M' }, 1, '已售罄无法购买'],
  ])('%j, %i pieces: "%s"', (wishes, count, fault) => {
    expect(skuFault(specs, skus, wishes, count)).toBe(fault)
  })

  test('goods without specs have no kind to buy', () => {
    expect(chosenSku([], skus, {})).toBeUndefined()
    expect(skuFault([], skus, {}, 1)).toBe('已售罄无法购买')
  })
})
