import { refusal } from '@contract/im-wire'
import { $fileUtil, readFile } from '@/platform/files'
import { compressImage } from '@/platform/media'
import { sendForm } from '@/platform/send-form'
import type { UploadPlugin } from '@/areas/im/client/types'
import { isSendable } from './content'

/** In pixels: as much as a chat shows of a picture. */
const thumbSide = 480
/** Of a picture that is too large to be sent as it is. */
const largestSide = 2560

/** Without a connection the answer is 0; a server that is just starting may be answered for. */
const failureOf = (status: number) =>
  status === 401 ? refusal.loginOver : status && status < 500 ? refusal.notUnderstood : refusal.noConnection

async function measured(path: string) {
  const info = await $fileUtil.getImageInfo(path)
  if (!info) throw new Error('the picture cannot be read')
  return { ...info, size: await $fileUtil.getFileSize(path) }
}

/** Without a network, what makes pictures smaller may not have come to the phone yet: it is waited for. */
const smaller = (path: string, quality: number, side: number) =>
  compressImage(path, quality, side).catch(async (error) => {
    if (navigator.onLine) throw error
    await new Promise((resolve) => addEventListener('online', resolve, { once: true }))
    return compressImage(path, quality, side)
  })

/** Brings the files of messages to the chat service. */
export const plugin: UploadPlugin = {
  async upload(path, { url, headers }) {
    const form = new FormData()
    form.append('file', await readFile(path))
    const { status, text } = await sendForm(url, form, Object.entries(headers))
    if (status === 200) return JSON.parse(text)
    throw Object.assign(new Error(text), { code: failureOf(status) })
  },

  async picture(path) {
    const size = await $fileUtil.getFileSize(path)
    const picture = await measured(isSendable(path, size) ? path : await smaller(path, 80, largestSide))
    if (Math.max(picture.width, picture.height) <= thumbSide) return picture
    return { ...picture, thumb: await measured(await smaller(path, 70, thumbSide)) }
  },
}
