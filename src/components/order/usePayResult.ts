import { onBeforeUnmount, ref } from 'vue'

interface Asking {
  /** How the payment stands, as the server's `state`; `round` counts from 1. */
  ask: (round: number) => Promise<number>
  /** Milliseconds from one question to the next. */
  every: number
  rounds?: number
}

const ends: Record<number, 'paid' | 'returned'> = { 1: 'paid', 3: 'returned' }

/** Asks again and again whether a payment has arrived. A late answer still counts; the page's end is the end of it. */
export function usePayResult({ ask, every, rounds = 6 }: Asking) {
  const state = ref<'asking' | 'paid' | 'returned' | 'open'>('asking')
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
      const end = ends[await ask(++round).catch(() => 0)]
      if (!end) return
      stop()
      state.value = end
    }, every)
  }
  start()
  return { state, start }
}
