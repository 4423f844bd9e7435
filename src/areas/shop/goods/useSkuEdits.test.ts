import '@/test-phone'
import type { OwnGoods } from '@contract/shop/goods'
import { expect, test, vi } from 'vitest'
import { ref, shallowRef } from 'vue'
import type { RecordSource } from '@/components/page/useRecord'
import { useSkuEdits } from './useSkuEdits'

vi.mock('@/components/form/useLeaveQuestion', () => ({ useLeaveQuestion: () => {} }))

const kind = { specValue: '绿茶', sellPrice: 9, marketPrice: 20, minBuyNum: 1, state: 1, skuImgUrl: '' }
const goodsWith = (fields = {}) =>
  ({
    seen: JSON.stringify(fields),
    goodsSkus: ['a', 'b', 'c'].map((goodsSkuCode) => ({ ...kind, goodsSkuCode, ...fields })),
  }) as unknown as OwnGoods

test('only the kinds that were changed are sent, with what a colleague has changed of them', async () => {
  const record = shallowRef(goodsWith())
  const source = { record, reloadData: () => {} } as unknown as RecordSource<OwnGoods>
  const { edit, setNumbers, save } = useSkuEdits(source)
  setNumbers('a', ['20', '9', '2'])
  edit('c', { imgUrl: 'new.jpg' })
  record.value = goodsWith({ sellPrice: 15 })
  const sent = ref<object[]>([])
  await save(async ({ goodsSkus }, files) => (sent.value = [...JSON.parse(goodsSkus), ...files]))
  expect(sent.value).toMatchObject([
    { goodsSkuCode: 'a', marketPrice: '20', sellPrice: '15', minBuyNum: '2', imgState: 0 },
    { goodsSkuCode: 'c', sellPrice: '15', imgState: 1, skuImgFileName: 'sku_c' },
    { name: 'sku_c', uri: 'new.jpg' },
  ])
})
