import { onBeforeUnmount, ref } from 'vue'
import { fileUrl, releaseUrl } from '@/platform/files'
import { toast } from '@/platform/toast'

/** Plays one voice message at a time. */
export function useVoicePlayer() {
  /** The ID of the message that is playing. */
  const playMsgid = ref('')
  const player = new Audio()
  let url = ''

  function audioStop() {
    player.pause()
    releaseUrl(url)
    playMsgid.value = ''
  }
  player.onended = audioStop

  async function play(ID: string, path: string) {
    audioStop()
    playMsgid.value = ID
    try {
      const found = await fileUrl(path)
      if (playMsgid.value !== ID) return releaseUrl(found)
      player.src = url = found
      await player.play()
    } catch {
      // Another one was chosen meanwhile, or none.
      if (playMsgid.value !== ID) return
      audioStop()
      toast('播放语音失败')
    }
  }
  onBeforeUnmount(audioStop)
  return { playMsgid, play, audioStop }
}
