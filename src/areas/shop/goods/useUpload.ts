import { ref } from 'vue'
import { useSend } from '@/components/form/useSend'
import { toast } from '@/platform/toast'

/** Sends pictures, once at a time, and knows how much of them has gone, in percent. A second tap is told to wait. */
export function useUpload(waiting: string, run: (onProgress: (part: number) => void) => Promise<unknown>) {
  const percent = ref(0)
  const { busy, send } = useSend(() => {
    percent.value = 0
    return run((part) => (percent.value = Math.floor(part * 100)))
  })
  return { busy, percent, send: () => (busy.value ? toast(waiting) : send()) }
}

export type Upload = ReturnType<typeof useUpload>
