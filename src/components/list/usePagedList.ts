import type { PageData } from '@contract/calls'
import type { RecordKind } from '@contract/changes'
import { onBeforeUnmount, reactive, shallowRef } from 'vue'
import { usePage } from '@/components/page/usePage'
import { whenOnline } from '@/platform/system'
import { wait } from '@/platform/wait'
import { onChanged } from '@/shell/changes'
import { failureWords, isFinal, isRefusal } from '@/shell/post'
import { questions } from '@/shell/session'

const pageSize = 20
/** A page counts as shown after a moment, so that quick answers don't make the list flicker. */
const settleTime = 500

/**
 * A list that grows page by page. `key` names the field that tells one record from another. `load` asks for one page
 * (its number from 1, its size) and fails when the server refuses. The list keeps what it shows when no answer comes, and
 * drops late ones to what was asked before a reset. `shows` says which records the rows are: one that changes, here or
 * elsewhere, is read anew in its place, leaves the list or comes into it.
 */
export function usePagedList<Entry>(
  key: keyof Entry,
  load: (pageNo: number, size: number) => Promise<PageData<Entry>>,
  { shows = [] }: { shows?: RecordKind | readonly RecordKind[] } = {},
) {
  const keyOf = (record: Entry) => String(record[key])
  const records = shallowRef<Entry[]>([])
  const state = reactive({
    /** A pull-down is under way. */
    pulling: false,
    loading: false,
    failed: false,
    /** What the person reads of it. */
    failure: '',
    mayRetry: true,
    /** The last page is in. */
    finished: false,
    /** The first page has been answered at least once. */
    answered: false,
    /** What is shown was found for something else than is asked for now. */
    outdated: false,
    /** How many records the server has found. */
    total: 0,
  })
  let shownPages = 0
  /** Rises when the list begins anew. */
  let listNo = 0
  const asked = questions()

  /** Without an answer, what was shown stays. It goes when the server refuses the list. */
  function fail(error: unknown) {
    console.warn('a page of a list failed', error)
    state.failed = true
    state.failure = failureWords(error)
    state.mayRetry = !isFinal(error)
    if (!isRefusal(error)) return
    records.value = []
    shownPages = 0
    state.answered = false
  }

  async function upCallback() {
    if (state.loading) return
    const isNewest = asked.begin()
    state.loading = true
    state.failed = false
    const pageNo = shownPages + 1
    try {
      const page = await load(pageNo, pageSize)
      if (!isNewest()) return
      const before = pageNo === 1 ? [] : records.value
      // Records that are new in the list have moved some of the last page into this one.
      const known = new Set(before.map(keyOf))
      records.value = [...before, ...page.records.filter((record) => !known.has(keyOf(record)))]
      shownPages = pageNo
      state.total = page.total
      state.answered = true
      state.outdated = false
      await wait(settleTime)
      if (!isNewest()) return
      state.finished = pageNo >= page.pages || !page.records.length
    } catch (error) {
      if (!isNewest()) return
      fail(error)
    }
    state.loading = false
    state.pulling = false
  }

  /** Loads the first page again; what is shown stays until it comes. */
  function downCallback() {
    listNo++
    shownPages = 0
    state.loading = false
    state.finished = false
    return upCallback()
  }

  /** Asks for something else than before. */
  function search() {
    state.outdated = true
    return downCallback()
  }

  /** The pages from one to another, as they are now; ends early with the record that is looked for. */
  async function readPages(first: number, last: number, id?: string) {
    const list = listNo
    const found = new Map<string, Entry>()
    for (let pageNo = first; ; pageNo++) {
      const page = await load(pageNo, pageSize)
      if (list !== listNo) return
      state.total = page.total
      for (const record of page.records) found.set(keyOf(record), record)
      const isLast = pageNo >= page.pages
      if (isLast || pageNo >= last || found.has(id!)) return { found, pageNo, isLast }
    }
  }

  /** Reads the page on which a record stands, and keeps all others as they are. */
  async function rereadOne(id: string, place: number) {
    const isNewest = asked.begin(id)
    const { total } = state
    const first = Math.floor(place / pageSize) + 1
    // Records that are new in the list may have moved it into the next page.
    const read = await readPages(first, first + 1, id)
    if (!read || !isNewest()) return
    // There are as many records as before, so it is on another page.
    if (!read.found.has(id) && state.total >= total) return rereadAll()
    const rest = (rows: Entry[]) =>
      rows.filter((record) => keyOf(record) !== id && !read.found.has(keyOf(record)))
    const start = (first - 1) * pageSize
    const before = records.value.length
    records.value = [
      ...rest(records.value.slice(0, start)),
      ...read.found.values(),
      ...rest(records.value.slice(start)),
    ]
    if (records.value.length >= before) return
    // The next page has moved up.
    shownPages = Math.min(shownPages, Math.floor(records.value.length / pageSize))
    if (!state.finished) await upCallback()
  }

  let hasMore = false
  let rereading: Promise<void> | undefined
  /** Reads all shown pages anew, once for all changes that come meanwhile. The person stays where they have scrolled to. */
  function rereadAll() {
    hasMore = true
    return (rereading ??= (async () => {
      try {
        while (hasMore) {
          hasMore = false
          const shown = shownPages
          // In a list that is shown whole, a new record may begin one more page.
          const read = await readPages(1, Math.max(1, shown + (state.finished ? 1 : 0)))
          if (!read) continue
          // A further page has come meanwhile.
          if (shownPages > shown) hasMore = true
          if (hasMore) continue
          records.value = [...read.found.values()]
          shownPages = read.pageNo
          state.finished = read.isLast
        }
      } finally {
        rereading = undefined
      }
    })())
  }

  async function follow(id?: string) {
    if (!state.answered || state.outdated) return downCallback()
    const place = records.value.findIndex((record) => keyOf(record) === id)
    const read = id !== undefined && place >= 0 ? rereadOne(id, place) : rereadAll()
    try {
      await read
    } catch (error) {
      if (isRefusal(error)) return fail(error)
      console.warn('a list was not read anew', error)
    }
    if (id === undefined && state.failed) void upCallback()
  }
  for (const kind of [shows].flat()) onBeforeUnmount(onChanged(kind, follow))
  whenOnline(() => state.failed && upCallback())

  usePage().expose({ downCallback, reloadData: downCallback })
  return { records, keyOf, state, downCallback, upCallback, search }
}

export type PagedListSource<Entry> = ReturnType<typeof usePagedList<Entry>>

/** The same list below a search box: pulled down, it looks for what stands there by then. `search` begins with that. */
export const pulledWithBox = <Entry>(
  source: PagedListSource<Entry>,
  isTypedAnew: () => boolean,
  search: () => unknown,
): PagedListSource<Entry> => ({
  ...source,
  async downCallback() {
    await (isTypedAnew() ? search() : source.downCallback())
  },
})
