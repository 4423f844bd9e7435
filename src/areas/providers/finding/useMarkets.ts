import type { Market } from '@contract/organisation'
import { same } from '@rules/addresses'
import { watch } from 'vue'
import { read } from '@/shell/http'
import { useEntries } from './useEntries'

/** The markets of a trade or branch. */
export function useMarkets(professionId: () => string) {
  const ask = () => read('market/getMarketList', { professionId: professionId() })
  const { entries: markets, emptyText, load, retry } = useEntries(ask, '这里还没有市场')
  watch(professionId, load, { immediate: true })
  return { markets, emptyText, retry }
}

/** Those that lie in the cities, city by city; without cities all. */
export const marketsIn = (markets: Market[], cityIds: string[]) =>
  cityIds.length
    ? cityIds.flatMap((cityId) => markets.filter((market) => same(market.cityAreaId, cityId)))
    : markets
