import type { PageAsk, PageData } from '@contract/calls'
import type { Collection } from './database'

const whole = (asked: number, most: number) => Math.min(most, Math.max(1, Math.trunc(asked)))

/** One page of the records with these fields, the newest first; the first ten when nothing else is asked. */
export function newestPage<Entry>(
  records: Collection<Entry>,
  fields: Partial<Entry>,
  { pageNo = 1, pageSize = 10 }: Partial<PageAsk>,
): PageData<Readonly<Entry>> {
  const [number, size] = [whole(pageNo, 1e6), whole(pageSize, 200)]
  const total = records.count(fields)
  return {
    records: records.newest(fields, size, (number - 1) * size),
    total,
    pages: Math.ceil(total / size),
  }
}
