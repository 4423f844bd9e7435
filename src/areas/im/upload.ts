import { $fileUtil, readFile } from '@/platform/files'
import { compressImage } from '@/platform/media'
import type { UploadPlugin } from './client/types'

/** In pixels: as much as a chat shows of a picture. */
const thumbSide = 480

/** Brings the files of messages to the chat service. */
export const plugin: UploadPlugin = {
  async upload(path, { url, headers, progress }) {
    const response = await fetch(url, {
      method: 'POST',
      headers: { ...headers, 'Content-Type': 'application/octet-stream' },
      body: await readFile(path),
    })
    if (!response.ok) throw Object.assign(new Error('the file was refused'), { code: response.status })
    progress(1)
    return response.json()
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
