import { ref } from 'vue'

/** Sends once at a time: busy until the answer or the failure, and deaf meanwhile. */
export function useSend<Values extends unknown[]>(run: (...values: Values) => Promise<unknown>) {
  const busy = ref(false)
  async function send(...values: Values) {
    if (busy.value) return
    busy.value = true
    try {
      await run(...values)
    } finally {
      busy.value = false
    }
  }
  return { busy, send }
}
