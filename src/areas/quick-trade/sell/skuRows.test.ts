import { expect, test } from 'vitest'
import { sentSkus, withSku, withState, type SkuRow } from './skuRows'

const loaded: SkuRow = { quickGoodsSkuCode: '7', skuName: '250克', minSellNum: 5, sellPrice: 10, state: 1 }
const typed = { skuName: '357克', minSellNum: '2', sellPrice: null }

test('a loaded kind that was edited twice and taken off the shelf is sent once, with all its fields', () => {
  const edited = withSku(withSku([loaded], { ...typed, sellPrice: 10 }, 0), { ...typed, sellPrice: 10 }, 0)
  expect(JSON.parse(sentSkus(withState(edited, 0), [loaded]))).toEqual([
    { quickGoodsSkuCode: '7', skuName: '357克', minSellNum: '2', sellPrice: 10, state: 0, type: 'update' },
  ])
})

test('a new kind stands on top and stays new; untouched ones are sent as they came', () => {
  const rows = withSku(withSku([loaded], typed), { ...typed, skuName: '散装' }, 0)
  expect(JSON.parse(sentSkus(rows, [loaded]))).toEqual([{ type: 'add', ...typed, skuName: '散装' }, loaded])
})
