import { onBeforeUnmount, ref } from 'vue'
import { fetchMedia, mediaAlive } from '@/areas/im/sending/media'
import { isWhole } from '@/platform/files'

interface MediaFile {
  /** Where the phone keeps it. */
  local: string
  remote: string
  /** When the message came, where the service keeps the file for some days only. */
  time?: number
}

/** A file of a message: on the phone already, or fetched to its place there. */
export function useChatMedia(file: () => MediaFile) {
  /** Empty while nobody has asked for the file. */
  const status = ref<'' | 'loading' | 'success' | 'fail'>('')
  const percent = ref(0)
  let gone = false
  onBeforeUnmount(() => (gone = true))

  const isAlive = () => {
    const { time } = file()
    return time === undefined || mediaAlive(time)
  }
  const isHere = async () => !!file().local && isWhole(file().local)

  async function download() {
    const { local, remote } = file()
    if (!remote || !local) return (status.value = 'fail')
    status.value = 'loading'
    const done = await fetchMedia(remote, local, (part) => (percent.value = Math.floor(part * 100)))
    return (status.value = done ? 'success' : 'fail')
  }

  /** Looks for the file, and fetches it if it is not there; true once it is, unless nobody waits any more. */
  async function ensure() {
    if (await isHere()) status.value = 'success'
    else if (!isAlive()) status.value = 'fail'
    else await download()
    return status.value === 'success' && !gone
  }
  return { status, percent, isHere, isAlive, ensure }
}
