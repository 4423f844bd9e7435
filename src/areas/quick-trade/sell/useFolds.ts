import { reactive } from 'vue'
import { usePage } from '@/components/page/usePage'

/** Which goods of a list show their kinds, also after it was read anew. `anew` folds all when the person comes back. */
export function useFolds(anew: boolean) {
  const opened = reactive(new Set<string>())
  usePage().onShow(() => anew && opened.clear())
  return ({ quickGoodsCode }: { quickGoodsCode: string }) => ({
    open: opened.has(quickGoodsCode),
    'onUpdate:open': (open: boolean) =>
      void (open ? opened.add(quickGoodsCode) : opened.delete(quickGoodsCode)),
  })
}
