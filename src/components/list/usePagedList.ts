import type { PageData } from '@contract/calls'
import { reactive, shallowRef } from 'vue'
import { usePage } from '@/components/page/usePage'
import { wait } from '@/platform/wait'
import { questions } from '@/shell/session'

export const pageSize = 20
/** A page counts as shown after a moment, so that quick answers don't make the list flicker. */
const settleTime = 500

/**
 * A list that grows page by page. `key` names the field that tells one record from another. `load` asks for one page
 * (its number from 1, its size) and fails when the server refuses. The list keeps what it shows when a page fails, and
 * drops late answers to what was asked before a reset.
 */
export function usePagedList<Entry>(
  key: keyof Entry,
  load: (pageNo: number, size: number) => Promise<PageData<Entry>>,
) {
  const keyOf = (record: Entry) => String(record[key])
  const records = shallowRef<Entry[]>([])
  const state = reactive({
    /** A pull-down is under way. */
    pulling: false,
    loading: false,
    failed: false,
    /** The last page is in. */
    finished: false,
    /** The first page has been answered at least once. */
    answered: false,
    /** What is shown was found for something else than is asked for now. */
    outdated: false,
  })
  let shownPages = 0
  const asked = questions()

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
    }
    state.loading = false
    state.pulling = false
  }

  /** Loads the first page again; what is shown stays until it comes. */
  function downCallback() {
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

  /** Shows a record that was read anew in its old place, also where it would not be found any more. */
  function renew(record: Entry) {
    records.value = records.value.map((shown) => (keyOf(shown) === keyOf(record) ? record : shown))
  }

  usePage().expose({ downCallback, reloadData: downCallback })
  return { records, keyOf, state, downCallback, upCallback, search, renew }
}

export type PagedListSource<Entry> = ReturnType<typeof usePagedList<Entry>>
