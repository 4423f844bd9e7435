import '@/test-phone'
import type { OwnGoods } from '@contract/shop/goods'
import { expect, test } from 'vitest'
import { useSkuEdits } from './useSkuEdits'

const kind = { sellPrice: 9, marketPrice: 9, minBuyNum: 1, state: 1, skuImgUrl: '' }

test('only the kinds that were changed are sent: a colleague may have changed the others', () => {
  const goodsSkus = ['a', 'b', 'c'].map((goodsSkuCode) => ({ ...kind, goodsSkuCode }))
  const { edit, setNumbers, toSend } = useSkuEdits(() => ({ goodsSkus }) as unknown as OwnGoods)
  setNumbers('a', ['20', '18.5', '2'])
  edit('c', { imgUrl: 'new.jpg' })
  const sent = toSend()
  expect(JSON.parse(sent.goodsSkus)).toMatchObject([
    { goodsSkuCode: 'a', marketPrice: '20', sellPrice: '18.5', minBuyNum: '2', imgState: 0 },
    { goodsSkuCode: 'c', sellPrice: 9, imgState: 1, skuImgFileName: 'sku_c' },
  ])
  expect(sent.files).toEqual([{ name: 'sku_c', uri: 'new.jpg' }])
})
