import { $sqliteDbUtil } from '@/platform/database'
import { isHeld } from '@/platform/files'
import type { ChatMessage } from '@/store/chatRecords'
import { $timDb } from './database/timDb'
import { lines, remember } from './line'
import { arrivalOf, bringMedia, mediaAlive } from './sending/media'
import { $timUtil } from './timUtil'

/** So many at once, that nothing else has to wait for them. */
const atOnce = 3
const slice = 100
/** In bytes. A larger document is fetched when it is seen. */
const largestDocument = 10 * 1024 * 1024

/** What of a message is fetched before anybody looks at it: a voice, a document, the small picture. */
function fileOf(message: ChatMessage) {
  const { type, payload, cloudCustomData: data } = message
  if (type === 'audio') return { local: data.audioPath, remote: data.remoteAudioPath }
  if (type === 'image' && mediaAlive(arrivalOf(message)))
    return { local: data.thumbPath, remote: data.remoteThumbPath }
  if (type === 'file' && payload.fileSize <= largestDocument)
    return { local: $timUtil.getFilePath(message), remote: payload.fileUrl }
}

/** Tells whether nothing more is to be done about the file of a message. */
async function bring(message: ChatMessage) {
  const file = fileOf(message)
  return !file || ((await bringMedia(file.local, file.remote)) !== 'out of reach' && !isHeld(file.local))
}

/** The files of messages, which the phone fetches for itself. */
export const $timFile = {
  /**
   * The new messages whose files are to be fetched soon: a week after all phones of the person have them, the service forgets
   * them. A browser that keeps no files fetches them when they are seen.
   */
  withFiles: (messages: ChatMessage[]) => ($sqliteDbUtil.isLasting() ? messages.filter(fileOf) : []),

  /** Fetches the files that an identity lacks, of the newest messages first. What is out of reach waits for the next time. */
  async fetchFiles(own: string) {
    const line = lines.get(own)
    const outOfReach: string[] = []
    let some: ChatMessage[]
    do {
      some = (await $timDb.getMissing(own, slice, outOfReach)) ?? []
      if (!some.length) break
      const done: string[] = []
      const fetchSome = async () => {
        for (let message; lines.get(own) === line && (message = some.shift());) {
          const isDone = await bring(message)
          ;(isDone ? done : outOfReach).push(message.ID)
          // The network may be gone.
          if (!isDone) return
        }
      }
      await Promise.all(Array.from({ length: atOnce }, fetchSome))
      // With a full disk they would be found again for ever.
      if (!(await $timDb.deleteMissing(own, done))) break
    } while (!some.length)
    if (line && line.known.kept < line.known.number) await remember(own, line.reached())
  },
}
