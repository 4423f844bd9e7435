import type { PageData } from '@contract/calls'
import type { RecordKind } from '@contract/changes'
import { onBeforeUnmount, reactive, shallowRef } from 'vue'
import { usePage } from '@/components/page/usePage'
import { wait } from '@/platform/wait'
import { onChanged } from '@/shell/changes'
import { failureWords } from '@/shell/post'
import { questions } from '@/shell/session'

export const pageSize = 20
/** A page counts as shown after a moment, so that quick answers don't make the list flicker. */
const settleTime = 500

/**
 * A list that grows page by page. `key` names the field that tells one record from another. `load` asks for one page
 * (its number from 1, its size) and fails when the server refuses. The list keeps what it shows when a page fails, and
 * drops late answers to what was asked before a reset. `shows` says which records the rows are: one that changes, here or
 * elsewhere, is read anew in its place, leaves the list or comes into it.
 */
export function usePagedList<Entry>(
  key: keyof Entry,
  load: (pageNo: number, size: number) => Promise<PageData<Entry>>,
  { shows }: { shows?: RecordKind } = {},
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
    /** The last page is in. */
    finished: false,
    /** The first page has been answered at least once. */
    answered: false,
    /** What is shown was found for something else than is asked for now. */
    outdated: false,
  })
  let shownPages = 0
  const asked = questions()
  const lists = questions()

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
      // What has come to the list since moves the end of the last page into this one.
      const known = new Set(before.map(keyOf))
      records.value = [...before, ...page.records.filter((record) => !known.has(keyOf(record)))]
      shownPages = pageNo
      state.answered = true
      state.outdated = false
      await wait(settleTime)
      if (!isNewest()) return
      state.finished = pageNo >= page.pages || !page.records.length
    } catch (error) {
      if (!isNewest()) return
      console.warn('a page of a list failed', error)
      state.failed = true
      state.failure = failureWords(error)
    }
    state.loading = false
    state.pulling = false
  }

  /** Loads the first page again; what is shown stays until it comes. */
  function downCallback() {
    lists.begin()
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

  /** Reads the page on which a record stands, or would stand when it is new, and keeps all others as they are. */
  async function reread(id: string) {
    const isNewest = asked.begin(id)
    const isSameList = lists.begin()
    const place = records.value.findIndex((record) => keyOf(record) === id)
    const first = Math.floor(Math.max(place, 0) / pageSize) + 1
    const found: Entry[] = []
    // What has come to the list since may have moved it into the next page.
    for (const pageNo of place < 0 ? [first] : [first, first + 1]) {
      const page = await load(pageNo, pageSize)
      if (!isNewest() || !isSameList()) return
      found.push(...page.records)
      if (found.some((record) => keyOf(record) === id) || pageNo >= page.pages) break
    }
    const fresh = new Set([id, ...found.map(keyOf)])
    const rest = (rows: Entry[]) => rows.filter((record) => !fresh.has(keyOf(record)))
    const start = (first - 1) * pageSize
    const before = records.value.length
    records.value = [...rest(records.value.slice(0, start)), ...found, ...rest(records.value.slice(start))]
    if (records.value.length >= before) return
    // The next page has moved up.
    shownPages = Math.min(shownPages, Math.floor(records.value.length / pageSize))
    if (!state.finished) await upCallback()
  }

  if (shows)
    onBeforeUnmount(
      onChanged(shows, async (id) => {
        if (id === undefined || !state.answered) return downCallback()
        await reread(id).catch((error) => console.warn('a row was not read anew', error))
      }),
    )

  /** Shows a record that was read anew in its old place, also where it would not be found any more. */
  function renew(record: Entry) {
    records.value = records.value.map((shown) => (keyOf(shown) === keyOf(record) ? record : shown))
  }

  usePage().expose({ downCallback, reloadData: downCallback })
  return { records, keyOf, state, downCallback, upCallback, search, renew }
}

export type PagedListSource<Entry> = ReturnType<typeof usePagedList<Entry>>
