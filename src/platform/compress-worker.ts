import { doTasks } from './worker-tasks'

export interface Compression {
  photo: Blob
  /** From 0 to 1. */
  quality: number
  /** The most pixels that a side may have. */
  side?: number
}

/** Phones refuse to draw more pixels than this. */
const mostPixels = 16_000_000

doTasks(async ({ photo, quality, side = Infinity }: Compression) => {
  const picture = await createImageBitmap(photo)
  const { width, height } = picture
  const scale = Math.min(1, Math.sqrt(mostPixels / (width * height)), side / Math.max(width, height))
  const canvas = new OffscreenCanvas(width * scale, height * scale)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  return canvas.convertToBlob({ type: 'image/jpeg', quality })
})
