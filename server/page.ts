import type { PageAsk, PageData } from '@contract/calls'

/** One page of a list, the first one of ten when nothing else is asked. */
export function pageOf<Entry>(
  list: Entry[],
  { pageNo = 1, pageSize = 10 }: Partial<PageAsk>,
): PageData<Entry> {
  const [number, size] = [Math.max(1, Number(pageNo)), Math.min(200, Math.max(1, Number(pageSize)))]
  return {
    records: list.slice((number - 1) * size, number * size),
    total: list.length,
    pages: Math.ceil(list.length / size),
  }
}
