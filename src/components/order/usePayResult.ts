import { onBeforeUnmount, ref } from 'vue'

interface Asking {
  /** Whether the payment has arrived; `round` counts from 1. */
  ask: (round: number) => Promise<boolean>
  /** Milliseconds from one question to the next. */
  every: number
  rounds?: number
}

/** Asks again and again whether a payment has arrived. A late yes still counts; the page's end is the end of it. */
export function usePayResult({ ask, every, rounds = 6 }: Asking) {
  const state = ref<'asking' | 'paid' | 'open'>('asking')
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  onBeforeUnmount(stop)

  function start() {
    let round = 0
    stop()
    state.value = 'asking'
    timer = setInterval(async () => {
      if (round === rounds) {
        stop()
        state.value = 'open'
        return
      }
      if (!(await ask(++round).catch(() => false))) return
      stop()
      state.value = 'paid'
    }, every)
  }
  start()
  return { state, start }
}
