import { answer } from '@/test-phone'
import { expect, test } from 'vitest'
import { searchStore } from './searchStore'

test('the words of lately stand once each, the newest first, and long ones with their beginning', () => {
  const cases: [searched: string[], kept: string[]][] = [
    [
      ['龙井', '红茶', '龙井'],
      ['龙井', '红茶'],
    ],
    [['', ' '], [' ']],
    [['1234567890'], ['1234567890']],
    [['12345678901', '12345678999'], ['123456789']],
    [[...'abcdefghijk'], [...'kjihgfedcb']],
  ]
  for (const [searched, kept] of cases) {
    searchStore.clearSearchHistory('goods')
    for (const word of searched) searchStore.saveSearchHistory('goods', word)
    expect(searchStore.getSearchHistory('goods')).toEqual(kept)
  }
  expect(searchStore.getSearchHistory('shop')).toEqual([])
})

test('hot words stay as they are where no new ones come', async () => {
  const hot = { goodsHot: ['龙井'], shopHot: [], supplyHot: [], orgInfoHot: ['青禾'] }
  answer({ 'search/getHotSearchTotal': hot })
  await searchStore.syncHotSearch()
  answer({ 'search/getHotSearchTotal': undefined })
  await searchStore.syncHotSearch().catch(() => {})
  expect((['goods', 'shop', 'org'] as const).map(searchStore.getHotSearch)).toEqual([['龙井'], [], ['青禾']])
})
