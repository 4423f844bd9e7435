import { doTasks } from './worker-tasks'

export interface Compression {
  photo: Blob
  /** From 0 to 1. */
  quality: number
}

/** Phones refuse to draw more pixels than this. */
const mostPixels = 16_000_000

doTasks(async ({ photo, quality }: Compression) => {
  const picture = await createImageBitmap(photo)
  const scale = Math.min(1, Math.sqrt(mostPixels / (picture.width * picture.height)))
  const canvas = new OffscreenCanvas(picture.width * scale, picture.height * scale)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  return canvas.convertToBlob({ type: 'image/jpeg', quality })
})
