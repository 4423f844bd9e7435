import { saveImageToPhotosAlbum } from '@/platform/media'
import { toast } from '@/platform/toast'

/** Pictures for the whole screen, each of which a long press saves. */
export const savable = (images: string[]) => ({
  images,
  menu: '保存到相册',
  async onMenu(index: number) {
    const saved = await saveImageToPhotosAlbum(images[index]!)
    toast(saved ? `保存成功:${saved}` : '保存失败')
  },
})
