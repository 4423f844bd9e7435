import type { PageAsk, PageData } from '@contract/calls'
import type { Collection, Fields } from './database'

const whole = (asked: number, most: number) => Math.min(most, Math.max(1, Math.trunc(asked)))

/** Beyond what is shown, this many are counted: nobody waits for the number of a million. */
const counted = 1000

/** One page of a list that can be counted and read from anywhere; the first ten when nothing else is asked. */
export function pageOf<Entry>(
  { pageNo = 1, pageSize = 10 }: Partial<PageAsk>,
  count: (most: number) => number,
  read: (limit: number, skip: number) => Entry[],
): PageData<Entry> {
  const [number, size] = [whole(pageNo, 1e6), whole(pageSize, 200)]
  const skip = (number - 1) * size
  const total = count(skip + size + counted)
  // To find that there is nothing, a search may have gone through everything: it needn't do so again.
  return { records: total > skip ? read(size, skip) : [], total, pages: Math.ceil(total / size) }
}

/** The same page, with each record as somebody reads it. */
export const mapPage = <Entry, Shown, Page extends PageData<Entry>>(
  page: Page & PageData<Entry>,
  view: (record: Entry) => Shown,
) => ({ ...page, records: page.records.map(view) })

/** One page of the records with these fields, the newest first. */
export const newestPage = <Entry>(
  records: Collection<Entry>,
  fields: Fields<Entry>,
  page: Partial<PageAsk>,
): PageData<Readonly<Entry>> =>
  pageOf(
    page,
    (most) => records.count(fields, most),
    (limit, skip) => records.newest(fields, limit, skip),
  )
