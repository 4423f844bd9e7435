import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { toast } from '@/platform/toast'
import { CallFailure, hadNoAnswer, isRefusal } from '@/shell/post'
import { showMissing } from './showMissing'

export interface Telling {
  /** What the person reads where no answer comes. */
  noAnswer?: string
  /** Shows why the server, or a check on the phone, has refused; else a toast does. */
  refused?: (refusal: CallFailure) => unknown
  /** Reads anew what the page shows, which others have changed where the server refuses. */
  reload?: () => unknown
}

/** To be thrown by a check on the phone: the person is told as if the server had refused. */
export const refuse = (msg: string, code = 0) => new CallFailure(msg, code)

/** For the `catch` of a change: these words stand before what the server says where it refuses. */
export const withPrefix = (words: string) => (error: unknown) => {
  throw isRefusal(error) ? new CallFailure(words + error.msg, error.code) : error
}

/** For the `catch` of a change: what the person reads where no answer comes. */
export const withoutAnswer = (words: string) => (error: unknown) => {
  throw hadNoAnswer(error) ? refuse(words) : error
}

/** Takes away the words about the last failure, once something else has worked. */
let takeBack = () => {}
const tell = (words: string) => void (takeBack = toast(words))

/** Waits for a change; says so where it is refused or no answer comes. */
export async function attempt(change: Promise<unknown>, telling: Telling = {}) {
  const { noAnswer = '操作失败，请检查网络', refused = ({ msg }) => tell(msg) } = telling
  // Only the words from before: what the change itself says of a failure stays.
  const takeBackFormer = takeBack
  try {
    await change
    takeBackFormer()
  } catch (error) {
    if (!(error instanceof CallFailure)) throw error
    if (error.code === undefined) return tell(noAnswer)
    showMissing(error.msg)
    refused(error)
    telling.reload?.()
  }
}

/**
 * Sends once at a time: busy until the answer or the failure, and deaf meanwhile. `run` ends at the first call that
 * fails, and the person is told why; so what follows a call in it happens only once the server has agreed.
 */
export function useSend<Values extends unknown[]>(
  run: (...values: Values) => Promise<unknown>,
  telling?: Telling,
) {
  const busy = ref(false)
  async function send(...values: Values) {
    if (busy.value) return
    busy.value = true
    await attempt(run(...values), telling).finally(() => (busy.value = false))
  }
  return { busy, send }
}

/** The same for a dialog or sheet, which stays open with what was typed until the server has agreed. */
export function useSendAndClose(shown: Ref<boolean>, run: () => Promise<unknown>, telling?: Telling) {
  /** Each opening has its own sending: the answer to an earlier one doesn't close this one or hold it up. */
  const begin = () => {
    const opening = useSend(async () => {
      await run()
      if (current.value === opening) shown.value = false
    }, telling)
    return opening
  }
  const current = shallowRef(begin())
  watch(shown, () => (current.value = begin()))
  return { busy: computed(() => current.value.busy.value), send: () => current.value.send() }
}

/** So long after a failure a tap answers to that, and not yet to what the button says by now. */
const secondTap = 10_000

/**
 * For a button or switch that turns something over, as goods on sale: gives `turn` what a tap asks for. A change that had no
 * answer may be made all the same, and the button read the opposite: who taps again then still wants what they wanted.
 */
export function useToggle(isOn: () => boolean, turn: (on: boolean) => Promise<unknown>, telling?: Telling) {
  let lost: { on: boolean; time: number } | undefined
  return useSend(async () => {
    const on = lost && Date.now() - lost.time < secondTap ? lost.on : !isOn()
    lost = undefined
    await turn(on).catch((error) => {
      if (hadNoAnswer(error)) lost = { on, time: Date.now() }
      throw error
    })
  }, telling)
}
