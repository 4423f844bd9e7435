import type { PageAsk, PageData } from '@contract/calls'
import type { Collection } from './database'

const whole = (asked: number, most: number) => Math.min(most, Math.max(1, Math.trunc(asked)))

/** One page of a list that can be counted and read from anywhere; the first ten when nothing else is asked. */
export function pageOf<Entry>(
  { pageNo = 1, pageSize = 10 }: Partial<PageAsk>,
  count: () => number,
  read: (limit: number, skip: number) => Entry[],
): PageData<Entry> {
  const [number, size] = [whole(pageNo, 1e6), whole(pageSize, 200)]
  const total = count()
  return { records: read(size, (number - 1) * size), total, pages: Math.ceil(total / size) }
}

/** One page of the records with these fields, the newest first. */
export const newestPage = <Entry>(
  records: Collection<Entry>,
  fields: Partial<Entry>,
  page: Partial<PageAsk>,
): PageData<Readonly<Entry>> =>
  pageOf(
    page,
    () => records.count(fields),
    (limit, skip) => records.newest(fields, limit, skip),
  )
