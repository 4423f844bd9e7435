import { onBeforeUnmount, onMounted, ref, type Ref } from 'vue'
import { readQrcode } from '@/platform/qrcode'
import { wait } from '@/platform/wait'

const pause = () => wait(150)

/** Shows the camera's picture in a video element until it holds a QR code, whose text goes to `found`. */
export function useCodeCamera(video: Readonly<Ref<HTMLVideoElement | null>>, found: (text: string) => void) {
  const blocked = ref(false)
  let left = false
  let stream: MediaStream | undefined
  const close = () => stream?.getTracks().forEach((track) => track.stop())

  async function watch() {
    stream = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } })
    if (left) return close()
    video.value!.srcObject = stream
    await video.value!.play()
    while (!left) {
      const text = await readQrcode(video.value!)
      if (text && !left) return found(text)
      await pause()
    }
  }

  onMounted(() => watch().catch(() => (blocked.value = true)))
  onBeforeUnmount(() => {
    left = true
    close()
  })
  return blocked
}
