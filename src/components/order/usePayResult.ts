import { onBeforeUnmount, ref } from 'vue'
import { whenOnline } from '@/platform/system'
import { onChanged } from '@/shell/changes'

/** `late` is money on its way, `open` none that anybody knows of. */
export type PayState = 'asking' | 'paid' | 'returned' | 'late' | 'open'

interface Asking {
  /** How the payment stands, as the server's `state`; `round` counts from 1. */
  ask: (round: number) => Promise<number>
  /** Milliseconds from one question to the next; without it there is one, at once. */
  every?: number
}

const ends: Record<number, PayState> = { 1: 'paid', 3: 'returned' }
const onItsWay = 2
const rounds = 6

/**
 * Asks again and again whether a payment has arrived, and once more whenever the server tells of one or the network is back.
 * A late answer still counts; the page's end is the end of it.
 */
export function usePayResult({ ask, every }: Asking) {
  const state = ref<PayState>('asking')
  let timer: ReturnType<typeof setInterval> | undefined
  let round = 0
  let answer = 0
  const stop = () => clearInterval(timer)
  onBeforeUnmount(stop)

  async function question() {
    answer = await ask(round).catch(() => answer)
    const end = ends[answer]
    if (end) stop()
    if (end || (state.value === 'open' && answer === onItsWay)) state.value = end ?? 'late'
  }
  function giveUp() {
    stop()
    if (state.value === 'asking') state.value = answer === onItsWay ? 'late' : 'open'
  }
  function start() {
    stop()
    round = 0
    answer = 0
    state.value = 'asking'
    const next = () => {
      round++
      return question()
    }
    if (every) timer = setInterval(() => (round === rounds ? giveUp() : next()), every)
    else void next().then(giveUp)
  }
  const askOnce = () => Object.values(ends).includes(state.value) || question()
  onBeforeUnmount(onChanged('payment', askOnce))
  whenOnline(askOnce)
  start()
  return { state, start }
}
