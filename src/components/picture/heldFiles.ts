import { onBeforeUnmount, shallowRef, watch } from 'vue'
import { fileUrl, releaseUrl } from '@/platform/files'

interface Held {
  url: Promise<string>
  users: number
}

/** Files that are shown now, each with one address for all that show it. */
const held = new Map<string, Held>()

/** The address of a file on the phone, which fails when there is none. It is let go with its last user. */
export function holdFile(path: string) {
  const file = held.get(path) ?? { url: fileUrl(path), users: 0 }
  held.set(path, file)
  file.users++
  const release = () => {
    if (--file.users) return
    if (held.get(path) === file) held.delete(path)
    file.url.then(releaseUrl, () => {})
  }
  return { url: file.url, release }
}

/** The file has changed: who asks from now on gets the new one. */
export const forgetFile = (path: string) => void held.delete(path)

/** The address of a file for as long as a component shows it: undefined until it is known, empty when there is none. */
export function useFileUrl(path: () => string | undefined) {
  const url = shallowRef<string>()
  let release = () => {}
  watch(
    path,
    async (path) => {
      release()
      url.value = path ? undefined : ''
      if (!path) return
      const file = holdFile(path)
      release = file.release
      const found = await file.url.catch(() => '')
      if (release === file.release) url.value = found
    },
    { immediate: true },
  )
  onBeforeUnmount(() => release())
  return url
}
