import { onBeforeUnmount, ref, watch } from 'vue'
import { useFileUrl } from '@/components/picture/heldFiles'
import { isWhole } from '@/platform/files'
import { saveFirstFrame } from '@/platform/media'
import { useChatData } from '@/store/chatData'
import type { VideoMessageData } from '@/store/chatRecords'

/** The first picture of a film, for as long as the film or that picture is on the phone; looked for again once it is. */
export function useVideoThumb(
  film: () => { ID: string } & Pick<VideoMessageData, 'thumbPath' | 'videoPath'>,
) {
  const found = ref('')
  let gone = false
  onBeforeUnmount(() => (gone = true))

  async function look() {
    const { thumbPath, videoPath } = film()
    if (!thumbPath || found.value) return
    const here = async () =>
      (await isWhole(thumbPath)) ||
      ((await isWhole(videoPath)) && !!(await saveFirstFrame(videoPath, thumbPath)))
    if ((await here()) && !gone) found.value = thumbPath
  }
  void look()

  const chatData = useChatData()
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(
    () => chatData.videoMessageUpdateId,
    (ID) => {
      if (ID === film().ID) timer = setTimeout(look, 500)
    },
  )
  onBeforeUnmount(() => clearTimeout(timer))

  return useFileUrl(() => found.value || undefined)
}
