import { doTasks } from '@/platform/worker-tasks'
import { drawCut, sizeOf, type Cut } from './drawCut'

doTasks(async ({ photo, ...cut }: Cut & { photo: Blob }) => {
  const picture = await createImageBitmap(photo)
  const { width, height } = sizeOf(cut)
  const canvas = drawCut(new OffscreenCanvas(width, height), picture, cut)
  picture.close()
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.92 })
})
