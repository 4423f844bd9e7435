import type { Market } from '@contract/organisation'
import { same } from '@rules/addresses'
import { shallowRef, watch } from 'vue'
import { read } from '@/shell/http'
import { questions } from '@/shell/session'

/** The markets of a trade or branch; undefined until they have come. */
export function useMarkets(professionId: () => string) {
  const markets = shallowRef<Market[]>()
  const asked = questions()
  async function load(professionId: string) {
    const isNewest = asked.begin()
    markets.value = undefined
    const list = await read('market/getMarketList', { professionId }).catch(() => undefined)
    if (isNewest()) markets.value = list
  }
  watch(professionId, load, { immediate: true })
  return markets
}

/** Those that lie in the cities, city by city; without cities all. */
export const marketsIn = (markets: Market[], cityIds: string[]) =>
  cityIds.length
    ? cityIds.flatMap((cityId) => markets.filter((market) => same(market.cityAreaId, cityId)))
    : markets
