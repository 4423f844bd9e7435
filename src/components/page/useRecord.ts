import type { RecordKind } from '@contract/changes'
import { computed, onBeforeUnmount, ref, shallowRef, type ShallowRef } from 'vue'
import { whenOnline } from '@/platform/system'
import { shownToast } from '@/platform/toast'
import { onChanged } from '@/shell/changes'
import { failureWords, isFinal, isRefusal } from '@/shell/post'
import { questions } from '@/shell/session'
import { usePage } from './usePage'

export interface RecordOptions<Entry> {
  eachShow?: boolean
  known?: Entry
  over?: (entry: Entry) => string | undefined
  shows?: { [Kind in RecordKind]?: string | true }
}

/**
 * The one record that a page shows, drawn by `<RecordView :source>`. `load` fails when the server refuses. `shows` names
 * the records of which it is made, each by its id, or `true` for all of a kind: when one of them changes, here or elsewhere,
 * it is loaded anew. What is shown stays until the new record comes, or a refusal, whose words stand in its place then. With
 * `eachShow` it is loaded anew whenever the page comes to the top. `known` is shown meanwhile: what the phone has of the
 * record already. For a page on which something is done with the record, `over` says why that can't be done any more; this
 * stands there in place of the page's form.
 */
export function useRecord<Entry>(
  load: () => Promise<Entry>,
  { eachShow = false, known, over, shows = {} }: RecordOptions<Entry> = {},
) {
  const { expose, showToast, onShow, hasLeft } = usePage()
  const record = shallowRef(known) as ShallowRef<Entry | undefined>
  /** Stands in place of the record: why there is none, or none for the person any more. */
  const failure = ref('')
  const mayRetry = ref(true)
  /** The last question has failed: what is shown may be old, or only what was known. */
  let missed = false
  const asked = questions()
  let newest: Promise<void>
  /** Ends when what was asked for last has come. */
  const reloadData = () => (newest = loadAnew())

  async function loadAnew() {
    const isNewest = asked.begin()
    if (record.value === undefined) failure.value = ''
    missed = false
    try {
      const loaded = await load()
      if (!isNewest()) return newest
      failure.value = ''
      // Who has closed the page by what they have done needn't read on its way out that it is done.
      if (!hasLeft()) record.value = loaded
    } catch (error) {
      if (!isNewest()) return newest
      missed = true
      const words = failureWords(error)
      mayRetry.value = !isFinal(error)
      if (record.value === undefined || isRefusal(error)) failure.value = words
      // A toast about a failed change says enough.
      else if (!shownToast.value) showToast(words)
    }
  }

  for (const [kind, shown] of Object.entries(shows))
    onBeforeUnmount(
      onChanged(kind as RecordKind, (id) => {
        if (shown === true || id === undefined || shown === id) return reloadData()
      }),
    )
  whenOnline(() => missed && reloadData())
  expose({ reloadData, init: reloadData })
  if (eachShow) onShow(reloadData)
  else reloadData()
  const whyOver = over && computed(() => (record.value === undefined ? undefined : over(record.value)))
  return { record, failure, mayRetry, whyOver, reloadData }
}

export type RecordSource<Entry> = ReturnType<typeof useRecord<Entry>>
