import { computed, onBeforeUnmount, ref } from 'vue'
import { useSend } from './useSend'

/**
 * The control beside a code field. `ask` requests an SMS code and says with `runCode` how long the next one has to
 * wait; until then, and while the request runs, the control is held.
 */
export function useSmsCode(ask: () => unknown) {
  const { busy, send: setCode } = useSend(async () => ask())
  const seconds = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined

  function runCode(wait: number) {
    const end = Date.now() + wait * 1000
    const count = () => {
      seconds.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (!seconds.value) clearInterval(timer)
    }
    clearInterval(timer)
    timer = setInterval(count, 1000)
    count()
  }
  onBeforeUnmount(() => clearInterval(timer))

  return {
    held: computed(() => busy.value || seconds.value > 0),
    label: computed(() => (seconds.value ? `重新获取(${seconds.value})` : '获取验证码')),
    setCode,
    runCode,
  }
}
