import type { Market } from '@contract/organisation'
import { same } from '@rules/addresses'
import { computed, ref, shallowRef, watch } from 'vue'
import { read } from '@/shell/http'
import { questions } from '@/shell/session'

/** The markets of a trade or branch. */
export function useMarkets(professionId: () => string) {
  /** Undefined until they have come. */
  const markets = shallowRef<Market[]>()
  const failed = ref(false)
  const asked = questions()

  async function load() {
    const isNewest = asked.begin()
    markets.value = undefined
    failed.value = false
    const ask = { professionId: professionId() }
    const list = await read('market/getMarketList', ask).catch(() => undefined)
    if (!isNewest()) return
    markets.value = list
    failed.value = !list
  }
  watch(professionId, load, { immediate: true })

  /** What stands where there is no market to choose. */
  const emptyText = computed(() => {
    if (failed.value) return '加载失败，请检查网络'
    return markets.value ? '这里还没有市场' : '加载中...'
  })
  const retry = () => void (failed.value && load())
  return { markets, emptyText, retry }
}

/** Those that lie in the cities, city by city; without cities all. */
export const marketsIn = (markets: Market[], cityIds: string[]) =>
  cityIds.length
    ? cityIds.flatMap((cityId) => markets.filter((market) => same(market.cityAreaId, cityId)))
    : markets
