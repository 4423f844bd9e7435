import type { PageAsk, PageData } from '@contract/calls'
import { computed, ref } from 'vue'
import { usePagedList } from '@/components/list/usePagedList'

export interface GoodsAsked extends PageAsk {
  quickGoodsName: string
}

/** The goods whose names hold what was searched for last, at first all. */
export function useGoodsSearch<Goods extends { quickGoodsCode: string }>(
  find: (asked: GoodsAsked) => Promise<PageData<Goods>>,
) {
  const words = ref('')
  const source = usePagedList<Goods>(
    'quickGoodsCode',
    (pageNo, pageSize) => find({ pageNo, pageSize, quickGoodsName: words.value }),
    { shows: 'quickGoods' },
  )
  function search(typed: string) {
    words.value = typed
    return source.search()
  }
  /** How many there are, once that is known. */
  const total = computed(() => (source.state.answered ? source.state.total : undefined))
  return { source, words, total, search }
}

export type GoodsSearch<Goods extends { quickGoodsCode: string }> = ReturnType<typeof useGoodsSearch<Goods>>
