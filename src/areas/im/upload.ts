import { refusal } from '@contract/im-wire'
import { $fileUtil, readFile } from '@/platform/files'
import { compressImage } from '@/platform/media'
import type { UploadPlugin } from './client/types'

/** In pixels: as much as a chat shows of a picture. */
const thumbSide = 480
/** An upload that gets no further for so long is given up. */
const patience = 30_000

const failures: Record<number, number> = { 0: refusal.noConnection, 401: refusal.loginOver }

/** Brings the files of messages to the chat service. */
export const plugin: UploadPlugin = {
  async upload(path, { url, headers, progress }) {
    const form = new FormData()
    form.append('file', await readFile(path))
    return new Promise((resolve, reject) => {
      // Only this kind of request tells how far it is.
      const request = new XMLHttpRequest()
      let stalled = setTimeout(() => request.abort(), patience)
      request.upload.onprogress = ({ loaded, total }) => {
        clearTimeout(stalled)
        stalled = setTimeout(() => request.abort(), patience)
        progress(loaded / total)
      }
      request.onloadend = () => {
        clearTimeout(stalled)
        if (request.status === 200) return resolve(JSON.parse(request.responseText))
        const code = failures[request.status] ?? refusal.notUnderstood
        reject(Object.assign(new Error('the file was not taken'), { code }))
      }
      request.open('POST', url)
      for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
      request.send(form)
    })
  },

  async picture(path) {
    const full = await $fileUtil.getImageInfo(path)
    if (!full) throw new Error('the picture cannot be read')
    const { width, height } = full
    if (Math.max(width, height) <= thumbSide) return { width, height }
    const thumb = await compressImage(path, 70, thumbSide)
    const small = await $fileUtil.getImageInfo(thumb)
    return {
      width,
      height,
      thumb: small ? { ...small, size: await $fileUtil.getFileSize(thumb) } : undefined,
    }
  },
}
