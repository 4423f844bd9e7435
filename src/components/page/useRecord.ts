import { ref, shallowRef } from 'vue'
import { shownToast } from '@/platform/toast'
import { CallFailure } from '@/shell/post'
import { questions } from '@/shell/session'
import { usePage } from './usePage'

/**
 * The one record that a page shows, drawn by `<RecordView :source>`. `load` fails when the server refuses. Other pages
 * may call `reloadData`, or `init`; what is shown stays until the new record comes. With `eachShow` it is loaded anew
 * whenever the page comes to the top. `known` is shown meanwhile: what the phone has of the record already.
 */
export function useRecord<Entry>(
  load: () => Promise<Entry>,
  { eachShow = false, known }: { eachShow?: boolean; known?: Entry } = {},
) {
  const { expose, showToast, onShow } = usePage()
  const record = shallowRef(known)
  /** Why there is no record. */
  const failure = ref('')
  const asked = questions()

  async function reloadData() {
    const isNewest = asked.begin()
    failure.value = ''
    try {
      const loaded = await load()
      if (isNewest()) record.value = loaded
    } catch (error) {
      if (!isNewest()) return
      const words = (error instanceof CallFailure && error.msg) || '加载失败，请检查网络'
      if (record.value === undefined) failure.value = words
      // Who reads at this moment that a change has failed needs no second reason.
      else if (!shownToast.value) showToast(words)
    }
  }

  expose({ reloadData, init: reloadData })
  if (eachShow) onShow(reloadData)
  else reloadData()
  return { record, failure, reloadData }
}

export type RecordSource<Entry> = ReturnType<typeof useRecord<Entry>>
