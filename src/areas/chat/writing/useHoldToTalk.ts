import { onBeforeUnmount, ref } from 'vue'
import { startRecording, type Recording } from '@/platform/recorder'
import { upx } from '@/platform/system'
import { toast } from '@/platform/toast'

const longest = 60_000
const tooShort = '说话时间太短'

interface Take extends Recording {
  /** Known once the finger has gone. */
  isDropped?: boolean
}

/**
 * Records for as long as a finger rests. Sliding it up and letting go there drops what was said. `isReady` is asked
 * first, and tells the person when it is not so.
 */
export function useHoldToTalk(isReady: () => boolean, send: (path: string) => Promise<unknown>) {
  const recording = ref(false)
  /** The finger is where letting go sends nothing. */
  const willStop = ref(false)
  let finger: number | undefined
  let startY = 0
  let take: Take | undefined

  async function voiceBegin({ pointerId, clientY, isPrimary }: PointerEvent) {
    if (!isPrimary || finger !== undefined || !isReady()) return
    finger = pointerId
    startY = clientY
    willStop.value = false
    const started: Take | void = await startRecording(longest).catch(() => {
      toast('无法录音，请允许使用麦克风')
    })
    // The finger has gone before the recorder was ready.
    if (finger !== pointerId) {
      started?.stop()
      // Where the phone took it away, it asked for the microphone. Another finger may record by now.
      if (started && finger === undefined && !willStop.value) toast(tooShort)
      return
    }
    if (!started) return void (finger = undefined)
    take = started
    recording.value = true
    const from = performance.now()
    const path = await started.file
    // The next one may be recorded by now. At the limit the finger is still there.
    if (take === started) take = undefined
    if (started.isDropped ?? willStop.value) return
    if (performance.now() - from < 1000) toast(tooShort)
    else await send(path)
  }

  function voiceIng({ pointerId, clientY }: PointerEvent) {
    if (recording.value && pointerId === finger) willStop.value = startY - clientY >= upx(100)
  }

  function voiceEnd({ pointerId }: PointerEvent) {
    if (pointerId !== finger) return
    finger = undefined
    recording.value = false
    if (!take) return
    take.isDropped = willStop.value
    take.stop()
  }

  function voiceCancel(event: PointerEvent) {
    if (event.pointerId !== finger) return
    willStop.value = true
    voiceEnd(event)
  }

  onBeforeUnmount(() => {
    willStop.value = true
    finger = undefined
    take?.stop()
  })
  return { recording, willStop, voiceBegin, voiceIng, voiceEnd, voiceCancel }
}
