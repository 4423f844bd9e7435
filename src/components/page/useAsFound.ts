import { watch } from 'vue'
import { refuse } from '@/components/form/useSend'
import { isRefusal } from '@/shell/post'
import type { RecordSource } from './useRecord'

/**
 * For what a person does with a record outside the app, such as packing goods or sending money: gives a way to send what the
 * record said when they found it, though the page shows what it says by now. Once the server has refused that, they look anew.
 */
export function useAsFound<Entry>({ record, reloadData }: RecordSource<Entry>) {
  let found: Entry | undefined
  watch(record, (entry) => (found ??= entry), { immediate: true })
  return async (send: (found: Entry) => Promise<unknown>) => {
    if (!found) throw refuse('内容还没有加载，请稍后再试')
    try {
      await send(found)
    } catch (error) {
      if (isRefusal(error)) {
        await reloadData()
        found = record.value
      }
      throw error
    }
  }
}
