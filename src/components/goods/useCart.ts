import { cartMark, type CartLine } from '@rules/cart'
import { costOf, sumOf } from '@rules/money'
import { computed, ref } from 'vue'
import { withoutAnswer } from '@/components/form/useSend'
import { useTicks } from '@/components/list/useTicks'
import { usePage } from '@/components/page/usePage'
import type { RecordSource } from '@/components/page/useRecord'
import { toast } from '@/platform/toast'

/**
 * The lines of a cart, which comes in groups: ticked to be bought or, while it is `editing`, to be taken out, also those that
 * cannot be bought. Pulled down, the page reads it anew.
 */
export function useCart<Line extends CartLine & { sellPrice: number }>(
  { record, reloadData }: RecordSource<{ items: Line[] }[]>,
  idOf: (line: Line) => string,
  drop: (ids: string[]) => Promise<unknown>,
  question: { title: string; content?: string },
) {
  const { showModal, onPullDown } = usePage()
  const lines = computed(() => record.value?.flatMap(({ items }) => items) ?? [])
  const editing = ref(false)
  onPullDown(async () => {
    await reloadData()
    editing.value = false
  })
  const ticks = useTicks(
    () => lines.value,
    idOf,
    (line) => editing.value || !cartMark(line),
  )
  const { ticked } = ticks
  const total = computed(() =>
    sumOf(...ticked.value.map(({ sellPrice, cartNum }) => costOf(sellPrice, cartNum))),
  )

  function remove() {
    if (!ticked.value.length) return toast('请选择要删除的商品')
    showModal({
      ...question,
      showCancelButton: true,
      async confirm(close) {
        await drop(ticked.value.map(idOf)).catch(withoutAnswer('删除失败'))
        editing.value = false
        close()
        toast('删除成功')
      },
    })
  }

  return { ...ticks, lines, editing, total, remove }
}
