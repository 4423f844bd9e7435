import { cartMark, type CartLine } from '@rules/cart'
import { costOf, sumOf } from '@rules/money'
import { computed, ref } from 'vue'
import { withoutAnswer } from '@/components/form/useSend'
import { useTicks } from '@/components/list/useTicks'
import { usePage } from '@/components/page/usePage'
import { toast } from '@/platform/toast'

/** The lines of a cart, ticked to be bought or, while it is `editing`, to be taken out: also those that cannot be bought. */
export function useCart<Line extends CartLine & { sellPrice: number }>(
  lines: () => readonly Line[],
  idOf: (line: Line) => string,
  drop: (ids: string[]) => Promise<unknown>,
  question: { title: string; content?: string },
) {
  const { showModal } = usePage()
  const editing = ref(false)
  const ticks = useTicks(lines, idOf, (line) => editing.value || !cartMark(line))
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

  return { ...ticks, lines: computed(lines), editing, total, remove }
}
