import { computed, shallowRef } from 'vue'

/** The row with which something is done, as its list has it by now; where it has gone from there, as it was last. */
export function useRow<Row extends object>(rows: () => readonly Row[] | undefined, id: keyof Row) {
  const chosen = shallowRef<Row>()
  return computed({
    get: () => rows()?.find((row) => row[id] === chosen.value?.[id]) ?? chosen.value,
    set: (row) => (chosen.value = row),
  })
}
