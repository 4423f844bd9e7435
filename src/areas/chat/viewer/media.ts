import { arrivalOf, fetchMedia, mediaAlive } from '@/areas/im/sending/media'
import { fileUrl, isWhole, releaseUrl } from '@/platform/files'
import { saveImageToPhotosAlbum } from '@/platform/media'
import type { ChatMessage } from '@/store/chatRecords'

/** The file of a picture in full size, or of a film: where the phone keeps it, and where it can be fetched. */
export function fileOf(message: ChatMessage) {
  const { type, cloudCustomData: data } = message
  if (type === 'image') return { local: data.imagePath, remote: data.remoteImagePath }
  if (type === 'video') return { local: data.videoPath, remote: data.remoteVideoPath }
  return { local: '', remote: '' }
}

/** Saves a file of a chat for the person; false when it is not there. */
export async function saveToAlbum(path: string) {
  const url = await fileUrl(path).catch(() => '')
  const saved = !!url && !!(await saveImageToPhotosAlbum(url))
  releaseUrl(url)
  return saved
}

/** The same for a message, whose file may have to be fetched first. */
export async function saveMessage(message: ChatMessage) {
  const { local, remote } = fileOf(message)
  const isHere = !!local && (await isWhole(local))
  if (!isHere && !(remote && mediaAlive(arrivalOf(message)) && (await fetchMedia(remote, local))))
    return false
  return saveToAlbum(local)
}

/** The length of a film: 0:07, 1:05, 1:02:05. */
export function durationText(seconds: number) {
  const whole = Math.floor(Number(seconds) || 0)
  if (!whole || whole >= 86400) return '0'
  const parts = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60]
  const shown = parts[0] ? parts : parts.slice(1)
  return shown.map((part, place) => (place ? String(part).padStart(2, '0') : part)).join(':')
}

/** The size of a file, as people read it. */
export function sizeText(bytes: number) {
  const kilobytes = bytes / 1024
  if (bytes <= 1024) return `${bytes.toFixed(2)}B`
  return kilobytes > 1024 ? `${(kilobytes / 1024).toFixed(2)} Mb` : `${kilobytes.toFixed(2)} Kb`
}
