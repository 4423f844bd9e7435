import { onBeforeUnmount, ref } from 'vue'

/** `late` is money on its way, `open` none that anybody knows of. */
export type PayState = 'asking' | 'paid' | 'returned' | 'late' | 'open'

interface Asking {
  /** How the payment stands, as the server's `state`; `round` counts from 1. */
  ask: (round: number) => Promise<number>
  /** Milliseconds from one question to the next. */
  every: number
  rounds?: number
}

const ends: Record<number, 'paid' | 'returned'> = { 1: 'paid', 3: 'returned' }
const onItsWay = 2

/** Asks again and again whether a payment has arrived. A late answer still counts; the page's end is the end of it. */
export function usePayResult({ ask, every, rounds = 6 }: Asking) {
  const state = ref<PayState>('asking')
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  onBeforeUnmount(stop)

  function start() {
    let round = 0
    let answer = 0
    stop()
    state.value = 'asking'
    timer = setInterval(async () => {
      if (round === rounds) {
        stop()
        state.value = answer === onItsWay ? 'late' : 'open'
        return
      }
      answer = await ask(++round).catch(() => answer)
      const end = ends[answer]
      if (!end) return
      stop()
      state.value = end
    }, every)
  }
  start()
  return { state, start }
}
