import { toggled } from '@rules/lists'
import { computed, ref, watch } from 'vue'

/**
 * Rows to tick one by one, in groups and all at once. Only those that `free` names count: whoever is not free any more
 * has no tick, and a group is ticked once all its free rows are.
 */
export function useTicks<Row>(
  rows: () => readonly Row[],
  idOf: (row: Row) => string,
  free: (row: Row) => boolean,
) {
  const marked = ref<string[]>([])
  const isTicked = (row: Row) => free(row) && marked.value.includes(idOf(row))
  const ticked = computed(() => rows().filter(isTicked))
  // Free again, it waits for a tap.
  watch(
    () => rows().filter((row) => !free(row)),
    (held) => {
      const ids = new Set(held.map(idOf))
      if (marked.value.some((id) => ids.has(id))) marked.value = marked.value.filter((id) => !ids.has(id))
    },
  )

  const isFree = (group: readonly Row[]) => group.some(free)
  const areTicked = (group: readonly Row[]) => isFree(group) && group.filter(free).every(isTicked)
  function toggleAll(group: readonly Row[]) {
    const ids = group.map(idOf)
    const others = marked.value.filter((id) => !ids.includes(id))
    marked.value = areTicked(group) ? others : [...others, ...group.filter(free).map(idOf)]
  }

  return {
    ticked,
    isTicked,
    toggle: (row: Row) => (marked.value = toggled(marked.value, idOf(row))),
    isFree,
    areTicked,
    toggleAll,
    tickAll: (on: boolean) => (marked.value = on ? rows().filter(free).map(idOf) : []),
  }
}
