import { ref } from 'vue'
import { useSend } from '@/components/form/useSend'
import { toast } from '@/platform/toast'
import { bankApplyApi, type Judged } from './collectCodeApi'

/** How the bank's staff accept and refuse; `done` follows what they have done. */
export function useApplyAnswers(orgCode: string, done: () => unknown = () => {}) {
  const api = bankApplyApi(orgCode)
  const refusing = ref<Judged>()
  const refuseShown = ref(false)
  const note = ref('')

  const { busy, send } = useSend(async (apply: Judged, answer: (apply: Judged) => Promise<unknown>) => {
    await answer(apply)
    toast('处理成功')
    await done()
  })

  return {
    busy,
    note,
    refuseShown,
    agree: (apply: Judged) => send(apply, api.agree),
    askWhy(apply: Judged) {
      refusing.value = apply
      refuseShown.value = true
    },
    refuse() {
      refuseShown.value = false
      return send(refusing.value!, async (apply) => {
        await api.refuse(apply, note.value)
        note.value = ''
      })
    },
  }
}
