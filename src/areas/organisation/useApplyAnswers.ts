import { ref } from 'vue'
import { useSend } from '@/components/form/useSend'
import { toast } from '@/platform/toast'
import { bankApplyApi } from './collectCodeApi'

/** How the bank's staff accept and refuse. `done` follows what the bank has done, `reload` what it could not do. */
export function useApplyAnswers(orgCode: string, done: () => unknown, reload: () => unknown) {
  const api = bankApplyApi(orgCode)
  const refusing = ref('')
  const refuseShown = ref(false)
  const note = ref('')

  const { busy, send } = useSend(async (answer: () => Promise<unknown>) => {
    try {
      await answer()
    } catch (error) {
      reload()
      throw error
    }
    toast('处理成功')
    await done()
  })

  return {
    busy,
    note,
    refuseShown,
    agree: (applyId: string) => send(() => api.agree(applyId)),
    askWhy(applyId: string) {
      refusing.value = applyId
      refuseShown.value = true
    },
    refuse() {
      refuseShown.value = false
      return send(async () => {
        await api.refuse(refusing.value, note.value)
        note.value = ''
      })
    },
  }
}
