import { useRecord } from '@/components/page/useRecord'

/** The goods whose names hold what was searched for last, at first all. */
export function useGoodsSearch<Goods>(find: (words: string) => Promise<Goods[]>) {
  let words = ''
  const source = useRecord(() => find(words), { eachShow: true, shows: { quickGoods: true } })
  function search(typed: string) {
    words = typed
    return source.reloadData()
  }
  return { source, search }
}
